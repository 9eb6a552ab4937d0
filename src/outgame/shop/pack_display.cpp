/*
 * Fills in small pieces that several pack views have in common: an icon, the caption of an
 * advertisement button, and the texts shown after a purchase. The functions keep no state of their
 * own.
 */
#include "outgame/shop/pack_display.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/shops.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/schema/shop_items.h"
#include "rules/text/text_manager.h"

namespace Quor {

void ShowIcon(Ref<Image> image, const std::string& iconName) {
    // The node is switched both ways, so a reused tile that was hidden for one pack comes back for
    // the next.
    image->GetNode()->SetActive(!iconName.empty());
    if (!iconName.empty()) {
        GameManager::IconLoader().LoadItemIcon(image, iconName);
    }
}

void ShowAdCaption(Ref<Node> adIcon, Ref<Text> adText, std::string caption) {
    const bool isSkipAd = GetDataStore<UserDataStore>()->IsSkipAd();
    adIcon->SetActive(!isSkipAd);
    adText->SetText(isSkipAd ? TextManager::Get("skip_ad_text") : std::move(caption));
}

std::string BuyFinishMessage(const Models::ShopPack& pack) {
    return TextManager::Format("resoucepack_shop_buy_finish_text", TextManager::Get(pack.Name));
}

std::string CrystalFinishMessage(const Models::ShopPack& pack) {
    const int quantity = MasterUtility::GetShopItemFirst(pack.ShopItemGroupKey).ItemQuantity();
    // A quantity of 100 with a TagValue1 of 20 takes the bonus text. With a TagValue1 of 0 it
    // takes the plain one, which is still passed both numbers.
    const char* key = pack.TagValue1 > 0 ? "crystal_shop_buy_finish_bonus_text" : "crystal_shop_buy_finish_text";
    return TextManager::Format(key, quantity, pack.TagValue1);
}

} // namespace Quor
