/*
 * Computes the HP and attack of agents, their equipment and other characters from master rows and
 * growth tables. An agent's stat grows by grade, takes the buff bonus, then grows by battle level;
 * worn equipment is summed over the slots and gets its own bonus on the sum, and the totals add
 * the two parts. HP and attack share the same helpers, which receive a function that picks the
 * right columns. Growth goes through one function that either scales or adds, so rounding and
 * saturation are the same wherever it is used. Nothing is stored between calls.
 */
#include "base/numeric.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/tables.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/character.h"
#include "protocol/models/inventory.h"
#include "protocol/models/user_data.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/veyras.h"
#include "protocol/schema/weapons.h"
#include "rules/agents/character_utility.h"
#include "rules/buff_utility.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor::CharacterUtility {
namespace {

using LocalAppConst::EquipmentType;

// Lets stats be shown for an agent that the player does not own yet.
constexpr int FirstGrade = 1;

// The totals visit only these slots, so a new equipment type adds nothing to them until it is
// listed here.
constexpr EquipmentType AllSlots[] = {
    EquipmentType::Weapon,   EquipmentType::Protector, EquipmentType::Ring,    EquipmentType::Familiar,
    EquipmentType::Bracelet, EquipmentType::Necklace,  EquipmentType::Special,
};

/// One stat of a character, and the growth groups that raise it.
struct StatCurve {
    int Base = 0;
    // The two growth fields hold growth group ids, not amounts; a grade or level picks the row
    // within the group.
    int GradeGrowth = 0;
    int LevelGrowth = 0;
};

StatCurve HpOf(const MasterData::Character& character) {
    return {character.BaseHp(), character.HpGradeGrowth(), character.HpLevelGrowth()};
}

StatCurve AttackOf(const MasterData::Character& character) {
    return {character.BaseAttack(), character.AttackGradeGrowth(), character.AttackLevelGrowth()};
}

// Without a row for that level the value comes back unchanged, which is how a level of 0 can leave
// growth out.
int Grow(int value, int growthGroupId, int level) {
    return CalcGrowth(value, MasterUtility::GetGrowth(growthGroupId, level));
}

// 1000 per mille keeps the value. 250 at 1150 gives 287.5, which rounds up to 288.
int ScaleUp(int value, double perMille) {
    return CeilToInt(perMille / LocalAppConst::ThousandthRate * value);
}

// `Grow` can't tell a missing row from one that changes nothing, so callers test for the row first
// when a missing grade must give 0.
bool HasGrade(const StatCurve& stat, int grade) {
    return MasterUtility::GetGrowth(stat.GradeGrowth, grade).IsValid();
}

int AgentStatAtGrade(const StatCurve& stat, int grade, bool isRage) {
    return BuffUtility::CalcVeyraBonusStatus(Grow(stat.Base, stat.GradeGrowth, grade), isRage);
}

int AgentStat(int veyraId, StatCurve (*statOf)(const MasterData::Character&), int level, bool isRage) {
    const StatCurve stat = statOf(MasterUtility::GetCharacter(MasterUtility::GetVeyra(veyraId).CharacterId()));
    const auto owned = GetUserVeyra(veyraId);
    const int grade = owned ? WrapToInt(owned->Grade) : FirstGrade;
    // The order of steps affects the result, because each may round: the bonus applies to the stat
    // after grade growth, and level growth works on the boosted value.
    return HasGrade(stat, grade) ? Grow(AgentStatAtGrade(stat, grade, isRage), stat.LevelGrowth, level) : 0;
}

// Both grades include the buff bonus, so the gain matches the change in the displayed stat outside
// battle. Level growth and rage are left out.
int GradeUpGain(int veyraId, StatCurve (*statOf)(const MasterData::Character&)) {
    const auto owned = GetUserVeyra(veyraId);
    if (!owned) {
        return 0;
    }
    const StatCurve stat = statOf(MasterUtility::GetCharacter(WrapToInt(owned->CharacterId)));
    const int grade = WrapToInt(owned->Grade);
    // At the last grade there is no next row, and `Grow` would return the bare base value. A base
    // of 100 grown to 180 would then show a loss of 80 before bonuses, instead of 0.
    if (!HasGrade(stat, grade) || !HasGrade(stat, grade + 1)) {
        return 0;
    }
    return AgentStatAtGrade(stat, grade + 1, false) - AgentStatAtGrade(stat, grade, false);
}

int SumOverSlot(int veyraId, EquipmentType type, int (*statOf)(const Shared<Server::Models::UserEquipment>&)) {
    int sum = 0;
    for (const auto& piece : GetUserEquipmentList(veyraId, type)) {
        sum += statOf(piece);
    }
    return sum;
}

// A signature piece takes the expert bonus whatever its category; only other pieces are judged by
// category.
std::string_view WeaponBonusKey(int veyraId, int equipmentId, bool isOwnCategory) {
    if (IsSpecialEquipment(veyraId, equipmentId)) {
        return "expert_weapon_bonus";
    }
    return isOwnCategory ? "weapon_bonus" : "weapon_bonus_negative";
}

} // namespace

