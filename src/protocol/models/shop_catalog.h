#pragma once

#include "protocol/models/api_model.h"

namespace Quor::Server::Models {

/// A section of the shop screens.
struct Shop : ApiModel {
    int Id = 0;
    NullableText Name;
    int BannerId = 0;
    int Priority = 0;
    int Type = 0;
    std::optional<DateTime> StartAt;
    std::optional<DateTime> EndAt;
    int EventManagementId = 0;
    int TargetType = 0;
    NullableText TargetValue;
    RECORD(Id, Name, BannerId, Priority, Type, StartAt, EndAt, EventManagementId, TargetType, TargetValue)
};

/// Something a shop sells, for money, items or an advertisement.
struct ShopPack : ApiModel {
    int Id = 0;
    int ShopId = 0;
    int TagValue1 = 0;
    int TagValue2 = 0;
    int TagValue3 = 0;
    NullableText Name;
    NullableText Description;
    int ShopItemGroupKey = 0;
    int PurchaseLimit = 0; ///< Zero for no limit.
    int LimitCycle = 0;
    int BackyardId = 0;
    int AdsenseTimes = 0;
    int AdsenseInterval = 0; ///< Hours.
    int PaymentItemId1 = 0;
    int PaymentItemQuantity1 = 0;
    int PaymentItemId2 = 0;
    int PaymentItemQuantity2 = 0;
    int PaymentItemId3 = 0;
    int PaymentItemQuantity3 = 0;
    int TierId = 0; ///< Above zero when sold for money.
    int SortPriority = 0;
    NullableText IconImage;
    std::optional<DateTime> StartAt;
    std::optional<DateTime> EndAt;
    int EventManagementId = 0;
    NullableText ResourceImage;
    NullableText NameResourceImage;
    RECORD(Id, ShopId, TagValue1, TagValue2, TagValue3, Name, Description, ShopItemGroupKey, PurchaseLimit, LimitCycle,
           BackyardId, AdsenseTimes, AdsenseInterval, PaymentItemId1, PaymentItemQuantity1, PaymentItemId2,
           PaymentItemQuantity2, PaymentItemId3, PaymentItemQuantity3, TierId, SortPriority, IconImage, StartAt, EndAt,
           EventManagementId, ResourceImage, NameResourceImage)
};

/// How often the player has bought a pack.
struct UserShopPack : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t ShopPackId = 0;
    std::optional<DateTime> AdRecoveredAt;
    std::int64_t ResetPurchaseCount = 0;
    std::int64_t TotalPurchaseCount = 0;
    std::optional<DateTime> LastPurchaseAt;
    RECORD(Id, UserId, ShopPackId, AdRecoveredAt, ResetPurchaseCount, TotalPurchaseCount, LastPurchaseAt)
};

/// What the server made of one store transaction.
struct PurchaseState : ApiModel {
    NullableText Id;
    int State = 0;
    RECORD(Id, State)
};

/// Whether a purchase bonus has been claimed.
struct UserPurchaseBonusCampaign : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    int PurchaseBonusCampaignId = 0;
    int IsGetBonus = 0;
    RECORD(Id, UserId, PurchaseBonusCampaignId, IsGetBonus)
};

} // namespace Quor::Server::Models
