/*
 * Picks one gacha from the stored reply in a single pass, keeping the best fit so far.
 */
#include "rules/gacha_offers.h"

#include "persistence/stores/reply_stores.h"

namespace Quor::GachaOffers {

Shared<Models::Gacha> GetGachaData(int category, std::optional<int> eventId) {
    Shared<Models::Gacha> foremost;
    for (const Shared<Models::Gacha>& gacha : GetDataStore<GachaResultDataStore>()->PlayGachaResponse()->Gachas) {
        const bool fits = gacha->Category == category && (!eventId || gacha->EventManagementId == eventId);
        // The comparison is strict, so of two with equal priority the one listed earlier stays.
        if (fits && (!foremost || gacha->SortPriority > foremost->SortPriority)) {
            foremost = gacha;
        }
    }
    return foremost;
}

} // namespace Quor::GachaOffers
