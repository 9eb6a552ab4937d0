/*
 * Defines the bodies of the /shop messages as plain records: requests name a pack, a present or a
 * store receipt by value, and replies bring catalogue and account rows whose types come from the
 * included model headers. Rows refer to each other by id rather than by nesting. Each RECORD line
 * names its struct's fields in the order of declaration, so a new field belongs in both places.
 * The replies that carry a User also define IsUsable, which looks at User alone; the other parts
 * may be absent from a usable reply.
 */
#pragma once

#include "protocol/models/api_model.h"
#include "protocol/models/character.h"
#include "protocol/models/gacha.h"
#include "protocol/models/inventory.h"
#include "protocol/models/season.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/models/user.h"

namespace Quor::Server::Models {

/// The reply of /shop/get_available_purchase.
struct GetAvailablePurchaseResponse : ApiModel {
    int Available = 0;
    RECORD(Available)
};

/// The reply of /shop/get_daily_pack_list.
struct GetDailyPackListResponse : ApiModel {
    // The three pack lists share one row type and are told apart only by the member that holds
    // them. A pack's record in UserShopPacks is the one whose ShopPackId equals the pack's Id; the
    // former has 64 bits, the latter is an int.
    SharedList<Shared<ShopPack>> SpecialShopPacks;
    SharedList<Shared<ShopPack>> DailyShopPacks;
    SharedList<Shared<ShopPack>> WeeklyShopPacks;
    SharedList<Shared<UserShopPack>> UserShopPacks;
    RECORD(SpecialShopPacks, DailyShopPacks, WeeklyShopPacks, UserShopPacks)
};

/// Sent to /shop/get_earn_gold_info.
struct GetEarnGoldInfoRequest : ApiModel {
    int ShopPackId = 0;
    // The record itself does not bound the count. MostAtOnce in request_limits.h, 9,999, is the
    // most of one thing that a request may ask for.
    int Count = 0;
    RECORD(ShopPackId, Count)
};

/// The reply of /shop/get_earn_gold_info.
struct GetEarnGoldInfoResponse : ApiModel {
    int FreeGold = 0;
    int PremiumGold = 0;
    RECORD(FreeGold, PremiumGold)
};

/// The reply of /shop/get_shop_list.
struct GetShopListResponse : ApiModel {
    SharedList<Shared<Shop>> Shops;
    // Packs arrive as one flat list for all shops; ShopPack::ShopId tells which entry of Shops a
    // pack belongs to.
    SharedList<Shared<ShopPack>> ShopPacks;
    // The type needs its Models:: prefix because the member has the same name, and a class may not
    // use a name in one meaning and then declare it in another. The same holds for User and
    // UserSeason below.
    Shared<Models::Season> Season;
    SharedList<Shared<Gacha>> Gachas;
    SharedList<Shared<UserShopPack>> UserShopPacks;
    SharedList<Shared<UserGacha>> UserGachas;
    SharedList<Shared<UserBoxGachaItem>> UserBoxGachaItems;
    RECORD(Shops, ShopPacks, Season, Gachas, UserShopPacks, UserGachas, UserBoxGachaItems)
};

/// Sent to /shop/iap_restore.
struct IapRestoreRequest : ApiModel {
    NullableText Receipt;
    NullableText Signature;
    NullableText Currency;
    // A plain number here, so an unset price is 0. The purchase requests below use an optional
    // instead and can tell "no price" from a price of 0.
    float CurrencyPrice = 0;
    RECORD(Receipt, Signature, Currency, CurrencyPrice)
};

/// The reply of /shop/iap_restore.
struct IapRestoreResponse : ApiModel {
    // Each entry pairs a transaction id with its own state, so one restore can report different
    // results for several transactions.
    SharedList<Shared<PurchaseState>> PurchaseStates;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    SharedList<Shared<UserVeyra>> UserVeyras;
    SharedList<Shared<UserPurchaseBonusCampaign>> UserPurchaseBonusCampaigns;
    Shared<Models::UserSeason> UserSeason;
    // Empty when no amount was given, which is not the same as an amount of 0.
    std::optional<int> MonthlyPurchased;
    RECORD(PurchaseStates, User, UserItems, UserEquipments, UserVeyras, UserPurchaseBonusCampaigns, UserSeason,
           MonthlyPurchased)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /shop/present_item.
struct PresentItemRequest : ApiModel {
    int PresentId = 0;
    int Count = 0;
    RECORD(PresentId, Count)
};

/// The reply of /shop/present_item.
struct PresentItemResponse : ApiModel {
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<Shop>> Shops;
    SharedList<Shared<ShopPack>> ShopPacks;
    RECORD(User, UserItems, Shops, ShopPacks)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /shop/purchase_daily_pack.
struct PurchaseDailyPackRequest : ApiModel {
    int ShopPackId = 0;
    NullableText Receipt;
    NullableText Signature;
    NullableText Currency;
    std::optional<float> CurrencyPrice;
    // A flag with three states: empty, 0 or another number. Testing the optional itself only tells
    // whether a value is there, so 0 would pass as true.
    std::optional<int> IsSkipAd;
    RECORD(ShopPackId, Receipt, Signature, Currency, CurrencyPrice, IsSkipAd)
};

/// The reply of /shop/purchase_daily_pack.
struct PurchaseDailyPackResponse : ApiModel {
    SharedList<Shared<PurchaseState>> PurchaseStates;
    // These are ItemObject entries, made of an item id, a count and an attribute, unlike
    // UserItems, which holds the account's own rows.
    SharedList<Shared<ItemObject>> ReceiveItems;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    // This list and the next three have the names and types of those in GetDailyPackListResponse,
    // so both replies can be handled alike.
    SharedList<Shared<ShopPack>> SpecialShopPacks;
    SharedList<Shared<ShopPack>> DailyShopPacks;
    SharedList<Shared<ShopPack>> WeeklyShopPacks;
    SharedList<Shared<UserShopPack>> UserShopPacks;
    std::optional<int> MonthlyPurchased;
    int IsOverStackLimit = 0;
    SharedList<Shared<UserPurchaseBonusCampaign>> UserPurchaseBonusCampaigns;
    RECORD(PurchaseStates, ReceiveItems, User, UserItems, UserEquipments, SpecialShopPacks, DailyShopPacks,
           WeeklyShopPacks, UserShopPacks, MonthlyPurchased, IsOverStackLimit, UserPurchaseBonusCampaigns)

