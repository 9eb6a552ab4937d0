/*
 * Turns the text columns of buff and spec rows into numbers, flags and angles, and applies rates
 * to stats and damage. Bonus rates are read in thousandths, become a float, and are added to 1
 * before GetBuffedValue multiplies by them. Integer results are multiplied as Decimal and rounded
 * once, at the end, by a rule that depends on the caller.
 */
#include "rules/buff_utility.h"

#include "base/decimal.h"
#include "base/numeric.h"
#include "base/text.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/tables.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/specs.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/player_holdings.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor::BuffUtility {
namespace {

/// 0 when the player owns no ability with the effect.
float OwnedAbilityRate(int specEffectId) {
    return ThousandthRateToFloat(GetIntValue(MasterUtility::GetSpecOfUserAbilityBySpecEffectId(specEffectId).ValueA()));
}

// Expects a product that is already rounded, since the callers take its ceiling or floor first. A
// negative one ends at 0.
int ToAmount(const Decimal& whole) {
    return std::max(SaturateToInt(whole.ToLong()), 0);
}

} // namespace

bool GetBoolValue(std::string_view valueText) {
    return valueText == "1";
}

int GetIntValue(std::string_view valueText) {
    return TryParseInt(valueText).value_or(0);
}

int GetIntValue(int value, int growthGroupId, int level) {
    // A level of 1 or less returns before the growth lookup, so the group id plays no part there.
    return level > 1 ? CharacterUtility::CalcGrowth(value, MasterUtility::GetGrowth(growthGroupId, level)) : value;
}

std::vector<int> GetBuffIdList(std::string_view valueText) {
    return MasterUtility::GetDelimitedIntList(valueText);
}

std::optional<std::vector<int>> GetDirectionAngles(std::string_view valueText) {
    constexpr int DirectionCount = 360 / DirectionStepDeg;
    if (valueText.empty() || valueText.find_first_not_of("01") != std::string_view::npos) {
        return std::nullopt;
    }
    std::vector<int> angles;
    // Aligns the mask to the right, as if zeros stood in front: "11" starts at direction 22 and
    // gives 330 and 345. A mask longer than 24 starts below 0, and its surplus leading digits are
    // passed over.
    int direction = DirectionCount - static_cast<int>(valueText.size());
    for (const char digit : valueText) {
        if (digit == '1' && direction >= 0) {
            angles.push_back(direction * DirectionStepDeg);
        }
        ++direction;
    }
    return angles;
}

bool IsBattleBuff(int specEffectId) {
    return specEffectId == SpecEffectId::BattleBuff;
}

bool IsEnableMelee(const Shared<const BuffData>& buff) {
    return buff && buff->CloseAttack == LocalAppConst::On;
}

int GetBuffedValue(int value, float buffRate, bool isFixCeiling) {
    // Without this, a rate that is a hair above 1 could lift the value by one through the ceiling.
    if (Approximately(buffRate, 1)) {
        return value;
    }
    const Decimal product = Decimal(value) * Decimal(buffRate);
    // 15 at a rate of 1.1 is 16.5 and gives 17. At 0.9 it is 13.5 and gives 13, or 14 with
    // isFixCeiling.
    return ToAmount(buffRate >= 1 || isFixCeiling ? product.Ceiling() : product.Floor());
}

float GetBuffedValue(float value, float buffRate) {
    return Approximately(buffRate, 1) ? value : std::max(value * buffRate, 0.0F);
}

int CalcDebuffEffectDamage(int value, float damageRate) {
    // Rounding up makes any positive product cost at least 1: 30 at a rate of 0.01 is 0.3 and
    // gives 1.
    return ToAmount((Decimal(value) * Decimal(damageRate)).Ceiling());
}

int CalcEquipBonusStatus(int statusValue) {
    return GetBuffedValue(statusValue, 1 + OwnedAbilityRate(SpecEffectId::EquipBonus), false);
}

int CalcVeyraBonusStatus(int statusValue, bool isRage) {
    // The two gains are summed, not compounded: 0.1 and 0.2 make a rate of 1.3, not 1.32.
    const float bonus = OwnedAbilityRate(SpecEffectId::VeyraBonus) + (isRage ? GetRageBuff() : 0);
    return GetBuffedValue(statusValue, 1 + bonus, false);
}

float GetRageBuff() {
    const Shared<const BuffData> buff = MasterUtility::GetRageBuff();
    return buff ? ThousandthRateToFloat(BuffValues::RageModeAttack(*buff).OwnGain()) : 0;
}

} // namespace Quor::BuffUtility
