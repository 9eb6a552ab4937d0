/*
 * Drives purchases from the store's sheet through PurchaserManager and the presenter to a scripted
 * server, then checks which orders are finished and which stay pending. The fixture sets up goods,
 * shared state and the presenter's scene. A test calls SetUpStore, queues the server's replies and
 * then pays. The verdict in a reply decides about the order, and an order left unfinished is
 * delivered again later without a sheet. Orders are kept in files, so each lookup through Orders
 * sees what was really stored.
 */
#include "app/android_back_key_manager.h"
#include "base/text.h"
#include "engine/assets/templates.h"
#include "masterdata/queries/shops.h"
#include "network/api.h"
#include "network/resolvers.h"
#include "persistence/stores/home_data_store.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "platform/services/reachability.h"
#include "platform/services/store_orders.h"
#include "protocol/schema/gachas.h"
#include "protocol/schema/seasons.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/shops.h"
#include "protocol/schema/veyras.h"
#include "protocol/wire/envelope.h"
#include "purchases/iap/purchaser_utility.h"
#include "purchases/purchase_presenter.h"
#include "tests/network/scripted_server.h"
#include "tests/support/game_test.h"
#include "tests/support/wrong_bytes.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using namespace Kestrel::Network;
using testing::HasSubstr;
using BuyFailureResult = PurchaserManager::BuyFailureResult;

// The values serve as tier ids and also produce the product name and price: Weekly is 2, so it is
// "product2" at 200. Gold has a pack but can't be bought through any endpoint here, and Unused has
// no goods at all.
enum TierId { Crystals = 1, Weekly, Agent, Pass, GachaPlay, Gold, Unused };

/// Makes the first call throw, by giving its success an error.
class ContradictingResolver final : public IResponseResolver {
    ApiResult Resolve(const Http::Response& reply, const DataReader& readData) override {
        ApiResult result = _sound.Resolve(reply, readData);
        // The exchange returns true once and clears the flag, so later replies pass through
        // unchanged.
        if (std::exchange(_isFirst, false)) {
            result.Error = MakeShared<ErrorObject>();
        }
        return result;
    }
    ApiResult ResolveException(const std::exception& error) override { return _sound.ResolveException(error); }

    DefaultResponseResolver _sound;
    bool _isFirst = true;
};

/// The store, the manager and the presenter, against a server whose verdicts the test chooses.
class Purchases : public GameTest {
protected:
    // Encryption is off so that the tests can read the request bodies. The birth date counts as
    // set because unfinished orders wait without one. The goods have to exist before the presenter
    // is spawned and the store is set up.
    Purchases() {
        Api::BaseUri = Remote.Address() + "api";
        Api::UseEncrypt = false;
        Api::ClearSession();
        UseGoods();
        GetDataStore<UserDataStore>()->IsBirthDate.Set(1);
        Scene = Templates::Spawn("ui/purchases/presenter");
    }

    // The resolver is shared by all calls, and a test may have replaced it with the contradicting
    // one.
    ~Purchases() override { Api::ResponseResolver = MakeShared<DefaultResponseResolver>(); }

    static std::string ProductOf(int tier) { return "product" + std::to_string(tier); }

    // The rows give no ids of their own and are counted from one by position. That is why the
    // expected requests name shop pack 2 for Weekly and veyra 2 for Agent.
    static void UseGoods() {
        std::vector<TestTables::RowCells> tiers;
        for (int tier = Crystals; tier <= Unused; ++tier) {
            tiers.push_back({{"Japanese", tier * 100}, {"AndProductId", ProductOf(tier)}});
        }
        TestTables::Use<MasterData::Tiers>(tiers);
        TestTables::Use<MasterData::Shops>({{{"Type", 5}}, {{"Type", 11}}, {{"Type", 6}}});
        TestTables::Use<MasterData::ShopPacks>({{{"ShopId", 1}, {"TierId", Crystals}},
                                                {{"ShopId", 2}, {"TierId", Weekly}},
                                                {{"ShopId", 3}, {"TierId", Gold}}});
        // The first row uses the number of the Crystals tier, which a shop pack sells too. The
        // Crystals purchase must still go to the shop.
        TestTables::Use<MasterData::Veyras>({{{"RequirePriceValue", Crystals}}, {{"RequirePriceValue", Agent}}});
        TestTables::Use<MasterData::Seasons>({{{"PassPrice", Pass}}});
        TestTables::Use<MasterData::Gachas>({{{"TierId", GachaPlay}}});
    }

