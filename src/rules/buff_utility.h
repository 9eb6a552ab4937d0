#pragma once

#include "masterdata/buff_data.h"
#include "protocol/schema/buff_effect_id.h"

#include <optional>
#include <string_view>
#include <vector>

namespace Quor {

/// A debuff that a shot may inflict.
struct DebuffParam {
    Shared<const BuffData> Buff;
    int ThousandthRate = 0;
};

/// Reads and applies the values of buffs and specs.
namespace BuffUtility {

/// The numbers in a spec's effect column.
namespace SpecEffectId {
constexpr int BattleBuff = 101;
constexpr int InitSkillSelect = 102;
constexpr int EquipBonus = 104;
constexpr int VeyraBonus = 105;
} // namespace SpecEffectId

/// True for "1" only.
bool GetBoolValue(std::string_view valueText);
/// 0 for anything but one number.
int GetIntValue(std::string_view valueText);
/// The value grown to a level. Level 1 is never scaled.
int GetIntValue(int value, int growthGroupId, int level);
std::vector<int> GetBuffIdList(std::string_view valueText);
/// The yaws, ascending, that a mask of 24 binary digits marks; its leftmost is 0 degrees. Nothing for any other text.
std::optional<std::vector<int>> GetDirectionAngles(std::string_view valueText);
constexpr int DirectionStepDeg = 15;
bool IsBattleBuff(int specEffectId);
bool IsEnableMelee(const Shared<const BuffData>& buff);

/// Rounds away from the base value: up for a rate above 1 or with `isFixCeiling`, else down. Never negative.
int GetBuffedValue(int value, float buffRate, bool isFixCeiling);
float GetBuffedValue(float value, float buffRate);
/// The damage of one tick of burning or poison.
int CalcDebuffEffectDamage(int value, float damageRate);

/// What the player's abilities make of the summed stat of an agent's equipment, and of the agent's own.
int CalcEquipBonusStatus(int statusValue);
int CalcVeyraBonusStatus(int statusValue, bool isRage);
/// The rate that rage mode adds to an agent's own attack.
float GetRageBuff();

} // namespace BuffUtility
} // namespace Quor
