/*
 * Fills one confirmation dialog for several kinds of pass and runs the purchase from it. The
 * category set in the parameter decides the title, the remaining time area and the list of selling
 * points, while `Sell` loops over clicks and purchase attempts.
 */
#include "outgame/bonuses/season_reward_buy_pass_confirm_dialog.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

using PassCategory = SeasonRewardBuyPassConfirmDialogParameter::PassCategory;

/// Interface texts whose keys are numbered from 1.
struct SellingPoints {
    const char* KeyFormat;
    int Count;
};

SellingPoints SellingPointsOf(PassCategory category) {
    switch (category) {
    case PassCategory::Season:
        return {"SeasonRewardPassDetailText{0}", 5};
    case PassCategory::TutorialADSkipPass:
        return {"SkipPassTrialDialogMessage{0}", 4};
    case PassCategory::FirstADSkipPass:
        return {"SkipPassDialogSaleMessage{0}", 6};
    // `ADSkipPass` lands here. It shares its keys with the first sale but stops after message 4,
    // so messages 5 and 6 appear only for `FirstADSkipPass`.
    default:
        return {"SkipPassDialogSaleMessage{0}", 4};
    }
}

} // namespace

REGISTER_COMPONENT(SeasonRewardBuyPassConfirmDialogView);

Task<bool> SeasonRewardBuyPassConfirmDialogView::Sell(std::function<Task<bool>()> purchase) {
    while (co_await YesOrNo(_buyButton->OnClick())) {
        // A failed purchase goes back to waiting for a click with the dialog still open. After a
        // success it is also still open, so closing it is up to the caller.
        if (co_await purchase()) {
            co_return true;
        }
    }
    co_await Close();
    co_return false;
}

void SeasonRewardBuyPassConfirmDialogView::SetParameters(Shared<Parameter> param) {
    const bool isSeason = param->Category == PassCategory::Season;
    _titleText->SetText(isSeason ? TextManager::GetUiText("BuyBattlePassText")
                                 : TextManager::Get("skip_pass_dialog_title"));
    _priceText->SetText(param->Price != 0 ? TextManager::FormatFixed("￥{0}", param->Price)
                                          : TextManager::Get("free_skip_pass_price"));
    _remainingArea->SetActive(isSeason);
    _seasonRewardRemainingText->SetText(param->SeasonRewardRemaining);
    GameManager::BgLoader().GetBackgroundByResourceImages(_banner, param->Banner);
    ShowSellingPoints(param->Category);
}

void SeasonRewardBuyPassConfirmDialogView::ShowSellingPoints(PassCategory category) {
    const SellingPoints points = SellingPointsOf(category);
    // Walks the text rows and not the points, so spare rows are switched off. With 5 points and 6
    // rows, number 6 fails the test, and its parent is hidden along with the text.
    for (int number = 1; const Ref<Text>& line : _messageTextList) {
        const bool isUsed = number <= points.Count;
        line->GetNode()->Parent()->SetActive(isUsed);
        line->SetText(isUsed ? TextManager::GetUiText(Format(points.KeyFormat, number)) : "");
        ++number;
    }
}

} // namespace Quor
