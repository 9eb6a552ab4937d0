#pragma once

#include "app/dialogs/quor_dialog_view.h"

#include <functional>
#include <string>

namespace Quor {

class Button;
class Image;
class Text;

struct SeasonRewardBuyPassConfirmDialogParameter : DialogParameterBase {
    enum class PassCategory { Season, TutorialADSkipPass, FirstADSkipPass, ADSkipPass };

    /// In yen; 0 is free.
    int Price = 0;
    std::string SeasonRewardRemaining;
    PassCategory Category = PassCategory::Season;
    std::string Banner;
};

/// Asks before the season pass or an advertisement pass is bought.
class SeasonRewardBuyPassConfirmDialogView final
    : public QuorDialogViewBase<SeasonRewardBuyPassConfirmDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/bonuses/buy_pass_confirm_dialog";

    /// Runs `purchase` at each click of the buy button until one succeeds. False when the player gives up instead, and
    /// only then does it close.
    Task<bool> Sell(std::function<Task<bool>()> purchase);

private:
    void SetParameters(Shared<Parameter> param) override;
    void ShowSellingPoints(Parameter::PassCategory category);

    Ref<Text> _titleText;
    Ref<Text> _priceText;
    Ref<Text> _seasonRewardRemainingText;
    /// Each stands in a row of its own.
    std::vector<Ref<Text>> _messageTextList;
    Ref<Button> _buyButton;
    Ref<Node> _remainingArea;
    Ref<Image> _banner;
    FIELDS(_titleText, _priceText, _seasonRewardRemainingText, _messageTextList, _buyButton, _remainingArea, _banner)
};

} // namespace Quor
