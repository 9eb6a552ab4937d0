#pragma once

#include "battle/units/attacks/unit_attack_base.h"

namespace Quor {

class PlayerUnit;
struct MeleeInfo;

/// Fires an agent's bullets.
class PlayerUnitAttackShoot final : public UnitAttackBase {};

/// Fires an agent's beams, each cut to what it meets.
class PlayerUnitAttackLaser final : public UnitAttackBase {
    void OnBulletPlaced(Ref<UnitBulletBase> laser) override;
};

/// An agent's swing at everything in a sector before it.
class PlayerUnitAttackMelee final : public UnitAttackBase {
public:
    /// The effect that shows a swing; 0 is none.
    struct MeleeEffect {
        int EffectId = 0;
        Vector3 Scale = Vector3::One;
    };

    static MeleeEffect GetMeleeEffect(const MeleeInfo& melee);

    void Initialize(Ref<UnitBase> unit, bool isBuffInherit) override;
    void MeleeAttack(Ref<Node> targetObj, bool isShootEffect);

private:
    int Damage(Ref<UnitBase> target, const Shared<BulletInfo>& info) const;
    void PlayMeleeEffect(Ref<Node> targetObj);

    Ref<PlayerUnit> _playerUnit;
    MeleeEffect _meleeEffect;
};

} // namespace Quor
