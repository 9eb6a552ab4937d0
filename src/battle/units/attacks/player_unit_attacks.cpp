/*
 * Adapts the shared attack to an agent's beams and swings. A beam is stretched once it stands in
 * its place. A swing chooses its effect once, in Initialize, from the agent's melee info.
 * MeleeAttack then makes one shot record, deals damage with it to the targets around the aimed
 * node, and plays the chosen effect if asked.
 */
#include "battle/units/attacks/player_unit_attacks.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/damage/melee_info.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/bullets/kinds/unit_laser.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player_manager.h"
#include "battle/units/player_unit.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"
#include "protocol/local_app_const.h"
#include "rules/buff_utility.h"

namespace Quor {
namespace {

/// The slash that is nearest to a swing's angle.
std::string_view SlashEffectKey(float angle) {
    // The limits are the midpoints between neighbouring slashes: 105 lies between 90 and 120, 150
    // between 120 and 180, 270 between 180 and 360. They must stay in ascending order, as the
    // first limit above the angle wins. An angle of 100 gives the 90 slash, and exactly 105 gives
    // the 120 slash.
    constexpr std::pair<float, std::string_view> SlashesBelow[] = {
        {105, "melee_attack_eff_slash_90"},
        {150, "melee_attack_eff_slash_120"},
        {270, "melee_attack_eff_slash_180"},
    };
    for (const auto& [limit, key] : SlashesBelow) {
        if (angle < limit) {
            return key;
        }
    }
    return "melee_attack_eff_slash_360";
}

} // namespace

void PlayerUnitAttackLaser::OnBulletPlaced(Ref<UnitBulletBase> laser) {
    // DegShot calls this after the turn and the sideways shift, so the beam is stretched from its
    // final position.
    laser.As<UnitLaser>()->Stretch();
}

PlayerUnitAttackMelee::MeleeEffect PlayerUnitAttackMelee::GetMeleeEffect(const MeleeInfo& melee) {
    if (!melee.HasAttack) {
        return {};
    }
    if (melee.Weapon.WeaponCategory() == LocalAppConst::WeaponCategory::Knuckle) {
        // A punch grows only along z, its forward axis, and keeps its normal width and height.
        const float length = MasterUtility::GetConstRate("close_attack_punch_effect_scale") * melee.AttackRange;
        return {MasterUtility::GetConstInt("melee_attack_eff_punch"), Vector3::One.WithZ(length)};
    }
    // The range reaches out to both sides of the agent, hence the doubling: a range of 3 at a
    // scale rate of 1 gives a size of 6.
    const float width = 2 * MasterUtility::GetConstRate("close_attack_slash_effect_scale") * melee.AttackRange;
    return {MasterUtility::GetConstInt(SlashEffectKey(melee.Angle)), Vector3::One * width};
}

void PlayerUnitAttackMelee::Initialize(Ref<UnitBase> unit, bool isBuffInherit) {
    UnitAttackBase::Initialize(unit, isBuffInherit);
    _playerUnit = unit.As<PlayerUnit>();
    _meleeEffect = GetMeleeEffect(*_playerUnit->MeleeInfo);
}

void PlayerUnitAttackMelee::MeleeAttack(Ref<Node> targetObj, bool isShootEffect) {
    if (!targetObj) {
        return;
    }
    // During a special attack the swing deals no damage, but its effect may still play.
    if (!PlayerManager::Instance()->IsSpecialAttackProcess()) {
        // One record serves the whole swing, so the targets are hit with the same buffs.
        const auto info = MakeShared<BulletInfo>(_unit, _playerUnit->MeleeInfo->Weapon, true);
        for (const Ref<UnitBase>& target : BattleManager::GetMeleeAttackTargetList(_playerUnit, targetObj)) {
            Damage(target, info);
        }
    }
    if (isShootEffect) {
        PlayMeleeEffect(targetObj);
    }
}

int PlayerUnitAttackMelee::Damage(Ref<UnitBase> target, const Shared<BulletInfo>& info) const {
    const auto enemy = target.As<AIUnitBase>();
    if (!enemy) {
        return 0;
    }
    const BuffManager& buffs = *_unit->BuffManager;
    const MasterData::Weapon& weapon = _playerUnit->MeleeInfo->Weapon;
    const float rate = buffs.GetAttackBuffRate(info->GetBuffAtk(), info->GetDebuffAtk(weapon.WeaponCategory()), true);
    UnitDamageParameter blow{
        .DamageValue = BuffUtility::GetBuffedValue(_unit->UnitStatus.MeleeAtk, rate, false),
        .AttackerUnit = _unit,
        .Weapon = weapon,
        .BulletInfo = info,
        .IsCheckHeadShot = buffs.IsCheckMeleeHeadShot(),
        .AttackMoveDirection = (enemy->GetNode()->Position() - _transform->Position()).Normalized(),
    };
    return enemy->Damage(blow);
}

void PlayerUnitAttackMelee::PlayMeleeEffect(Ref<Node> targetObj) {
    const Vector3 feet = _transform->Position();
    // The effect stands over the agent's feet but at the height of the launch point.
    const Vector3 position = feet.WithY(_unit->GetBulletLaunchTransform()->Position().y);
    // Dropping the height difference keeps the effect level when the target stands higher or
    // lower.
    const Quaternion rotation = Quaternion::LookRotation((targetObj->Position() - feet).WithY(0));
    PlayEffectOnce(_meleeEffect.EffectId, position, rotation, _meleeEffect.Scale);
}

} // namespace Quor
