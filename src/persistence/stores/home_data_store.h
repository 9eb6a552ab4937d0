#pragma once

#include "engine/reactive/stream.h"
#include "persistence/stores/data_store.h"
#include "protocol/models/home.h"

namespace Quor {

/// The badges on the home screen's buttons, and the lists that arrive with them.
class HomeDataStore final : public DataStoreBase {
public:
    void Set(const Shared<Models::GetHomeInfoResponse>& reply);
    void SetUserPurchaseCampaign(RecordList<Models::UserPurchaseBonusCampaign> campaigns);

    void SetIsBadgeSeasonBonus(bool isShown) { IsBadgeSeasonBonus.Set(isShown); }
    void SetIsBadgeDailyPack(bool isShown) { IsBadgeDailyPack.Set(isShown); }
    void SetIsBadgeAchievement(bool isShown) { IsBadgeAchievement.Set(isShown); }
    void SetIsBadgeLoginBonus(bool isShown) { IsBadgeLoginBonus.Set(isShown); }
    void SetIsBadgeMail(bool isShown) { IsBadgeMail.Set(isShown); }
    void SetIsBadgeManga(bool isShown) { IsBadgeManga.Set(isShown); }
    void SetIsBadgeChapterBonus(bool isShown) { IsBadgeChapterBonus.Set(isShown); }
    void SetIsBadgeTimeBonus(int kind) { IsBadgeTimeBonus.Set(kind); }

    Property<bool> IsBadgeSeasonBonus;
    Property<bool> IsBadgeDailyPack;
    Property<bool> IsBadgeAchievement;
    Property<bool> IsBadgeLoginBonus;
    Property<bool> IsBadgeMail;
    Property<bool> IsBadgeManga;
    Property<bool> IsBadgeChapterBonus;
    /// 0 when nothing is ready, 1 for the free bonus, 2 for the one behind an advertisement.
    Property<int> IsBadgeTimeBonus;

    SharedList<int> OfferwallNewsIds = EmptyList;
    SharedList<int> OfferwallMailIds = EmptyList;
    RecordList<Models::ItemPresentCountInfo> ItemPresentCountInfos = EmptyList;
    RecordList<Models::UserItemPresentCount> UserItemPresentCountInfos = EmptyList;
    RecordList<Models::UserPurchaseBonusCampaign> UserPurchaseBonusCampaign = EmptyList;

    /// Says with each reply whether a purchase bonus is still to be had.
    Subject<bool> IsPurchaseBonusCampaign;
};

} // namespace Quor