int CalcGrowth(int baseValue, const MasterData::Growth& growth) {
    if (!growth.IsValid()) {
        return baseValue;
    }
    switch (growth.Type()) {
    case LocalAppConst::GrowthType::Coefficient:
        return ScaleUp(baseValue, growth.Value());
    case LocalAppConst::GrowthType::Add:
        // The sum is made in 64 bits and then saturated, so a large addition stops at the range of
        // `int` instead of overflowing.
        return SaturateToInt(std::int64_t{baseValue} + growth.Value());
    }
    return baseValue;
}

int CalcSpecialWeapon(int weaponAttack, double bonus) {
    return ScaleUp(weaponAttack, bonus);
}

int GetEquipGrowthStatus(int status, int growthGroupId, int level) {
    // A piece without the stat and without a growth group gives 0. A status of 0 with a group
    // still grows, so an additive row can give a piece a stat it lacks at first.
    return status < 1 && growthGroupId < 1 ? 0 : Grow(status, growthGroupId, level);
}

int GetUserVeyraHp(int veyraId, int level) {
    return AgentStat(veyraId, HpOf, level, false);
}

int GetUserVeyraAttack(int veyraId, int level, bool isRage) {
    return AgentStat(veyraId, AttackOf, level, isRage);
}

int GetUserVeyraTotalHp(int veyraId, int level) {
    return GetUserVeyraHp(veyraId, level) + GetUserVeyraAllEquipHp(veyraId);
}

int GetUserVeyraTotalAttack(int veyraId, WeaponTakeType takeType, int level, bool isRage) {
    return GetUserVeyraAttack(veyraId, level, isRage) + GetUserVeyraAllEquipAttack(veyraId, takeType);
}

int GetUserVeyraGradeUpHp(int veyraId) {
    return GradeUpGain(veyraId, HpOf);
}

int GetUserVeyraGradeUpAttack(int veyraId) {
    return GradeUpGain(veyraId, AttackOf);
}

int GetUserVeyraEquipHp(int veyraId, EquipmentType type) {
    return SumOverSlot(veyraId, type, GetEquipHpByUserEquipment);
}

int GetUserVeyraEquipAttack(int veyraId, EquipmentType type, WeaponTakeType takeType) {
    // Weapons take another path because their attack also depends on which of the two weapons is
    // used and on the agent's category.
    if (type == EquipmentType::Weapon) {
        return GetUserVeyraEquipWeaponAttack(veyraId, takeType);
    }
    return SumOverSlot(veyraId, type, GetEquipAttackByUserEquipment);
}

// Unlike `GetEquipment`, this does not fall back to the starting weapon, so an empty slot gives 0.
int GetUserVeyraEquipWeaponAttack(int veyraId, WeaponTakeType takeType) {
    const auto worn = GetUserEquipment(veyraId, EquipmentType::Weapon);
    if (!worn) {
        return 0;
    }
    const int category = MasterUtility::GetVeyra(veyraId).SpecialWeaponCategory();
    const auto attack = [&](bool isLong) {
        return GetWeaponAttackByEquipmentId(WrapToInt(worn->EquipmentId), isLong, WrapToInt(worn->Level), category,
                                            veyraId);
    };
    switch (takeType) {
    case WeaponTakeType::Short:
        return attack(false);
    case WeaponTakeType::Long:
        return attack(true);
    case WeaponTakeType::Higher:
        // Both sides are compared after their bonus or penalty, so the weapon with the lower raw
        // attack can win.
        return std::max(attack(false), attack(true));
    }
    return 0;
}

