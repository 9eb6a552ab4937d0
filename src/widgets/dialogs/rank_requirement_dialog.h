/*
 * Declares the rank dialog and its parameter. The opener supplies a chapter; SetParameters looks
 * up its clear rank record, fills the four time texts and calls CreateItemIcon for each reward.
 */
#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/schema/chapters.h"

#include <vector>

namespace Quor {

class BalloonTipView;
class ItemIconView;
class Text;

struct RankRequirementDialogParameter : DialogParameterBase {
    // Only its ClearRankInfoId is used, to find the times and rewards.
    MasterData::Chapter Chapter;
};

/// Lists the clear times that earn each rank in a chapter, and the rewards of rank S.
class RankRequirementDialogView final : public QuorDialogViewBase<RankRequirementDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/rank_requirement_dialog";

    Stream<> OnClickCloseButton() const { return OnClickClose(); }

private:
    void SetParameters(Shared<RankRequirementDialogParameter> param) override;
    void CreateItemIcon(int itemId);

    Ref<Text> _clearRankSTimeCountText;
    Ref<Text> _clearRankATimeCountText;
    Ref<Text> _clearRankBTimeCountText;
    Ref<Text> _clearRankCTimeCountText;
    Ref<Node> _clearRankSItemArea;
    // The pattern for the reward icons: it is cloned into _clearRankSItemArea, and the clones are
    // what get shown.
    Ref<ItemIconView> _itemIcon;
    // One balloon serves all the icons and is moved to the one pressed.
    Ref<BalloonTipView> _balloonTip;
    FIELDS(_clearRankSTimeCountText, _clearRankATimeCountText, _clearRankBTimeCountText, _clearRankCTimeCountText,
           _clearRankSItemArea, _itemIcon, _balloonTip)
};

} // namespace Quor
