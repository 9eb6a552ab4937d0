/*
 * Checks the parts of the game around the battles: campaign discounts, rank-up rewards, shared
 * dialogs, the offer to resume a battle, tips, the home tabs and the action point reminder. A
 * typical test writes its own master data or store contents first, then starts a dialog task and
 * lets the loop run while it taps buttons and reads visible texts. A task that waits for the
 * player is kept in a local and run to its end after the closing tap. The last two tests enter the
 * real home screen and therefore use the battle fixture.
 */
#include "app/dialogs/common_dialog.h"
#include "app/dialogs/custom_dialog.h"
#include "base/date_time.h"
#include "engine/assets/templates.h"
#include "masterdata/queries/stages.h"
#include "network/store_writers.h"
#include "outgame/home/dialogs/exchange_items_dialog.h"
#include "outgame/shell/base_home_presenter.h"
#include "outgame/shell/dialogs/present_dialog.h"
#include "outgame/shell/footer/footer_model.h"
#include "outgame/shell/home_ui_presenter_base.h"
#include "persistence/quor_save_utility.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/save_keys.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "platform/services/local_notifications.h"
#include "platform/services/reachability.h"
#include "protocol/campaign_price.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quest_levels.h"
#include "protocol/schema/player_levels.h"
#include "protocol/schema/trigger_helps.h"
#include "rules/campaign_utility.h"
#include "tests/support/battle_test.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using namespace CampaignUtility;
using CampaignPrice::TransitionType;

constexpr int Gold = 100003;
constexpr int Crystal = 100002;

class ShellTest : public GameTest {
protected:
    // Replaces the whole campaign list with one public campaign that began a week ago. A negative
    // daysLeft puts its end in the past, which gives an expired campaign that is still listed.
    static void List(CampaignType type, TargetQuestType target, TransitionType how, int value, int daysLeft = 1) {
        GetDataStore<CampaignListDataStore>()->List = {Share(Models::Campaign{
            .CampaignType = static_cast<int>(type),
            .TargetType = static_cast<int>(target),
            .TransitionType = static_cast<int>(how),
            .TransitionValue = value,
            .StartAt = DateTime::Now().AddDays(-7),
            .EndAt = DateTime::Now().AddDays(daysLeft),
            .State = static_cast<int>(StateType::Public),
        })};
    }

    // Returns the texts in the order in which the visible objects are listed, so a caller can
    // check order and number together. Hidden objects do not count.
    static std::vector<std::string> TextsOf(std::string_view name) {
        std::vector<std::string> texts;
        for (const auto& object : Inspection::VisibleObjects()) {
            if (object.Target->Name == name) {
                texts.push_back(object.Text);
            }
        }
        return texts;
    }
};

// A rate of 30 on 15 leaves 10.5, which becomes 11, while 10 leaves exactly 7. A rate of 100, or 5
// off a cost of 1, would leave nothing to pay, and then the full cost stands instead of a minimum
// of 1. The last case ended yesterday, so 8 stays 8.
TEST_F(ShellTest, GoldDiscountsRoundUpAndNeverMakeAThingFree) {
    const struct {
        TransitionType How;
        int Value, DaysLeft, Cost, Expected;
    } cases[] = {
        {TransitionType::Rate, 30, 1, 15, 11},  {TransitionType::Rate, 30, 1, 10, 7},
        {TransitionType::Rate, 100, 1, 15, 15}, {TransitionType::Direct, 5, 1, 8, 3},
        {TransitionType::Direct, 5, 1, 1, 1},   {TransitionType::Direct, 5, -1, 8, 8},
    };
    for (const auto& [how, value, daysLeft, cost, expected] : cases) {
        List(CampaignType::Gold, TargetQuestType::EquipEnhancement, how, value, daysLeft);
        EXPECT_EQ(GetCalcGoldValue(TargetQuestType::EquipEnhancement, cost), expected);
        // The campaign names equipment only, so the cost of another kind of enhancement must come
        // back unchanged.
        EXPECT_EQ(GetCalcGoldValue(TargetQuestType::AbilityEnhancement, cost), cost);
    }
}

