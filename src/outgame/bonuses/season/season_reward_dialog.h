#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "outgame/bonuses/season/season_reward_content.h"

namespace Quor {

/// Each call is true on success, and has updated the stores by then.
struct SeasonRewardDialogParameter : DialogParameterBase {
    std::function<Task<bool>()> PurchaseBattlePassButton;
    SeasonReceiveCall RequestReceiveSeasonBonus;
    std::function<Task<bool>()> RequestUnlockSeasonStep;
};

/// The season's ladder. A border below the last step reached sells the next one.
class SeasonRewardDialogView final : public QuorDialogViewBase<SeasonRewardDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/bonuses/season_reward_dialog";

    /// Whether any reward is still to be taken.
    bool IsRefreshBadge() const;

    /// The player has left for the crystal shop.
    Subject<> OnMoveShop;

private:
    void Initialize() override;
    void SetParameters(Shared<Parameter> param) override;
    Task<> OnOpen() override;
    void OnHide() override { _contentList.clear(); }

    void CreateSeasonRewardContent();
    void RefreshSeasonReward();
    void ShowStanding();
    void SetBorder();
    void SetScrollPosition();
    void OnReceiveSeasonBonus();
    Task<> PurchaseBattlePass();
    Task<> ShowUnlockSeasonStepDialog();

    Ref<SeasonRewardContentView> _origin;
    Ref<Node> _seasonRewardParent;
    Ref<RectTransform> _borderArea;
    Ref<Text> _borderItemCountText;
    Ref<Button> _stepButton;
    Ref<Button> _purchaseBattlePassButton;
    Ref<Text> _seasonRewardRemainingText;
    Ref<Text> _seasonRewardAchieveText;
    Ref<Text> _seasonDefeatEnemyCountText;
    Ref<Image> _seasonDefatEnemyGauge;
    Ref<Node> _alreadyBuyBattlePassObject;
    Ref<ScrollView> _scrollRect;
    FIELDS(_origin, _seasonRewardParent, _borderArea, _borderItemCountText, _stepButton, _purchaseBattlePassButton,
           _seasonRewardRemainingText, _seasonRewardAchieveText, _seasonDefeatEnemyCountText, _seasonDefatEnemyGauge,
           _alreadyBuyBattlePassObject, _scrollRect)

    std::vector<Ref<SeasonRewardContentView>> _contentList;
};

} // namespace Quor
