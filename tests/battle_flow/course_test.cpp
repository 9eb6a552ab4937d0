/*
 * Plays battles through simulated taps, movement and time, and checks what is shown, saved and
 * paid. The fixture's helpers force a situation, such as a cleared stage or a fallen player, and
 * then run the loop until the game has reacted, so a test reads as a sequence of such steps. Table
 * rows, a saved plan and scripted server failures have to be in place before the step that reads
 * them. Killing a battle and starting again exercises the save, which links many of the checks.
 * The last tests check rules on plans and announcements without playing.
 */
#include "battle/ai/familiar_unit.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_model.h"
#include "battle/flow/battle_plan.h"
#include "battle/flow/battle_presenter.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/flow/pools/battle_pool_table.h"
#include "battle/flow/story/battle_notices.h"
#include "battle/flow/story/event_retry.h"
#include "battle/hud/encounters/npc.h"
#include "battle/map/gimmicks/change_map.h"
#include "battle/units/gauges/hp_gauge.h"
#include "battle/units/player_unit.h"
#include "engine/ui/graphics/image.h"
#include "framework/assets/remote_asset_utility.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/schema/ability_specs.h"
#include "protocol/schema/skill_selects.h"
#include "protocol/schema/specs.h"
#include "purchases/ads_manager.h"
#include "rules/buff_utility.h"
#include "rules/queries/skills.h"
#include "tests/support/battle_test.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>
#include <fmt/format.h>
#include <set>

namespace Quor {
namespace {

// A refusal after which the battle carries on, unlike the two codes given to LoseAndBeRefused,
// which lead to the title.
constexpr int RefusalWithoutReaction = 321;
// Defeating this enemy brings new ones, which a test below waits for.
constexpr int Splitter = 1017;

/// Plays stages as a player who cannot lose, and who always takes the first skill.
class CourseTest : public BattleTest {
protected:
    static bool IsShown(std::string_view name) { return Inspection::Find(name).has_value(); }
    static bool IsSaved() { return LocalBattleSaveData::LoadResumeData()->HasSaveData(); }
    static int Gold() { return GetDataStore<UserDataStore>()->AllGold.Value(); }

    /// A battle of one stage that the server has started, and that is not yet set up.
    static void SavePlan(SharedList<int> waveIds) {
        // The wave ids count the rows of the waves table from 1, so a test that puts its own rows
        // in place refers to them by their position.
        LocalBattleSaveData{
            .TransactionId = "saved", .WaveList = {{.StageNumber = 1, .WaveIds = waveIds}}, .CurrentStage = 1}
            .SaveResumeData();
    }

    static bool ArrivesAt(SceneName scene) {
        return RunUntil([&] { return Kestrel::SceneBase::CurrentSceneName == EnumName(scene); });
    }

    // Does nothing while the button is missing or cannot be tapped, so it can be called at every
    // poll of a waiting loop.
    static void TakeOfferedSkill() {
        if (Inspection::Find("skill1").value_or(Inspection::VisibleObject()).TapPoint) {
            Tap("skill1");
        }
    }

    /// Dismisses whatever follows a battle, such as a rank-up or an unlocked chapter.
    static bool TapThroughUntil(const std::function<bool()>& condition) {
        const Vector2 middle = ToVector2(Screen::Size()) / 2;
        for (int tap = 0; tap < 20 && !RunWithin(2, condition); ++tap) {
            Input::InjectPointerDown(middle);
            Input::InjectPointerUp(middle);
            PressBack();
        }
        return condition();
    }

    // The condition acts as well as asks: each poll takes a skill if one is offered.
    // IsStageCleared() already holds once the enemies are beaten, while IsClearStage follows only
    // after the skills have been chosen, so this waits for the later of the two.
    static bool ChooseSkillsUntilClear() {
        return RunWithin(30, [] {
            TakeOfferedSkill();
            return Battle()->IsClearStage;
        });
    }

    // Needs a battle that is ready for input. A failed assertion leaves only this method, not its
    // caller, so a loop around it has to ask HasFatalFailure().
    void ClearStage() {
        Wake();
        PlacePlayer({0, 0, 0.5F});
        const bool isCleared = RunWithin(120, [] {
            Heal();
            TakeOfferedSkill();
            // Done at every poll, since further waves appear only while the loop runs.
            std::ranges::for_each(Enemies(), Defeat);
            return Battle()->IsClearStage;
        });
        ASSERT_TRUE(isCleared) << "stage " << Battle()->CurrentStage;
    }

    // Needs a cleared stage, because the wormhole is looked up and used at once.
    static void TakeWormhole() {
        // Read beforehand, because stepping into the wormhole raises the number and the wait
        // compares against the old one.
        const int stage = Battle()->CurrentStage;
        PlacePlayer(FindComponent<ChangeMap>()->GetNode()->Position());
        ASSERT_TRUE(RunUntil([&] { return Battle()->CurrentStage > stage; }));
        // Whatever was rented for the old stage must have left the temporary area of every pool
        // table by now, or it would turn up in the next stage.
        for (const Ref<BattlePoolTable>& table : FindComponents<BattlePoolTable>()) {
            EXPECT_EQ(table->Area(CacheArea::Temporary)->ChildCount(), 0) << table->GetNode()->Name;
        }
        ASSERT_TRUE(RunUntil([] { return Battle()->CanPause; }));
    }

