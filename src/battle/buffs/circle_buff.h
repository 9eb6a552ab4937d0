#pragma once

#include "battle/flow/pools/pool_types.h"
#include "engine/reactive/subscription.h"
#include "engine/scene/component.h"
#include "masterdata/buff_data.h"

namespace Quor {

class UnitBase;
class UnitBulletBase;

/// A ring of bullets that turns around a unit, and hides while that unit is not fighting.
class CircleBuff final : public Component, public IDisposableBattlePoolObject {
public:
    /// Empty for a buff that is no circle.
    static std::string TemplateName(const BuffData& buff);

    void Initialize(Shared<const BuffData> buff, Ref<UnitBase> unit);
    void Dispose() override;
    /// False once it is back in its pool, or lent to another.
    bool IsAround(Ref<UnitBase> unit) const { return _buff && _unit == unit; }
    /// Turns it into the widest gap that the attack circles which turn its way leave.
    void SpaceAgainst(const std::vector<Ref<CircleBuff>>& others);
    bool CanBeActive() const;
    /// Hides it until it may be shown.
    void StartCheckActiveObserver();

private:
    void Update() override;
    void LateUpdate() override { FollowUnit(); }

    bool IsShield() const;
    bool IsCounterclockwise() const;
    void Arm(UnitBulletBase& bullet, float offset);
    void FollowUnit();
    void CheckActive();

    Shared<const BuffData> _buff;
    Ref<UnitBase> _unit;
    /// In degrees, and negative for counterclockwise.
    float _rotatePerSecond = 0;
    Subscription _activeCheck;
};

} // namespace Quor
