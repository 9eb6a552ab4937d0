#include "protocol/models/app.h"
#include "protocol/models/shop.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/shops.h"
#include "tests/server/server_test.h"

#include <climits>

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr int FreeCrystal = 100002;
constexpr int AdPass = 130010;

constexpr int WelcomePack = 104;
constexpr int VideoGold = 6101;
constexpr int SmallGold = 6102;
constexpr int LenmiForCrystals = 15102;
constexpr int DailyGift = 10101;
constexpr int DailyVideo = 10102;
constexpr const char* Daily = "/shop/purchase_daily_pack";

class ShopRules : public ServerTest {
protected:
    void SignUpWith(int itemId, int count) {
        Scenario.Account.Items = {ItemObject{.ItemId = itemId, .ItemCount = count}};
        SignUp();
    }

    int Buy(int packId, int count = 1, int isSkipAd = 0) {
        return CodeOf("/shop/purchase_item",
                      PurchaseItemRequest{.ShopPackId = packId, .Count = count, .IsSkipAd = isSkipAd});
    }

    int Take(int packId) { return CodeOf(Daily, PurchaseDailyPackRequest{.ShopPackId = packId}); }
    bool HasBadge() { return Post<GetHomeInfoResponse>("/home/get_home_info").BadgeDailyPack; }
};

