/*
 * Writes the price of a pass, taken from a season or from a shop pack through its price tier, and
 * passes on clicks of the buy button.
 */
#include "outgame/bonuses/season_pass_item_view.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/shops.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/schema/seasons.h"
#include "protocol/schema/tiers.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(SeasonPassItemView);

void SeasonPassItemView::SetSeason(const MasterData::Season& season) {
    _priceText->SetText(TextManager::FormatFixed("￥{0}", MasterUtility::GetTier(season.PassPrice()).Japanese()));
}

void SeasonPassItemView::SetShopPack(const Models::ShopPack& shopPack) {
    const MasterData::Tier tier = MasterUtility::GetTier(shopPack.TierId);
    // A pack whose `TierId` leads to no valid tier gets the text for a free pass, and `Japanese`
    // is not read from it.
    _priceText->SetText(tier.IsValid() ? TextManager::FormatFixed("￥{0}", tier.Japanese())
                                       : TextManager::Get("free_skip_pass_price"));
}

Stream<> SeasonPassItemView::OnClickBuyButton() const {
    return _buyButton->OnClick();
}

} // namespace Quor
