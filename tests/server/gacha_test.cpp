/*
 * Tests what a gacha play costs, which plays are refused, what is guaranteed among the prizes, and
 * how store receipts and boxes work. Draw needs the play to succeed and returns the whole reply,
 * while Attempt and Unlock return the result code and so suit refusals. Tests that bring their own
 * tables set them before signing up.
 */
#include "protocol/models/shop.h"
#include "protocol/schema/gacha_item_sets.h"
#include "protocol/schema/gachas.h"
#include "protocol/schema/tiers.h"
#include "protocol/store_receipt.h"
#include "tests/server/server_test.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr const char* Play = "/gacha/play_gacha";
constexpr const char* NextBox = "/gacha/unlock_next_box_gacha";

constexpr int Crystals = 100002;
constexpr int Key = 130001;
constexpr int Ticket = 98020;
constexpr int Scroll = 110002;
constexpr int Crest = 130002;
constexpr int Dovrane = 600003;

constexpr int GoldBox = 1;
constexpr int SpecialBox = 2;
constexpr int TenDraw = 3;
constexpr int FirstDraw = 9;
constexpr int LuckyBox = 801;

/// On the game's own content, unless a test brings its own.
class Gachas : public ServerTest {
protected:
    void SignUpWith(SharedList<ItemObject> items) {
        Scenario.Account.Items = items;
        SignUp();
    }

    PlayGachaResponse Draw(int gachaId, int count = 1) {
        return Post<PlayGachaResponse>(Play, PlayGachaRequest{.GachaId = gachaId, .Count = count});
    }

    int Attempt(PlayGachaRequest request) { return CodeOf(Play, request); }
    int Unlock() { return CodeOf(NextBox, UnlockNextBoxGachaRequest{.GachaId = LuckyBox}); }

    static std::int64_t BoxOf(const PlayGachaResponse& reply) {
        // The box that the player is on once the draw is done.
        return FindBy(reply.UserGachas, &UserGacha::GachaId, LuckyBox)->Number;
    }
};

TEST_F(Gachas, OnePlaysPricePicksTheItemThatPaysForAll) {
    SignUpWith({{.ItemId = Key, .ItemCount = 2}, {.ItemId = Crystals, .ItemCount = 700}});
    // One key would pay for one play, so keys must pay for all three, and two are too few. The
    // crystals do not fill the gap.
    EXPECT_EQ(Attempt({.GachaId = SpecialBox, .Count = 3}), Code::UserItemCountShorten);
    // The two keys are spent and the 1000 crystals are untouched, 300 more than the scenario gave.
    // From here on crystals pay, at 200 a play: six plays would take 1200 and are refused, five
    // take exactly 1000.
    EXPECT_EQ(Draw(SpecialBox, 2).User->FreeCrystal, 1000);
    EXPECT_EQ(Attempt({.GachaId = SpecialBox, .Count = 6}), Code::UserShortenParameter);
    const auto reply = Draw(SpecialBox, 5);
    EXPECT_EQ(reply.User->FreeCrystal, 0);
    EXPECT_EQ(reply.GachaItems.size(), 5);
}

