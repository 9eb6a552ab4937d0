/*
 * Opens the dialogs of a battle, taps through them as a player would, and checks both what they
 * show and what they change in the battle and the user's data. Some tests play until the game
 * brings up a dialog; others open it directly with a parameter of their own and hold the task that
 * ends with the dialog. Battle, player and data stores are shared with the dialogs, so tests set
 * them up before the opening. A directly opened dialog has to be closed by a tap before its task
 * can be waited for. The last test needs no battle and compares clear records.
 */
#include "app/dialogs/custom_dialog.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_model.h"
#include "battle/hud/dialogs/game_element_dialog.h"
#include "battle/hud/dialogs/game_revive_dialog.h"
#include "battle/hud/result/game_result_dialog.h"
#include "battle/units/drops/drop_manager.h"
#include "battle/units/player_unit_info.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/constants.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/chapter_buffs.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/skills.h"
#include "rules/queries/skills.h"
#include "tests/hud/hud_test.h"
#include "widgets/icons/skill_icon_view.h"

#include <limits>
#include <set>

namespace Quor {
namespace {

constexpr int AttackSkill = 10010;

class BattleDialogTest : public HudTest {
protected:
    // A fatal assertion leaves only the function it stands in, so after a failure here the calling
    // test still goes on to its own checks.
    static void Fall() {
        ThePlayer()->DieNow();
        ASSERT_TRUE(RunUntil([] { return IsShown("reviveCountNumText"); }));
        RunFor(1.5);
    }

    // All three conditions must hold in the same frame: a living player alone would not show that
    // time flows again and that the dialog has gone.
    static bool IsRevived() {
        return RunWithin(20, [] { return !ThePlayer()->IsDead && Time::Scale() > 0 && !IsShown("revive_dialog"); });
    }

