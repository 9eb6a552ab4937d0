/*
 * Checks the event panel's tries, prices and level list, then the refill dialog and the banner of
 * the exchange dialog. Show writes the player's used counts to the store and hands the panel an
 * event that runs from yesterday to tomorrow; the tests then read the panel's texts and buttons by
 * node name. Opened levels come from the chapter list in the store, which OpenFirstLevel or the
 * test itself fills.
 */
#include "app/dialogs/custom_dialog.h"
#include "engine/assets/templates.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/events.h"
#include "network/store_writers.h"
#include "outgame/events/event_content.h"
#include "outgame/events/event_content_view.h"
#include "outgame/events/event_count_recovery_dialog.h"
#include "outgame/events/event_level_select.h"
#include "outgame/events/turn_in_dialog.h"
#include "persistence/stores/api_access_data_store.h"
#include "protocol/models/event.h"
#include "protocol/models/shop.h"
#include "tests/support/game_test.h"
#include "widgets/balloon_tip_view.h"

namespace Quor {
namespace {

constexpr int GoldRush = 7;
constexpr int FirstLevel = 3008;
constexpr int Scroll = 110002;

class EventPanel : public GameTest {
protected:
    // Panel's own initializer, further down, runs before this body, so the view already exists
    // here.
    EventPanel() { Panel->Initialize(nullptr, {}); }

    /// Shows a quest of three tries, two paid and one free refill, to a player who has used so many.
    void Show(Models::UserEventQuest used, int limit = 3) {
        const DateTime now = ServerClock().Now();
        used.EventQuestId = GoldRush;
        // EventContent::Of receives the quest alone, so the used counts have to reach the panel
        // through the store, and must be there before SetData.
        StoreWriters::UpdateUserEventList({Share(std::move(used))});
        // A limit of 0 also sets both refill maximums to 0, which makes an event without any limit
        // on plays.
        Panel->SetData(EventContent::Of(Share(Models::EventQuest{.Id = GoldRush,
                                                                 .Name = "event_quest_name_gold",
                                                                 .Description = "event_quest_description_gold",
                                                                 .TimeLimit = limit,
                                                                 .TimeLimitMax = limit > 0 ? 2 : 0,
                                                                 .TimeLimitAdMax = limit > 0 ? 1 : 0,
                                                                 .StartAt = now.AddDays(-1),
                                                                 .EndAt = now.AddDays(1)})));
        Loop::RunFrames(2);
    }

    static void OpenFirstLevel() {
        StoreWriters::UpdateUserEventChapterList(
            {Share(Models::UserEventChapter{.EventQuestId = GoldRush, .ChapterId = FirstLevel})});
    }

