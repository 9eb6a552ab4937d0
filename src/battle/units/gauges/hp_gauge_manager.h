#pragma once

#include "framework/core/singleton.h"

namespace Quor {

class AIUnitBase;
class Camera;
class HpGauge;
class PlayerHpGauge;

/// Lends out the bars that float over units. It stands in a canvas, and the bars are its children.
class HpGaugeManager final : public SingletonComponent<HpGaugeManager> {
public:
    enum class GaugeType { Player = 0, Enemy = 1 };

    void MakePool();
    /// A bar goes back to its pool by itself when its unit is gone.
    Ref<HpGauge> SetupHpGauge(Ref<AIUnitBase> unit, GaugeType gaugeType, int hpMax, bool isElite);
    Ref<PlayerHpGauge> SetupPlayerHpGauge(Ref<Node> targetObject, GaugeType gaugeType, int hpMax);

private:
    Ref<Node> Rent(GaugeType gaugeType);

    Ref<Node> _playerGaugePrefab;
    Ref<Node> _enemyGaugePrefab;
    FIELDS(_playerGaugePrefab, _enemyGaugePrefab)

    Ref<Camera> _mainCamera;
};

} // namespace Quor
