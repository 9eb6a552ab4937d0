/*
 * Exercises the shop from the price rules of a single pack up to whole purchases. Some tests list
 * their own packs and put one section of a template on the screen, while others enter home, let
 * the shop presenter update its content and buy packs from the list that the store then holds.
 * Whether a pack is sold out comes from its purchase record, so a test changes the record first
 * and refreshes the view afterwards. Purchases pass through a chain of dialogs that must be tapped
 * in order before the balance or the next dialog is checked.
 */
#include "app/dialogs/custom_dialog.h"
#include "engine/assets/templates.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/items.h"
#include "network/store_writers.h"
#include "outgame/shop/buy_item_effect.h"
#include "outgame/shop/crystal_shop_dialog.h"
#include "outgame/shop/daily/daily_pack_dialog.h"
#include "outgame/shop/gold/gold_shop_content.h"
#include "outgame/shop/sections/costume_ticket_shop_list_item_view.h"
#include "outgame/shop/sections/paid_stone_shop_view.h"
#include "outgame/shop/sections/pass_shop_view.h"
#include "outgame/shop/sections/resouce_pack_list_item_view.h"
#include "outgame/shop/sections/system_voice_shop_view.h"
#include "outgame/shop/shop_pack_data.h"
#include "outgame/shop/shop_presenter.h"
#include "outgame/shop/shop_view.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/shop_packs.h"
#include "purchases/ads_manager.h"
#include "tests/support/battle_test.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/icons/product_icon_view.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using LocalAppConst::ShopType;
using ShopCatalogue::Pack;
using testing::ElementsAre;

constexpr int FreeCrystal = 100002;
constexpr int FreeGold = 100003;
constexpr int Scroll = 110002;
/// Groups of the sample content, with one line and with several.
constexpr int OneItem = 13102;
constexpr int Bundle = 13104;
constexpr int TierOf160Yen = 1;

// Builds on the battle fixture because several tests need the real home screen. The helpers list
// packs, change their purchase records, show a section and read its texts.
class ShopTest : public BattleTest {
protected:
    /// Lists a shop with those packs, numbered from 1 and not bought yet.
    static ShopCatalogue::Packs List(ShopType type, std::vector<Models::ShopPack> packs) {
        const auto list = MakeShared<Models::GetShopListResponse>();
        list->Shops = {Share(Models::Shop{.Id = 1, .Name = "shop_name_packs", .Type = static_cast<int>(type)})};
        for (Models::ShopPack& pack : packs) {
            // The id is taken from the count before the pack is added, so the first gets 1. Rows
            // of a ShopPacks test table line up with the packs in this order.
            pack.Id = list->ShopPacks.Count() + 1;
            pack.ShopId = 1;
            list->ShopPacks.push_back(Share(std::move(pack)));
            list->UserShopPacks.push_back(Share(Models::UserShopPack{.ShopPackId = list->ShopPacks.back()->Id}));
        }
        StoreWriters::UpdateShopList(list);
        // The view holds the very objects that were put into the response, which lets a test alter
        // a pack after it has been listed.
        return list->ShopPacks.View();
    }

    // Searches the response that the store holds at that moment. The tests that use it rely on the
    // shop presenter having updated its content first, not on List.
    static Pack Listed(int packId) {
        return GetDataStore<ShopListDataStore>()->GetShopListResponse()->ShopPacks.Find(
            [packId](const Pack& pack) { return pack->Id == packId; });
    }

    // One purchase uses up a PurchaseLimit of 1. Only the record changes, so a view that is
    // already showing the pack must be given its data again or updated.
    static void MarkBought(const Pack& pack) { ShopCatalogue::RecordOf(*pack)->ResetPurchaseCount = 1; }

    /// Puts one of the test template's sections on the screen.
    template <class View>
    static Ref<View> Show(std::string_view name) {
        const Ref<Node> section = Templates::Spawn("tests/outgame/shop_sections")->FindDescendant(name);
        // The section is activated before its view is handed out, so a caller starts with a
        // section that is switched on.
        section->SetActive(true);
        return section->GetComponent<View>();
    }

