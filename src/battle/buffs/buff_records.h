#pragma once

#include "masterdata/buff_data.h"
#include "protocol/schema/specs.h"

namespace Quor {

/// Where a buff comes from: `AddBuffInfo(id, {.WeaponId = weapon.Id()})`.
struct BuffSource {
    /// The level that the buff's values grow to.
    int Level = 1;
    int CharacterId = 0;
    int EquipmentId = 0;
    int WeaponId = 0;
    /// What the ticks of a burn or poison are a share of.
    int DamageValue = 0;
    bool IsVeyraSkill = false;
    int SkillId = 0;
    int AbilityId = 0;
    /// A buff that another one brought does not fill a stack.
    int ParentBuffId = 0;
};

/// One held buff.
struct BuffInfo : BuffSource {
    Shared<const BuffData> Buff;
};

using HeldBuff = Shared<const BuffInfo>;

/// One held skill. The agents of a party share the record.
struct SkillInfo {
    int Id = 0;
    int CharacterId = 0;
    int EquipmentId = 0;
    bool IsVeyraSkill = false;
    /// False when its buffs were refused, or pushed out by stronger ones.
    bool IsValidBuff = false;
};

/// One of the player's abilities, with the effect of its level.
struct AbilityInfo {
    int Id = 0;
    MasterData::Spec Spec;
};

} // namespace Quor