    /// Dismisses any notices on the way.
    static bool GoesHome() {
        // The condition taps each time it is polled, so notices are dismissed in whatever order
        // and number they appear, until the home scene is reached.
        return RunUntil([] {
            TapIfPossible("neutralButton");
            TapIfPossible("overlayDialogGroup/tapButton"); // A comic that was won.
            return GameManager::GetCurrentSceneName() == SceneName::Home;
        });
    }
};

// Walks through everything the pause dialog offers in one visit, so time has to stay stopped from
// the first tap until the resume button.
TEST_F(BattleDialogTest, PauseStopsTheClocksListsTheSkillsAndResumes) {
    StartArena();
    for (const int skillId : {AttackSkill, 10020, 10030, 10040, 10050, 10070, 10080}) {
        GrantSkill(skillId);
    }
    // The rank clock must be running before the pause. Otherwise the later check that it has
    // stopped would hold even if pausing did nothing.
    ASSERT_TRUE(RunUntil([] { return Battle()->IsClearRankMeasuring.Value(); }));
    Tap("pauseButton");
    using enum LocalGameConstants::CoinDisplayStates;
    // Each tap moves the setting on by one, so the states are listed in the order of the cycle.
    // The stored state and the caption are both compared, since either could change without the
    // other.
    for (const auto& [state, caption] : {std::pair(Half, "coin_tip_half_text"), std::pair(Minimum, "coin_tip_min_text"),
                                         std::pair(All, "coin_tip_max_text")}) {
        Tap("coinViewButton");
        EXPECT_EQ(DropManager::LoadCoinDisplayState()->CoinDisplayStates, state);
        EXPECT_EQ(TextOf("coinTipText"), TextManager::Get(caption));
    }
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_FALSE(Battle()->IsClearRankMeasuring.Value());

    Tap("skillIconOrigin");
    EXPECT_NE(TextOf("tipText").find("Attack twice in a row"), std::string::npos);
    RunFor(0.3);
    Shot("pause");

    Tap("rankConditionButton");
    Tap("itemIconButton");
    EXPECT_EQ(TextOf("clearRankSTimeCountText"), "Clear within 02:40");
    RunFor(0.3);
    Shot("rank_requirement");
    PressBack(); // The balloon, then the dialog.
    PressBack();
    Tap("soundSettingDialogButton");
    Tap("applyButton");

    Tap("resumeButton");
    // The button vanishes before the clocks are checked, and the short run after it gives the time
    // scale a moment to return to 1.
    ASSERT_TRUE(RunUntil([] { return !IsShown("resumeButton"); }));
    RunFor(0.2);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_TRUE(Battle()->IsClearRankMeasuring.Value());
}

TEST_F(BattleDialogTest, PauseGreysOnlySkillsThatDoNotWork) {
    constexpr int PlateWithABulwark = 310025;
    constexpr int SecondWind = 10410;
    // Gear is filled in before StartArena so that the battle begins with it.
    Gear = {PlateWithABulwark};
    StartArena();
    GrantSkill(AttackSkill);
    GrantSkill(SecondWind);
    // Opens the pause dialog anew for each reading and resumes afterwards, so a change made
    // between two calls shows up in the second. It returns the ids of the skills whose icon is
    // drawn grey.
    const auto greySkills = [] {
        Tap("pauseButton");
        RunFor(1);
        std::vector<int> ids;
        for (const Ref<SkillIconView>& icon : FindComponents<SkillIconView>()) {
            if (icon->GetNode()->FindDescendant("skillIcon")->GetComponent<Image>()->Grey) {
                ids.push_back(icon->SkillId);
            }
        }
        Tap("resumeButton");
        RunFor(1);
        return ids;
    };
    // Nothing may be grey at first, which proves that the grey icon found below comes from the
    // used extra life.
    EXPECT_EQ(greySkills(), std::vector<int>());
    // One used extra life has to grey SecondWind and leave AttackSkill as it was, so the expected
    // list has exactly one id.
    ThePlayer()->CurrentBuffManager()->SetUsedExtraLifeCount(1);
    EXPECT_EQ(greySkills(), std::vector{SecondWind});
}

TEST_F(BattleDialogTest, RetreatAsksFirst) {
    StartArena();
    Tap("pauseButton");
    RunFor(1);
    Shot("pause_empty");
    Tap("retreatButton");
    // Declining has to lead back to the pause dialog, because the next line taps its retreat
    // button again. Only the second request is confirmed.
    Tap("negativeButton");
    Tap("retreatButton");
    RunFor(1);
    Shot("retreat");
    Tap("positiveButton");
    EXPECT_TRUE(RunUntil([] { return Battle()->BattleState == APIBattleState::Retreat; }));
    EXPECT_TRUE(GoesHome());
}

TEST_F(BattleDialogTest, TheElementDialogMarksAgentsOfAWeakElement) {
    StartArena();
    // Element 0 is passed as the weak one, so the mark is expected on an agent's icon in the
    // party.
    const auto param = Share(GameElementDialogParameter{.PlayerUnits = ThePlayer()->UnitList(), .WeakAttributes = {0}});
    const auto shown = CustomDialog<GameElementDialogView>::Show(param, &GameElementDialogView::OnClickAnywhere);
    RunFor(1);
    EXPECT_TRUE(IsShown("elementView/originElementIconView"));
    EXPECT_TRUE(IsShown("charaIconButton/elementIconView/effectivenessImage"));
    Shot("element");
    // The tap lands on an agent's icon, not on empty space, and must still close the dialog, or
    // the task would not finish.
    TapMiddleOf("charaIconButton");
    RunUntilDone(shown);
}

TEST_F(BattleDialogTest, AFreeRevivalComesBeforeCrystals) {
    StartArena();
    const auto user = GetDataStore<UserDataStore>();
    // The balance is noted before the fall, so that the comparison at the end covers the whole
    // revival.
    const int crystals = user->AllCrystal.Value();

    Fall();
    Shot("revive");
    // While a free revival is left, the button that costs crystals is hidden, so the player cannot
    // pay by mistake.
    EXPECT_FALSE(IsShown("reviveStoneUseButton"));
    EXPECT_FALSE(IsShown("reviveFreeButton/reviveCountObject"));
    Tap("reviveFreeButton");
    EXPECT_TRUE(IsRevived());
    EXPECT_EQ(user->AllCrystal.Value(), crystals);
}

TEST_F(BattleDialogTest, CrystalsPayOnceTheOtherRevivalsAreUsedUp) {
    StartArena();
    const auto user = GetDataStore<UserDataStore>();
    // Both recovery times are put 30 days ahead of the server's clock, which makes the free
    // revival and the one for an advertisement unavailable. This has to happen before the fall
    // opens the dialog.
    const DateTime farOff = ServerClock().Now().AddDays(30);
    user->FreeResurrectionRecoveredAt.Set(farOff);
    user->AdResurrectionRecoveredAt.Set(farOff);
    const int crystals = user->AllCrystal.Value();

    Fall();
    EXPECT_FALSE(IsShown("reviveFreeButton"));
    EXPECT_FALSE(IsShown("reviveViewADButton"));
    Tap("reviveStoneUseButton");
    EXPECT_TRUE(IsRevived());
    // The price is read from the same master data constant, so the check holds when the table
    // changes.
    EXPECT_EQ(user->AllCrystal.Value(), crystals - MasterUtility::GetConstInt("resurrection_gem"));
}

// The price is 30 crystals, so a balance of 0 falls short and one of 30 is exactly enough. Label
// colour, tap point and answer are each compared with what the offer itself says about paying by
// crystals.
TEST_F(BattleDialogTest, TheCrystalButtonFollowsTheBalanceAtEachOpening) {
    StartArena();
    for (const int crystals : {0, 30}) {
        const auto offer = Share(GameReviveDialogParameter{.ResurrectionGemCount = 30, .CrystalCount = crystals});
        const Task<bool> answer = CustomDialog<GameReviveDialogView>::Show(offer, &GameReviveDialogView::OnAnswer);
        RunFor(1);
        Shot("revive_crystals_" + std::to_string(crystals));
        const auto label = Inspection::Find("reviveStoneUseButton/reviveButtonText")->Target->GetComponent<Text>();
        EXPECT_EQ(label->GetColor() == Color::White, offer->IsStoneRevive());
        // A tap point is optional, and an object that cannot be tapped has none. The label's
        // colour alone would not tell whether the button reacts.
        EXPECT_EQ(Inspection::Find("reviveStoneUseButton")->TapPoint.has_value(), offer->IsStoneRevive());
        // The unaffordable offer can be left only by closing, which answers false; the affordable
        // one is accepted and answers true.
        Tap(offer->IsStoneRevive() ? "reviveStoneUseButton" : "closeButton");
        EXPECT_EQ(RunUntilDone(answer), offer->IsStoneRevive());
    }
}

TEST_F(BattleDialogTest, APassHolderRevivesWithoutTheAdvertisement) {
    StartArena();
    // The offer stays in a variable because the dialog writes the chosen cost into it, and the
    // test reads that after the answer.
    const auto offer = Share(GameReviveDialogParameter{.ReviveAdCount = 1, .IsAdSkip = true});
    const Task<bool> answer = CustomDialog<GameReviveDialogView>::Show(offer, &GameReviveDialogView::OnAnswer);
    RunFor(1);
    EXPECT_EQ(TextOf("reviveButtonText"), TextManager::Get("skip_ad_text"));
    EXPECT_FALSE(IsShown("reviveCountObject"));
    Tap("reviveViewADButton");
    EXPECT_TRUE(RunUntilDone(answer));
    // Skipping the advertisement changes the caption, but the revival is still booked as one paid
    // by advertisement.
    EXPECT_EQ(offer->CostType, LocalAppConst::RebirthCostType::AD);
}

TEST_F(BattleDialogTest, TheFrameAfterAnAbsenceIsNotCountedDown) {
    StartArena();
    const Task<bool> answer = CustomDialog<GameReviveDialogView>::Show(
        Share(GameReviveDialogParameter{.ReviveFreeCount = 1}), &GameReviveDialogView::OnAnswer);
    RunFor(1);
    // The ring's fill is noted right before the absence, so the next two comparisons measure
    // single frames.
    const float left = FillOf("countDownRing");
    Loop::SetApplicationPaused(true);
    Loop::SetApplicationPaused(false);
    // The first frame after the return carries the whole absence as its length, here 3600. Counted
    // down, it would end the offer before the player saw it again, so the ring must keep exactly
    // the same fill.
    Loop::Step(3600);
    EXPECT_EQ(FillOf("countDownRing"), left);
    // An ordinary frame must lower the ring again, which shows that just one frame was left out
    // and the count is not stuck.
    Loop::RunFrames(1);
    EXPECT_LT(FillOf("countDownRing"), left);
    Tap("closeButton");
    EXPECT_FALSE(RunUntilDone(answer));
}

TEST_F(BattleDialogTest, TheCountDownEndsInDefeat) {
    StartArena();
    Fall();
    // No button is tapped, so it is the expired count that leads to the result. The limit of 30
    // covers both the count and the result's entrance.
    ASSERT_TRUE(RunWithin(30, [] { return IsShown("tapHint"); }));
    EXPECT_TRUE(IsShown("resultGameOverTitleObject"));
    EXPECT_FALSE(IsShown("clearRankBlock"));
    EXPECT_FALSE(IsShown("clearRankSwitchButton"));
    Shot("result_defeat");
    Tap("windowButton");
    EXPECT_TRUE(GoesHome());
}

TEST_F(BattleDialogTest, AWinShowsRankAndRewardsAndATapLeadsHome) {
    StartBattle();
    // Each pass clears one stage, until the battle says the game is cleared.
    while (!Battle()->IsGameClear()) {
        Wake();
        PlacePlayer({}); // The first of several waves waits for the player to come up the field.
        // The stage number is kept because EndStage may raise it. If stage 1 becomes 2, the wait
        // is for the moment when the battle can be paused; after the last stage the number stays
        // and the wait is for the result dialog.
        const int stage = Battle()->CurrentStage;
        // A cleared stage may still be handing out experience or stand still with time stopped, so
        // the stage is ended only after both are over.
        ASSERT_TRUE(FightUntil([] { return Battle()->IsClearStage && !ThePlayer()->IsInAddExp && Time::Scale() > 0; }));
        RunFor(3);
        Battle()->EndStage();
        ASSERT_TRUE(
            FightUntil([&] { return Battle()->CurrentStage > stage ? Battle()->CanPause : IsShown("result_dialog"); }));
    }
    // The window offers no tap point while the result is still being played, so an early tap
    // cannot skip the announcement of the new rank.
    EXPECT_FALSE(Inspection::Find("windowButton")->TapPoint);
    ASSERT_TRUE(RunUntil([] { return IsShown("user_rank_up_dialog/popup/tapText"); }));
    Shot("result_rank_up");
    PressBack();

    ASSERT_TRUE(RunUntil([] { return IsShown("tapHint"); }));
    Shot("result_win");
    EXPECT_EQ(TextOf("resultLvCountText"), std::to_string(GetDataStore<UserDataStore>()->Level.Value()));
    EXPECT_TRUE(IsShown("newRankMark"));
    EXPECT_TRUE(IsShown("rankItemIcon"));
    // The button switches between this battle's record and the best one. The mark for a new rank
    // belongs to the first view, so it must go and come back.
    Tap("clearRankSwitchButton");
    Shot("result_best");
    EXPECT_FALSE(IsShown("newRankMark"));
    Tap("clearRankSwitchButton");
    EXPECT_TRUE(IsShown("newRankMark"));
    QuorSaveUtility::Delete(SaveKeys::UnlockChapter); // Leaves out the announcement of the next chapter.
    // A tap right after another does not count.
    RunFor(0.5);
    TapMiddleOf("clearRankTimeArea");
    EXPECT_TRUE(GoesHome());
}

TEST_F(BattleDialogTest, TheResultAddsWhatFieldCharactersGave) {
    constexpr int RouletteCoin = 98005;
    StartBattle();
    KillBattle();
    // The save is edited while no battle runs, and the second StartBattle resumes from it. That is
    // how 30 crystals and 4 roulette coins get into the battle without playing for them.
    const auto saved = LocalBattleSaveData::LoadResumeData();
    saved->CrystalValue = 30;
    saved->RouletteCoinValue = 4;
    saved->SaveResumeData();
    StartBattle();

    using Server::Models::ItemObject;
    // The saved amounts alone give x30 and x4. When the server also sends 2 roulette coins, they
    // are added to the saved 4 and listed once as x6.
    const std::pair<SharedList<Shared<ItemObject>>, std::set<std::string>> cases[] = {
        {EmptyList, {"x30", "x4"}},
        {{Share(ItemObject{.ItemId = RouletteCoin, .ItemCount = 2})}, {"x30", "x6"}},
    };
    for (const auto& [received, counts] : cases) {
        Battle()->ReceiveItems = received;
        const Task<> shown = CustomDialog<GameResultDialogView>::Show(MakeShared<GameResultDialogParameter>(),
                                                                      &GameResultDialogView::GameResultFinish);
        ASSERT_TRUE(RunUntil([] { return IsShown("tapHint"); }));
        // A set ignores the order of the icons, and comparing it as a whole also catches an amount
        // that should not be listed, such as a separate x2.
        std::set<std::string> listed;
        for (const auto& object : Inspection::VisibleObjects()) {
            if (object.Target->Name == "countText") {
                listed.insert(object.Text);
            }
        }
        EXPECT_EQ(listed, counts);
        Tap("windowButton");
        // The dialog has to be gone before the next case, or its amounts would be collected again.
        RunUntilDone(shown);
    }
}

TEST_F(BattleDialogTest, AListOfRewardsTakesDragsAndTaps) {
    StartArena();
    Battle()->ResultStageClearRate = 37;
    Battle()->ReceiveClearRankBonusItems = {Share(Server::Models::ItemObject{.ItemId = 110002, .ItemCount = 3})};
    Battle()->ReceiveItems = EmptyList;
    for (const int itemId : {100002, 110001, 110002, 110005, 110006, 110007}) {
        Battle()->ReceiveItems.push_back(Share(Server::Models::ItemObject{.ItemId = itemId, .ItemCount = 20}));
    }
    // The battle was not fought to its end, so the win is set by hand, both in the model component
    // and in the battle itself.
    FindComponent<BattleModel>()->BattleState = Battle()->BattleState = APIBattleState::Win;
    const Task<> shown = CustomDialog<GameResultDialogView>::Show(
        Share(GameResultDialogParameter{.ClearRank = ClearRank::RankS}), &GameResultDialogView::GameResultFinish);
    ASSERT_TRUE(RunUntil([] { return IsShown("tapHint"); }));
    Shot("result_few");

    const Ref<Node> list = Inspection::Find("rewardScroll/content")->Target;
    const Vector3 place = list->Position();
    const Vector2 finger = Inspection::Find("windowItemScrollButton")->Area.Center();
    Input::InjectPointerDown(finger);
    Loop::RunFrames(1);
    // The finger moves up by 30 and then by 60 from where it went down, with a frame after each
    // move so that the list sees a drag and not one jump.
    for (const float way : {30, 60}) {
        Input::InjectPointerMove(finger - Vector2{0, way});
        Loop::RunFrames(1);
    }
    EXPECT_NE(list->Position(), place);
    Input::InjectPointerUp(finger - Vector2{0, 60});
    Loop::RunFrames(2);
    // Letting go after a drag must not count as the tap that closes the dialog. A plain tap on the
    // same spot does close it.
    EXPECT_FALSE(shown.IsDone());
    Tap("windowItemScrollButton");
    RunUntilDone(shown);
}

TEST_F(BattleDialogTest, ManyKindsOfRewardStayInTheirPanel) {
    StartArena();
    Battle()->ReceiveClearRank = ClearRank::RankS;
    // The chapter's best rank is already S, so another S is no new rank and the mark has to stay
    // hidden further down.
    GetDataStore<UserChaptersDataStore>()->List.at(0)->BestRank = ClearRank::RankS;
    Battle()->ReceiveClearRankBonusItems = {Share(Server::Models::ItemObject{.ItemId = 110002, .ItemCount = 3})};
    Battle()->ReceiveItems = EmptyList;
    for (const int itemId : {100002, 110001, 110002, 110005, 110006, 110007, 130002, 199997, 199998, 98003, 98020}) {
        Battle()->ReceiveItems.push_back(Share(Server::Models::ItemObject{.ItemId = itemId, .ItemCount = 20}));
    }
    for (const APIBattleState state : {APIBattleState::Win, APIBattleState::Lose}) {
        FindComponent<BattleModel>()->BattleState = Battle()->BattleState = state;
        const auto result = Share(GameResultDialogParameter{.ClearRankTime = "01:23", .ClearRank = ClearRank::RankS});
        const Task<> shown = CustomDialog<GameResultDialogView>::Show(result, &GameResultDialogView::GameResultFinish);
        ASSERT_TRUE(RunUntil([] { return IsShown("itemIconButton"); }));
        // The icon's place is noted as soon as an icon is visible and compared when the entrance
        // is over, so rewards that arrive later may not push it aside.
        const Ref<Node> firstIcon = Inspection::Find("rewardScroll/content")->Target->Child(1);
        const Vector3 place = firstIcon->Position();
        ASSERT_TRUE(RunUntil([] { return IsShown("tapHint"); }));
        EXPECT_EQ(firstIcon->Position(), place) << "a later one has moved it";
        EXPECT_FALSE(IsShown("newRankMark"));
        for (const Vector2Int size : {Vector2Int{540, 960}, Vector2Int{540, 1170}, Vector2Int{768, 1024}}) {
            Screen::SetSize(size);
            Loop::RunFrames(2);
            Shot(Format("result_many_{0}_{1}", static_cast<int>(state), size.y));
            const auto areaOf = [](std::string_view name) { return Inspection::Find(name)->Area; };
            // Values of y grow downwards: the list must end within its panel, and the panel must
            // end above the hint.
            EXPECT_LE(areaOf("rewardScroll").Max().y, areaOf("itemArea").Max().y);
            EXPECT_LE(areaOf("itemArea").Max().y, areaOf("tapHint").y) << size.y;
            // All rewards fit after a defeat on each of the three screens, but after a win only on
            // the one 1170 high. The scroll bar must show exactly where they do not fit, hence the
            // comparison for inequality.
            const bool hasRoom = state == APIBattleState::Lose || size.y == 1170;
            EXPECT_NE(IsShown("rewardScroll/scrollbar"), hasRoom) << size.y;
        }
        // The screen size outlives the dialog, so it is put back before the next state is tried.
        Screen::SetSize(Screen::DefaultSize);
        Tap("windowButton");
        RunUntilDone(shown);
    }
}

TEST_F(BattleDialogTest, TheResultShowsTheDropBonusAndThatTheLevelCannotRise) {
    StartArena();
    const std::string agentId = std::to_string(ThePlayer()->CurrentVeyra()->VeyraId);
    TestTables::Use<MasterData::EventManagements>({{}});
    // The row names the agent now in play, so the bonus applies to this player. A value of 500 is
    // shown as x1.5, that is 1 + 500 / 1000.
    TestTables::Use<MasterData::ChapterBuffs>({{{"ChapterId", FirstChapter},
                                                {"BuffType", 1},
                                                {"BuffValue", 500},
                                                {"VeyraIds", agentId},
                                                {"EventManagementId", 1}}});
    const auto user = GetDataStore<UserDataStore>();
    user->Level.Set(MasterUtility::GetConstInt("player_level_limit"));
    // With the level before the battle equal to the level now, there is no rise to announce, and
    // the gauge shows its maximum mark.
    user->BeforeLevel.Set(user->Level.Value());
    const Task<> shown = CustomDialog<GameResultDialogView>::Show(MakeShared<GameResultDialogParameter>(),
                                                                  &GameResultDialogView::GameResultFinish);
    ASSERT_TRUE(RunUntil([] { return IsShown("tapHint"); }));
    Shot("result_bonus");
    EXPECT_EQ(TextOf("resultDropBonusText"), TextManager::Get("chapter_buffs_drop_up"));
    EXPECT_EQ(TextOf("resultDropBonusCountText"), "x1.5");
    EXPECT_TRUE(IsShown("gaugeLevelMaxObject"));
    Tap("windowButton");
    RunUntilDone(shown);
}

TEST_F(BattleDialogTest, TheResultEndsWhateverLevelTheServerNames) {
    StartArena();
    // This is the largest int, so no higher level can be represented. The result must still come
    // to its end.
    GetDataStore<UserDataStore>()->Level.Set(std::numeric_limits<int>::max());
    const Task<> shown = CustomDialog<GameResultDialogView>::Show(MakeShared<GameResultDialogParameter>(),
                                                                  &GameResultDialogView::GameResultFinish);
    ASSERT_TRUE(RunWithin(60, [] {
        // The tap is tried at each poll, because the announcement covers the result until it is
        // dismissed.
        TapIfPossible("popup/screenButton"); // The announcement of the new level.
        return IsShown("tapHint");
    }));
    Tap("windowButton");
    RunUntilDone(shown);
}

TEST(ClearRecordTest, OnlyAnEqualRankComparesTimeAndHits) {
    using namespace ClearRank;
    // Rank decides first: a better one makes everything new, and a worse one makes nothing new
    // even with a lower time and fewer hits. At equal ranks the smaller number wins, so 1000 beats
    // 9000, and 9 hits against 9 are not new. A best time of 0 counts as no time yet, so 9000 is
    // new against it, but ResumeTime is not.
    const struct {
        ClearRecord Battle, Best;
        bool NewRank, NewTime, NewHits;
    } cases[] = {
        {{RankD, 9000, 9}, {NoRank, 0, 0}, true, true, true},
        {{RankS, 9000, 9}, {RankA, 1000, 1}, true, true, true},
        {{RankB, 1000, 1}, {RankA, 9000, 9}, false, false, false},
        {{RankA, 1000, 9}, {RankA, 9000, 9}, false, true, false},
        {{RankA, 9000, 1}, {RankA, 9000, 9}, false, false, true},
        {{RankA, 9000, 9}, {RankA, 0, 9}, false, true, false},
        {{RankD, LocalAppConst::ResumeTime, 9}, {RankD, 0, 9}, false, false, false},
    };
    for (const auto& [battle, best, newRank, newTime, newHits] : cases) {
        // Names the row in a failure message, since all rows run through the same three checks.
        SCOPED_TRACE(testing::Message() << battle.Rank << " in " << battle.Milliseconds << " against " << best.Rank);
        EXPECT_EQ(battle.IsNewRank(best), newRank);
        EXPECT_EQ(battle.IsNewTime(best), newTime);
        EXPECT_EQ(battle.IsNewHitCount(best), newHits);
    }
}

} // namespace
} // namespace Quor
