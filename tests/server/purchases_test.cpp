/*
 * Checks what a store receipt buys: crystals, packs, agents and the season pass, and how the
 * spending counts towards the month. The Receipts fixture makes up an order for the current
 * account, serialises it and signs it, and the tests send it to the purchase or restore paths and
 * compare balances. The account must exist before an order is made, and crystals are not sold
 * until its birth date is set.
 */
#include "protocol/models/shop.h"
#include "protocol/schema/seasons.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/tiers.h"
#include "protocol/store_receipt.h"
#include "tests/server/server_test.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr int Pouch = 5102;
constexpr const char* PouchProduct = "quor.crystals.pouch";
constexpr const char* Buy = "/shop/purchase_item";

class Receipts : public ServerTest {
protected:
    void SignUpBornIn(int year) {
        SignUp();
        Post("/user/set_birth_date", SetBirthDateRequest{.BirthYear = year, .BirthMonth = 1, .BirthDay = 1});
    }

    /// A new order.
    PurchaseItemRequest Order(int packId = Pouch, const char* product = PouchProduct) {
        // The counter gives every call its own order number, so two calls are two purchases, while
        // sending one request twice repeats a single purchase. The account's id goes into the
        // receipt, so an order made before another SignUp belongs to the earlier account.
        const std::string receipt =
            Json::Serialize(StorePurchaseData{std::to_string(++_orders), product, ObfuscatedAccountIdOf(Me().Id)});
        return {.ShopPackId = packId,
                .Count = 1,
                .Receipt = receipt,
                .Signature = StoreSignatureOf(receipt),
                .CurrencyPrice = 1};
    }

    /// An order of what is sold at the tier.
    PurchaseItemRequest OrderAt(int tierId, int packId) {
        // Reads the product name from the content tables on disk, not from tables put in place by
        // Use. The temporary string lives until Order returns, and by then its text is part of the
        // receipt.
        const auto tables =
            MasterData::LoadTables(MasterData::ReadTableFiles(ExecutableFolder() + "/../content/tables"));
        return Order(packId, std::string(tables.Get<MasterData::Tiers>().Find(tierId).AndProductId()).c_str());
    }

private:
    int _orders = 0;
};

TEST_F(Receipts, AnOrderGrantsOneUnitAtItsTiersPriceAndOnlyTheFirstPaysTheBonus) {
    SignUp();
    EXPECT_EQ(CodeOf(Buy, Order()), Code::UserBirthDateNotSet);
    SignUpBornIn(1990);
    const auto isBonusTaken = [&] {
        return Post<GetHomeInfoResponse>("/home/get_home_info").UserPurchaseBonusCampaigns[0]->IsGetBonus;
    };
    EXPECT_FALSE(isBonusTaken());
    const User before = Me();

    // Nine units are asked for at a claimed price of 1, but one is granted and the tier's 480 is
    // counted. The free crystals are the pack's own 30 plus a bonus of 200, which the second order
    // no longer gets.
    auto greedy = Order();
    greedy.Count = 9;
    const auto first = Post<PurchaseItemResponse>(Buy, greedy);
    EXPECT_EQ(first.User->Crystal - before.Crystal, 330);
    EXPECT_EQ(first.User->FreeCrystal - before.FreeCrystal, 30 + 200);
    EXPECT_EQ(first.MonthlyPurchased, 480);
    EXPECT_TRUE(isBonusTaken());

    const auto second = Post<IapRestoreResponse>("/shop/iap_restore", Order());
    EXPECT_EQ(second.User->FreeCrystal - first.User->FreeCrystal, 30);
    EXPECT_TRUE(second.UserItems.empty());

    // Whoever lost the first reply still learns of the bonus's items.
    EXPECT_EQ(Post<PurchaseItemResponse>(Buy, greedy).UserItems.size(), Owned().UserItems.size());
}

TEST_F(Receipts, AChildsMonthIsCountedByTheCalendarAndNoPaidOrderIsKeptFromIt) {
    SignUpBornIn(2020);
    // The chest is sent twice as the same order and counts once: 4800 for it and 480 for the pouch
    // make 5280. That is over the limit of 5000, yet the pouch still succeeds because its order is
    // already paid.
    const auto chest = Order(5104, "quor.crystals.chest");
    EXPECT_EQ(CodeOf(Buy, chest), Code::Success);
    EXPECT_EQ(CodeOf(Buy, chest), Code::Success);
    EXPECT_EQ(CodeOf(Buy, Order()), Code::Success);

    Now = ToUnix(DateTime(2031, 1, 31, 23, 59, 0, DateTimeKind::Local));
    const auto told = Login();
    EXPECT_EQ(told.MonthlyPurchased, 5280);
    EXPECT_EQ(told.AgePurchaseLimit, 5000);
    Now += Minute;
    EXPECT_EQ(Login().MonthlyPurchased, 0);
}