    /// The player's last shot wins the stage just as the player falls.
    void FallWithTheLastEnemy() {
        Wake();
        ASSERT_TRUE(RunUntil([] { return !Enemies().empty(); }));
        std::ranges::for_each(Enemies(), Defeat);
        // The loop does not run between the last defeat and the fall, so the battle has to deal
        // with both at once.
        ThePlayer()->DieNow();
        ASSERT_TRUE(RunUntil([] { return Battle()->IsInRevive; }));
    }

    static void Revive() {
        Tap("reviveFreeButton");
        ASSERT_TRUE(RunUntil([] { return !Battle()->IsInRevive; }));
    }

    /// As far as the title.
    void LoseAndBeRefused(int resultCode) {
        Scenario.Failures = {{.Path = "/battle/finish_battle", .ResultCode = resultCode}};
        StartBattle();
        // Without a revival left, the fall ends the battle directly and sends the finish request
        // that is set to fail.
        Battle()->ResurrectionTimes = 0;
        ThePlayer()->DieNow();
        Tap("positiveButton");
        EXPECT_TRUE(ArrivesAt(SceneName::Title));
    }

    static void GiveUpAndRetry() {
        const Ref<BattleManager> first = Battle();
        ASSERT_TRUE(RunUntilDone(first->RetreatBattle()));
        // The retry scene learns from this record which chapter to start, so it has to be saved
        // before the scene changes.
        LocalRetryChapterData{.EventChapter = first->ChapterId}.SaveResumeData();
        GameManager::ChangeScene(SceneName::Retry);
        // The old manager may still be there for a while. Waiting until its reference reads as
        // null keeps it from being taken for the new battle.
        ASSERT_TRUE(RunUntil([&] { return !first && Battle() && Battle()->CanPause; }));
    }