TEST_F(ShellTest, ActionPointDiscountsIgnoreTheTermButGoByTheKindOfQuest) {
    List(CampaignType::AP, TargetQuestType::NQ, TransitionType::Direct, 10, -1);
    // The campaign ended a day ago and still applies. Taking 10 from 8 stops at 0 instead of going
    // to -2, so unlike gold an action point cost may become free.
    EXPECT_EQ(GetCalcStaminaValue(MasterUtility::GetChapter(101), 8), 0);
    // This chapter is not of the kind that the campaign targets, so it keeps its cost of 8.
    EXPECT_EQ(GetCalcStaminaValue(MasterUtility::GetChapter(2011), 8), 8);
    EXPECT_TRUE(IsFinishAnyCampaign(CampaignType::AP));

    // An event chapter whose quest the server does not list.
    TestTables::Use<MasterData::EventQuestLevels>({{{"Id", 1}, {"ChapterId", 101}}});
    // The chapter now counts as an event chapter of the user, but no event quest has been stored
    // for it. Its kind can then not be told, and the result is Error instead of the kind it had
    // above.
    StoreWriters::UpdateUserEventChapterList({Share(Models::UserEventChapter{.ChapterId = 101})});
    int eventId = -1;
    EXPECT_EQ(GetTargetQuestType(MasterUtility::GetChapter(101), eventId), TargetQuestType::Error);
}

// Going from level 1 to level 4 passes the rows for 2, 3 and 4. The two gold rewards add up to 50
// + 100 = 150, and the 7 crystals stay a separate entry, in the order in which the items first
// occur.
TEST_F(ShellTest, RankUpSumsEachRewardByItselfAndWaitsForItsPresentation) {
    TestTables::Use<MasterData::PlayerLevels>({
        {{"Id", 2}, {"Level", 2}, {"RewardItemId", Gold}, {"RewardItemQuantity", 50}},
        {{"Id", 3}, {"Level", 3}, {"RewardItemId", Crystal}, {"RewardItemQuantity", 7}},
        {{"Id", 4}, {"Level", 4}, {"RewardItemId", Gold}, {"RewardItemQuantity", 100}},
    });
    GetDataStore<UserDataStore>()->Level.Set(4);
    // The rise is the gap between the two levels, so both must be set before the dialog is asked
    // for.
    GetDataStore<UserDataStore>()->BeforeLevel.Set(1);

    const Task<> shown = QuorDialogUtility::ShowUserLevelDialog();
    // The first tap does not end the dialog. The rewards are read three seconds later with the
    // task still pending, and only the second tap lets it finish.
    Tap("screenButton");
    Loop::RunSeconds(3);
    EXPECT_THAT(TextsOf("rewardText"), testing::ElementsAre("150", "7"));
    EXPECT_FALSE(shown.IsDone());
    Tap("screenButton");
    RunUntilDone(shown);
    // Once the dialog is over the rise must count as shown, or the next check would find it again.
    EXPECT_FALSE(GetDataStore<UserDataStore>()->IsLevelUp());
}

// The dialog is opened twice with one item each time. A second opening that kept the first one's
// row would show two names.
TEST_F(ShellTest, ExchangeDialogShowsOnlyTheRowsOfItsLatestOpening) {
    for (const int itemId : {Gold, Crystal}) {
        const auto parameter = Share(ExchangeItemsDialogParameter{
            .ExchangeFromItemList = {Share(Models::ItemObject{.ItemId = itemId, .ItemCount = 3})},
            .PositiveButtonText = "OK"});
        const Task<bool> answer =
            CustomDialog<ExchangeItemsDialogView>::Show(parameter, &ExchangeItemsDialogView::OnDecision);
        Loop::RunSeconds(1);
        EXPECT_EQ(TextsOf("nameText").size(), 1u);
        // Only a positive text is given, so there must be no negative button. The back key still
        // has to answer, and it answers false.
        EXPECT_FALSE(Inspection::Find("negativeButton"));
        PressBack();
        EXPECT_FALSE(RunUntilDone(answer));
    }
}