    static std::vector<std::string> TextsOf(std::string_view name) {
        // Two frames are run first, so that texts changed by the call just before are in place.
        // Reading texts therefore moves the game on a little.
        Loop::RunFrames(2);
        std::vector<std::string> texts;
        for (const auto& object : Inspection::VisibleObjects()) {
            if (object.Target->Name == name) {
                texts.push_back(object.Text);
            }
        }
        return texts;
    }
};

TEST_F(ShopTest, APackKnowsHowItIsPaidAndHowManyViewsAreLeft) {
    using enum ShopPackConsumType;
    // The order of the checks matters when a pack has several ways to pay: views of an
    // advertisement win over a store tier, and a tier wins over a payment item. Among the payment
    // items, 199999 counts as gold although it is not the usual gold item, and the scroll is none
    // of the known currencies.
    const std::pair<Models::ShopPack, ShopPackConsumType> cases[] = {
        {{.AdsenseTimes = 3, .TierId = 5}, AD},   {{.PaymentItemId1 = FreeGold, .TierId = 5}, Purchase},
        {{.PaymentItemId1 = FreeCrystal}, Stone}, {{.PaymentItemId1 = 199999}, Gold},
        {{.PaymentItemId1 = Scroll}, Other},
    };
    for (const auto& [pack, type] : cases) {
        EXPECT_EQ(ShopPackData(MakeShared<Models::ShopPack>(pack), nullptr).ConsumType, type);
    }

    // Three views are allowed and each takes an hour to come back. Full recovery is 90 minutes
    // away, so two views are still missing and one is left. The nearer of the two returns after 90
    // - 60 = 30 minutes.
    const auto video = Share(Models::ShopPack{.AdsenseTimes = 3, .AdsenseInterval = 1});
    const auto record = Share(Models::UserShopPack{.AdRecoveredAt = ServerClock().Now() + TimeSpan::FromMinutes(90)});
    // A pack without a purchase record cannot be viewed, even though its own data allows three
    // views.
    EXPECT_FALSE(ShopPackData(video, nullptr).IsAdView());
    EXPECT_EQ(ShopPackData(video, record).ADCount, 1);
    EXPECT_EQ(ShopCatalogue::AdRecoveryTime(*video, record), TimeSpan::FromMinutes(30));
    // 47 hours and 5 minutes make one day and 23 hours. Once days are shown, the minutes are
    // dropped.
    EXPECT_EQ(ShopCatalogue::AdRecoveryText({47, 5, 0}), "1d 23h to next");
}

TEST_F(ShopTest, APaidShopPutsSoldOutBundlesLastAndShowsEachOnesTerm) {
    // The extra half minute keeps the text at "2h 30m" while the frames of the test go by. With
    // exactly 150 minutes it would soon drop to 29.
    const DateTime soon = ServerClock().Now() + TimeSpan::FromMinutes(150.5);
    const auto packs = List(ShopType::PaidStoneShop,
                            {{.Name = "pack_name_smith", .ShopItemGroupKey = Bundle, .PurchaseLimit = 1, .EndAt = soon},
                             {.Name = "pack_name_trainer", .ShopItemGroupKey = Bundle, .PurchaseLimit = 1}});
    // The first pack listed is the one sold out, so the trainer's bundle can come first only if
    // the section reorders them.
    MarkBought(packs[0]);
    Show<PaidStoneShopView>("paidShop")->SetData(packs, *ShopCatalogue::Shops().front());
    EXPECT_THAT(TextsOf("itemNameText"), ElementsAre("Trainer's Bundle"));
    // The bundle in front has no end date, so no term may be shown for it, not even that of its
    // neighbour.
    EXPECT_THAT(TextsOf("limitText"), ElementsAre());

    Tap("leftButton");
    EXPECT_THAT(TextsOf("limitText"), ElementsAre("Ends in 2h 30m"));
    // The button of the sold-out bundle is still found, but it offers no point at which it could
    // be tapped.
    EXPECT_FALSE(Inspection::Find("buyButton")->TapPoint);
}

