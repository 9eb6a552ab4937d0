#pragma once

#include "base/shared.h"
#include "engine/math/vector.h"
#include "engine/scene/object.h"
#include "masterdata/buff_data.h"
#include "protocol/schema/weapons.h"
#include "rules/buff_utility.h"

#include <vector>

namespace Quor {

class BulletInfo;
class UnitBase;
class UnitBulletBase;

/// One hit, as its dealer hands it to its receiver.
struct UnitDamageParameter {
    /// False when the hit has no sound of its own.
    bool TryPlayHitSE() const;

    int DamageValue = 0;
    /// A collision of bodies, not a weapon's hit.
    bool IsCrash = false;
    bool IsJudgeCritical = true;
    bool IsEnableReduce = true;
    Ref<UnitBase> AttackerUnit;
    MasterData::Weapon Weapon;
    Shared<Quor::BulletInfo> BulletInfo;
    bool IsInvalidBarrier = false;
    bool IsCheckHeadShot = false;
    Vector3 AttackMoveDirection;
    bool IsInvalidAvoidance = false;
    bool IsInvalidDamageIncrease = false;
    bool IsInvalidKnockBack = false;
    Ref<UnitBulletBase> Bullet;
    std::vector<DebuffParam> DebuffCondBuffList;
    Shared<const BuffData> DamagingBuff;
    /// Part of a special move.
    bool IsOugi = false;
    bool IsBuffAttack = false;
    bool IsFixedDamage = false;
};

} // namespace Quor
