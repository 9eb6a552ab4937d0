/*
 * Asks the player to confirm a paid play and shows what it costs. SetParameters sorts the pay item
 * into one of three cases, crystals, another item that is affordable, or a shortage, and
 * SetActiveUseCrystalCount turns that case into visible rows and buttons. OnAnswer reports the
 * player's reply as a bool.
 */
#include "outgame/gacha/gacha_buy_confirm_dialog.h"

#include "app/controls/item_rows.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"

namespace Quor {

REGISTER_COMPONENT(GachaBuyConfirmDialogView);

Stream<bool> GachaBuyConfirmDialogView::OnAnswer() const {
    return YesOrNo(_buyButton->OnClick());
}

void GachaBuyConfirmDialogView::SetParameters(Shared<GachaBuyConfirmDialogParameter> param) {
    _buyDetailText->SetText(param->DialogText);
    if (Utility::IsCurrencyCrystal(param->payItemId)) {
        ShowCrystalUse(*_useFreeCrystalContent, *_usePremiumCrystalContent, param->payCount,
                       Utility::IsPaidCrystal(param->payItemId));
        SetActiveUseCrystalCount(ViewContentType::UseCrystal);
    } else if (Utility::CanItemBuy(param->payItemId, param->payCount)) {
        const int held = Utility::GetItemCount(param->payItemId);
        // Shows the count before and after: holding 50 with a payCount of 30 gives 50 and 20.
        // CanItemBuy was checked first.
        _useFreeCrystalContent->SetData(param->payItemId, held, held - param->payCount);
        SetActiveUseCrystalCount(ViewContentType::UseItem);
    } else {
        SetActiveUseCrystalCount(ViewContentType::ShortageOfItems);
    }
}

void GachaBuyConfirmDialogView::SetActiveUseCrystalCount(ViewContentType type) {
    // A shortage swaps the buy and cancel pair for the dismiss button, so the two sets never show
    // together.
    const bool isShort = type == ViewContentType::ShortageOfItems;
    _usePremiumCrystalContent->GetNode()->SetActive(type == ViewContentType::UseCrystal);
    _useFreeCrystalContent->GetNode()->SetActive(!isShort);
    _confirmMessageText->GetNode()->SetActive(isShort);
    _buyButton->GetNode()->SetActive(!isShort);
    _cancelButton->GetNode()->SetActive(!isShort);
    _dismissButton->GetNode()->SetActive(isShort);
}

} // namespace Quor