TEST_F(Gachas, WhatCannotBePlayedIsRefusedAndNotListed) {
    const TestTables::RowCells open{{"ItemSetsGroupId", 1},
                                    {"DischargeQuantity", 1},
                                    {"RarityWeightR1", 1},
                                    {"PayItemId1", Crystals},
                                    {"PayItemNum1", 1}};
    const auto with = [&](TestTables::RowCells cells) {
        // insert keeps a cell that is already there, so the cells passed in win over those of the
        // open row.
        cells.insert(open.begin(), open.end());
        return cells;
    };
    // The rows carry no Id and are addressed by their position, from 1 to 5. The first is open,
    // the second is over, the third waits for a chapter, the fourth allows two plays and the fifth
    // has no item to pay with. Gacha 6 in the cases below does not exist.
    Use<MasterData::Gachas>({open, with({{"StartAt", 1}, {"EndAt", 2}}), with({{"ConditionChapterId", 102}}),
                             with({{"PlayLimit", 2}}), with({{"PayItemId1", 0}})});
    SignUp();
    const std::pair<PlayGachaRequest, int> cases[] = {
        {{.GachaId = 1, .Count = 0}, Code::InvalidArgument},  {{.GachaId = 1, .Count = 1001}, Code::InvalidArgument},
        {{.GachaId = 2, .Count = 1}, Code::EventNotOpen},     {{.GachaId = 3, .Count = 1}, Code::CantPurchaseItem},
        {{.GachaId = 4, .Count = 3}, Code::CantPurchaseItem}, {{.GachaId = 5, .Count = 1}, Code::CantPurchaseItem},
        {{.GachaId = 6, .Count = 1}, Code::CantPurchaseItem},
    };
    for (const auto& [request, code] : cases) {
        EXPECT_EQ(Attempt(request), code) << request.GachaId << " x" << request.Count;
    }
    std::vector<int> listed;
    // These two plays use up the limit of gacha 4, which drops it from the list together with 2
    // and 3. Gacha 5 stays listed although paying for it is refused.
    for (const auto& gacha : Draw(4, 2).Gachas) {
        listed.push_back(gacha->Id);
    }
    EXPECT_EQ(listed, (std::vector{1, 5}));
}

TEST_F(Gachas, AFreePlayComesFromItsStockOrNotAtAll) {
    SignUp();
    const PlayGachaRequest free{.GachaId = GoldBox, .Count = 1, .IsUseAd = 1};
    EXPECT_EQ(Attempt({.GachaId = GoldBox, .Count = 2, .IsUseAd = 1}), Code::InvalidArgument);
    EXPECT_EQ(Attempt({.GachaId = GoldBox, .Count = 1, .IsUseAd = 1, .IsSkipAd = 1}), Code::UserItemNotFound);
    EXPECT_EQ(Attempt(free), Code::Success);
    // The free play returns a full day after it was used and not at midnight: one second short is
    // refused, and the next second is enough.
    Now += Day - 1;
    EXPECT_EQ(Attempt(free), Code::ActionPointAdCountShorten);
    Now += 1;
    // The free plays left the 300 crystals alone. The same request for FirstDraw succeeds too, but
    // takes all 300, so there the ad does not make the play free.
    EXPECT_EQ(Post<PlayGachaResponse>(Play, free).User->FreeCrystal, 300);
    EXPECT_EQ(Post<PlayGachaResponse>(Play, PlayGachaRequest{.GachaId = FirstDraw, .Count = 1, .IsUseAd = 1})
                  .User->FreeCrystal,
              0);
}

TEST_F(Gachas, TheLastOfEveryTenIsEpicOrBetterAndOnlyWeaponsHaveAnElement) {
    SignUpWith({{.ItemId = Crystals, .ItemCount = 36000}});
    const auto reply = Draw(TenDraw, 20);
    ASSERT_EQ(reply.GachaItems.size(), 200);
    // Twenty plays of ten prizes each give 200, and the indices 9, 19 and so on up to 199 are the
    // last of their ten.
    for (int last = 9; last < 200; last += 10) {
        const int itemId = reply.GachaItems[last]->ItemId;
        EXPECT_TRUE(itemId == 199998 || (itemId > 200000 && itemId % 10 >= 4)) << itemId;
    }
    for (const auto& piece : reply.UserEquipments) {
        // Comparing two bools checks both directions: a weapon, type 0, must have an element, and
        // another piece must not.
        EXPECT_EQ(piece->Attribute != 0, piece->EquipmentType == 0) << piece->EquipmentId;
    }
}

