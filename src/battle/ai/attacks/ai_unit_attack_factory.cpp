/*
 * Chooses an attack handler by the weapon's attack type and returns it already bound to its unit
 * and setup.
 */
#include "battle/ai/attacks/ai_unit_attack_base.h"
#include "battle/ai/attacks/ai_unit_attack_bless.h"
#include "battle/ai/attacks/ai_unit_attack_jump_tread.h"
#include "battle/ai/attacks/ai_unit_attack_laser.h"
#include "battle/ai/attacks/ai_unit_attack_melee.h"
#include "battle/ai/attacks/ai_unit_attack_range_special.h"
#include "battle/ai/attacks/ai_unit_attack_remote.h"
#include "battle/ai/attacks/ai_unit_attack_rush.h"
#include "battle/ai/attacks/ai_unit_attack_shoot.h"
#include "battle/ai/attacks/ai_unit_attack_spread_shoot.h"
#include "battle/ai/attacks/ai_unit_attack_summon.h"
#include "protocol/weapon_const.h"

namespace Quor {

namespace {

using WeaponConst::AttackType;

Owned<AIUnitAttackBase> MakeHandler(AttackType attackType) {
    switch (attackType) {
    case AttackType::Laser:
        return New<AIUnitAttackLaser>();
    case AttackType::Range:
        // The Range type gets the breath; ordinary shots come from the default case.
        return New<AIUnitAttackBless>();
    case AttackType::Remote:
        return New<AIUnitAttackRemote>();
    case AttackType::Melee:
        return New<AIUnitAttackMelee>();
    case AttackType::Rush:
        return New<AIUnitAttackRush>();
    case AttackType::JumpTread:
        return New<AIUnitAttackJumpTread>();
    case AttackType::RangeSpecialAttack:
        return New<AIUnitAttackRangeSpecial>();
    case AttackType::SpreadShoot:
        return New<AIUnitAttackSpreadShoot>();
    case AttackType::DirectSummon:
        return New<AIUnitAttackSummon>();
    default:
        // Takes every type that has no case above, so a newly added attack type shoots plainly
        // until it gets its own case.
        return New<AIUnitAttackShoot>();
    }
}

} // namespace

// Initialize is virtual, so this call also runs the setup of the chosen class, such as building a
// move handler for a rush or a leap. It has to come before the handler is used.
Owned<AIUnitAttackBase> AIUnitAttackBase::GetAttackHandler(Ref<AIUnitBase> unit, const Setup& setup) {
    Owned<AIUnitAttackBase> handler = MakeHandler(setup.Weapon.AttackType());
    handler->Initialize(unit, setup);
    return handler;
}

} // namespace Quor
