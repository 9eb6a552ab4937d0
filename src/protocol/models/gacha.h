#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/inventory.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// A gacha on offer. The weights are the server's business.
struct Gacha : ApiModel {
    int Id = 0;
    int SortPriority = 0;
    int ConditionChapterId = 0;
    NullableText ProvideList;
    int BannerId = 0;
    NullableText Name;
    NullableText Description;
    int BackyardId = 0;
    int AchievementCategory = 0;
    int Category = 0;
    int LimitTerm = 0;
    int ItemSetsGroupId = 0;
    int DischargeQuantity = 0;
    int AdsenseTimes = 0;
    int AdsenseInterval = 0; ///< Hours.
    int TierId = 0;
    int PayItemId1 = 0;
    int PayItemNum1 = 0;
    int PayItemId2 = 0;
    int PayItemNum2 = 0;
    int RarityWeightR1 = 0;
    int RarityWeightR2 = 0;
    int RarityWeightR3 = 0;
    int RarityWeightR4 = 0;
    int RarityWeightR5 = 0;
    int RarityWeightVeyra = 0;
    int PlayLimit = 0;
    int ChargeShopId = 0;
    std::optional<DateTime> StartAt;
    std::optional<DateTime> EndAt;
    int EventManagementId = 0;
    int BonusDischargeQuantity = 0;
    int BonusRarityWeightR1 = 0;
    int BonusRarityWeightR2 = 0;
    int BonusRarityWeightR3 = 0;
    int BonusRarityWeightR4 = 0;
    int BonusRarityWeightR5 = 0;
    int BonusRarityWeightVeyra = 0;
    int PickupItem1 = 0;
    int PickupItem2 = 0;
    int PickupItem3 = 0;
    int NameResourceImageId = 0;
    int GachaboxResourceImageId = 0;
    int IsAddAttribute = 0;
    RECORD(Id, SortPriority, ConditionChapterId, ProvideList, BannerId, Name, Description, BackyardId,
           AchievementCategory, Category, LimitTerm, ItemSetsGroupId, DischargeQuantity, AdsenseTimes, AdsenseInterval,
           TierId, PayItemId1, PayItemNum1, PayItemId2, PayItemNum2, RarityWeightR1, RarityWeightR2, RarityWeightR3,
           RarityWeightR4, RarityWeightR5, RarityWeightVeyra, PlayLimit, ChargeShopId, StartAt, EndAt,
           EventManagementId, BonusDischargeQuantity, BonusRarityWeightR1, BonusRarityWeightR2, BonusRarityWeightR3,
           BonusRarityWeightR4, BonusRarityWeightR5, BonusRarityWeightVeyra, PickupItem1, PickupItem2, PickupItem3,
           NameResourceImageId, GachaboxResourceImageId, IsAddAttribute)
};

/// The player's plays of one gacha.
struct UserGacha : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t GachaId = 0;
    std::optional<DateTime> AdRecoveredAt;
    std::int64_t ResetPlayCount = 0;
    std::int64_t TotalPlayCount = 0;
    std::optional<DateTime> LastPlayAt;
    std::int64_t Number = 0; ///< The current box of a box gacha.
    RECORD(Id, UserId, GachaId, AdRecoveredAt, ResetPlayCount, TotalPlayCount, LastPlayAt, Number)
};

/// How much of one prize has been drawn from a box.
struct UserBoxGachaItem : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t BoxGachaItemSetId = 0;
    std::int64_t GachaId = 0;
    std::int64_t Count = 0;
    RECORD(Id, UserId, BoxGachaItemSetId, GachaId, Count)
};

/// Sent to /gacha/play_gacha.
struct PlayGachaRequest : ApiModel {
    int GachaId = 0;
    int Count = 0;
    NullableText Receipt;
    NullableText Signature;
    NullableText Currency;
    std::optional<float> CurrencyPrice;
    std::optional<int> IsUseAd;
    std::optional<int> IsSkipAd;
    RECORD(GachaId, Count, Receipt, Signature, Currency, CurrencyPrice, IsUseAd, IsSkipAd)
};

/// The reply of /gacha/play_gacha.
struct PlayGachaResponse : ApiModel {
    SharedList<Shared<PurchaseState>> PurchaseStates;
    SharedList<Shared<ItemObject>> GachaItems;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    SharedList<Shared<Gacha>> Gachas;
    SharedList<Shared<UserGacha>> UserGachas;
    SharedList<Shared<UserBoxGachaItem>> UserBoxGachaItems;
    std::optional<int> MonthlyPurchased;
    int IsOverStackLimit = 0;
    SharedList<Shared<UserPurchaseBonusCampaign>> UserPurchaseBonusCampaigns;
    RECORD(PurchaseStates, GachaItems, User, UserItems, UserEquipments, Gachas, UserGachas, UserBoxGachaItems,
           MonthlyPurchased, IsOverStackLimit, UserPurchaseBonusCampaigns)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /gacha/unlock_next_box_gacha.
struct UnlockNextBoxGachaRequest : ApiModel {
    int GachaId = 0;
    RECORD(GachaId)
};

/// The reply of /gacha/unlock_next_box_gacha.
struct UnlockNextBoxGachaResponse : ApiModel {
    SharedList<Shared<Gacha>> Gachas;
    SharedList<Shared<UserGacha>> UserGachas;
    RECORD(Gachas, UserGachas)
};

} // namespace Quor::Server::Models
