#pragma once

#include "base/decimal.h"
#include "engine/math/vector.h"
#include "engine/scene/object.h"
#include "protocol/schema/fwd.h"

namespace Quor {

class Node;
class UnitBase;

/// The shield that an enemy carries in front. A unit holds one by value.
class ShieldInfo {
public:
    void Initialize(Ref<UnitBase> unit);
    /// Gives it the shield that a character's row describes.
    void Initialize(const MasterData::Character& character, int maxHp);

    /// A special move is caught from every side.
    bool IsGuard(Ref<Node> transform, Vector3 attackDirection, bool isOugi) const;
    /// What is left of a guarded hit.
    Decimal CalcReducedDamageByShield(Decimal damage) const;
    bool WillCrashShield(int damage, bool isOugi) const;
    /// Takes the hit's value before any reduction.
    void Damage(int damage, bool isOugi);
    bool IsCrashedShield() const { return _isShield && _shieldHp < 1; }

    float ShieldHpRate = 0;
    float DamageNagationRate = 0;
    /// The width of the guarded arc, in degrees.
    float GuardRange = 0;
    float TurnAroundSpeed = 0;
    float MoveSpeedRate = 0;

private:
    int _shieldHp = 0;
    bool _isShield = false;
};

} // namespace Quor