    void PlayToTheExit() {
        // Clears a stage, then moves on and clears the next, until the final stage is cleared but
        // not yet left. Without the check for a fatal failure, a stage that cannot be cleared
        // would be tried again and again.
        for (ClearStage(); !Battle()->FinalStage() && !HasFatalFailure(); ClearStage()) {
            TakeWormhole();
        }
    }
};

TEST_F(CourseTest, StandingStillWinsTheFirstStageAndTheCoinsFlyIn) {
    UseEnemies({1001, 1001});
    StartBattle();
    Wake();
    Loop::RunSeconds(2);
    Shot("fight");
    EXPECT_TRUE(RunWithin(30, [] { return Battle()->IsStageCleared(); }));
    // The gold is counted when the coins arrive, which may be after the stage is cleared, so this
    // waits instead of asking at once.
    EXPECT_TRUE(RunUntil([] { return Battle()->GetAcquiredGoldValue() > 0; }));
}

TEST_F(CourseTest, AChapterIsPlayedThroughPaidAndItsSuccessorAnnounced) {
    StartBattle();
    const int goldBefore = Gold();
    PlayToTheExit();
    Shot("exit");
    ASSERT_TRUE(TapThroughUntil([] { return IsShown("tapHint"); }));
    Shot("victory");

    EXPECT_EQ(Battle()->BattleState, APIBattleState::Win);
    EXPECT_GT(Battle()->GetAcquiredGoldValue(), 0);
    // The account must grow by exactly what the battle shows as acquired, neither less nor twice
    // as much.
    EXPECT_EQ(Gold(), goldBefore + Battle()->GetAcquiredGoldValue());
    EXPECT_FALSE(IsSaved());
    EXPECT_TRUE(QuorSaveUtility::TryLoad<std::vector<int>>(SaveKeys::UnlockChapter));
    // The tapping ends as soon as the scene begins to change, so that no stray tap reaches the
    // home screen.
    EXPECT_TRUE(TapThroughUntil([] { return GameManager::IsChangingScene(); }));
    EXPECT_TRUE(ArrivesAt(SceneName::Home));
}

TEST_F(CourseTest, AKilledBattleGoesOnAsItWasWithoutANewStart) {
    const auto describe = [] {
        std::vector<int> facts{Battle()->CurrentStage,           LocalBattleSaveData::LoadResumeData()->UseFloorId,
                               ThePlayer()->PlayerLevel,         ThePlayer()->HitPoint,
                               Battle()->GetAcquiredGoldValue(), ThePlayer()->CurrentUnit()->UnitStatus.Atk};
        for (const auto& skill : ThePlayer()->CurrentBuffManager()->SkillInfoList) {
            facts.push_back(skill->Id);
        }
        // The seed itself is not compared. Both battles derive the same child seed and draw one
        // number, which agrees if they go on from the same seed. This resets the lottery, so it
        // belongs at the end of the description.
        Battle()->SeedLottery.SetChildSeed({1});
        facts.push_back(Battle()->SeedLottery.Range(0, 1000000));
        return facts;
    };
    StartBattle();
    ClearStage();
    TakeWormhole();
    // A player still at the first level could not show whether the level was restored or merely
    // started over.
    ASSERT_GT(ThePlayer()->PlayerLevel, 1);
    const std::vector<int> before = describe();

    KillBattle();
    // From here on a new start would fail with status 500, so the second battle can only come from
    // what was saved.
    Scenario.Failures = {{.Path = "/battle/start_battle", .HttpStatus = 500}};
    StageScenario();
    StartBattle();
    EXPECT_EQ(describe(), before);
    EXPECT_TRUE(Battle()->IsResume);
}

TEST_F(CourseTest, AFallOffersARevivalAndTheNextEndsTheBattle) {
    StartBattle();
    Wake();
    ThePlayer()->DieNow();
    Revive();
    EXPECT_EQ(Time::Scale(), 1);
    // The save must already hold the full health. Otherwise a battle that is killed right after
    // the revival would go on with a fallen player.
    EXPECT_EQ(LocalBattleSaveData::LoadResumeData()->PlayerHp, ThePlayer()->MaxHitPoint);

    ThePlayer()->DieNow();
    ASSERT_TRUE(RunWithin(20, [] { return IsShown("tapHint"); }));
    Shot("defeat");
    EXPECT_EQ(Battle()->BattleState, APIBattleState::Lose);
    Tap("windowButton");
    EXPECT_TRUE(ArrivesAt(SceneName::Home));
    EXPECT_EQ(LocalUserData::LocalFailureData::LoadResumeData()->FailureID, FirstChapter);
}

TEST_F(CourseTest, AStageWonInFallingWaitsForTheRevival) {
    UseEnemies({1001});
    StartBattle();
    FallWithTheLastEnemy();
    EXPECT_TRUE(Battle()->IsStageCleared());
    EXPECT_FALSE(ThePlayer()->IsAddSkillDirection);
    Revive();

    // Taken once the revival is over. Choosing skills afterwards must not add to it.
    const std::int64_t clearTime = Battle()->GetClearTimeMilliSecond();
    EXPECT_TRUE(ChooseSkillsUntilClear());
    EXPECT_EQ(Battle()->GetClearTimeMilliSecond(), clearTime);

    // The revival has saved this stage's enemies, all of them dead.
    TakeWormhole();
    Wake();
    // If the saved enemies were taken for those of the new stage, none would appear here.
    EXPECT_TRUE(RunUntil([] { return !Enemies().empty(); }));
}

TEST_F(CourseTest, AnAbsenceIsNoPartOfTheClearTime) {
    UseEnemies({1001});
    StartBattle();
    Wake();
    ASSERT_TRUE(RunUntil([] { return Battle()->GetClearTimeMilliSecond() > 0; }));
    // One step of 3600 stands for the absence. If it counted, the clear time would go far beyond
    // the limit of 1000 milliseconds.
    Loop::Step(3600);
    EXPECT_LT(Battle()->GetClearTimeMilliSecond(), 1000);
}

TEST_F(CourseTest, ASpecialMoveAgainstAHiddenBossIsNoPartOfTheClearTime) {
    constexpr int HiddenBossFloor = 110;
    UseFloor(HiddenBossFloor);
    StartBattle();
    ClearStage();
    const std::int64_t clearTime = Battle()->GetClearTimeMilliSecond();
    EXPECT_GT(clearTime, 0);
    Battle()->RunGimmick();
    ThePlayer()->RemainSpecialSkillCount = 1;
    // The call tells whether the move was accepted, so it is repeated until it was.
    ASSERT_TRUE(RunUntil([] { return ThePlayer()->OnSpecialAttackButton(); }));
    // The move needs a moment to be under way. Without these frames the next wait could find the
    // flag still unset and pass at once.
    Loop::RunFrames(2);
    ASSERT_TRUE(RunWithin(20, [] { return !ThePlayer()->IsSpecialAttackProcess; }));
    Loop::RunSeconds(1);
    EXPECT_EQ(Battle()->GetClearTimeMilliSecond(), clearTime);
}

TEST_F(CourseTest, AFallenPlayerIsNotLedThroughTheExit) {
    TestTables::Use<MasterData::Stages>({{{"ChapterId", FirstChapter},
                                          {"StageNumber", 1},
                                          {"EnemyGrade", 1},
                                          {"FloorGroupId", 101},
                                          {"WaveTimes", 1}}});
    TestTables::Use<MasterData::Waves>({{{"CharacterId1", 1001}}});
    SavePlan({1});
    StartBattle();
    FallWithTheLastEnemy();
    // Time enough for the exit to open if the stage went on in spite of the fallen player, who is
    // deliberately not revived.
    Loop::RunSeconds(2);
    EXPECT_FALSE(FindComponent<ChangeMap>());
}

TEST_F(CourseTest, AStageThatEndsWithAVisitorsWavePaysExperienceForTheOthers) {
    constexpr int Angel = 1;
    TestTables::Use<MasterData::Stages>({{{"ChapterId", FirstChapter},
                                          {"StageNumber", 1},
                                          {"EnemyGrade", 1},
                                          {"FloorGroupId", 101},
                                          {"CharExp", 5},
                                          {"WaveTimes", 2}}});
    // The first wave holds an enemy and the second only the visitor. The 5 points of the stage
    // must be paid although its last wave has nobody to defeat.
    TestTables::Use<MasterData::Waves>({{{"CharacterId1", 1001}}, {{"NpcId", Angel}}});
    SavePlan({1, 2});
    StartBattle();
    ClearStage();
    EXPECT_EQ(ThePlayer()->CurrentExp, 5);
}

TEST_F(CourseTest, TheExitOpensWithoutAVisitorWhoHasNothingToOffer) {
    constexpr int Hermit = 5;
    TestTables::Use<MasterData::Stages>({{{"ChapterId", FirstChapter},
                                          {"StageNumber", 1},
                                          {"EnemyGrade", 1},
                                          {"FloorGroupId", 101},
                                          {"WaveTimes", 1},
                                          {"NpcId", Hermit}}});
    // With this table empty the visitor has no skills to offer. The exit must open all the same,
    // or the player would be stuck in the stage.
    TestTables::Use<MasterData::SkillSelects>({});
    UseEnemies({1001});
    StartBattle();
    ClearStage();
    EXPECT_TRUE(FindComponent<ChangeMap>());
}

TEST_F(CourseTest, AStageThatIsResumedWithoutLivingEnemiesPaysAndOpens) {
    UseEnemies({1001});
    StartBattle();
    FallWithTheLastEnemy();
    Revive();
    const int exp = ThePlayer()->CurrentExp;
    ASSERT_GT(exp, 0);

    KillBattle();
    StartBattle();
    // ClearStage() is not used here, since the resumed stage has to clear without a further
    // defeat. The experience was paid before the kill and must stay the same, neither lost nor
    // paid again.
    EXPECT_TRUE(ChooseSkillsUntilClear());
    EXPECT_EQ(ThePlayer()->CurrentExp, exp);
    EXPECT_GT(Battle()->GetAcquiredGoldValue(), 0);
}

TEST_F(CourseTest, AResumeAfterARevivalFindsTheEnemiesAsTheyWere) {
    // Pairs each enemy's health with the fill of its bar, so that a bar which was not restored
    // shows up too. A multiset is used because the enemies may come back in another order, and
    // because two of them may be equal.
    const auto hitPoints = [] {
        std::multiset<std::pair<int, float>> left;
        for (const Ref<EnemyUnit>& enemy : Enemies()) {
            const auto bar = enemy->HpGauge->GetNode()->FindDescendant("mainGauge")->GetComponent<Image>();
            left.emplace(enemy->UnitStatus.Hp, bar->FillAmount());
        }
        return left;
    };
    UseEnemies({1001, 1001, Splitter});
    StartBattle();
    // Keeps the player from shooting, which would change the health that is compared later.
    ThePlayer()->CurrentUnit()->UnitStatus.BulletFireInterval = 1000;
    Wake();
    ASSERT_TRUE(RunUntil([] { return Enemies().size() == 3; }));
    // A copy of the list, because the defeats below change what Enemies() returns.
    const std::vector<Ref<EnemyUnit>> wave = Enemies();
    wave.at(0)->UnitStatus.Hp = 7;
    wave.at(0)->HpGauge->SetHitPointCurrent(7);
    Defeat(wave.at(1));
    Defeat(wave.at(2));
    // Of the three enemies only the first is left, so more than two means that the Splitter has
    // brought at least two new ones. One of these is then defeated, so that the save has to
    // describe a group that is only partly alive.
    ASSERT_TRUE(RunUntil([] { return Enemies().size() > 2; }));
    Defeat(Enemies().back());
    ThePlayer()->DieNow();
    Revive();
    const auto before = hitPoints();

    KillBattle();
    StartBattle();
    // Set again, because the resumed battle has made its units anew.
    ThePlayer()->CurrentUnit()->UnitStatus.BulletFireInterval = 1000;
    Wake();
    ASSERT_TRUE(RunUntil([] { return Battle()->IsShowEnemy(); }));
    EXPECT_EQ(hitPoints(), before);
    // The restored enemies must also be real opponents: once they are defeated the stage has to
    // count as cleared.
    EXPECT_TRUE(RunWithin(30, [] {
        Heal();
        std::ranges::for_each(Enemies(), Defeat);
        return Battle()->IsStageCleared();
    }));
}

TEST_F(CourseTest, ARetreatLeadsHomeAndForgetsTheBattleUnlessItIsRefused) {
    Scenario.Failures = {{.Path = "/battle/cancel_battle", .ResultCode = RefusalWithoutReaction, .Times = 1}};
    StartBattle();
    // An accepted retreat finishes without a tap, as in GiveUpAndRetry(). A refused one waits
    // until its message is dismissed, so the task is kept while the button is tapped.
    const Task<bool> refused = Battle()->RetreatBattle();
    Tap("positiveButton");
    EXPECT_FALSE(RunUntilDone(refused));
    EXPECT_TRUE(IsSaved());
    Wake();
    // The second try goes through the pause menu. The failure was set for one request only, so
    // this one is accepted.
    PressBack();
    Tap("retreatButton");
    Tap("positiveButton");
    EXPECT_TRUE(ArrivesAt(SceneName::Home));
    EXPECT_FALSE(IsSaved());
}

TEST_F(CourseTest, LeavingForHomeForgetsTheBattle) {
    StartBattle();
    ASSERT_TRUE(IsSaved());
    Player::TransitionHome();
    EXPECT_TRUE(ArrivesAt(SceneName::Home));
    EXPECT_FALSE(IsSaved());
}

TEST_F(CourseTest, GoingToTheBackgroundPausesTheFightOnce) {
    StartBattle();
    Wake();
    // The second pause arrives while the dialog of the first is still open.
    for (const bool isPaused : {true, false, true}) {
        Loop::SetApplicationPaused(isPaused);
        Loop::RunSeconds(1);
    }
    EXPECT_EQ(Time::Scale(), 0);
    // One press has to be enough. A second dialog on top of the first would leave one open and the
    // time standing still.
    PressBack();
    EXPECT_TRUE(RunUntil([] { return !QuorDialogUtility::IsOpen(); }));
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(CourseTest, GoldAndActionPointsAreBoughtWithoutLeavingTheBattle) {
    constexpr int CrystalId = 100002;
    constexpr int AdSkipPass = 130010;
    constexpr int GoldForAVideo = 6101;
    constexpr int GoldForCrystals = 6102;
    Scenario.Account.Items = EmptyList;
    Scenario.Account.Items.push_back({.ItemId = CrystalId, .ItemCount = 1000});
    Scenario.Account.Items.push_back({.ItemId = AdSkipPass, .ItemCount = 1});
    StartBattle();
    const int goldBefore = Gold();
    const int pointsBefore = GetDataStore<UserDataStore>()->ActionPoint.Value();

    // The packs are looked up in the store by their id, so the list has to be fetched before
    // anything is bought.
    ASSERT_TRUE(RunUntilDone(Battle()->GetShopPackList()));
    const auto buy = [](int packId) {
        const auto& packs = GetDataStore<ShopListDataStore>()->GetShopListResponse()->ShopPacks;
        return Battle()->BuyGoldShop(packs.Find([&](const auto& pack) { return pack->Id == packId; }));
    };
    EXPECT_TRUE(RunUntilDone(buy(GoldForAVideo))) << "the pass stands in for the video";
    const int goldWithPass = Gold();
    EXPECT_GT(goldWithPass, goldBefore);
    // Paying with crystals asks for a confirmation. Waiting for the task before tapping the button
    // would never end.
    const Task<bool> gold = buy(GoldForCrystals);
    Tap("footer/buyButton");
    EXPECT_TRUE(RunUntilDone(gold));
    EXPECT_GT(Gold(), goldWithPass);

    const Task<bool> points = FindComponent<BattleModel>()->ShowRecoveryActionPointDialog();
    Tap("recoveryButton");
    EXPECT_TRUE(RunUntilDone(points));
    EXPECT_GT(GetDataStore<UserDataStore>()->ActionPoint.Value(), pointsBefore);
}

TEST_F(CourseTest, AWonEventQuestIsPlayedAgainForAnAdvertisementAndNewActionPoints) {
    constexpr int GoldRush = 3008;
    // Enough for the first start and the retry. The third try finds too few points, which brings
    // up the recovery dialog.
    Scenario.Account.ActionPoint = 2 * MasterUtility::GetChapter(GoldRush).RequireAp();
    StartBattle(GoldRush);
    GiveUpAndRetry(); // The second try is the day's last.
    AdsManager::Instance()->Initialize();
    // The advertisement has to be ready before the dialogs below offer it.
    ASSERT_TRUE(RunUntil([] { return AdsManager::Instance()->IsStandby(0); }));
    const auto retry = New<EventRetry>(FindComponent<BattlePresenter>(), GoldRush);
    // The task spans all the dialogs that follow, so the taps have to come in the order in which
    // these open.
    const Task<bool> isRetried = retry->ShowEventDialog(false);
    Tap("neutralButton"); // The news of the next level.
    Tap("positiveButton");
    Tap("adRecoveryButton");
    Tap("recoveryButton");
    EXPECT_TRUE(RunUntilDone(isRetried));
    EXPECT_EQ(LocalRetryChapterData::LoadResumeData()->EventChapter, GoldRush);
}

TEST_F(CourseTest, ARefusedFinishLeadsToTheTitleAndKeepsTheBattle) {
    LoseAndBeRefused(Server::AppResultCode::SessionError);
    EXPECT_TRUE(IsSaved());
}

TEST_F(CourseTest, AFinishThatIsRefusedForGoodLeadsToTheTitleAndForgetsTheBattle) {
    LoseAndBeRefused(Server::AppResultCode::BattleAlreadyFinished);
    // Here the server regards the battle as finished, so a kept save would only lead to the same
    // refusal again. After the session error above, the battle can still be reported later, and
    // the save stays.
    EXPECT_FALSE(IsSaved());
}

TEST_F(CourseTest, WinningsCountOnlyWhenTheServerAcceptsTheirReport) {
    constexpr int Winnings = 40;
    // Closing the visitor's dialog is what reports the winnings, so the value has to be set
    // before.
    const auto win = [] {
        Battle()->HitCrystalValue = Winnings;
        Battle()->ClosedNPCDialog(true);
    };
    Scenario.Failures = {{.Path = "/battle/receive_npc_item", .ResultCode = RefusalWithoutReaction, .Times = 1}};
    StartBattle();
    win();
    Battle()->EndStage();
    Tap("positiveButton");
    ASSERT_TRUE(RunUntil([] { return Battle()->CurrentStage == 2 && Battle()->CanPause; }));
    EXPECT_EQ(Battle()->GetAcquiredCrystalValue(), 0);

    win();
    EXPECT_TRUE(RunUntilDone(Battle()->RetreatBattle()));
    // 40 and not 80: the winnings whose report was refused are not added later on.
    EXPECT_EQ(Battle()->GetAcquiredCrystalValue(), Winnings);
}

TEST_F(CourseTest, TheCountDownBringsTheNextWaveAndOnlyTheLastClears) {
    TestTables::Use<MasterData::Stages>({{{"ChapterId", FirstChapter},
                                          {"StageNumber", 1},
                                          {"EnemyGrade", 1},
                                          {"FloorGroupId", 101},
                                          {"WaveTimes", 2},
                                          {"WaveInterval", 3000},
                                          {"IsBoss", 1},
                                          {"BossAppearEffectType", 1}}});
    TestTables::Use<MasterData::Waves>({{{"CharacterId1", 2001}}, {{"CharacterId1", 2001}}});
    SavePlan({1, 2});
    StartBattle();
    Loop::RunSeconds(0.8);
    EXPECT_TRUE(IsShown("bossWarningEffect/band"));
    Shot("boss_warning");
    Wake();
    PlacePlayer({0, 0, 0.5F});
    // Two enemies at once prove that the count-down brought the second wave, since nobody has
    // defeated the first.
    ASSERT_TRUE(RunUntil([] { return Enemies().size() == 2; }));
    EXPECT_EQ(Battle()->CurrentWave, 2);
    EXPECT_FALSE(IsShown("bossWarningEffect/band"));
    Shot("second_wave");

    Defeat(Enemies().at(0));
    // One of the two still lives. The wait is longer than the wave interval, so a count-down that
    // runs on must not clear the stage either.
    EXPECT_FALSE(RunWithin(4, [] { return Battle()->IsStageCleared(); }));
    std::ranges::for_each(Enemies(), Defeat);
    EXPECT_TRUE(RunUntil([] { return Battle()->IsStageCleared(); }));
}

TEST_F(CourseTest, ABattleBeginsWithoutSoundsThatCannotBeFetched) {
    // The doubled braces come out as single ones. The catalog names a sound with the label
    // BattleVoice in a bundle that cannot be fetched.
    Kestrel::RemoteAssetUtility::LoadContentCatalog(fmt::format(
        R"({{"bundles": [{{"name": "late", "hash": "{:064}", "assets": [{{"path": "x.wav", "labels": ["BattleVoice"]}}]}}]}})",
        0));
    StartBattle();
    // The battle has become ready in spite of the failed download, which may show only as a
    // recorded error.
    EXPECT_FALSE(TakeErrors().empty());
}

TEST_F(CourseTest, ABrokenPlanIsToldOfAndDropped) {
    SavePlan({987654});
    // Only enters the scene, because a battle with a wave that is in no table never becomes ready
    // for play.
    EnterBattleScene();
    Tap("neutralButton");
    EXPECT_TRUE(ArrivesAt(SceneName::Title));
    EXPECT_EQ(TakeErrors().size(), 1U);
    // If the plan stayed, the next start would run into the same fault.
    EXPECT_TRUE(LocalBattleSaveData::LoadResumeData()->WaveList.empty());
}

TEST_F(CourseTest, AnEnemyThatCannotBeMadeIsNotBeaten) {
    constexpr int Slime = 1001;
    UseEnemies({Slime});
    // The model cannot be read, so the enemy is never made. An empty field must not pass for a
    // victory here; the battle has to end at the title with an error.
    Provide("models/enemies/slime.xml", "<Broken/>");
    EnterBattleScene();
    Tap("neutralButton");
    EXPECT_TRUE(ArrivesAt(SceneName::Title));
    EXPECT_FALSE(TakeErrors().empty());
}

TEST_F(CourseTest, TheFirstBattleAsksForTheGraphicsFirst) {
    EnterBattleScene();
    const auto options = GetDataStore<LocalUserDataStore>();
    // The new record holds nothing but the user's id, so no camera position has been chosen yet.
    options->LocalUserData.Set(MakeShared<LocalUserData>(LocalUserData::Values{.UserId = 1}));
    FadeManager::Instance()->FadeOut();
    Loop::RunSeconds(2);
    Shot("graphics");
    // The battle is not set up while the question is open, so that the choice can still take
    // effect on it.
    EXPECT_FALSE(ThePlayer());
    Tap("closeButton");
    EXPECT_TRUE(RunUntil([] { return Battle()->CanPause && !FadeManager::Instance()->IsFade(); }));
    EXPECT_EQ(options->LocalUserData.Value()->CameraPosition(), LocalUserData::CameraPositionType::TypeA);
}

TEST_F(CourseTest, TheRetrySceneStartsTheSavedChapterAnew) {
    StartBattle();
    GiveUpAndRetry();
    EXPECT_FALSE(Battle()->IsResume);
    // The record is used up by the start, or a later visit to the scene would repeat this chapter.
    EXPECT_EQ(LocalRetryChapterData::LoadResumeData()->EventChapter, 0);
    Wake();
}

TEST_F(CourseTest, TheBuffClockWaitsForTheFirstInput) {
    StartBattle();
    Loop::RunSeconds(1);
    const float atReady = Battle()->BuffTime;
    Loop::RunSeconds(1);
    // The values must be exactly equal: not even a single frame may count before the first input.
    EXPECT_EQ(Battle()->BuffTime, atReady);
    Wake();
    EXPECT_GT(Battle()->BuffTime, atReady);
}

TEST_F(CourseTest, HeadStartOffersAsManySkillsAsItsValueOnceTheStageIsSetUp) {
    constexpr int HeadStart = 106;
    constexpr int Level = 1;
    SignUp();
    CloseStoryScenes();
    // The ability has to be in the store before the scene is entered, which is why the steps are
    // taken one by one here. The offer of skills also holds up the battle until it is answered.
    StoreWriters::UpdateSomeUserAbility(Share(Models::UserAbility{.AbilityId = HeadStart, .Level = Level}));
    EnterBattleScene();
    ASSERT_TRUE(RunUntil([] { return IsShown("skill1"); }));
    EXPECT_TRUE(IsSaved());

    const MasterData::Spec spec = MasterUtility::GetSpec(MasterUtility::GetAbilitySpec(HeadStart, Level).SpecId());
    const int count = BuffUtility::GetIntValue(spec.ValueA());
    // An offer of one skill would not show that the value is heeded. With a value of 2, for
    // example, skill2 must be shown and skill3 must not.
    EXPECT_GT(count, 1);
    EXPECT_TRUE(IsShown("skill" + std::to_string(count)));
    EXPECT_FALSE(IsShown("skill" + std::to_string(count + 1)));
    const Ref<BuffManager> buffs = ThePlayer()->CurrentBuffManager();
    const std::size_t skillsBefore = buffs->SkillInfoList.size();
    Tap("skill1");
    EXPECT_TRUE(RunUntil([&] { return buffs->SkillInfoList.size() > skillsBefore; }));
}

TEST_F(CourseTest, AStageWithoutEnemiesStillBringsItsVisitorAndItsWormhole) {
    StartBattle();
    // The tables change only after the first stage was set up, and EndStage() then leads into a
    // second one without enemies.
    UseEnemies({});
    TestTables::Use<MasterData::Stages>(
        {{{"ChapterId", FirstChapter}, {"StageNumber", 2}, {"FloorGroupId", 101}, {"WaveTimes", 1}, {"NpcId", 1}}});
    Battle()->EndStage();

    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FindComponent<ChangeMap>()); }));
    EXPECT_EQ(Battle()->CurrentStage, 2);
    EXPECT_EQ(FindComponents<NPC>().size(), 1U);
}