TEST_F(ShellTest, PresentListFillsItselfWithSamplesAndClosesOnItsButton) {
    Templates::Spawn("ui/shell/present_dialog");
    Loop::RunFrames();
    // Opened without a parameter, the dialog shows its own sample entries, and the title checked
    // below is one of them.
    Kestrel::Dialog::Open<PresentDialogView>(nullptr);
    Loop::RunFrames(2);
    EXPECT_EQ(TextOf("title"), "Energy Potion x 100");
    Tap("closeButton");
    EXPECT_FALSE(Inspection::Find("title"));

    Kestrel::Dialog::Open<PresentDialogView>(nullptr);
    // The dialog is closed with no frame run since it was opened, so a close that comes this early
    // must not be lost.
    Kestrel::Dialog::Close<PresentDialogView>();
    EXPECT_FALSE(Inspection::Find("title"));
}

TEST_F(ShellTest, ACutOffBattleIsOfferedOnlyWhileItsQuestRuns) {
    constexpr int StoryChapter = 101;
    constexpr int EventChapter = 3008;
    enum { Running = 1, Over, Unknown };
    // The running event is given no dates, while the other one has a term long past. Unknown has
    // no row at all.
    TestTables::Use<MasterData::EventManagements>({{{"Id", Running}}, {{"Id", Over}, {"StartAt", 1}, {"EndAt", 2}}});
    const DateTime enteredAt = ServerClock().Now();
    const DateTime dayBefore = enteredAt.AddDays(-1);
    const DateTime dayAfter = enteredAt.AddDays(1);

    constexpr const char* Offer = "battle_resume_dialog_message_text";
    constexpr const char* Notice = "out_of_term_quest_message";
    const struct {
        int ChapterId;
        std::optional<Models::EventQuest> Quest;
        const char* MessageKey;
    } cases[] = {
        {StoryChapter, {}, Offer},
        {EventChapter, {}, Notice},
        {EventChapter, {{.StartAt = dayBefore, .EndAt = dayAfter}}, Offer},
        {EventChapter, {{.StartAt = enteredAt, .EndAt = dayAfter}}, Notice},
        {EventChapter, {{.EventManagementId = Running}}, Offer},
        {EventChapter, {{.EventManagementId = Over}}, Notice},
        {EventChapter, {{.EventManagementId = Unknown}}, nullptr},
    };
    const Ref<Node> shell = Node::Create();
    // The node is switched off before the presenter is added, so the presenter is never added to
    // an active node, and the test drives it only through BattleResumeDialog.
    shell->SetActive(false);
    const auto presenter = shell->AddComponent<BaseHomePresenter>();
    for (const auto& [chapterId, quest, messageKey] : cases) {
        // Without this, the event chapter stored by an earlier case would still be there for the
        // next one. The event list is not emptied, so the case without a quest has to stay ahead
        // of those that store one.
        StoreWriters::UpdateUserEventChapterList(EmptyList);
        if (quest) {
            StoreWriters::UpdateUserEventChapterList({Share(Models::UserEventChapter{.ChapterId = chapterId})});
            StoreWriters::UpdateEventList({Share(*quest)});
        }
        QuorSaveUtility::Save(SaveKeys::BattleChapterId, chapterId);
        LocalBattleSaveData{.TransactionId = "saved", .QuestEnterDateTime = enteredAt}.SaveResumeData();
        // Makes sure that the saved chapter and resume data really amount to an interrupted
        // battle. Otherwise the check at the end of the loop would pass for nothing.
        ASSERT_TRUE(BaseHomePresenter::InterruptedChapter().IsValid());

        const Task<> prompt = presenter->BattleResumeDialog();
        Loop::RunSeconds(1);
        if (messageKey) {
            EXPECT_THAT(Inspection::VisibleObjects(), testing::Contains(testing::Field(&Inspection::VisibleObject::Text,
                                                                                       TextManager::Get(messageKey))));
            // This compares pointers, not characters. It works because the cases hold the very
            // pointer Offer. The offer is declined, while the notice has just one way out.
            Tap(messageKey == Offer ? "negativeButton" : "neutralButton");
        }
        RunUntilDone(prompt);
        // Declined, out of term or dropped without a word, the saved battle must be gone
        // afterwards, so that it is not offered again.
        EXPECT_FALSE(BaseHomePresenter::InterruptedChapter().IsValid());
    }
}

