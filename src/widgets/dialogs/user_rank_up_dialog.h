#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class RewardItemView;
class Text;

/// Celebrates a new level: its parts pop in one by one, and then a tap closes it.
class UserRankUpDialogView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/shell/user_rank_up_dialog";

    /// Until the first tap after the presentation.
    Task<> WaitForDismissal();

private:
    void SetParameters(Shared<Parameter> param) override;

    void InitActive();
    void CreateRewardItem();
    Task<> PlayProduction();
    Task<> RankUpObjectProduction(Ref<Node> obj);

    Ref<Button> _screenButton;
    Ref<Text> _titleText;
    Ref<Node> _userRankObjectRoot;
    Ref<Text> _userRankText;
    Ref<Node> _getRewardItemTitleRoot;
    Ref<Node> _rewardItemObjectRoot;
    Ref<RewardItemView> _rewardItemObject;
    Ref<Node> _effectRoot;
    Ref<Node> _tapText;
    float _scaleFactor = 1.5F;
    float _productionTime = 0.3F;
    FIELDS(_screenButton, _titleText, _userRankObjectRoot, _userRankText, _getRewardItemTitleRoot,
           _rewardItemObjectRoot, _rewardItemObject, _effectRoot, _tapText, _scaleFactor, _productionTime)

    std::vector<Ref<Node>> _rewardItemList;
    Task<> _production;
};

/// Says that the highest level has been reached.
class UserLevelLimitDialogView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/shell/user_level_limit_dialog";
};

// Both return at once unless the latest user record changed the level.

namespace UserRankUpDialog {
Task<> ShowUserRankUpDialog();
}

namespace UserLevelLimitDialog {
Task<> ShowUserLevelLimitDialog(bool isLevelLimit);
}

} // namespace Quor