TEST_F(CourseTest, OfTheMinorSummonsThoseWithTheLeastTimeMakeWay) {
    constexpr int Totem = 511;
    // With 2 and 5 as arguments, the summons with priorities 1 and 2 make way. The one with 7
    // stays although its lifetime is the shortest, as it is not below 5. Of those that are, 2 has
    // the least time, and 1 goes before 3 at an equal 10.
    constexpr std::pair<int, float> PriorityAndLifetime[] = {{3, 10}, {1, 10}, {7, 2}, {2, 4}};
    StartArena();
    std::vector<int> left;
    std::vector<Ref<TemporaryFamiliarUnit>> summons;
    for (const auto& [priority, lifetime] : PriorityAndLifetime) {
        summons.push_back(RunUntilDone(BattlePoolManager::Instance()->RentAsync<TemporaryFamiliarUnit>(
            PoolType::Familiar, MasterUtility::GetCharacter(Totem).ClonePrefab())));
        summons.back()->Initialize(Totem, lifetime, true);
        summons.back()->SurvivalPriority = priority;
    }
    Battle()->DestroyLowPriorityTemporarySummon(0, 5);
    EXPECT_EQ(Battle()->CurrentTemporaryFamiliarCount(), 4);
    Battle()->DestroyLowPriorityTemporarySummon(2, 5);
    for (const Ref<TemporaryFamiliarUnit>& summon : summons) {
        // A removed summon can still be reached through its reference, so this flag tells whether
        // it is in use.
        if (summon->IsInitialized) {
            left.push_back(summon->SurvivalPriority);
        }
    }
    EXPECT_EQ(left, (std::vector{3, 7}));
}

