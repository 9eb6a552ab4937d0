/*
 * Fills the parts of a purchase confirmation that its subclasses share. ShowPack, AddContent and
 * ShowPrice can each be called on their own, and Answer reports the player's choice without buying
 * anything.
 */
#include "outgame/shop/buy_confirm_dialog_base.h"

#include "app/controls/item_rows.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "outgame/shop/pack_display.h"
#include "protocol/models/shop_catalog.h"
#include "rules/text/text_manager.h"

namespace Quor {

BuyConfirmDialogBase::BuyConfirmDialogBase() = default;

Stream<bool> BuyConfirmDialogBase::Answer() const {
    return YesOrNo(_buyButton->OnClick());
}

void BuyConfirmDialogBase::ShowPack(const Models::ShopPack& pack) {
    ShowIcon(_buyItemImage, pack.IconImage);
    const bool isCrystal = Utility::IsCurrencyCrystal(pack.PaymentItemId1);
    _useCrystalRoot->SetActive(isCrystal);
    // For a pack paid in another way the crystal section is hidden and its counts are left as they
    // were. Only the first payment item is looked at.
    if (isCrystal) {
        ShowCrystalUse(*_useFreeCrystalContent, *_usePremiumCrystalContent, pack.PaymentItemQuantity1,
                       Utility::IsPaidCrystal(pack.PaymentItemId1));
    }
}

void BuyConfirmDialogBase::AddContent(const std::string& icon, const std::string& nameKey, int count, bool isVeyra) {
    // Adds one row per call and removes none, so a caller makes one call for each item in the
    // pack.
    CloneWhileOpen(_itemOrigin, _itemRoot)
        ->Initialize(icon, TextManager::Get(nameKey), TextManager::Format("item_count_format", count), isVeyra);
}

void BuyConfirmDialogBase::ShowPrice(const std::string& icon, std::string text) {
    ShowIcon(_consumeItemImage, icon);
    _priceText->SetText(std::move(text));
}

} // namespace Quor