TEST_F(ShopTest, APackWithoutPicturesOfItsOwnShowsThePanels) {
    // The first row names a picture and the second is empty, which gives the two packs below one
    // case each.
    TestTables::Use<MasterData::ShopPacks>({{{"ResourceImage", "shop_backdrop_purple"}}, {}});
    const auto packs = List(ShopType::PaidStoneShop, {{.ShopItemGroupKey = Bundle}, {.ShopItemGroupKey = Bundle}});
    const auto panel = Show<PaidStoneShopView>("paidShop")->GetComponentInChildren<ResoucePackListItemView>();
    const auto backdrop = panel->GetNode()->FindDescendant("panelImage")->GetComponent<Image>();
    // The panel's own picture has to be remembered before any data is set, because the first pack
    // replaces it.
    const Shared<Sprite> own = backdrop->GetSprite();
    panel->SetData(packs[0], true);
    // The new picture may take some frames to arrive. The return to the panel's own one is checked
    // without running any, so it has to happen at once.
    EXPECT_TRUE(RunUntil([&] { return backdrop->GetSprite() != own; }));
    panel->SetData(packs[1], true);
    EXPECT_EQ(backdrop->GetSprite(), own);
}

TEST_F(ShopTest, ThePassSectionGoesRoundItsPassesAndSellsTheOneShown) {
    const auto passes =
        List(ShopType::ADSkip, {{.Name = "pack_name_welcome"}, {.Name = "pack_name_ad_pass", .TierId = TierOf160Yen}});
    const auto section = Show<PassShopView>("passShop");
    Pack chosen;
    section->Initialize([&](Pack pass) {
        chosen = pass;
        return Task<bool>();
    });
    section->SetSeasonData();
    section->SetSkipAdPassData(passes);
    // Setting the data leaves the section hidden, so no price is visible until its node is
    // activated below.
    EXPECT_THAT(TextsOf("priceText"), ElementsAre());

    section->GetNode()->SetActive(true);
    // The first pass has no store tier and no payment item, which is shown as free.
    EXPECT_THAT(TextsOf("priceText"), ElementsAre("Free"));
    Tap("leftButton");
    Shot("shop_passes");
    EXPECT_THAT(TextsOf("priceText"), ElementsAre("¥160"));
    Tap("skipAdPassItemView");
    // The click must hand over the pass that is on show, not the first of the list.
    EXPECT_EQ(chosen, passes[1]);

    // The list shrinks to one pass while the second is being shown, so the section has to move
    // back to a pass that still exists.
    section->SetSkipAdPassData({passes[0]});
    EXPECT_THAT(TextsOf("priceText"), ElementsAre("Free"));
}

TEST_F(ShopTest, TheVoiceSectionListsByPriorityAndPassesOnOneClickForAPackWithinItsLimit) {
    const Models::ShopPack voice{.Name = "pack_name_lenmi", .ShopItemGroupKey = OneItem, .PurchaseLimit = 1};
    // The third pack has neither an item group nor a limit, and the prices expected below show
    // that it is left out.
    const auto packs = List(ShopType::SystemVoiceShop, {voice, voice, {.Name = "pack_name_lenmi"}});
    packs[0]->TierId = TierOf160Yen;
    packs[1]->PaymentItemId1 = FreeCrystal;
    packs[1]->PaymentItemQuantity1 = 50;
    // The other voice keeps priority 0, so the higher number puts this one first although it was
    // listed second.
    packs[1]->SortPriority = 1;
    const auto section = Show<SystemVoiceShopView>("voiceShop");
    std::vector<Pack> chosen;
    section->OnClickSystemVoiceBuyButton.Subscribe(section,
                                                   [&](Shared<ShopPackData> data) { chosen.push_back(data->Data); });
    bool isAskedForTips = false;
    section->OnClickTipsButton().Subscribe(section, [&] { isAskedForTips = true; });
    section->UpdateSystemVoiceShop();
    // The second update must not double the rows or the click handlers. Two prices and a single
    // reported pack prove both.
    section->UpdateSystemVoiceShop();
    EXPECT_THAT(TextsOf("priceText"), ElementsAre("x50", "¥160"));
    Tap("tipsButton");
    EXPECT_TRUE(isAskedForTips);
    Tap("buyButton");
    EXPECT_THAT(chosen, ElementsAre(packs[0]));

    MarkBought(packs[0]);
    section->UpdateSystemVoiceShop();
    // Only the voice that was bought may be covered, while the other stays on sale.
    EXPECT_EQ(TextsOf("dissableScreen").size(), 1);
    Shot("shop_voices");
}

