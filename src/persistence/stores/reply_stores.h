#pragma once

#include "persistence/stores/data_store.h"
#include "protocol/models/app.h"
#include "protocol/models/gacha.h"
#include "protocol/models/home.h"
#include "protocol/models/season.h"
#include "protocol/models/shop.h"

// Each of these stores keeps the latest reply of one request for screens that open later. All ignore null.

namespace Quor {

/// Holds a reply itself, not a copy; an empty one until the first arrives.
template <class Reply>
class ReplyDataStore : public DataStoreBase {
public:
    void Set(Shared<Reply> reply) {
        if (reply) {
            _reply = std::move(reply);
        }
    }

protected:
    Shared<Reply> _reply = MakeShared<Reply>();
};

/// The shops, their packs and the player's purchases.
class ShopListDataStore final : public ReplyDataStore<Models::GetShopListResponse> {
public:
    Shared<Models::GetShopListResponse> GetShopListResponse() const { return _reply; }
};

/// How far the player has got in each story line.
class ScenarioDataStore final : public ReplyDataStore<Models::GetScenarioListResponse> {
public:
    Shared<Models::GetScenarioListResponse> GetScenarioListResponse() const { return _reply; }
};

/// The text of the maintenance notice.
class MaintenanceDataStore final : public ReplyDataStore<Models::GetMaintenanceTextResponse> {
public:
    Shared<Models::GetMaintenanceTextResponse> GetMaintenanceTextResponse() const { return _reply; }
};

/// What the gold pack about to be bought would give.
class EarnGoldInfoDataStore final : public ReplyDataStore<Models::GetEarnGoldInfoResponse> {
public:
    Shared<Models::GetEarnGoldInfoResponse> GetShopListResponse() const { return _reply; }
};

/// The special, daily and weekly packs.
class DailyPackListDataStore final : public ReplyDataStore<Models::GetDailyPackListResponse> {
public:
    void Set(Shared<Models::GetDailyPackListResponse> reply);
    void Modify(const Shared<Models::PurchaseDailyPackResponse>& purchase);
    Shared<Models::GetDailyPackListResponse> GetDailyPackListResponse() const { return _reply; }

    bool IsSetData = true;
};

/// The running campaigns.
class CampaignListDataStore final : public ReplyDataStore<Models::GetCampaignListResponse> {
public:
    void Set(Shared<Models::GetCampaignListResponse> reply);
    Shared<Models::GetCampaignListResponse> GetCampaignListResponse() const { return _reply; }

    RecordList<Models::Campaign> List = EmptyList;
};

/// The gacha offers, the player's state on each, and the latest draw.
class GachaResultDataStore final : public ReplyDataStore<Models::PlayGachaResponse> {
public:
    void Set(Shared<Models::PlayGachaResponse> reply);
    /// Fills only the lists that are still null.
    void InitUserGachaData(RecordList<Models::UserGacha> userGachas, RecordList<Models::Gacha> gachas);
    void UpdateUserGachaData(RecordList<Models::UserGacha> userGachas, RecordList<Models::Gacha> gachas,
                             RecordList<Models::UserBoxGachaItem> boxItems = nullptr);
    Shared<Models::PlayGachaResponse> PlayGachaResponse() const { return _reply; }

    /// Outlasts the replies that say nothing of boxes.
    RecordList<Models::UserBoxGachaItem> UserBoxGachaItem = EmptyList;
};

/// The sign-in providers linked to the account.
class ExtAccountDataStore final : public DataStoreBase {
public:
    void Set(SharedList<int> authTypes);

    SharedList<int> AuthTypeList = EmptyList;
};

/// What the latest login bonus gave.
class LoginBonusDataStore final : public DataStoreBase {
public:
    void Set(RecordList<Models::ItemObject> items);

    RecordList<Models::ItemObject> LoginBonusItemList = EmptyList;
};

/// What the latest time bonus gave.
class TimeBonusDataStore final : public DataStoreBase {
public:
    void Set(RecordList<Models::ItemObject> items);

    RecordList<Models::ItemObject> TimeBonusItemList = EmptyList;
};

/// The player's standing in the season, and which of its rewards were taken.
class UserSeasonDataStore final : public DataStoreBase {
public:
    void Set(Shared<Models::UserSeason> season);
    void Set(RecordList<Models::UserSeasonReward> rewards);
    void Set(const Shared<Models::UserSeasonReward>& reward);
    bool IsPurchaseBattlePass() const;

    Shared<Models::UserSeason> UserSeason;
    RecordList<Models::UserSeasonReward> List = EmptyList;
};

} // namespace Quor