TEST_F(CourseTest, AUnitStopsShortOfAWallAndThenSlidesAlongIt) {
    StartArena();
    const CapsuleColliderInfo& body = ThePlayer()->CurrentUnit()->CapsuleColliderInfo;
    const Vector3 start = PlayerPosition();
    const Vector3 atWall = BattleManager::GetObstacleCheckedPosition(start, start.WithZ(-100), body);
    // The unit's centre stops one radius before the edge, so that its body does not reach into the
    // wall.
    EXPECT_NEAR(atWall.z, BattleManager::GetMapSizePosition().Bottom + body.Radius, 0.05);

    // A step to the right and into the wall at once. With false as the last argument the unit
    // stays where it is; otherwise it keeps the part along the wall and ends one unit further
    // right.
    const Vector3 beyond = atWall + Vector3{1, 0, -1};
    EXPECT_EQ(BattleManager::GetObstacleCheckedPosition(atWall, beyond, body, false), atWall);
    EXPECT_LT(Distance(BattleManager::GetObstacleCheckedPosition(atWall, beyond, body), atWall + Vector3::Right), 0.01);
}

TEST_F(CourseTest, AnEnemyThatIsKnockedBackAtAWallStaysOnTheMap) {
    StartArena();
    const float wall = BattleManager::GetMapSizePosition().Right;
    const Ref<EnemyUnit> enemy = SpawnEnemy(1001, {});
    // So close to the wall that the push to the right would carry the enemy off the map if nothing
    // held it.
    enemy->GetNode()->SetPosition({wall - 0.1F, 0, 0});
    Loop::RunFrames(1);
    enemy->CheckKnockBack({}, nullptr, Vector3::Right, true);
    Loop::RunSeconds(0.3);
    EXPECT_LT(enemy->GetNode()->Position().x, wall);
}