    void SetUpStore() {
        Manager->Initialize();
        // Waits for the end of the start-up, whether it worked or not, so it also serves the test
        // without a network. A failed assertion leaves only this helper, not the calling test.
        ASSERT_TRUE(RunUntil([&] { return Manager->CurrentState != PurchaserManager::State::Initializing; }));
    }

    void Reply(const std::string& payload) {
        // Wraps the payload in the envelope of a successful call, with result code 0 and the
        // current time. A refusal therefore lies in the purchase state, not in the result code.
        const std::string body = Kestrel::Network::Wire::MakeReply(0, DateTime::UtcNow(), payload, nullptr);
        Remote.Queue(Testing::ScriptedServer::Reply(body));
    }

    void AnswerWith(const std::string& states, const std::string& spending = R"("monthly_purchased": 700)") {
        // One reply serves all the purchase endpoints, so it holds the lists of each of them,
        // empty. STATES is swapped for the given verdicts, and the spending can be replaced by
        // another field to leave the monthly sum out.
        Reply(Replace(R"({"user": {"is_set_birth": 1}, )" + spending + R"(, "purchase_states": [STATES],
            "user_items": [], "user_equipments": [], "user_veyras": [], "gacha_items": [], "gachas": [],
            "user_gachas": [], "user_box_gacha_items": [], "special_shop_packs": [], "daily_shop_packs": [],
            "weekly_shop_packs": [], "user_shop_packs": []})",
                      "STATES", states));
    }

    // The doubled braces become single ones, so Answer(1) sends {"state": 1}. With no id in it,
    // the verdict isn't tied to another order.
    void Answer(int state) { AnswerWith(Format(R"({{"state": {0}}})", state)); }

    /// Answers what is asked after a reply that leaves out the items.
    void AnswerWithItems() {
        Reply(R"({"user": {}, "user_party": {}, "user_veyras": [], "user_equipments": [], "user_abilities": [],
            "user_chapters": [], "user_items": [{"item_id": 110002, "item_count": 20}]})");
    }

    void AnswerSoThatTheCallThrows() {
        // The reply itself is valid; the error comes from the resolver. A new one is installed
        // each time because it contradicts just its first reply.
        Api::ResponseResolver = MakeShared<ContradictingResolver>();
        AnswerWith("");
    }

    Task<bool> Pay(int tier) {
        // The purchase has to start first, since it opens the sheet whose button is tapped. An
        // order that is already pending brings up no sheet, so such tests call BuyProductID
        // directly.
        const Task<bool> purchase = Manager->BuyProductID(MasterUtility::GetTier(tier));
        Tap("storeBuyButton");
        return purchase;
    }

    // Built anew for each use, so that nothing kept in memory can hide what the files say.
    static StoreOrders Orders() { return StoreOrders(ObfuscatedAccountIdOf(0)); }
    static bool IsPending(int tier) { return Orders().Find(ProductOf(tier)).has_value(); }

    Testing::ScriptedServer Remote;
    Ref<PurchaserManager> Manager = PurchaserManager::Instance();
    Ref<Node> Scene;
};

TEST_F(Purchases, EachKindOfGoodsGoesToItsOwnEndpointAndUpdatesTheMonthsSpending) {
    const struct {
        int Tier;
        const char* Path;
        // The receipt in the middle of the body differs from order to order, so only the beginning
        // and the end are compared.
        const char* Start;
        const char* End;
    } cases[] = {
        {Crystals, "/shop/purchase_item", R"({"shop_pack_id":1,"count":1,)", R"(:100,"is_skip_ad":0})"},
        {Weekly, "/shop/purchase_daily_pack", R"({"shop_pack_id":2,)", R"(:200,"is_skip_ad":null})"},
        {Agent, "/character/purchase_veyra", R"({"veyra_id":2,)", R"("currency":"JPY","currency_price":300})"},
        {Pass, "/season/purchase_battle_pass", R"({"receipt":"{\"orderId\")", ":400}"},
        {GachaPlay, "/gacha/play_gacha", R"({"gacha_id":1,"count":0,)", R"(:500,"is_use_ad":0,"is_skip_ad":null})"},
    };
    SetUpStore();
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.Path);
        GetDataStore<UserDataStore>()->SetMonthlyPurchased(0);
        const std::size_t number = Remote.Requests().size();
        Answer(1);
        // The replies for these two leave out the items, which costs a second request and needs a
        // second reply.
        if (expected.Tier == Agent || expected.Tier == Pass) {
            AnswerWithItems();
        }

        EXPECT_TRUE(RunUntilDone(Pay(expected.Tier)));

        // Taken by its index, not as the last one, because the request for the items may come
        // after it.
        const auto request = Remote.Requests()[number];
        EXPECT_THAT(request.Head, HasSubstr(expected.Path));
        EXPECT_THAT(request.Body, testing::AllOf(testing::StartsWith(expected.Start), testing::EndsWith(expected.End)));
        EXPECT_EQ(GetDataStore<UserDataStore>()->MonthlyPurchased.Value(), 700);
        EXPECT_FALSE(IsPending(expected.Tier));
    }
    EXPECT_FALSE(RunUntilDone(Pay(Gold)));
    EXPECT_FALSE(RunUntilDone(Pay(Unused)));
    // Five purchases and two requests for items make seven. Gold and Unused fail without asking
    // the server.
    EXPECT_EQ(Remote.Requests().size(), std::size(cases) + 2);
}

