#pragma once

#include "battle/bullets/kinds/unit_explosion.h"

namespace Quor {

/// A blast that may give each target a debuff.
class UnitBuffBlast final : public UnitBlastBase {
public:
    /// The debuff, and its chance per mille.
    struct BuffBlastInfo {
        int BuffId = 0;
        int Probability = 0;
    };

    void Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) override;
    void SetBuffBlastInfo(BuffBlastInfo info) { _buffBlastInfo = info; }
    void OnHitDebuffBlast();

private:
    void Inflict(BuffManager& buffs) const;

    BuffBlastInfo _buffBlastInfo;
};

} // namespace Quor