TEST_F(ShopTest, ATicketTileShowsItsCountAndPriceAndIsBoughtByAClick) {
    const auto tile = Show<CostumeTicketShopListItemView>("ticketTile");
    int clicks = 0;
    for (int refresh = 0; refresh < 2; ++refresh) {
        // The old listener is removed before each new one is added, as on a refresh. Without that
        // the single tap below would count twice.
        tile->RemoveButtonListener();
        tile->OnClickBuyButton().Subscribe(tile, [&] { ++clicks; });
    }
    tile->Initialize({.ShopItemGroupKey = OneItem,
                      .PaymentItemId1 = FreeCrystal,
                      .PaymentItemQuantity1 = 40,
                      .IconImage = "icons/ticket"});
    Tap("buyButton");
    EXPECT_EQ(clicks, 1);
    EXPECT_THAT(TextsOf("ticketValueText"), ElementsAre("x5"));
    EXPECT_THAT(TextsOf("priceText"), ElementsAre("x40"));
    Shot("shop_ticket");
}

TEST_F(ShopTest, AProductShowsItsPriceUntilItsLimitAndALineOnlyItsPrizes) {
    const Pack offer = List(
        ShopType::ExchangeShop,
        {{.ShopItemGroupKey = OneItem, .PurchaseLimit = 1, .PaymentItemId1 = Scroll, .PaymentItemQuantity1 = 5}})[0];
    StoreWriters::UpdateUserItems({Share(Models::UserItem{.ItemId = Scroll, .ItemCount = 5})});
    const auto product = Show<ProductIconView>("product");
    const auto balloon = product->GetNode()->Parent()->FindChild("balloonTip")->GetComponent<BalloonTipView>();
    int clicks = 0;
    for (int refresh = 0; refresh < 2; ++refresh) {
        // Setting the data again has to replace the click handler, which is why one tap may raise
        // the count only to 1.
        product->SetData(offer, balloon, {}, [&] { ++clicks; });
    }
    Tap("itemIconButton");
    EXPECT_EQ(clicks, 1);
    EXPECT_THAT(TextsOf("consumption"), ElementsAre("5"));

    MarkBought(offer);
    // The record was changed behind the icon's back, so the icon must be told to look again. After
    // that a tap lands on the mask and explains the limit instead of buying.
    product->IconUpdate();
    Loop::RunFrames(30);
    Tap("mask");
    EXPECT_EQ(TextOf("tipText"), TextManager::Get("exchange_limit_text"));
    Shot("shop_product");

    // The product and the prize line use the same object names. Hiding the product keeps its price
    // and button out of the searches that follow.
    product->GetNode()->SetActive(false);
    Show<ProductItemLineContentView>("line")->SetData(
        {{MasterUtility::GetItem(Scroll), 2, 5, 10}, {}, {MasterUtility::GetItem(310012), 1, 1, 1}}, balloon);
    // Three entries go in and two texts come out, because the empty entry in the middle shows
    // nothing.
    EXPECT_THAT(TextsOf("consumption"), ElementsAre("2/5", "1/1"));
    Shot("shop_prizes");
    Tap("itemIconButton");
    EXPECT_EQ(TextOf("tipText"), TextManager::Get("item_description_forge_scroll"));
}

TEST_F(ShopTest, TheIconsOfAPurchaseFlyToTheBalanceThatTheyAreGiven) {
    const auto burst = Show<BuyItemEffectListView>("burst");
    const auto purse = RectTransform::Of(*burst->GetNode()->Parent()->FindChild("purse"));
    Loop::RunFrames(1);
    burst->SetDestination(purse);
    burst->PlayEffect(RectTransform::Of(*burst->GetNode()), {});
    // The icon is picked up right after the effect starts, as the last child of the burst. It is
    // followed by reference because it is switched off at the end of its flight.
    const Ref<Node> icon = burst->GetNode()->Children().back();
    EXPECT_TRUE(RunUntil([&] { return !icon->IsActiveSelf(); }));
    // The icon must have reached the purse exactly by the time it disappears, not merely have
    // faded on the way.
    EXPECT_EQ(icon->Position(), purse->GetNode()->Position());
}