TEST_F(Purchases, AReplyThatLeavesOutTheMonthsSpendingKeepsIt) {
    SetUpStore();
    GetDataStore<UserDataStore>()->SetMonthlyPurchased(900);
    // An unrelated field takes the place of the monthly sum. A missing sum must not be read as 0,
    // which would wipe out the 900.
    AnswerWith(R"({"state": 1})", R"("is_over_stack_limit": 0)");
    EXPECT_TRUE(RunUntilDone(Pay(Weekly)));
    EXPECT_EQ(GetDataStore<UserDataStore>()->MonthlyPurchased.Value(), 900);
}

TEST_F(Purchases, ThePassFetchesTheItemsThatItsReplyLeavesOut) {
    SetUpStore();
    Answer(1);
    AnswerWithItems();
    EXPECT_TRUE(RunUntilDone(Pay(Pass)));
    EXPECT_EQ(GetDataStore<UserItemsDataStore>()->GetUserItemByItemId(110002)->ItemCount, 20);
}

TEST_F(Purchases, OnlyAnAcceptedOrderIsFinished) {
    SetUpStore();
    Answer(3);
    EXPECT_FALSE(RunUntilDone(Pay(Crystals)));
    // With this verdict the order stays in the store, which is what allows the later attempts to
    // send it again.
    EXPECT_TRUE(IsPending(Crystals));

    // From here on the unfinished order is delivered again, with no sheet.
    Answer(5);
    EXPECT_FALSE(RunUntilDone(Manager->BuyProductID(MasterUtility::GetTier(Crystals))));
    EXPECT_TRUE(RunUntil([] { return TextOf("titleText") == TextManager::Get("old_receipt_dialog_title_text"); }));
    Tap("positiveButton");
    // The next attempt must not begin while this purchase still counts as running.
    EXPECT_TRUE(RunUntil([&] { return !Manager->IsPurchasesing; }));
    EXPECT_TRUE(IsPending(Crystals));

    // The caller gets false here too, but this verdict settles the order, so it leaves the store.
    Answer(2);
    EXPECT_FALSE(RunUntilDone(Manager->BuyProductID(MasterUtility::GetTier(Crystals))));
    EXPECT_FALSE(IsPending(Crystals));
    // The first and third requests are equal: a repeated delivery carries the same receipt, not a
    // new order.
    EXPECT_EQ(Remote.Requests()[0].Body, Remote.Requests()[2].Body);
}

TEST_F(Purchases, TheBuyerIsToldOfAnErrorAndOfAMissingPresenter) {
    SetUpStore();
    AnswerSoThatTheCallThrows();
    EXPECT_FALSE(RunUntilDone(Pay(Crystals)));
    EXPECT_EQ(TakeErrors().size(), 1);
    // An exception must release both the purchase mark and the back key. If either stayed locked,
    // the player could neither buy again nor go back.
    EXPECT_FALSE(Manager->IsPurchasesing);
    EXPECT_TRUE(AndroidBackKeyManager::IsEnableBackKey());

    Scene->Destroy();
    // One frame lets the destruction take effect before the next purchase looks for the presenter.
    Loop::RunFrames(1);
    EXPECT_FALSE(RunUntilDone(Pay(Weekly)));
    EXPECT_FALSE(Manager->IsPurchasesing);
    // Neither order received a verdict, so both are kept for a later delivery.
    EXPECT_TRUE(IsPending(Crystals) && IsPending(Weekly));
}

