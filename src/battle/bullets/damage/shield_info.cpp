/*
 * Keeps an enemy's shield: its strength, its guarded arc and its share of reduced damage. IsGuard
 * decides whether a hit is caught, while Damage wears the shield down until fewer than 1 point is
 * left, after which it guards nothing.
 */
#include "battle/bullets/damage/shield_info.h"

#include "battle/units/unit_base.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/math_utility.h"
#include "protocol/schema/characters.h"

#include <algorithm>

namespace Quor {

void ShieldInfo::Initialize(Ref<UnitBase> unit) {
    *this = {};
    if (unit->IsHasShield) {
        Initialize(unit->Character, unit->UnitStatus.MaxHp);
    }
}

void ShieldInfo::Initialize(const MasterData::Character& character, int maxHp) {
    _isShield = true;
    ShieldHpRate = ThousandthRateToFloat(character.ValC());
    DamageNagationRate = ThousandthRateToFloat(character.ValD());
    GuardRange = static_cast<float>(character.ValE());
    TurnAroundSpeed = ThousandthRateToFloat(character.ValF());
    MoveSpeedRate = ThousandthRateToFloat(character.ValG());
    // Rounded up, so a small positive share still gives at least 1 point: a rate of 0.25 on 101
    // health gives 26.
    _shieldHp = (Decimal(ShieldHpRate) * maxHp).Ceiling().ToInt();
}

bool ShieldInfo::IsGuard(Ref<Node> transform, Vector3 attackDirection, bool isOugi) const {
    if (IsCrashedShield()) {
        return false;
    }
    if (isOugi) {
        return true;
    }
    // A hit with no level direction has no side to compare with the arc, so it is not guarded.
    if (attackDirection.XZ() == Vector2::Zero) {
        return false;
    }
    const float facing = MathUtility::ConvertClockwiseDegToVectorDeg(transform->Rotation().EulerAngles().y);
    return MathUtility::IsFacingDirection(facing, MathUtility::GetDegreeByXZ(attackDirection), GuardRange, true);
}

Decimal ShieldInfo::CalcReducedDamageByShield(Decimal damage) const {
    // A rate of 0.25 turns 55 into 41.25 and then 41. A rate above 1 would go negative and is held
    // at 0.
    return std::max((damage - damage * Decimal(DamageNagationRate)).Floor(), Decimal(0));
}

bool ShieldInfo::WillCrashShield(int damage, bool isOugi) const {
    return !IsCrashedShield() && (isOugi || damage >= _shieldHp);
}

void ShieldInfo::Damage(int damage, bool isOugi) {
    if (!IsCrashedShield()) {
        _shieldHp = isOugi ? 0 : _shieldHp - damage;
    }
}

} // namespace Quor