TEST_F(Gachas, AReceiptPaysForOnePlayInWhichAnAgentIsWonOnce) {
    // The tier ties the store's product to the gacha through id 301.
    Use<MasterData::Tiers>({{{"Id", 301}, {"AndProductId", "box"}}});
    Use<MasterData::Gachas>(
        {{{"TierId", 301}, {"ItemSetsGroupId", 1}, {"DischargeQuantity", 3}, {"RarityWeightVeyra", 1}}});
    Use<MasterData::GachaItemSets>({{{"GroupId", 1},
                                     {"Rarity", 99},
                                     {"ItemId", Dovrane},
                                     {"ItemQuantity", 1},
                                     {"ExchangeItemId", Crest},
                                     {"ExchangeItemQuantity", 30}}});
    SignUp();
    Post("/user/set_birth_date", SetBirthDateRequest{.BirthYear = 1990, .BirthMonth = 1, .BirthDay = 1});
    // The receipt names the product and the buyer, and the signature is made from exactly this
    // text, so the text must not change after it is signed.
    const std::string receipt = Json::Serialize(StorePurchaseData{"1", "box", ObfuscatedAccountIdOf(Me().Id)});
    const PlayGachaRequest order{.GachaId = 1, .Receipt = receipt, .Signature = StoreSignatureOf(receipt)};

    std::vector<std::pair<int, int>> prizes;
    for (const auto& prize : Post<PlayGachaResponse>(Play, order).GachaItems) {
        prizes.emplace_back(prize->ItemId, prize->ItemCount);
    }
    // One play gives three prizes, and the only item in the group is the agent. The first is
    // handed over, and the other two are exchanged for 30 crests each.
    EXPECT_EQ(prizes, (std::vector<std::pair<int, int>>{{Dovrane, 1}, {Crest, 30}, {Crest, 30}}));
    // The same order sent again is answered and not refused, but it gives no prizes.
    const auto repeat = Post<PlayGachaResponse>(Play, order);
    EXPECT_TRUE(repeat.GachaItems.empty());
    EXPECT_EQ(repeat.Gachas.size(), 1);
}

TEST_F(Gachas, BoxesEmptyWithoutReplacementAndOpenInTurn) {
    SignUpWith({{.ItemId = Ticket, .ItemCount = 1000}});
    const auto listed = Post<GetShopListResponse>("/shop/get_shop_list").UserBoxGachaItems;
    EXPECT_EQ(listed.size(), 34);
    EXPECT_EQ(Unlock(), Code::CantPurchaseItem);
    // A play that asks for more than the box still holds is refused as a whole.
    EXPECT_EQ(Attempt({.GachaId = LuckyBox, .Count = 31}), Code::CantPurchaseItem);

    // Draws one prize at a time until the featured prize is out and the next box can be opened. An
    // emptied box gives way to the next by itself, so if the featured prize came last the number
    // would already be 2, and the assertion ends the test there.
    while (Unlock() != Code::Success) {
        ASSERT_EQ(BoxOf(Draw(LuckyBox)), 1) << "with these dice a featured prize is not the last";
    }
    EXPECT_EQ(Unlock(), Code::CantPurchaseItem);

    // These 40 draws take everything in the second box, so the count of scrolls is fixed whatever
    // the order, and the player moves on to box 3 without unlocking it.
    const auto reply = Draw(LuckyBox, 40);
    EXPECT_EQ(BoxOf(reply), 3);
    EXPECT_EQ(reply.GachaItems.Where([](const auto& prize) { return prize->ItemId == Scroll; }).size(), 8);
    // Emptied boxes stay in the list, so its size does not shrink.
    EXPECT_EQ(reply.UserBoxGachaItems.size(), listed.size());

    // There is no fourth box, so the number stays at 3 when the last box runs empty, and nothing
    // more can be played.
    EXPECT_EQ(BoxOf(Draw(LuckyBox, 50)), 3);
    EXPECT_EQ(Attempt({.GachaId = LuckyBox, .Count = 1}), Code::CantPurchaseItem);
}

} // namespace
} // namespace Quor::LocalServer
