/*
 * Stores replies for later screens, holding the objects handed in instead of copies. Changes made
 * here therefore reach everyone who shares a reply or list. Gacha data comes in steps: a draw
 * replaces the whole reply, after which lists that it lacks can be filled in from elsewhere.
 */
#include "persistence/stores/reply_stores.h"

#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/record_lists.h"

namespace Quor {

void DailyPackListDataStore::Set(Shared<Models::GetDailyPackListResponse> reply) {
    if (reply) {
        _reply = std::move(reply);
        IsSetData = true;
    }
}

// Writes into the held reply, so a screen that fetched it earlier sees the new packs without
// asking again. This works before the first reply too, as an empty one is held from the start.
void DailyPackListDataStore::Modify(const Shared<Models::PurchaseDailyPackResponse>& purchase) {
    if (!purchase) {
        return;
    }
    _reply->SpecialShopPacks = purchase->SpecialShopPacks;
    _reply->DailyShopPacks = purchase->DailyShopPacks;
    _reply->WeeklyShopPacks = purchase->WeeklyShopPacks;
    _reply->UserShopPacks = purchase->UserShopPacks;
    IsSetData = true;
}

void CampaignListDataStore::Set(Shared<Models::GetCampaignListResponse> reply) {
    if (reply) {
        _reply = std::move(reply);
        // The term is tested once, when the reply arrives. A campaign that starts or ends later
        // changes `List` only with the next reply. One that lacks either time is left out.
        const ServerDateTime clock = ServerClock();
        List = _reply->CampaignList.Where([&](const Shared<Models::Campaign>& campaign) {
            return campaign->StartAt && campaign->EndAt && clock.IsInTerm(*campaign->StartAt, *campaign->EndAt);
        });
    }
}

void GachaResultDataStore::Set(Shared<Models::PlayGachaResponse> reply) {
    if (!reply) {
        return;
    }
    _reply = std::move(reply);
    if (!_reply->UserBoxGachaItems.empty()) {
        UserBoxGachaItem = _reply->UserBoxGachaItems;
    }
}

// The test is for null, not for emptiness: an empty list that came with the draw is kept. A later
// `Set` brings a new reply, whose null lists need filling again.
void GachaResultDataStore::InitUserGachaData(RecordList<Models::UserGacha> userGachas,
                                             RecordList<Models::Gacha> gachas) {
    if (!_reply->UserGachas) {
        _reply->UserGachas = std::move(userGachas);
    }
    if (!_reply->Gachas) {
        _reply->Gachas = std::move(gachas);
    }
}

// Overwrites both lists whatever they held, unlike `InitUserGachaData`. Box items are optional;
// when given, the reply and `UserBoxGachaItem` share one list.
void GachaResultDataStore::UpdateUserGachaData(RecordList<Models::UserGacha> userGachas,
                                               RecordList<Models::Gacha> gachas,
                                               RecordList<Models::UserBoxGachaItem> boxItems) {
    _reply->UserGachas = std::move(userGachas);
    _reply->Gachas = std::move(gachas);
    if (!boxItems.empty()) {
        _reply->UserBoxGachaItems = boxItems;
        UserBoxGachaItem = boxItems;
    }
}

void ExtAccountDataStore::Set(SharedList<int> authTypes) {
    if (authTypes) {
        AuthTypeList = std::move(authTypes);
    }
}

// The former list is emptied for its other holders as well, unless the same list is given again.
void LoginBonusDataStore::Set(RecordList<Models::ItemObject> items) {
    if (items) {
        RecordLists::Adopt(LoginBonusItemList, std::move(items));
    }
}

void TimeBonusDataStore::Set(RecordList<Models::ItemObject> items) {
    if (items) {
        RecordLists::Adopt(TimeBonusItemList, std::move(items));
    }
}

void UserSeasonDataStore::Set(Shared<Models::UserSeason> season) {
    if (season) {
        UserSeason = std::move(season);
    }
}

// Only lets go of the former list, so its other holders keep their rewards.
void UserSeasonDataStore::Set(RecordList<Models::UserSeasonReward> rewards) {
    if (rewards) {
        List = std::move(rewards);
    }
}

// Replaces the reward with the same `SeasonRewardId` or appends it, in the list that the overload
// above took over.
void UserSeasonDataStore::Set(const Shared<Models::UserSeasonReward>& reward) {
    if (reward) {
        RecordLists::Upsert(List, reward, &Models::UserSeasonReward::SeasonRewardId);
    }
}

bool UserSeasonDataStore::IsPurchaseBattlePass() const {
    return UserSeason && UserSeason->BattlePassId != 0;
}

} // namespace Quor
