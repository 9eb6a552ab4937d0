/*
 * Chooses the motions that go with an attack. The pattern comes from the unit's own weapon, not
 * the handler's: its place in the character's weapon list is looked up in the animation list. The
 * handler's role then decides whether it may move the unit's body, so that chained and slave
 * attacks do not restart the main attack's motion without need.
 */
#include "battle/ai/ai_unit_base.h"
#include "battle/ai/attacks/ai_unit_attack_base.h"
#include "network/server_utility.h"
#include "protocol/weapon_const.h"

#include <algorithm>

namespace Quor {

bool AIUnitAttackBase::PassesChargeGate() {
    if (!_usedChargingAnimation || _role == Role::Chain || _aiUnit->IsPlayingMotion(Motion::Attack)) {
        return true;
    }
    // Asked for again in every frame, so that a wind-up which a breaking shield cut off starts over.
    if (!_aiUnit->IsPlayingMotion(Motion::Damage)) {
        PlayChargeAnimation();
    }
    // Without a pattern no attack motion would ever come to open the gate, so such a weapon passes
    // at once.
    const bool hasMotion = GetAnimationPattern().has_value();
    return !hasMotion;
}

void AIUnitAttackBase::PlayWindUpAnimation() {
    if (_usedChargingAnimation) {
        PlayChargeAnimation();
    } else {
        PlayAttackAnimation();
    }
}

void AIUnitAttackBase::PlayChargeAnimation() {
    // A charge that is already playing is left alone, which makes it harmless to ask in every
    // frame.
    if (_role == Role::Main && !IsInAttackMotion()) {
        PlayPattern(Motion::Charge);
    }
}

void AIUnitAttackBase::PlayAttackAnimation() {
    if (_role == Role::Chain) {
        // Cleared first, since a chained attack gets a new delay only through PlayPattern below,
        // and that needs a rush as the main weapon.
        _aiUnit->AttackToDelayTime = 0;
    }
    const MasterData::Weapon& mainWeapon = _aiUnit->Weapon;
    if (ServerUtility::IntToBool(mainWeapon.EnableAnimAttackTime())) {
        // Sets the motion for any role, even in the middle of an attack motion, and leaves the
        // delay as it is.
        InterruptPlayAttackAnimation();
        return;
    }
    const bool followsRush = mainWeapon.AttackType() == WeaponConst::AttackType::Rush;
    const bool hasOwnMotion = _role != Role::Slave && (_role != Role::Chain || followsRush);
    if (hasOwnMotion && !IsInAttackMotion()) {
        PlayPattern(Motion::Attack);
    }
}

void AIUnitAttackBase::InterruptPlayAttackAnimation() {
    if (const std::optional<int> pattern = GetAnimationPattern()) {
        _aiUnit->SetMotion(Motion::Attack, *pattern);
    }
}

void AIUnitAttackBase::PlayPattern(Motion motion) {
    const std::optional<int> pattern = GetAnimationPattern();
    if (pattern) {
        _aiUnit->SetMotion(motion, *pattern);
    }
    // The delay is selected even if there is no motion to play, with 0 standing in for the
    // pattern.
    _aiUnit->SelectAttackToDelayTime(pattern.value_or(0));
}

bool AIUnitAttackBase::IsInAttackMotion() const {
    return _aiUnit->IsPlayingMotion({Motion::Attack, Motion::AfterAttack, Motion::Charge});
}

// With weapon ids 11, 12 and 13, weapon 12 has index 1. A weapon that is not in the list has none.
std::optional<int> AIUnitAttackBase::GetAttackMotionIndex() const {
    const auto weaponIds = _aiUnit->Character.WeaponList();
    const auto found = std::ranges::find(weaponIds, _aiUnit->Weapon.Id());
    if (found == weaponIds.end()) {
        return std::nullopt;
    }
    return static_cast<int>(found - weaponIds.begin());
}

std::optional<int> AIUnitAttackBase::GetAnimationPattern() const {
    const std::optional<int> slot = GetAttackMotionIndex();
    if (!slot) {
        return std::nullopt;
    }
    // The two lists run in parallel, so the animation list needs an entry for each weapon slot.
    return _aiUnit->Character.WeaponAnimList().at(*slot);
}

} // namespace Quor