    Ref<EventContentView> Panel =
        Clone(Templates::Load("ui/events/event_panel"), Templates::Spawn("tests/ui/shelf")->FindDescendant("shelf"))
            ->GetComponent<EventContentView>();
};

TEST_F(EventPanel, TheTriesRunOutThenTheRefillsAndThenThePlayButtonGoes) {
    // No level has been opened yet, so the panel has question marks in place of the numbers.
    Show({});
    EXPECT_EQ(TextOf("challengeLimitText") + TextOf("playText"), "? leftx?");

    OpenFirstLevel();
    // Tries left are 3 plus the refills taken, less the plays: 3 + 1 + 1 - 4 leaves 1 in the third
    // case. When none are left, the text counts refills instead: in the fourth case 3 + 2 - 5 is
    // 0, both paid refills are gone and the free one remains, hence "1 left" and the Refill
    // button.
    const struct {
        Models::UserEventQuest Used;
        std::string Tries;
        bool CanRefill;
    } cases[] = {
        {{.ChallengeCount = 2}, "1", false},
        {{.ChallengeCount = 3}, "3 left", true},
        {{.ChallengeCount = 4, .ChallengeCountRecovery = 1, .ChallengeCountAdRecovery = 1}, "1", false},
        {{.ChallengeCount = 5, .ChallengeCountRecovery = 2}, "1 left", true},
    };
    for (const auto& [used, tries, canRefill] : cases) {
        Show(used);
        EXPECT_EQ(TextOf("challengeLimitText"), tries);
        EXPECT_EQ(TextOf("playText") == "Refill", canRefill);
    }

    // Now 3 + 2 + 1 - 6 is 0 and no refill remains, so a message replaces the play button.
    Show({.ChallengeCount = 6, .ChallengeCountRecovery = 2, .ChallengeCountAdRecovery = 1});
    EXPECT_EQ(TextOf("openAtTimeText"), TextManager::Get("event_challenge_times_over"));
    EXPECT_FALSE(Inspection::Find("playButton"));

    // Without a limit even 99 plays leave the button in place, and the counter is hidden.
    Show({.ChallengeCount = 99}, /*limit=*/0);
    EXPECT_TRUE(Inspection::Find("playButton") && !Inspection::Find("challengeLimit"));
}

TEST_F(EventPanel, APlayCanBePricedInAnItem) {
    const auto price = Panel->GetNode()->FindDescendant("playText")->GetComponent<Text>();
    // The player holds no scrolls at first, so the price is red. Holding exactly the 3 asked for
    // is enough to turn it plain.
    Panel->SetItemPrayButton(Scroll, 3);
    EXPECT_EQ(price->GetText(), "<color=red>x3</color>");
    StoreWriters::UpdateUserItems({Share(Models::UserItem{.ItemId = Scroll, .ItemCount = 3})});
    Panel->SetItemPrayButton(Scroll, 3);
    EXPECT_EQ(price->GetText(), "x3");
}

TEST_F(EventPanel, TheLevelListOpensAtTheChosenLevelAndClosesOnASecondPress) {
    constexpr int LevelCount = 11;
    std::vector<TestTables::RowCells> levels;
    std::vector<Shared<Models::UserEventChapter>> opened;
    for (int level = 1; level <= LevelCount; ++level) {
        levels.push_back({{"EventQuestId", GoldRush}, {"Level", level}, {"ChapterId", level}});
        opened.push_back(Share(Models::UserEventChapter{.EventQuestId = GoldRush, .ChapterId = level}));
    }
    TestTables::Use<MasterData::EventQuestLevels>(levels);
    StoreWriters::UpdateUserEventChapterList(opened);
    Show({});

    const auto list = Templates::Spawn("ui/events/level_select", Panel->GetNode()->Parent()->Parent())
                          ->GetComponent<EventLevelSelect>();
    const auto scroll = list->GetNode()->FindDescendant("scrollRecrt")->GetComponent<ScrollView>();
    // Position 1 is the top of the list and 0 the bottom. Level 6 is the middle of 11 and lands at
    // 0.5, while levels near either end stop at the edge.
    const std::pair<int, float> cases[] = {{1, 1}, {3, 1}, {6, 0.5F}, {8, 0}, {LevelCount, 0}};
    for (const auto& [level, position] : cases) {
        Panel->SetLevelEventData(level);
        list->OnClickEventLevelSelectButton(Panel);
        EXPECT_FLOAT_EQ(scroll->VerticalPosition(), position) << level;
        // The second press has to close the list, or the first press of the next pass would close
        // it instead of opening it at the new level.
        list->OnClickEventLevelSelectButton(Panel);
        EXPECT_FALSE(list->GetNode()->IsActiveSelf());
    }
}

TEST_F(EventPanel, ARefillForAnItemShowsTheStockOnceItsLimitIsOutOfReach) {
    // With a maximum of 999 refills the counter ends in the 7 scrolls held, even though that is
    // less than the price of 10. No free refills are set, hence "0 left" for the videos.
    const auto event = EventContent::Of(Share(Models::EventQuest{
        .Id = GoldRush, .TimeLimitMax = 999, .PaymentTimeLimitItemId = Scroll, .PaymentTimeLimitItemQuantity1 = 10}));
    StoreWriters::UpdateUserItems({Share(Models::UserItem{.ItemId = Scroll, .ItemCount = 7})});
    CustomDialog<EventCountRecoveryDialogView>::Open(Share(EventCountRecoveryDialogParameter{.EventContent = event}));
    // Open is not awaited, so this waits for the text to appear; the checks after it can then read
    // the dialog at once.
    EXPECT_TRUE(RunUntil([] { return TextOf("crystalCounttext").ends_with("7"); }));
    EXPECT_EQ(TextOf("adCounttext"), "0 left");
    EXPECT_FALSE(Inspection::Find("messageText"));
}

using ExchangeTest = GameTest;

TEST_F(ExchangeTest, TheArrowsTurnTheBannerAndLeaveTheOffers) {
    constexpr int Festival = 2;
    constexpr int Cup = 4;
    const auto list = MakeShared<Models::GetShopListResponse>();
    for (const int eventId : {Festival, Cup}) {
        // Shop, pack and event share one id, so offer4 belongs to the Cup and offer2 to the
        // Festival.
        list->Shops.push_back(Share(Models::Shop{.Id = eventId,
                                                 .Name = "shop_name_sunflower",
                                                 .Type = static_cast<int>(LocalAppConst::ShopType::ExchangeShop),
                                                 .EventManagementId = eventId}));
        list->ShopPacks.push_back(Share(
            Models::ShopPack{.Id = eventId, .ShopId = eventId, .ShopItemGroupKey = 17107, .PaymentItemId1 = Scroll}));
    }
    CustomDialog<TurnInDialogView>::Show(
        Share(TurnInDialogParameter{.EventManagement = MasterUtility::GetEventManagement(Cup),
                                    .ShopListResponse = list,
                                    .EventType = LocalAppConst::EventType::ExchangeEvent}));
    // The dialog opens on the Cup. With two events, the first press leads to the Festival and the
    // second comes back round to the Cup, while the Cup's offer stays listed throughout.
    for (const char* banner : {"Sunflower Festival", "Rivals' Cup"}) {
        Tap("selectRightButton");
        EXPECT_EQ(TextOf("eventBannerTitleText"), banner);
        EXPECT_TRUE(Inspection::Find("offer4"));
        EXPECT_FALSE(Inspection::Find("offer2"));
    }
}

} // namespace
} // namespace Quor
