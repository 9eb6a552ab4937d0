/*
 * Handles two separate reactions to a hit: a knock-back that moves the unit itself, and a jolt
 * that shifts only its model. CheckKnockBack decides whether and how far the unit is pushed and
 * stores that in KnockBackInfo, which CheckKnockBackMove then carries out over the following
 * frames. VisualKnockBack displaces the model at once, and RecoverFromVisualKnockBack draws it
 * back bit by bit.
 */
#include "battle/ai/ai_unit_base.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "engine/loop/time.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/utility.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/rates.h"
#include "protocol/weapon_const.h"

#include <cmath>

namespace Quor {

namespace {

/// Below these squared lengths a hit has no direction, and a jolted model is back in place.
constexpr float SqrDirectionEpsilon = 0.0001F;
// As a squared length, 0.001 stands for an offset of about 0.03.
constexpr float SqrOffsetEpsilon = 0.001F;

} // namespace

void AIUnitBase::CheckKnockBack(const MasterData::Weapon& weapon, const Shared<BulletInfo>& bulletInfo,
                                Vector3 direction, bool isOugi) {
    // A hit with isOugi skips the lottery and the interval between knock-backs, but not the test
    // whether the unit can be pushed at all.
    if (Type != UnitType::Enemy || (!isOugi && !WinsKnockBackLottery(weapon)) || !CanBeKnockedBack()) {
        return;
    }
    if (bulletInfo && (bulletInfo->ReturnBuffInfo.IsReturn() || bulletInfo->IsStrike())) {
        return;
    }
    const float power = isOugi ? MasterUtility::GetConstFloat("specialskill_knockback")
                               : ThousandthRateToFloat(weapon.KnockbackPower());
    // A distance of 0 is not stored, so a hit that is fully resisted leaves a running knock-back
    // as it is.
    if (const float distance = ResistKnockBack(power, isOugi); distance > 0) {
        KnockBackInfo.SetInfo(CapsuleColliderInfo, distance, direction, false);
    }
}

bool AIUnitBase::WinsKnockBackLottery(const MasterData::Weapon& weapon) const {
    // The chance is drawn last, only for a weapon with some power and outside the interval.
    return weapon.KnockbackPower() >= 1 && !KnockBackInfo.InInKnockBackInterval() &&
           Utility::LotteryByThousandthRate(weapon.KnockbackProb());
}

// Movement that must not be disturbed rules out a push: a hop under way, a rush attack or the
// preparation of an attack. A hopping unit can be pushed between its hops.
bool AIUnitBase::CanBeKnockedBack() const {
    const bool isRooted = MoveType == AIUnitConst::MoveType::Stay;
    const bool isHopping = MoveType == AIUnitConst::MoveType::Jump && _state == State::Move;
    const bool isRushing = Weapon.AttackType() == WeaponConst::AttackType::Rush && IsAttacking();
    return !isRooted && !isHopping && !isRushing && !IsProcessBeforeAttack();
}

float AIUnitBase::ResistKnockBack(float distance, bool isOugi) const {
    const auto buff = BuffManager->GetBuffByBuffEffectId(BuffEffectId::KnockBackResist);
    if (!buff) {
        return distance;
    }
    const BuffValues::KnockBackResist resistance(*buff);
    // Full resistance is a matter of chance and does not work against isOugi, but the shortening
    // below applies to both. A distance of 2 with a shortening of 0.25 becomes 1.5.
    if (Utility::LotteryByThousandthRate(resistance.Chance()) && !isOugi) {
        return 0;
    }
    return distance - distance * resistance.Shortening();
}

void AIUnitBase::CheckKnockBackMove() {
    if (IsInKnockBack()) {
        KnockBackInfo.Move(GetNode());
    }
}

void AIUnitBase::VisualKnockBack(const UnitDamageParameter& parameter) {
    if (parameter.DamagingBuff || parameter.IsBuffAttack) {
        return;
    }
    const Vector3 position = GetNode()->Position();
    Vector3 direction = parameter.AttackMoveDirection;
    if (direction.LengthSquared() < SqrDirectionEpsilon) {
        // Without a direction, only an isOugi hit with a known attacker jolts the model, straight
        // away from that attacker.
        if (!parameter.IsOugi || !parameter.AttackerUnit) {
            return;
        }
        direction = position - parameter.AttackerUnit->GetNode()->Position();
    }
    const float power = MasterUtility::GetConstRate("visualknockback_Power");
    // Measured from the unit and not from the model's present place, so quick hits in a row do not
    // add up.
    _characterModel->SetPosition(position + direction.WithY(0).Normalized() * power);
}

void AIUnitBase::RecoverFromVisualKnockBack() {
    Vector3 offset = _characterModel->LocalPosition();
    if (offset.LengthSquared() <= SqrOffsetEpsilon) {
        return;
    }
    const float resilience = MasterUtility::GetConstRate("visualknockback_Resilience");
    // The exponent makes the return independent of the frame rate. With a resilience of 0.1 the
    // offset is divided by 1.1 at 60 frames a second and by 1.21 at 30, the same as two of the
    // shorter frames.
    offset /= std::pow(1 + resilience, 60 * Time::Delta());
    // Division alone would never reach zero, so a small remainder is cut off.
    _characterModel->SetLocalPosition(offset.LengthSquared() > SqrOffsetEpsilon ? offset : Vector3::Zero);
}

} // namespace Quor