    bool IsUsable() const { return AllPresent(User); }
};

/// Sent to /shop/purchase_item.
struct PurchaseItemRequest : ApiModel {
    int ShopPackId = 0;
    // Only this purchase request has a count; PurchaseDailyPackRequest names a pack without one.
    int Count = 0;
    NullableText Receipt;
    NullableText Signature;
    NullableText Currency;
    std::optional<float> CurrencyPrice;
    std::optional<int> IsSkipAd;
    RECORD(ShopPackId, Count, Receipt, Signature, Currency, CurrencyPrice, IsSkipAd)
};

/// The reply of /shop/purchase_item.
struct PurchaseItemResponse : ApiModel {
    SharedList<Shared<PurchaseState>> PurchaseStates;
    SharedList<Shared<ItemObject>> ReceiveItems;
    Shared<Models::User> User;
    SharedList<Shared<UserItem>> UserItems;
    SharedList<Shared<UserEquipment>> UserEquipments;
    SharedList<Shared<UserVeyra>> UserVeyras;
    // From here to UserGachas the fields match GetShopListResponse, except that UserBoxGachaItems
    // is not among them. Code that takes over the whole shop state must not expect that list here.
    SharedList<Shared<Shop>> Shops;
    SharedList<Shared<ShopPack>> ShopPacks;
    Shared<Models::Season> Season;
    SharedList<Shared<Gacha>> Gachas;
    SharedList<Shared<UserShopPack>> UserShopPacks;
    SharedList<Shared<UserGacha>> UserGachas;
    std::optional<int> MonthlyPurchased;
    int IsOverStackLimit = 0;
    SharedList<Shared<UserPurchaseBonusCampaign>> UserPurchaseBonusCampaigns;
    RECORD(PurchaseStates, ReceiveItems, User, UserItems, UserEquipments, UserVeyras, Shops, ShopPacks, Season, Gachas,
           UserShopPacks, UserGachas, MonthlyPurchased, IsOverStackLimit, UserPurchaseBonusCampaigns)

    bool IsUsable() const { return AllPresent(User); }
};

} // namespace Quor::Server::Models
