/*
 * Checks the home scene and the models behind it: chapter choice, battles whose outcome is still
 * open, passes and campaigns, equipment, and a few entries called directly. Tests that need the
 * scene call EnterHome, then press buttons or call a model or presenter found in the scene; others
 * set the stores and read HomeModel's static results. Saved battle data is written before
 * EnterHome, because the home scene asks about it on entry. Requests that are not awaited are
 * followed by RunUntil, which runs the game until the expected state appears.
 */
#include "app/dialogs/custom_dialog.h"
#include "app/tutorial_manager.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/stages.h"
#include "outgame/equipment/equip_model.h"
#include "outgame/equipment/equip_presenter.h"
#include "outgame/home/dialogs/constant_skil_dialog.h"
#include "outgame/home/dialogs/select_chapter_dialog.h"
#include "outgame/home/home_model.h"
#include "outgame/home/home_presenter.h"
#include "persistence/quor_save_utility.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/seasons.h"
#include "rules/queries/texts.h"
#include "settings/setting_dialog.h"
#include "tests/support/battle_test.h"
#include "widgets/dialogs/recovery_action_point_dialog.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

constexpr int LastNormalChapter = 1075;
constexpr int FirstHardChapter = 2011;

using HomeTest = BattleTest;

TEST_F(HomeTest, TheChapterSelectionGoesToAChapterOfTheOtherModeAndStillAnswers) {
    EnterHome(FirstHardChapter);
    Tap("selectChapterButton");
    const auto selection = CustomDialog<SelectChapterDialogView>::Original();
    // The test stops here if the dialog does not open, since SelectChapter is called on it
    // directly.
    ASSERT_TRUE(RunUntil([&] { return selection->State() == DialogState::Open; }));
    // The chapter already chosen comes first, then one of the other mode; both calls have to
    // finish and leave the right title.
    for (const int chapterId : {FirstHardChapter, LastNormalChapter}) {
        RunUntilDone(selection->SelectChapter(chapterId));
        EXPECT_EQ(TextOf("selectChapterTitleText"),
                  ChapterExtensions::GetChapterName(MasterUtility::GetChapter(chapterId)));
    }
    Tap("selectButton");
    EXPECT_EQ(FindComponent<HomeModel>()->SelectedChapter().Id(), LastNormalChapter);
}

TEST_F(HomeTest, TheOutcomeOfABattleIsAskedForThoughItsChapterIsGone) {
    constexpr int GoneChapter = 9;
    QuorSaveUtility::Save(SaveKeys::BattleChapterId, GoneChapter);
    // This save holds an EndLog, so the battle is over but its outcome has not been settled.
    // Together with a chapter id that has no chapter, it has to be in place before the scene
    // loads.
    LocalBattleSaveData{.TransactionId = "ended", .EndLog = MakeShared<Models::BattleLog>()}.SaveResumeData();
    EnterHome();
    EXPECT_TRUE(
        RunUntil([] { return TextOf("scrollMessage") == TextManager::Get("api_error_battle_unknown_message"); }));
    EXPECT_FALSE(LocalBattleSaveData::LoadResumeData()->EndLog);
}

TEST_F(HomeTest, ABattleThatTheServerCannotSettleNowIsGivenUpOnlyForTheNextOne) {
    // The failure answers each attempt to finish the battle, so the message about the full bag
    // comes up on entry and again when a new battle is started.
    Scenario.Failures = {{.Path = "/battle/finish_battle", .ResultCode = Server::AppResultCode::UserOverflowParameter}};
    LocalBattleSaveData{.TransactionId = "ended", .EndLog = MakeShared<Models::BattleLog>()}.SaveResumeData();
    const auto answer = [](const char* question, const char* button) {
        EXPECT_TRUE(RunUntil([&] { return TextOf("scrollMessage") == TextManager::Get(question); }));
        Tap(button);
    };
    EnterHome();
    answer("api_error_bag_full_message", "positiveButton");
    // Declining keeps the outcome, so the start button runs into the same question again.
    answer("battle_outcome_missing_text", "negativeButton");
    Tap("Row/startButton");
    answer("api_error_bag_full_message", "positiveButton");
    // This has to be checked before the last answer, which gives the old outcome up and lets the
    // new battle start.
    EXPECT_TRUE(LocalBattleSaveData::LoadResumeData()->EndLog);
    answer("battle_outcome_lost_text", "positiveButton");
    EXPECT_TRUE(RunUntil([] { return LocalBattleSaveData::LoadResumeData()->IsRunning(); }));
}

TEST_F(HomeTest, APassListsWhatItGivesAndForHowLong) {
    EXPECT_TRUE(HomeModel::SetConstBuff().empty());
    GetDataStore<UserSeasonDataStore>()->Set(Share(Models::UserSeason{.SeasonId = 1, .BattlePassId = 1}));
    // The extra half minute leaves room for time that passes before the text is made: anything
    // from 45 up to 46 minutes reads "45m".
    GetDataStore<UserDataStore>()->AdSkipTime.Set(ServerClock().Now() + TimeSpan::FromMinutes(45.5));
    const std::vector<BuffPanel> panels = HomeModel::SetConstBuff();
    ASSERT_EQ(panels.size(), 2U);
    EXPECT_EQ(panels[0].LimitTime, HomeModel::SeasonRemainingTime());
    EXPECT_EQ(panels[0].Buffs.size(), 2U);
    EXPECT_EQ(panels[1].LimitTime, "45m");
    EXPECT_EQ(panels[1].Buffs.size(), 1U);
}