TEST_F(ShopTest, TheCrystalDialogReportsOnlyThePurchasesOfItsOwnOpening) {
    List(ShopType::CrystalShop, {{.TagValue1 = 50, .ShopItemGroupKey = 5101, .TierId = TierOf160Yen}});
    const CrystalShopDialogParameter opener{.Buy = [](Pack) -> Task<bool> { co_return true; }};
    // Every purchase succeeds, and the same opener serves both openings. The second one buys
    // nothing, so an answer of true there could only be left over from the first.
    for (const bool buys : {true, false}) {
        const Task<bool> dialog = CrystalShopDialogView::Show(opener);
        EXPECT_THAT(TextsOf("crystalCountText"), ElementsAre("150 Crystals"));
        if (buys) {
            Tap("buyButton");
        }
        Tap("closeButton");
        EXPECT_EQ(RunUntilDone(dialog), buys);
    }
}

TEST_F(ShopTest, ADailyPackThatAlsoCostsCurrencyOpensShopsThatSellAtHome) {
    EnterHome();
    // The pack has a price in the store and also costs 99,999 gold. The coin button leads to the
    // shop that sells the currency in question.
    const auto pack = Share(Models::ShopPack{.Name = "pack_name_daily_deal",
                                             .PaymentItemId1 = FreeGold,
                                             .PaymentItemQuantity1 = 99'999,
                                             .TierId = TierOf160Yen});
    const auto parameter = MakeShared<DailyPackDialogParameter>();
    parameter->DailyPacks = Share(Models::GetDailyPackListResponse{.DailyShopPacks = {pack}});
    const Task<> dialog = CustomDialog<DailyPackDialogView>::Show(parameter);
    Tap("packItemCoinButton");
    EXPECT_FALSE(Inspection::Find("specialPackToggle"));
    Tap("shopListRect/gold_tile/buyButton");
    Tap("footer/buyButton");
    EXPECT_TRUE(RunUntil([] { return TextOf("goldNum") == "16000"; }));
    PressBack();

    // The dialog shares this pack, so changing its currency while the dialog is open sends the
    // next tap to the crystal shop instead.
    pack->PaymentItemId1 = FreeCrystal;
    Tap("packItemCoinButton");
    Tap("crystal_row/buyButton");
    EXPECT_TRUE(RunUntil([] { return TextOf("subTitleText") == "Hoard of Crystals"; }));
    // Several dialogs are open by now and have buttons of the same name, so the path says which
    // one is meant. The order is fixed: confirmation, age check, store, then the finish dialog.
    Tap("pack_buy_confirm_dialog/popup/dialogRect/footer/buyButton");
    Tap("age_verification_dialog/popup/dialogRect/footer/positiveButton");
    Tap("storeBuyButton");
    EXPECT_TRUE(
        RunUntil([] { return TextOf("messageText").starts_with("You received 7,500 Crystals, and 1,500 more"); }));
    Tap("buy_finish_dialog/popup/dialogRect/footer/closeButton");
    EXPECT_TRUE(RunUntil([] { return Inspection::Find("common_bonus_dialog").has_value(); }));
}