TEST_F(ShopRules, WhatIsNotOnSaleThisWayIsRefusedAndChangesNothing) {
    SignUpWith(FreeCrystal, 100'000);
    const struct {
        const char* What;
        int PackId;
        int Count;
    } cases[] = {
        {"no count", SmallGold, 0},
        {"a count below 0", SmallGold, -1},
        {"a count whose price overflows", SmallGold, INT_MAX / 15 + 1},
        {"beyond the limit", WelcomePack, 2},
        {"two for one advertisement", VideoGold, 2},
        {"for money", 101, 1},
        {"the merchant's", 7101, 1},
        {"a daily one", DailyGift, 1},
        {"unknown", 999'999, 1},
    };
    const std::string before = Json::Serialize(Owned());
    for (const auto& refused : cases) {
        EXPECT_EQ(Buy(refused.PackId, refused.Count), Code::CantPurchaseItem) << refused.What;
    }
    EXPECT_EQ(Buy(SmallGold, 9'000), Code::UserShortenParameter);
    EXPECT_EQ(Take(WelcomePack), Code::CantPurchaseItem);
    EXPECT_EQ(Json::Serialize(Owned()), before);
}

TEST_F(ShopRules, NothingIsSoldOutsideTheTermOfItsPackOrItsShop) {
    Use<MasterData::Shops>({{{"Id", 1}}, {{"Id", 2}, {"StartAt", 1}, {"EndAt", Now - 1}}});
    Use<MasterData::ShopPacks>({{{"ShopId", 1}, {"PurchaseLimit", 1}, {"LimitCycle", 2}},
                                {{"ShopId", 1}, {"StartAt", 1}, {"EndAt", Now - 1}},
                                {{"ShopId", 2}}});
    SignUp();
    EXPECT_EQ(Buy(1), Code::Success);
    EXPECT_EQ(Buy(2), Code::CantPurchaseItem);
    EXPECT_EQ(Buy(3), Code::CantPurchaseItem);
    Now += Day;
    EXPECT_EQ(Buy(1), Code::CantPurchaseItem);
    Now += 6 * Day;
    EXPECT_EQ(Buy(1), Code::Success);
}

TEST_F(ShopRules, ThePreviewIsWhatThePurchaseGivesAndTheReplyHoldsEveryRecord) {
    Scenario.Account.Level = 10;
    SignUp();
    const User before = Me();
    const auto preview = Post<GetEarnGoldInfoResponse>("/shop/get_earn_gold_info",
                                                       GetEarnGoldInfoRequest{.ShopPackId = SmallGold, .Count = 3});
    EXPECT_GT(preview.FreeGold, 3'000);
    EXPECT_EQ(Me().Gold, before.Gold);

    const auto reply =
        Post<PurchaseItemResponse>("/shop/purchase_item", PurchaseItemRequest{.ShopPackId = SmallGold, .Count = 3});
    EXPECT_EQ(reply.User->Gold - before.Gold, preview.FreeGold);
    EXPECT_EQ(before.FreeCrystal - reply.User->FreeCrystal, 90);
    EXPECT_EQ(reply.UserShopPacks.size(), Post<GetShopListResponse>("/shop/get_shop_list").ShopPacks.size());
}

TEST_F(ShopRules, AnOwnedAgentIsNotSold) {
    SignUpWith(600002, 1);
    EXPECT_EQ(Buy(LenmiForCrystals), Code::CantPurchaseItem);
}

TEST_F(ShopRules, ViewsComeBackOneAtATimeAndOnlyThePassSkipsThem) {
    Scenario.Account.Items = {{.ItemId = AdPass, .ItemCount = 1}, {.ItemId = AdPass, .ItemCount = 1}};
    SignUp();
    for (int view = 0; view < 3; ++view) {
        EXPECT_EQ(Buy(VideoGold, 1, /*isSkipAd=*/1), Code::Success);
    }
    EXPECT_EQ(Buy(VideoGold), Code::CantPurchaseItem);
    Now += 4 * Hour;
    EXPECT_EQ(Buy(VideoGold), Code::Success);
    EXPECT_EQ(Buy(VideoGold), Code::CantPurchaseItem);

    Now += 59 * Day;
    EXPECT_EQ(Buy(VideoGold, 1, /*isSkipAd=*/1), Code::Success);
    EXPECT_EQ(CodeOf("/item/check_ad_skip_pass_limit"), Code::Success);
    Now += Day;
    EXPECT_EQ(Buy(VideoGold, 1, /*isSkipAd=*/1), Code::UserItemNotFound);
    EXPECT_EQ(CodeOf("/item/check_ad_skip_pass_limit"), Code::UserItemNotFound);
}

TEST_F(ShopRules, AClosedStoreSaysSoBeforeAndAfterTheLogin) {
    SignUp();
    for (const bool isStopped : {false, true}) {
        Scenario.PurchasesStopped = isStopped;
        EXPECT_EQ(Post<GetShopMaintenanceStateResponse>("/app/get_shop_maintenance_state").MaintenanceState, isStopped);
        EXPECT_EQ(Post<GetAvailablePurchaseResponse>("/shop/get_available_purchase").Available, !isStopped);
    }
}

TEST_F(ShopRules, DailyPacksReturnWithTheDayAndTheBadgeWithTheView) {
    SignUp();
    EXPECT_TRUE(HasBadge());
    const auto reply = Post<PurchaseDailyPackResponse>(Daily, PurchaseDailyPackRequest{.ShopPackId = DailyVideo});
    EXPECT_EQ(ToUnix(reply.DailyShopPacks[0]->StartAt), EndOfDay(Now));
    EXPECT_EQ(ToUnix(reply.WeeklyShopPacks[0]->StartAt), EndOfWeek(Now));
    EXPECT_EQ(ToDate(EndOfWeek(Now)).Weekday(), DayOfWeek::Monday);
    EXPECT_FALSE(HasBadge());
    EXPECT_EQ(Take(DailyVideo), Code::CantPurchaseItem);
    EXPECT_EQ(Take(DailyGift), Code::Success);
    EXPECT_EQ(Take(DailyGift), Code::CantPurchaseItem);

    Now += 4 * Hour;
    EXPECT_TRUE(HasBadge());
    EXPECT_EQ(Take(DailyGift), Code::CantPurchaseItem);
    Now += 8 * Hour;
    EXPECT_EQ(Take(DailyGift), Code::Success);
}

} // namespace
} // namespace Quor::LocalServer