TEST_F(Purchases, UnfinishedOrdersWaitForABirthDateAndThenGoOneByOnePastAnError) {
    // The orders are put into the store directly, as if an earlier run had left them unfinished.
    for (const int tier : {Crystals, Weekly, Pass}) {
        Orders().Place(ProductOf(tier), /*isDeferred=*/false);
    }
    GetDataStore<UserDataStore>()->IsBirthDate.Set(0);
    SetUpStore();
    Loop::RunFrames(10);
    // Ten frames without a request show that the orders are held back, though the manager already
    // lists all three.
    EXPECT_TRUE(Remote.Requests().empty());
    EXPECT_EQ(Manager->GetPendingProducts().size(), 3);

    GetDataStore<UserDataStore>()->IsBirthDate.Set(1);
    // The replies are used in the order they are queued: the error meets Crystals, the next
    // verdict Weekly, the third the pass, and the last one brings the items. This works because
    // one order is sent at a time.
    AnswerSoThatTheCallThrows();
    Answer(1);
    Answer(2);
    AnswerWithItems();
    SetUpStore();
    EXPECT_TRUE(RunUntil([] { return !IsPending(Pass); }));
    EXPECT_EQ(TakeErrors().size(), 1);
    // The order that met the error stays pending, while those behind it were still handled.
    EXPECT_TRUE(IsPending(Crystals));
    EXPECT_FALSE(IsPending(Weekly));
}

TEST_F(Purchases, TheRestoreHeedsOnlyTheVerdictOnItsOwnOrder) {
    Orders().Place(ProductOf(Crystals), /*isDeferred=*/false);
    // Without a birth date the set-up doesn't send the order itself, which leaves it to the calls
    // of RestoreIfneeded below.
    GetDataStore<UserDataStore>()->IsBirthDate.Set(0);
    SetUpStore();

    AnswerWith(R"({"id": "another", "state": 1})");
    EXPECT_FALSE(RunUntilDone(Manager->RestoreIfneeded()));
    // The verdict belongs to another id, so the restore fails, yet the monthly sum in the same
    // reply is still taken over.
    EXPECT_EQ(GetDataStore<UserDataStore>()->MonthlyPurchased.Value(), 700);

    AnswerWith("");
    EXPECT_TRUE(RunUntilDone(Manager->RestoreIfneeded()));
    EXPECT_FALSE(IsPending(Crystals));
}

TEST_F(Purchases, APurchaseThatCannotStartSaysWhy) {
    const auto attempt = [&](int tier) {
        const auto ignore = [](const auto&...) {};
        // The handlers do nothing but have to be there: a purchase with none is turned away as
        // NonReceiveMessage, as the last check shows.
        return Manager->BuyProductID(tier, {.Success = {Manager, ignore}, .Failure = {Manager, ignore}});
    };
    EXPECT_EQ(attempt(Crystals), BuyFailureResult::NonInit);

    Reachability::IsReachable = false;
    SetUpStore();
    // The network is back before the purchase, so it fails because of the failed set-up and not
    // for want of a connection.
    Reachability::IsReachable = true;
    EXPECT_FALSE(RunUntilDone(Manager->BuyProductID(MasterUtility::GetTier(Crystals))));

    Manager->Initialize();
    // No frame has run since Initialize, so the manager is still starting.
    EXPECT_EQ(attempt(Crystals), BuyFailureResult::Initializing);
    SetUpStore();
    EXPECT_EQ(attempt(99), BuyFailureResult::UnkownItem);
    EXPECT_EQ(Manager->BuyProductID(Crystals, {}), BuyFailureResult::NonReceiveMessage);
}

TEST_F(Purchases, AReceiptGivesWhatPartsItHas) {
    const struct {
        const char* Text;
        NullableText Receipt;
        NullableText Signature;
    } cases[] = {
        {"", "", ""},
        {"[]", nullptr, ""},
        {R"({"Payload": "7"})", nullptr, nullptr},
        {R"({"Payload": "{\"json\": \"a\"}"})", "a", nullptr},
        {R"({"Payload": "{\"json\": \"a\", \"signature\": \"b\"}"})", "a", "b"},
    };
    for (const auto& expected : cases) {
        NullableText receipt, signature;
        QuorIAP::PurchaserUtility::AnalysisReceipt({.Receipt = expected.Text}, receipt, signature);
        EXPECT_TRUE(receipt == expected.Receipt && signature == expected.Signature) << expected.Text;
    }
    EXPECT_EQ(PurchaserManager::GetOrderId(R"({"orderId": "a"})"), "a");
}

