#include "outgame/shop/pack_display.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/schema/items.h"
#include "protocol/schema/shop_items.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

using LocalAppConst::ItemId;

/// For a pass that is still running, since the buyer may have forgotten it. Otherwise empty.
std::string AdSkipTimeLeft(const Models::ShopPack& pack) {
    const auto user = GetDataStore<UserDataStore>();
    const auto lines = MasterUtility::GetShopItemList(pack.ShopItemGroupKey);
    const auto pass = std::ranges::find(lines, ItemId::AdSkipPass, &MasterData::ShopItem::ItemId);
    if (pass == lines.end() || !user->IsSkipAd()) {
        return "";
    }
    const TimeSpan left = user->AdSkipTime.Value()->ToLocalTime() - ServerClock().Now();
    return TextManager::Format("ad_pass_running_text", DateTimeUtility::GetRemainingTextForTime(left, false),
                               pass->ItemQuantity() * MasterUtility::GetItem(ItemId::AdSkipPass).Value1());
}

} // namespace

void ShowIcon(Ref<Image> image, const std::string& iconName) {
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

std::string DescriptionOf(const Models::ShopPack& pack) {
    if (const std::string timeLeft = AdSkipTimeLeft(pack); !timeLeft.empty()) {
        return timeLeft;
    }
    return pack.Description.Text().empty() ? "" : TextManager::Get(pack.Description);
}

std::string BuyFinishMessage(const Models::ShopPack& pack) {
    return TextManager::Format("resoucepack_shop_buy_finish_text", TextManager::Get(pack.Name));
}

std::string CrystalFinishMessage(const Models::ShopPack& pack) {
    const int quantity = MasterUtility::GetShopItemFirst(pack.ShopItemGroupKey).ItemQuantity();
    const char* key = pack.TagValue1 > 0 ? "crystal_shop_buy_finish_bonus_text" : "crystal_shop_buy_finish_text";
    return TextManager::Format(key, quantity, pack.TagValue1);
}

} // namespace Quor