TEST_F(Receipts, APaidOrderOutlastsItsPacksTermAndItsLimit) {
    Use<MasterData::ShopPacks>({{{"Id", Pouch},
                                 {"ShopId", 51},
                                 {"ShopItemGroupKey", Pouch},
                                 {"TierId", 2},
                                 {"PurchaseLimit", 1},
                                 {"StartAt", 1},
                                 {"EndAt", Now - Day}}});
    SignUpBornIn(1990);

    // Each call makes a new order. The pack ended a day ago and allows one purchase, but both
    // orders are honoured and add 480 each to the month.
    const auto crystals = [&] { return Post<PurchaseItemResponse>(Buy, Order()).User->Crystal; };
    EXPECT_EQ(crystals(), 330);
    EXPECT_EQ(crystals(), 660);
    EXPECT_EQ(Login().MonthlyPurchased, 960);
}

TEST_F(Receipts, AnAgentWhoCameMeanwhileIsMadeUpFor) {
    constexpr int Lenmi = 600002;
    constexpr int Grisel = 600004;
    constexpr int Crest = 130002;
    Scenario.Account.Items = {{.ItemId = Lenmi, .ItemCount = 1}, {.ItemId = Grisel, .ItemCount = 1}};
    SignUpBornIn(1990);
    const auto pack = Post<PurchaseItemResponse>(Buy, OrderAt(17, 15101));
    EXPECT_EQ(pack.UserItems.Find([](const auto& item) { return item->ItemId == Crest; })->ItemCount, 30);
    EXPECT_TRUE(pack.UserVeyras.empty());

    // The pack id is 0 because only the receipt and its signature are used. Grisel is owned
    // already, so 30 more Crests come instead, on top of the 30 from the pack.
    const auto order = OrderAt(201, 0);
    const auto agent = Post<PurchaseVeyraResponse>(
        "/character/purchase_veyra",
        PurchaseVeyraRequest{.VeyraId = 4, .Receipt = order.Receipt, .Signature = order.Signature});
    EXPECT_EQ(agent.PurchaseStates[0]->State, static_cast<int>(PurchaseResponceState::Succese));
    EXPECT_EQ(agent.UserItem->ItemCount, 60);
}

TEST_F(Receipts, TheSpecialShopOnlyShowsTheWayToAPackThatCanBeBought) {
    constexpr int Signpost = 9101;
    constexpr int Meadow = 105;
    SignUpBornIn(1990);
    const auto signposts = [&] {
        return Post<GetDailyPackListResponse>("/shop/get_daily_pack_list").SpecialShopPacks.Count();
    };
    EXPECT_EQ(CodeOf("/shop/purchase_daily_pack", PurchaseDailyPackRequest{.ShopPackId = Signpost}),
              Code::CantPurchaseItem);
    EXPECT_EQ(signposts(), 1);
    Post(Buy, OrderAt(13, Meadow));
    EXPECT_EQ(signposts(), 0);

    // Both rows share a ShopItemGroupKey, which ties the signpost in shop 91 to the pack in shop
    // 1. The signpost has no term of its own and goes when the pack's term is over.
    Use<MasterData::ShopPacks>({{{"ShopId", 1}, {"ShopItemGroupKey", Meadow}, {"StartAt", 1}, {"EndAt", 2}},
                                {{"ShopId", 91}, {"ShopItemGroupKey", Meadow}}});
    EXPECT_EQ(signposts(), 0) << "the offer is over";
}

TEST_F(Receipts, TheRestoreFindsTheGoodsByTheProductAlone) {
    Use<MasterData::Tiers>({{{"Id", 900}, {"AndProductId", "pass"}}, {{"Id", 901}, {"AndProductId", "nothing"}}});
    Use<MasterData::Seasons>({{{"PassPrice", 900}}});
    SignUpBornIn(1990);

    const auto restore = [&](const char* product) {
        return Post<IapRestoreResponse>("/shop/iap_restore", Order(0, product));
    };
    EXPECT_NE(restore("pass").UserSeason->BattlePassId, 0);
    // The pass has been granted by now, and tier 901 is a known product that no table sells. Both
    // are answered as old receipts, while a product without a tier is refused.
    for (const char* product : {"pass", "nothing"}) {
        EXPECT_EQ(restore(product).PurchaseStates[0]->State, static_cast<int>(PurchaseResponceState::OldReceipt));
    }
    EXPECT_EQ(CodeOf("/shop/iap_restore", Order(0, "unknown")), Code::CantPurchaseItem);
}

} // namespace
} // namespace Quor::LocalServer
