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
        const std::string receipt =
            Json::Serialize(StorePurchaseData{std::to_string(++_orders), product, ObfuscatedAccountIdOf(Me().Id)});
        return {.ShopPackId = packId,
                .Count = 1,
                .Receipt = receipt,
                .Signature = StoreSignatureOf(receipt),
                .CurrencyPrice = 1};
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

TEST_F(Receipts, AChildsLimitCountsByCalendarMonthAndSparesARepeat) {
    SignUpBornIn(2020);
    const auto chest = Order(5104, "quor.crystals.chest");
    EXPECT_EQ(CodeOf(Buy, chest), Code::Success);
    EXPECT_EQ(CodeOf(Buy, chest), Code::Success);

    Now = ToUnix(DateTime(2031, 1, 31, 23, 59, 0, DateTimeKind::Local));
    EXPECT_EQ(Login().MonthlyPurchased, 4800);
    EXPECT_EQ(CodeOf(Buy, Order()), Code::AgePurchaseLimitOver);

    Now += Minute;
    EXPECT_EQ(Login().MonthlyPurchased, 0);
    EXPECT_EQ(CodeOf(Buy, Order()), Code::Success);
}

TEST_F(Receipts, APaidOrderOutlastsItsPacksTermButNotItsLimit) {
    Use<MasterData::ShopPacks>(
        {{{"Id", Pouch}, {"ShopId", 51}, {"TierId", 2}, {"PurchaseLimit", 1}, {"StartAt", 1}, {"EndAt", Now - Day}}});
    SignUpBornIn(1990);

    EXPECT_EQ(CodeOf(Buy, Order()), Code::Success);
    EXPECT_EQ(CodeOf(Buy, Order()), Code::CantPurchaseItem);
    EXPECT_EQ(Login().MonthlyPurchased, 480);
}

TEST_F(Receipts, TheRestoreFindsTheGoodsByTheProductAlone) {
    Use<MasterData::Tiers>({{{"Id", 900}, {"AndProductId", "pass"}}, {{"Id", 901}, {"AndProductId", "nothing"}}});
    Use<MasterData::Seasons>({{{"PassPrice", 900}}});
    SignUpBornIn(1990);

    EXPECT_NE(Post<IapRestoreResponse>("/shop/iap_restore", Order(0, "pass")).UserSeason->BattlePassId, 0);
    for (const char* product : {"pass", "nothing", "unknown"}) {
        EXPECT_EQ(CodeOf("/shop/iap_restore", Order(0, product)), Code::CantPurchaseItem) << product;
    }
}

} // namespace
} // namespace Quor::LocalServer