/// One battle with a fixed list of inputs.
class ScriptedBattle final : public CourseTest {
public:
    /// Everybody's place and health, once a second.
    std::vector<float> Play() {
        std::vector<float> trace;
        StartBattle();
        Wake();
        // Each round takes one second, 0.3 of steering and 0.7 of standing still, and the
        // direction changes from round to round.
        for (int second = 0; second < 8; ++second) {
            Steer({second % 2 == 0 ? 1.0F : -1.0F, 0.3F});
            Loop::RunSeconds(0.3);
            LetGo();
            Loop::RunSeconds(0.7);
            trace.insert(trace.end(), {PlayerPosition().x, PlayerPosition().z, float(ThePlayer()->HitPoint)});
            for (const Ref<EnemyUnit>& enemy : Enemies()) {
                const Vector3 position = enemy->GetNode()->Position();
                trace.insert(trace.end(), {position.x, position.z, float(enemy->UnitStatus.Hp)});
            }
        }
        return trace;
    }

private:
    // The base class of GoogleTest leaves this method abstract. The battle is created directly and
    // played through Play(), so there is nothing to do here.
    void TestBody() override {}
};

TEST(BattleReplayTest, OneSeedAndOneListOfInputsGiveOneBattle) {
    // The temporary fixture is destroyed at the end of this line, so the second battle starts
    // after the first is gone. The traces are compared exactly, so chance without a seed, or state
    // left over from the first battle, would show as a difference.
    const std::vector<float> first = ScriptedBattle().Play();
    EXPECT_EQ(ScriptedBattle().Play(), first);
}

