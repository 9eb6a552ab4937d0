/*
 * Works out the price less campaigns for a label and keeps the full price, so that
 * HasDiscountEnded can tell later that the discount shown is gone.
 */
#include "widgets/level_up/shown_gold_price.h"

#include "engine/ui/graphics/text.h"
#include "framework/extensions/string_extensions.h"
#include "persistence/stores/user_data_store.h"
#include "rules/text/text_manager.h"

namespace Quor {

void ShownGoldPrice::Show(int fullPrice, Text& text, Node& campaignBadge) {
    // Stored first, since Price() reads it below.
    _fullPrice = fullPrice;
    _isCampaignGold = Price() < fullPrice;
    campaignBadge.SetActive(_isCampaignGold);

    const std::string amount = TextManager::Format("require_count_format", Price());
    const bool isShort = GetDataStore<UserDataStore>()->AllGold.Value() < Price();
    text.SetText(isShort ? StringExtension::Red(amount) : amount);
}

} // namespace Quor