TEST_F(ShopTest, ThePurchasesOfTheHiddenSectionsReachTheServer) {
    constexpr int GoldForAVideo = 6101;
    constexpr int GoldForCrystals = 6102;
    constexpr int Crystals = 5101;
    EnterHome();
    const auto shop = FindComponent<ShopPresenter>();
    shop->UpdateContent();
    // The reference follows the live balance, while goldBefore is a copy. The sums below therefore
    // add up over the whole test: 1000, then 2000, then 2500.
    const auto& gold = GetDataStore<UserDataStore>()->AllGold;
    const auto goldBefore = gold.Value();

    const auto view = FindComponent<ShopView>();
    // A gold pack is passed to the purchase of a pass, so that the result can be read from the
    // gold balance.
    const Task<bool> pass = view->PurchaseAdSkip(Listed(GoldForCrystals));
    Tap("footer/buyButton");
    Tap("buy_finish_dialog/popup/dialogRect/footer/closeButton");
    EXPECT_TRUE(RunUntilDone(pass));
    EXPECT_EQ(gold.Value(), goldBefore + 1000);

    const Task<> voice = shop->DoSystemVoiceShopPurchase(MakeShared<ShopPackData>(Listed(GoldForCrystals)));
    Tap("footer/buyButton");
    Tap("buy_finish_dialog/popup/dialogRect/footer/closeButton");
    RunUntilDone(voice);
    EXPECT_EQ(gold.Value(), goldBefore + 2000);

    // The advertisements must be set up before the video is asked for.
    AdsManager::Instance()->Initialize();
    const Task<bool> video =
        FindComponent<GoldShopContentPresenter>(Inactive::Include)->BuyGoldShopADView(Listed(GoldForAVideo));
    Tap("positiveButton");
    ASSERT_TRUE(RunUntil([] { return Inspection::Find("standInAd").has_value(); }));
    Loop::RunFrames(4 * 60);
    // The close button is tapped only if it is there. In both cases the task must end with true
    // and 500 gold must have been added.
    if (Inspection::Find("adCloseButton")) {
        Tap("adCloseButton");
    }
    EXPECT_TRUE(RunUntilDone(video));
    EXPECT_EQ(gold.Value(), goldBefore + 2500);

    // The reply makes up for a level that the client has not heard of.
    GetDataStore<UserDataStore>()->Level.Set(0);
    shop->DoResoucePackShopPurchase(Listed(GoldForCrystals));
    Tap("footer/buyButton");
    Tap("buy_finish_dialog/popup/dialogRect/footer/closeButton");
    // The level was set to 0 before this purchase, so its reply counts as a rise and the rank-up
    // screen follows the finish dialog. That screen takes two taps, with time for its presentation
    // between them.
    EXPECT_TRUE(RunUntil([] { return Inspection::Find("screenButton").has_value(); }));
    Shot("shop_level_up");
    Tap("screenButton");
    Loop::RunSeconds(3);
    Tap("screenButton");
    EXPECT_TRUE(RunUntil([] { return !Inspection::Find("screenButton"); }));

    view->ScrollPaidShop();
    EXPECT_GT(view->GetNode()->GetComponentInChildren<ScrollView>(Inactive::Include)->Offset().y, 0);

    // Sending a pack here takes the same way as a choice in the view, so the confirmation with the
    // pack's name must open.
    view->BuyCrystalObservable.Send(Listed(Crystals));
    EXPECT_TRUE(RunUntil([] { return TextOf("subTitleText") == "Handful of Crystals"; }));
}

TEST_F(ShopTest, APriceTurnsRedWhenAnotherPurchaseHasUsedUpTheCrystals) {
    EnterHome();
    const auto shop = FindComponent<ShopPresenter>();
    shop->UpdateContent();
    // The draws checked are those of the last child, so the order of the children under this
    // parent matters.
    const Ref<Node> agentDraws = shop->GetNode()->FindDescendant("veyraGachaParent")->Children().back();
    const auto price = agentDraws->FindDescendant("leftPlayButtonView")->FindDescendant("consumeItemText");
    // The text is read from its node and not through Inspection, so it need not be visible on the
    // screen.
    EXPECT_EQ(price->GetComponent<Text>()->GetText(), "x250");

    constexpr int GoldForAllCrystals = 6104;
    shop->DoResoucePackShopPurchase(Listed(GoldForAllCrystals));
    Tap("footer/buyButton");
    Tap("buy_finish_dialog/popup/dialogRect/footer/closeButton");
    // The price turns red after the purchase without another call to UpdateContent, so it has to
    // follow the crystal balance by itself.
    EXPECT_TRUE(RunUntil([&] { return price->GetComponent<Text>()->GetText() == "<color=red>x250</color>"; }));
}

} // namespace
} // namespace Quor
