#include "app/dialogs/custom_dialog.h"
#include "base/date_time.h"
#include "engine/assets/templates.h"
#include "masterdata/master_utility.h"
#include "network/store_writers.h"
#include "outgame/home/dialogs/exchange_items_dialog.h"
#include "outgame/shell/base_home_presenter.h"
#include "outgame/shell/dialogs/present_dialog.h"
#include "persistence/quor_save_utility.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/save_keys.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/event_quest_levels.h"
#include "protocol/schema/player_levels.h"
#include "rules/campaign_utility.h"
#include "tests/support/game_test.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using namespace CampaignUtility;

constexpr int Gold = 100001;
constexpr int Crystal = 100002;

class ShellTest : public GameTest {
protected:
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
        EXPECT_EQ(GetCalcGoldValue(TargetQuestType::AbilityEnhancement, cost), cost);
    }
}

TEST_F(ShellTest, ActionPointDiscountsIgnoreTheTermButGoByTheKindOfQuest) {
    List(CampaignType::AP, TargetQuestType::NQ, TransitionType::Direct, 10, -1);
    EXPECT_EQ(GetCalcStaminaValue(MasterUtility::GetChapter(101), 8), -2);
    EXPECT_EQ(GetCalcStaminaValue(MasterUtility::GetChapter(2011), 8), 8);
    EXPECT_TRUE(IsFinishAnyCampaign(CampaignType::AP));

    // An event chapter whose quest the server does not list.
    TestTables::Use<MasterData::EventQuestLevels>({{{"Id", 1}, {"ChapterId", 101}}});
    StoreWriters::UpdateUserEventChapterList({Share(Models::UserEventChapter{.ChapterId = 101})});
    int eventId = -1;
    EXPECT_EQ(GetTargetQuestType(MasterUtility::GetChapter(101), eventId), TargetQuestType::Error);
}

TEST_F(ShellTest, RankUpSumsEachRewardByItselfAndWaitsForItsPresentation) {
    TestTables::Use<MasterData::PlayerLevels>({
        {{"Id", 2}, {"Level", 2}, {"RewardItemId", Gold}, {"RewardItemQuantity", 50}},
        {{"Id", 3}, {"Level", 3}, {"RewardItemId", Crystal}, {"RewardItemQuantity", 7}},
        {{"Id", 4}, {"Level", 4}, {"RewardItemId", Gold}, {"RewardItemQuantity", 100}},
    });
    GetDataStore<UserDataStore>()->Level.Set(4);
    GetDataStore<UserDataStore>()->BeforeLevel.Set(1);

    const Task<> shown = QuorDialogUtility::ShowUserLevelDialog();
    Tap("screenButton");
    Loop::RunSeconds(3);
    EXPECT_THAT(TextsOf("rewardText"), testing::ElementsAre("150", "7"));
    EXPECT_FALSE(shown.IsDone());
    Tap("screenButton");
    RunUntilDone(shown);
}

TEST_F(ShellTest, ExchangeDialogShowsOnlyTheRowsOfItsLatestOpening) {
    for (const int itemId : {Gold, Crystal}) {
        const auto parameter = Share(ExchangeItemsDialogParameter{
            .ExchangeFromItemList = {Share(Models::ItemObject{.ItemId = itemId, .ItemCount = 3})},
            .PositiveButtonText = "OK"});
        const Task<bool> answer =
            CustomDialog<ExchangeItemsDialogView>::Show(parameter, &ExchangeItemsDialogView::OnDecision);
        Loop::RunSeconds(1);
        EXPECT_EQ(TextsOf("nameText").size(), 1u);
        EXPECT_FALSE(Inspection::Find("negativeButton"));
        PressBack();
        EXPECT_FALSE(RunUntilDone(answer));
    }
}

TEST_F(ShellTest, PresentListFillsItselfWithSamplesAndClosesOnItsButton) {
    Templates::Spawn("ui/shell/present_dialog");
    Loop::RunFrames();
    Kestrel::Dialog::Open<PresentDialogView>(nullptr);
    Loop::RunFrames(2);
    EXPECT_EQ(TextOf("title"), "Energy Potion x 100");
    Tap("closeButton");
    EXPECT_FALSE(Inspection::Find("title"));
}

TEST_F(ShellTest, ACutOffBattleOfAnEventThatIsGoneIsDroppedWithANotice) {
    constexpr int EventChapter = 3008;
    QuorSaveUtility::Save(SaveKeys::BattleChapterId, EventChapter);
    LocalBattleSaveData{.TransactionId = "saved"}.SaveResumeData();
    ASSERT_TRUE(BaseHomePresenter::InterruptedChapter().IsValid());

    const Ref<Node> shell = Node::Create();
    shell->SetActive(false);
    shell->AddComponent<BaseHomePresenter>()->BattleResumeDialog();
    Loop::RunSeconds(1);
    const std::string notice = TextManager::Get("out_of_term_quest_message");
    EXPECT_THAT(Inspection::VisibleObjects(),
                testing::Contains(testing::Field(&Inspection::VisibleObject::Text, notice)));
    EXPECT_FALSE(BaseHomePresenter::InterruptedChapter().IsValid());
}

} // namespace
} // namespace Quor
