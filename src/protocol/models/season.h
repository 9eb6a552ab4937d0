#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/inventory.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// A season's term and the price of its pass.
struct Season : ApiModel {
    int Id = 0;
    int Number = 0;
    std::optional<DateTime> StartAt;
    std::optional<DateTime> EndAt;
    int PassPrice = 0;
    std::optional<DateTime> PassPurchaseStartAt;
    std::optional<DateTime> PassPurchaseEndAt;
    RECORD(Id, Number, StartAt, EndAt, PassPrice, PassPurchaseStartAt, PassPurchaseEndAt)
};

/// The player's step, points and pass in the running season.
struct UserSeason : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t SeasonId = 0;
    std::int64_t Level = 0;
    std::optional<std::int64_t> DefeatEnemyCount;
    std::int64_t BattlePassId = 0; ///< Zero without the pass.
    int IsEndReward = 0;
    RECORD(Id, UserId, SeasonId, Level, DefeatEnemyCount, BattlePassId, IsEndReward)
};

/// Which rewards of a season step have been claimed.
struct UserSeasonReward : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t SeasonRewardId = 0;
    std::int64_t SeasonId = 0;
    std::optional<int> ReceiveState; ///< None, or 0 free, 1 pass, 2 both.
    RECORD(Id, UserId, SeasonRewardId, SeasonId, ReceiveState)
};

/// The reply of /season/get_user_season_info.
struct GetUserSeasonInfoResponse : ApiModel {
    Shared<Models::UserSeason> UserSeason;
    SharedList<Shared<UserSeasonReward>> UserSeasonRewards;
    RECORD(UserSeason, UserSeasonRewards)
};

/// Sent to /season/receive_season_bonus.
struct ReceiveSeasonBonusRequest : ApiModel {
    int SeasonRewardId = 0;
    int ReceiveTarget = 0; ///< 0 free, 1 pass.
    RECORD(SeasonRewardId, ReceiveTarget)
};

/// The reply of /season/receive_season_bonus.
struct ReceiveSeasonBonusResponse : ApiModel {
    Shared<Models::UserSeasonReward> UserSeasonReward;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    int IsOverStackLimit = 0;
    RECORD(UserSeasonReward, User, UserItems, UserEquipments, IsOverStackLimit)

    bool IsUsable() const { return AllPresent(User); }
};

/// The reply of /season/unlock_season_step.
struct UnlockSeasonStepResponse : ApiModel {
    Shared<Models::UserSeason> UserSeason;
    Shared<Models::User> User;
    RECORD(UserSeason, User)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /season/purchase_battle_pass.
struct PurchaseBattlePassRequest : ApiModel {
    NullableText Receipt;
    NullableText Signature;
    NullableText Currency;
    float CurrencyPrice = 0;
    RECORD(Receipt, Signature, Currency, CurrencyPrice)
};

/// The reply of /season/purchase_battle_pass.
struct PurchaseBattlePassResponse : ApiModel {
    SharedList<Shared<PurchaseState>> PurchaseStates;
    Shared<Models::User> User;
    Shared<Models::Season> Season;
    Shared<Models::UserSeason> UserSeason;
    std::optional<int> MonthlyPurchased;
    SharedList<Shared<UserPurchaseBonusCampaign>> UserPurchaseBonusCampaigns;
    RECORD(PurchaseStates, User, Season, UserSeason, MonthlyPurchased, UserPurchaseBonusCampaigns)

    bool IsUsable() const { return AllPresent(User); }
};

} // namespace Quor::Server::Models