TEST_F(ShellTest, AFirstTipWaitsForTheNetwork) {
    constexpr int TipId = 900;
    const auto scene = LocalAppConst::TriggerHelpScene::Shop;
    TestTables::Use<MasterData::TriggerHelps>(
        {{{"Id", TipId}, {"TriggerType", 1}, {"Scene", static_cast<int>(scene)}, {"Pages", 1}}});
    const auto footer = Node::Create()->AddComponent<FooterModel>();
    Reachability::IsReachable = false;
    footer->TipsDisp(scene);
    // With no network a dialog with a neutral button appears in place of the tip. Dismissing it
    // must leave the tip unread, so that the second attempt can still show it.
    Tap("neutralButton");
    EXPECT_FALSE(TriggerTipsDialogData::Get(TipId).AlreadyReadFlag);
    // Reachability is shared static state, so it has to be true again before the test ends as well
    // as for the second attempt.
    Reachability::IsReachable = true;
    footer->TipsDisp(scene);
    EXPECT_TRUE(TriggerTipsDialogData::Get(TipId).AlreadyReadFlag);
}

TEST_F(ShellTest, ATipWithAMillionPagesOpens) {
    constexpr auto Scene = LocalAppConst::TriggerHelpScene::Shop;
    TestTables::Use<MasterData::TriggerHelps>(
        {{{"Id", 900}, {"TriggerType", 1}, {"Scene", static_cast<int>(Scene)}, {"Pages", 1'000'000}}});
    Node::Create()->AddComponent<FooterModel>()->TipsDisp(Scene);
    // The page count of the table is cut to 100, so a wrong value there cannot make the dialog
    // build a million pages.
    EXPECT_TRUE(RunUntil([] { return TextOf("comicListPagerCountList") == "1/100"; }));
}

TEST_F(ShellTest, TipsInOrderWaitForOneAnother) {
    const auto notice = [](const char* title) {
        // Each entry is a function that opens its dialog when called. Passing tasks that had
        // already started would put both dialogs on the screen at once.
        return [title] { return CommonDialog::ShowCommonDialog(title, {}, Size::Small); };
    };
    const Task<> shown = FooterModel::DisplayTipsInOrder({notice("First"), notice("Second")});
    for (const char* title : {"First", "Second"}) {
        Loop::RunSeconds(1);
        // Exactly one title may be visible, which proves that the second dialog has not opened
        // behind the first.
        EXPECT_THAT(TextsOf("titleText"), testing::ElementsAre(title));
        EXPECT_FALSE(shown.IsDone());
        Tap("neutralButton");
    }
    RunUntilDone(shown);
}

using HomeTest = BattleTest;

TEST_F(HomeTest, EachPageShowsItsTabAndTheOthersHideHome) {
    using enum BaseHomeModel::ObjectType;
    EnterHome();
    Loop::RunSeconds(2); // The arrival ends on the home tab.
    const auto shell = FindComponent<BaseHomePresenter>();
    // Home stands in the middle, so it is entered from another page and then left again.
    for (const auto page : {Event, Ability, Home, Equip, Shop}) {
        shell->ChangeActiveBaseObject(page);
        Loop::RunSeconds(1);
        EXPECT_TRUE(shell->GetObjectTypeByPresenter(page)->ContentObject()->IsActiveSelf());
        EXPECT_EQ(shell->GetObjectTypeByPresenter(Home)->ContentObject()->IsActiveSelf(), page == Home);
    }
}

TEST_F(HomeTest, TheReminderOfFullActionPointsIsSetOnlyInTheBackground) {
    EnterHome();
    // Action points must be below full, since otherwise there would be no later moment to give
    // notice of.
    GetDataStore<UserDataStore>()->SetActionPoint(0);
    Loop::SetApplicationPaused(true);
    EXPECT_EQ(LocalNotifications::Received().Scheduled.size(), 1U);
    // Coming back to the foreground must withdraw the reminder that pausing has set.
    Loop::SetApplicationPaused(false);
    EXPECT_TRUE(LocalNotifications::Received().Scheduled.empty());
}

} // namespace
} // namespace Quor