using BattleRulesTest = GameTest;

TEST_F(BattleRulesTest, APlanMustCoverEveryWaveOfEveryStage) {
    TestTables::Use<MasterData::Stages>({{{"ChapterId", 5}, {"StageNumber", 1}, {"WaveTimes", 2}}});
    TestTables::Use<MasterData::Waves>({{{"CharacterId1", 1}}});
    const auto isPlayable = [](Models::StageWave stage) {
        const auto plan = New<StageWavesDataStore>();
        plan->Set({Share(stage)});
        return !FindPlanFault(*plan, 5);
    };
    // The chapter has one stage with two waves, and only wave 1 exists. The other plans fail for a
    // missing stage 1, for one wave too few, for the unknown wave 9 and for an unknown roulette.
    EXPECT_TRUE(isPlayable({.StageNumber = 1, .WaveIds = {1, 1}}));
    EXPECT_FALSE(isPlayable({.StageNumber = 2, .WaveIds = {1, 1}}));
    EXPECT_FALSE(isPlayable({.StageNumber = 1, .WaveIds = {1}}));
    EXPECT_FALSE(isPlayable({.StageNumber = 1, .WaveIds = {1, 9}}));
    EXPECT_FALSE(isPlayable({.StageNumber = 1, .WaveIds = {1, 1}, .StageRouletteIds = {987654}}));
}

TEST_F(BattleRulesTest, WeakAttributesAreAnnouncedOnlyWhereTheyChange) {
    TestTables::Use<MasterData::Stages>({{{"WeakAttribute", "1;2"}},
                                         {{"WeakAttribute", ""}},
                                         {{"WeakAttribute", "2"}, {"HyperWeakAttribute", "1"}},
                                         {{"WeakAttribute", "3"}},
                                         {{"WeakAttribute", "3"}}});
    // Stage 2 names no attributes and is passed over. Stage 3 has 2 and 1, which is the same set
    // as in stage 1 although one of them is a hyper weakness, so nothing is announced. Stage 4
    // brings 3, and stage 5 only repeats it.
    const std::map<int, BattleNotices::Attributes> expected{{1, {1, 2}}, {4, {3}}};
    EXPECT_EQ(BattleNotices::StageAttributeSwitch(MasterUtility::GetStages(0)), expected);
}

} // namespace
} // namespace Quor