int GetUserVeyraAllEquipHp(int veyraId) {
    int sum = 0;
    for (const EquipmentType slot : AllSlots) {
        sum += GetUserVeyraEquipHp(veyraId, slot);
    }
    // The bonus is applied once to the whole sum. Applying it to each slot could round several
    // times and change the total.
    return BuffUtility::CalcEquipBonusStatus(sum);
}

int GetUserVeyraAllEquipAttack(int veyraId, WeaponTakeType takeType) {
    int sum = 0;
    for (const EquipmentType slot : AllSlots) {
        sum += GetUserVeyraEquipAttack(veyraId, slot, takeType);
    }
    return BuffUtility::CalcEquipBonusStatus(sum);
}

int GetWeaponAttackByEquipmentId(int equipmentId, bool isLong, int level, int specialWeaponCategory, int veyraId) {
    const MasterData::Weapon weapon = MasterUtility::GetWeaponByEquipmentId(equipmentId, isLong);
    if (!weapon.IsValid()) {
        return 0;
    }
    // The weapon's own attack and the attack of the piece that carries it are added before the
    // bonus, so the bonus scales both. With 80 and 20, a bonus of 1500 per mille gives 150.
    const int attack =
        Grow(weapon.Attack(), weapon.AttackLevelGrowth(), level) + GetEquipAttackByEquipmentId(equipmentId, level);
    if (specialWeaponCategory < 0) {
        return attack;
    }
    const bool isOwnCategory = specialWeaponCategory == weapon.WeaponCategory();
    const int bonus = MasterUtility::GetConstInt(WeaponBonusKey(veyraId, equipmentId, isOwnCategory));
    // The constant is a per mille rate of the full attack, not an extra on top, so a penalty is a
    // value below 1000. A value of 0 or less leaves the attack as it is instead of wiping it out.
    return bonus > 0 ? CalcSpecialWeapon(attack, bonus) : attack;
}

int GetEquipAttackByEquipmentId(int equipmentId, int level) {
    const MasterData::Equipment equipment = MasterUtility::GetEquipment(equipmentId);
    return GetEquipGrowthStatus(equipment.Atk(), equipment.AtkGrowth(), level);
}

int GetEquipHpByEquipmentId(int equipmentId, int level) {
    const MasterData::Equipment equipment = MasterUtility::GetEquipment(equipmentId);
    return GetEquipGrowthStatus(equipment.Hp(), equipment.HpGrowth(), level);
}

int GetEquipAttackByUserEquipment(const Shared<Server::Models::UserEquipment>& piece) {
    return piece ? GetEquipAttackByEquipmentId(WrapToInt(piece->EquipmentId), WrapToInt(piece->Level)) : 0;
}

int GetEquipHpByUserEquipment(const Shared<Server::Models::UserEquipment>& piece) {
    return piece ? GetEquipHpByEquipmentId(WrapToInt(piece->EquipmentId), WrapToInt(piece->Level)) : 0;
}

bool IsSpecialEquipment(int veyraId, int equipmentId) {
    const auto ids = MasterUtility::GetDelimitedIntList(MasterUtility::GetVeyra(veyraId).SpecialEquipmentIds());
    return std::ranges::find(ids, equipmentId) != ids.end();
}

// Here an empty slot does use the starting weapon, through `GetEquipment`, and the speed is that
// of the piece's long weapon.
float GetEquipmentSpeed(int veyraId) {
    const MasterData::Equipment equipment = GetEquipment(veyraId, EquipmentType::Weapon);
    // Storing the result in an `int` drops the fraction before it becomes a float: 12500 gives 12,
    // not 12.5.
    const int wholeUnits =
        MasterUtility::GetWeapon(equipment.LongWeaponId()).AmmoSpeed() / LocalAppConst::ThousandthRate;
    return static_cast<float>(wholeUnits);
}

// Uses grade growth alone, without the buff bonus and level growth that agents get.
int GetCharacterHp(const MasterData::Character& character, int grade) {
    return Grow(character.BaseHp(), character.HpGradeGrowth(), grade);
}

// Only the character's own attack grows with the grade; the weapon's attack is added flat.
int GetCharacterWeaponAttack(const MasterData::Character& character, const MasterData::Weapon& weapon, int grade) {
    return Grow(character.BaseAttack(), character.AttackGradeGrowth(), grade) + weapon.Attack();
}

} // namespace Quor::CharacterUtility