TEST_F(HomeTest, TheEnergyDialogOffersOnlyTheVideosThatHaveComeBack) {
    const int hoursPerVideo = MasterUtility::GetConstInt("staminashop_ad_interval");
    // The time when all videos are back lies one hour short of a full interval ahead, so one video
    // is still out and the stock is one below its maximum.
    GetDataStore<UserDataStore>()->ActionPointAdRecoveredAt.Set(ServerClock().Now().AddHours(hoursPerVideo - 1));
    EXPECT_EQ(RecoveryActionPointDialogParameter().RewardAdStock,
              MasterUtility::GetConstInt("staminashop_ad_limittime") - 1);
}

TEST_F(HomeTest, ACampaignThatEndsMeanwhileHasNoTimeLeft) {
    const auto ended =
        Share(Models::Campaign{.CampaignType = 1, .EndAt = ServerClock().Now() - TimeSpan::FromMinutes(5)});
    GetDataStore<CampaignListDataStore>()->List = {ended};
    // The list is set directly with a campaign that ended five minutes ago. It is still listed, as
    // at(0) would throw on an empty result, and its negative time is shown as zero.
    EXPECT_EQ(HomeModel::SetCampagin().at(0).LimitTime, "0m");
    EXPECT_EQ(DateTimeUtility::GetTimeRemainingText(-TimeSpan::FromMinutes(2)), "0m");
}

TEST_F(HomeTest, NoSeasonPassIsSoldOnceItsSaleIsOver) {
    EnterHome();
    // The sale window from 1 to 2 lies far in the past. The table is replaced after EnterHome, so
    // the scene itself loads with the usual seasons.
    TestTables::Use<MasterData::Seasons>({{{"PassPrice", 101}, {"PassPurchaseStartAt", 1}, {"PassPurchaseEndAt", 2}}});
    const Task<bool> purchase = FindComponent<HomeModel>()->RequestPurchaseBattlePass();
    Loop::RunSeconds(1);
    EXPECT_TRUE(TextOf("scrollMessage").starts_with(TextManager::Get("pass_purchase_out_of_sale_item")));
    Tap("neutralButton");
    EXPECT_FALSE(RunUntilDone(purchase));
}

TEST_F(HomeTest, TheTutorialHandsTheSecondAgentItsWeapon) {
    constexpr int PaperStar = 209001;
    EnterHome();
    const auto pieces = GetDataStore<UserEquipmentsDataStore>();
    // Looks the piece up anew at each call, so every check sees the store as the last request left
    // it.
    const auto weapon = [&] {
        return pieces->List.Find([](const auto& piece) { return piece->EquipmentId == PaperStar; });
    };
    // The wearer's id is read now, because it is 0 once the weapon has been taken off.
    const int pellis = static_cast<int>(weapon()->EquipUserVeyraId);
    const auto model = FindComponent<EquipModel>(Inactive::Include);
    RunUntilDone(model->RequestSetEquipment(pellis, static_cast<int>(weapon()->Id), 1)); // Takes it off.
    ASSERT_EQ(weapon()->EquipUserVeyraId, 0);

    // The state is set before Initialize, so that the manager starts out with a tutorial in
    // progress.
    GetDataStore<UserDataStore>()->TutorialState.Set(static_cast<int>(TutorialManager::TutorialState::Progress));
    TutorialManager::Instance()->Initialize();

    RunUntilDone(model->RequestTutorialEquip());
    EXPECT_EQ(weapon()->EquipUserVeyraId, pellis);
}

TEST_F(HomeTest, TheGearTabDismantlesWhatItIsHanded) {
    EnterHome();
    const auto pieces = GetDataStore<UserEquipmentsDataStore>();
    const auto isSpare = [](const auto& piece) { return piece->EquipUserVeyraId == 0; };
    const auto spare = pieces->List.Where(isSpare);
    // Without a spare piece the last check would pass even if nothing had been dismantled.
    ASSERT_FALSE(spare.empty());
    FindComponent<EquipPresenter>(Inactive::Include)->EquipDisassemble(spare);
    EXPECT_TRUE(RunUntil([&] { return !pieces->List.Any(isSpare); }));
}

TEST_F(HomeTest, TheEntriesThatOurMenusLackLeadToTheirPlaces) {
    EnterHome();
    HomeModel::TransitionSystemVoiceShop();
    EXPECT_TRUE(RunUntil([] { return Inspection::Find("shopPage/contentObject").has_value(); }));

    const Task<> story = HomeModel::ShowTestAdvDialog();
    // The story does not end by itself here: skipping it brings up a question, and the task ends
    // after the positive answer.
    Tap("skipView");
    Tap("positiveButton");
    RunUntilDone(story);

    FindComponent<HomePresenter>()->OnClickSettingsButton();
    const auto settings = CustomDialog<SettingDialogView>::Original();
    ASSERT_TRUE(RunUntil([&] { return settings->State() == DialogState::Open; }));
    settings->OnClickSettingLaunguage();
    // Choosing a language does nothing visible to this test until it is confirmed; the game then
    // goes back to the title scene.
    Tap("language_es");
    Tap("okButton");
    EXPECT_TRUE(RunUntil([] { return GameManager::GetCurrentSceneName() == SceneName::Title; }));
}

} // namespace
} // namespace Quor
