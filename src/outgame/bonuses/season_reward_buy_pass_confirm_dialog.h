#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "engine/ui/controls/button.h"

#include <string>

namespace Quor {

struct SeasonRewardBuyPassConfirmDialogParameter : DialogParameterBase {
    enum class PassCategory { Season, TutorialADSkipPass, FirstADSkipPass, ADSkipPass };

    /// In yen; 0 is free.
    int Price = 0;
    std::string SeasonRewardRemaining;
    PassCategory Category = PassCategory::Season;
    std::string Banner;
};

/// Asks before the season pass or an advertisement pass is bought.
// TODO(outgame/bonuses): the price, banner and selling points, and the template. For now it holds only its buttons.
class SeasonRewardBuyPassConfirmDialogView final
    : public QuorDialogViewBase<SeasonRewardBuyPassConfirmDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/bonuses/buy_pass_confirm_dialog";

    Stream<> OnClickBuyButton() const { return _buyButton->OnClick(); }

private:
    Ref<Button> _buyButton;
    FIELDS(_buyButton)
};

} // namespace Quor
