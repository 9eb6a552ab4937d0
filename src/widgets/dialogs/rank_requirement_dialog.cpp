/*
 * Fills the rank dialog from the chapter's clear rank record: one line of text for each of the
 * four ranks, then an icon for each reward. Ranks S, A and B show their own limits, while C is
 * worded around B's. Pressing an icon opens the shared balloon with that item's description.
 */
#include "widgets/dialogs/rank_requirement_dialog.h"

#include "engine/ui/graphics/text.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/resources.h"
#include "masterdata/queries/tables.h"
#include "protocol/schema/clear_rank_infos.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(RankRequirementDialogView);

namespace {

/// From an icon's middle to the balloon's tail.
constexpr float BalloonOffset = 56;

// Turns a limit into two numbers for the format, or into the no-time text twice if the record is
// missing. If ConversionTime is 60, a limit of 95 seconds splits into 1 and 35.
std::string ConditionText(const MasterData::ClearRankInfo& info, std::string_view formatKey, int milliseconds) {
    if (!info.IsValid()) {
        const std::string none = TextManager::Get("clear_rank_common_notime_text");
        return TextManager::Format(formatKey, none, none);
    }
    const int seconds = ThousandthRate(milliseconds);
    return TextManager::Format(formatKey, ToText(seconds / LocalAppConst::ConversionTime, LocalAppConst::ClearTimeLen),
                               ToText(seconds % LocalAppConst::ConversionTime, LocalAppConst::ClearTimeLen));
}

} // namespace

void RankRequirementDialogView::SetParameters(Shared<RankRequirementDialogParameter> param) {
    constexpr std::string_view WithinTime = "clear_rank_condition_format";
    const MasterData::ClearRankInfo info = MasterUtility::GetClearRankInfo(param->Chapter.ClearRankInfoId());
    _clearRankSTimeCountText->SetText(ConditionText(info, WithinTime, info.ConditionsS()));
    _clearRankATimeCountText->SetText(ConditionText(info, WithinTime, info.ConditionsA()));
    _clearRankBTimeCountText->SetText(ConditionText(info, WithinTime, info.ConditionsB()));
    // C has no limit of its own: it takes B's time with a different format.
    _clearRankCTimeCountText->SetText(ConditionText(info, "clear_rank_c_condition_format", info.ConditionsB()));

    const auto rewards = MasterUtility::GetDelimitedIntList(info.RewardItemIcons());
    for (const int itemId : rewards) {
        CreateItemIcon(itemId);
    }
    // Without rewards the whole area is hidden, so no empty frame is left.
    _clearRankSItemArea->SetActive(!rewards.empty());
}

void RankRequirementDialogView::CreateItemIcon(int itemId) {
    const Ref<ItemIconView> icon = CloneWhileOpen(_itemIcon, _clearRankSItemArea);
    icon->RefreshIcon(itemId, 0, 0, {}, false);
    icon->OnClickItemIconButton().Subscribe(this, [this, icon, itemId] {
        // The position is read at the press, not when the icon is made, so the balloon follows
        // wherever the layout has put the icon by then.
        _balloonTip->SetMoucePointerShow(ItemExtensions::GetDescription(itemId), icon->GetNode()->Position(),
                                         BalloonOffset);
    });
    icon->GetNode()->SetActive(true);
}

} // namespace Quor
