/*
 * Fills the confirmation dialog from one pack: title, contents, and a row each for premium and
 * free gold. It then decides how the pack is paid: a pack with a price icon shows its price, and
 * one without shows the words for an advertisement instead. The gold amounts are read from a
 * stored reply, so nothing is fetched here.
 */
#include "outgame/shop/shop_buy_confirm_dialog.h"

#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/items.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(ShopBuyConfirmDialogView);

namespace {

constexpr const char* FreeGoldIcon = "IconItem/com_icon_coin";
constexpr const char* PremiumGoldIcon = FreeGoldIcon;
constexpr const char* FreeGoldTextKey = "item_name_free_gold";
constexpr const char* PremiumGoldTextKey = "item_name_premium_gold";

} // namespace

void ShopBuyConfirmDialogView::SetParameters(Shared<ShopBuyConfirmDialogParameter> param) {
    const Models::ShopPack& pack = *param->ShopPack;
    _titleText->SetText(TextManager::Get("gold_buy_title"));
    ShowPack(pack);
    const auto earnings = GetDataStore<EarnGoldInfoDataStore>()->GetShopListResponse();
    AddContent(PremiumGoldIcon, PremiumGoldTextKey, earnings->PremiumGold);
    AddContent(FreeGoldIcon, FreeGoldTextKey, earnings->FreeGold);

    const std::string priceIcon = MasterUtility::GetItem(pack.PaymentItemId1).PurchaseIcon();
    // The empty icon alone marks an advertisement pack here; the pack's tier and advertisement
    // count are not read.
    IsShowAD = priceIcon.empty();
    _buyDetailText->SetText(TextManager::Get(IsShowAD ? "gold_ad_buy_text" : "gold_buy_text"));
    if (IsShowAD) {
        ShowAdvertisement();
    } else {
        _adIcon->SetActive(false);
        ShowPrice(priceIcon, ShopCatalogue::CurrencyPriceText(pack));
    }
}

void ShopBuyConfirmDialogView::ShowAdvertisement() {
    const bool isSkipAd = GetDataStore<UserDataStore>()->IsSkipAd();
    // A player who skips advertisements gets other words and no icon, yet IsShowAD stays true.
    _adIcon->SetActive(!isSkipAd);
    ShowPrice({}, TextManager::Get(isSkipAd ? "skip_ad_text" : "advertising_video_text"));
}

} // namespace Quor
