/*
 * Spreads one home reply over separate properties, so that each badge can be watched by itself,
 * and takes over the lists that come with it. The campaigns go through their own setter, which
 * also announces whether a bonus is left.
 */
#include "persistence/stores/home_data_store.h"

#include "persistence/stores/record_lists.h"
#include "protocol/local_app_const.h"

namespace Quor {

using LocalAppConst::On;

void HomeDataStore::Set(const Shared<Models::GetHomeInfoResponse>& reply) {
    // A null reply throws before any badge changes.
    const Models::GetHomeInfoResponse& home = *Required(reply);
    SetIsBadgeSeasonBonus(home.BadgeSeasonBonus == On);
    SetIsBadgeDailyPack(home.BadgeDailyPack == On);
    SetIsBadgeAchievement(home.BadgeAchievement == On);
    SetIsBadgeLoginBonus(home.BadgeLoginBonus == On);
    SetIsBadgeMail(home.BadgeMail == On);
    SetIsBadgeManga(home.BadgeManga == On);
    SetIsBadgeChapterBonus(home.BadgeChapterBonus == On);
    RecordLists::Adopt(OfferwallNewsIds, home.OfferwallNewsIds);
    RecordLists::Adopt(OfferwallMailIds, home.OfferwallMailIds);
    // Passed on as a number, since it tells more than on from off.
    SetIsBadgeTimeBonus(home.BadgeTimeBonus);
    RecordLists::Adopt(ItemPresentCountInfos, home.ItemPresentCountInfos);
    RecordLists::Adopt(UserItemPresentCountInfos, home.UserItemPresentCounts);
    SetUserPurchaseCampaign(home.UserPurchaseBonusCampaigns);
}

void HomeDataStore::SetUserPurchaseCampaign(RecordList<Models::UserPurchaseBonusCampaign> campaigns) {
    // Stored before the signal, so a subscriber that reads the list finds the new one. One
    // campaign without its bonus taken is enough to send true; an empty list sends false.
    UserPurchaseBonusCampaign = campaigns;
    IsPurchaseBonusCampaign.Send(campaigns.Any([](const auto& campaign) { return campaign->IsGetBonus != On; }));
}

} // namespace Quor