TEST_F(Purchases, TheUtilityFinishesAGrantedOrderAndExplainsARefusedOne) {
    using QuorIAP::PurchaserUtility;
    using enum QuorIAP::PurchaseProcessState;
    // Reads the message before tapping the button, since the tap closes the dialog. The task is
    // then run to its end, so the next notice doesn't meet an open one.
    const auto messageOf = [](const Task<>& notice) {
        RunUntil([] { return !TextOf("scrollMessage").empty(); });
        const std::string message = TextOf("scrollMessage");
        Tap("positiveButton");
        RunUntilDone(notice);
        return message;
    };
    Orders().Place(ProductOf(Crystals), /*isDeferred=*/false);
    // Keeps the pending order from being sent, because this test hands the verdicts to the utility
    // itself.
    GetDataStore<UserDataStore>()->IsBirthDate.Set(0);
    PurchaserUtility::PurchaserManagerInitialize();
    ASSERT_TRUE(RunUntil([&] { return !Manager->GetPendingProducts().empty(); }));
    const StoreProduct product = Manager->GetPendingProducts().at(0);

    for (const auto refusal : {OutsideSales, LimitBuy, InvalidProductionID, ReceiptOtherUser, BuyRestriction}) {
        EXPECT_THAT(messageOf(PurchaserUtility::AfterRunPurchaseAtStore(refusal, product)),
                    HasSubstr(product.TransactionId));
    }
    // None of the refusals finishes the order, and the limit stays noted after them.
    EXPECT_TRUE(Manager->Purchaselimit && IsPending(Crystals));

    RunUntilDone(PurchaserUtility::AfterRunPurchaseAtStore(SuccessBuy, product));
    EXPECT_FALSE(IsPending(Crystals));
    // The order of the keys matters: both rounds make the same call, but the first reports the
    // success and the second a failure.
    for (const char* key : {"purchase_restore_process_success", "purchase_restore_process_failed"}) {
        EXPECT_EQ(messageOf(PurchaserUtility::ShowNotifyRestoreDialog()), TextManager::Get(key));
    }

    PurchaserUtility::RunPurchaseAtGooglePlay();
    EXPECT_TRUE(PurchaserUtility::IsBusyRestoreProcess);
    // The busy mark belongs to the class, and creating the component clears it.
    Scene->AddComponent<PurchaserUtility>();
    EXPECT_FALSE(PurchaserUtility::IsBusyRestoreProcess);
}

TEST_F(Purchases, AWrongByteLosesNoOrder) {
    Orders().Place(ProductOf(Crystals), /*isDeferred=*/false);
    const std::string orderId = Orders().Find(ProductOf(Crystals))->OrderId;
    for (const std::string& file : Files::List(DataFolder() + "/stand_in_store")) {
        // Each round damages one byte of one file. The lookup must find the same order and also
        // write the file back whole, so the damage never adds up from round to round.
        const Bytes sound = Files::ReadBytes(file);
        for (const std::size_t place : WrongBytes::PlacesIn(sound)) {
            Files::Write(file, WrongBytes::Spoil(sound, place));
            const auto order = Orders().Find(ProductOf(Crystals));
            EXPECT_TRUE(order && order->OrderId == orderId) << place;
            EXPECT_EQ(Files::ReadBytes(file), sound) << place;
        }
    }
}

TEST_F(Purchases, TwoDamagedFilesMakeRoomForNewOrders) {
    Orders().Place(ProductOf(Crystals), /*isDeferred=*/false);
    for (const std::string& file : Files::List(DataFolder() + "/stand_in_store")) {
        // The same change goes into every file, so no sound copy is left to repair from. Weekly
        // isn't found either, although its name now stands in the files: changed contents are not
        // taken for an order.
        Files::Write(file, Replace(Files::ReadText(file), ProductOf(Crystals), ProductOf(Weekly)));
    }
    EXPECT_FALSE(IsPending(Crystals) || IsPending(Weekly));
    Orders().Place(ProductOf(Weekly), /*isDeferred=*/false);
    // The damaged files must not block the store, so a new order can be placed and found again.
    EXPECT_TRUE(IsPending(Weekly));
}

TEST_F(Purchases, AProductKeepsItsLastPriceAndCanBeGreyedOut) {
    QuorIAP::PurchaserData product;
    product.Setup("¥160");
    EXPECT_TRUE(product.IsSetup);
    product.Setup("");
    // An empty price marks the product as not set up but leaves the last known text for display.
    EXPECT_TRUE(!product.IsSetup && product.LocalizedPriceString == "¥160");

    const auto view = Scene->AddComponent<QuorIAP::PurchaseView>();
    // The object to grey out is still missing here, and the call has to cope with that.
    view->SetActiveGrayScale(true);
    view->GrayScaleObject = Node::Create("grey");
    view->SetActiveGrayScale(false);
    EXPECT_FALSE(view->GrayScaleObject->IsActiveSelf());
}

} // namespace
} // namespace Quor
