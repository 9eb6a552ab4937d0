/*
 * Turns master rows into the texts that the player reads: the rows hold text keys, which are
 * resolved through `TextManager`. Most of the work goes into buff descriptions. `GetBuffText`
 * collects the seven values of a buff and passes the text through `ReplaceBuffValueText` once for
 * each value that is set; that method works out the number for the level and the gain of the next,
 * and `DescribeValue` words them. The remaining functions are direct lookups.
 */
#include "rules/queries/texts.h"

#include "base/format.h"
#include "base/numeric.h"
#include "base/text.h"
#include "framework/utility/utility.h"
#include "masterdata/buff_data.h"
#include "masterdata/queries/items.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/ability_specs.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/items.h"
#include "protocol/schema/specs.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"
#include "rules/text/text_manager.h"

namespace Quor::MasterUtility {

using namespace MasterData;

namespace {

/// One of the values that a buff's description can show.
struct Placeholder {
    // The token as it stands in the description, braces included.
    std::string_view Key;
    // Refers to a string inside the `BuffData`, so a placeholder must not outlive the buff. It
    // serves only to tell whether the value is set; the number shown comes from `Value`.
    const std::string& Text;
    int Value;
    int GrowthGroupId;
    int TextType;
};

/// The value, followed by what the next level adds if it adds anything.
std::string DescribeValue(int value, int increase, int textType) {
    // A text type that is not handled here gives an empty string, so its token disappears from the
    // description.
    switch (static_cast<LocalAppConst::BuffTextType>(textType)) {
    case LocalAppConst::BuffTextType::Direct:
        return Format(TextManager::Get(increase == 0 ? "buff_value_direct" : "buff_value_direct_lvup"), value,
                      increase);
    case LocalAppConst::BuffTextType::Percentage:
        // Values are in thousandths, so 150 stands for 15 percent.
        return Format(TextManager::Get(increase == 0 ? "buff_value_percentage" : "buff_value_percentage_lvup"),
                      Utility::GetPerMillePercentageText(value), Utility::GetPerMillePercentageText(increase));
    }
    return {};
}

} // namespace

std::string GetAbilitySpecDesctiption(int abilityId, int level) {
    // Ability and level pick the spec row, its spec id picks the spec, and the spec holds the text
    // key.
    return TextManager::Get(GetSpec(GetAbilitySpec(abilityId, level).SpecId()).Description());
}

std::string GetBuffText(int buffId, int level, bool isLevelLimit) {
    const Shared<const BuffData> buff = GetBuff(buffId);
    if (!buff) {
        return {};
    }
    // The shared pointer above keeps the buff alive while these entries refer to its strings.
    const Placeholder placeholders[] = {
        {"{a}", buff->ValueA, buff->ValueAInt, buff->ValueAGrowthGroupId, buff->ValueATextType},
        {"{b}", buff->ValueB, buff->ValueBInt, buff->ValueBGrowthGroupId, buff->ValueBTextType},
        {"{c}", buff->ValueC, buff->ValueCInt, buff->ValueCGrowthGroupId, buff->ValueCTextType},
        {"{d}", buff->ValueD, buff->ValueDInt, buff->ValueDGrowthGroupId, buff->ValueDTextType},
        {"{e}", buff->ValueE, buff->ValueEInt, buff->ValueEGrowthGroupId, buff->ValueETextType},
        {"{f}", buff->ValueF, buff->ValueFInt, buff->ValueFGrowthGroupId, buff->ValueFTextType},
        {"{g}", buff->ValueG, buff->ValueGInt, buff->ValueGGrowthGroupId, buff->ValueGTextType},
    };
    std::string text = TextManager::Get(buff->Description);
    for (const Placeholder& each : placeholders) {
        // An unset value is skipped, so a token for it would stay in the text as written.
        if (!each.Text.empty()) {
            // Each pass works on the result of the one before, so the replacements add up in
            // `text`.
            text = ReplaceBuffValueText(level, isLevelLimit, text, each.Value, each.GrowthGroupId, each.TextType,
                                        each.Key);
        }
    }
    return text;
}

std::string ReplaceBuffValueText(int level, bool isLevelLimit, const std::string& buffText, int value,
                                 int growthGroupId, int textType, std::string_view replaceKey) {
    // Without the token there is nothing to show, and the growth lookups are spared.
    if (!Contains(buffText, replaceKey)) {
        return buffText;
    }
    const int current = CharacterUtility::CalcGrowth(value, GetGrowth(growthGroupId, level));
    // At the level limit the next value is set equal to the current one. The increase is then 0,
    // which selects the wording without a gain.
    const int next = isLevelLimit ? current : CharacterUtility::CalcGrowth(value, GetGrowth(growthGroupId, level + 1));
    // If growth gives 100 at this level and 120 at the next, the text shows 100 with a gain of 20.
    // The subtraction wraps because signed overflow is undefined in C++.
    return Replace(buffText, replaceKey, DescribeValue(current, WrappingSubtract(next, current), textType));
}

std::string GetAttributeText(LocalAppConst::AttributeType type) {
    switch (type) {
    case LocalAppConst::AttributeType::Normal:
        return TextManager::GetUiText("AttributeNormalText");
    case LocalAppConst::AttributeType::Tree:
        return TextManager::GetUiText("AttributeTreeText");
    case LocalAppConst::AttributeType::Fire:
        return TextManager::GetUiText("AttributeFireText");
    case LocalAppConst::AttributeType::Soil:
        return TextManager::GetUiText("AttributeSoilText");
    case LocalAppConst::AttributeType::Gold:
        return TextManager::GetUiText("AttributeGoldText");
    case LocalAppConst::AttributeType::Water:
        return TextManager::GetUiText("AttributeWaterText");
    // An attribute without a text of its own gives an empty string.
    default:
        return {};
    }
}

} // namespace Quor::MasterUtility

namespace Quor {

std::string ItemExtensions::GetDescription(int itemId) {
    return TextManager::Get(MasterUtility::GetItem(itemId).Description());
}

std::string ChapterExtensions::GetChapterName(const MasterData::Chapter& chapter) {
    // The name column holds a text key, so it is resolved before it goes into the format.
    return Format("{0}.{1}", chapter.Number(), TextManager::Get(chapter.Name()));
}

std::string VeyraExtensions::GetName(const MasterData::Veyra& veyra) {
    return TextManager::Get(veyra.Name());
}

std::string VeyraExtensions::GetProfile(const MasterData::Veyra& veyra) {
    return TextManager::Get(veyra.Profile());
}

} // namespace Quor
