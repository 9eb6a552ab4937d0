/*
 * Checks the display of a running battle against the battle's own state: steering pad, change
 * button, gauges, gold, waves and the flash of damage. The tests inject touches or set values on
 * the player and the battle, let time run, and then read the visible objects by name. Two of them
 * kill the battle and start it again, because the display also has to be rebuilt from a save.
 * Timing matters throughout, as gauges and numbers move towards their values over several frames.
 */
#include "tests/hud/hud_test.h"
#include "battle/hud/battle_ui_view.h"
#include "battle/hud/gauges/level_gauge.h"
#include "battle/hud/gauges/party_gauges.h"
#include "battle/hud/virtual_pad.h"
#include "engine/ui/canvas.h"
#include "persistence/records/local_battle_save_data.h"
#include "settings/options.h"

namespace Quor {
namespace {

TEST_F(HudTest, ThePadSteersWithinItsRadiusAndSpringsBack) {
    StartArena();
    const Ref<VirtualPad> pad = FindComponent<VirtualPad>();
    const Vector3 start = PlayerPosition();

    Steer(Vector2::Right);
    RunFor(0.3);
    // The pad reports a share of its radius, so a full push to the right is 1 and not a distance
    // in pixels.
    EXPECT_NEAR(pad->Position().x, 1, 0.001);
    EXPECT_NEAR(pad->Position().y, 0, 0.001);
    EXPECT_GT(PlayerPosition().x, start.x);
    Shot("hud_steering");

    LetGo();
    EXPECT_EQ(pad->Position(), Vector2());
}

TEST_F(HudTest, SlidingOffAButtonSteersWithoutClicking) {
    StartArena();
    const Vector2 button = Inspection::Find("changeCharaButton")->Area.Center();
    Input::InjectPointerDown(button);
    // The finger leaves the button upwards in three moves, with two frames for each, so that the
    // touch turns into steering.
    for (const float offset : {-40.0F, -80.0F, -160.0F}) {
        Input::InjectPointerMove(button + Vector2{0, offset});
        Loop::RunFrames(2);
    }
    EXPECT_GT(FindComponent<VirtualPad>()->Position().y, 0.9);
    // The finger is back on the button when it lifts, and still the agent must not change, because
    // the touch has already become steering.
    Input::InjectPointerMove(button);
    Input::InjectPointerUp(button);
    RunFor(0.5);
    EXPECT_EQ(ThePlayer()->PlayerIndex, 0);

    Tap("changeCharaButton");
    RunFor(1);
    EXPECT_EQ(ThePlayer()->PlayerIndex, 1);
    EXPECT_TRUE(IsShown("coolTimeMask"));
    // The second tap falls into the cool time, so the agent with index 1 stays.
    Tap("changeCharaButton");
    EXPECT_EQ(ThePlayer()->PlayerIndex, 1);
}

TEST_F(HudTest, AFullLimitGaugeStartsRageWhichDrainsAway) {
    StartArena();
    Hud()->UpdateLimitGauge();
    RunFor(1);
    EXPECT_GT(FillOf("limitGauge/gaugeSlider"), 0);
    EXPECT_FALSE(Hud()->IsMaxLimit);

    // The second round begins in the middle of the first rage.
    for (int round = 0; round < 2; ++round) {
        Hud()->MaxLimitGauge(true);
        // A full gauge is not enough, because the button does not react while the cool time mask
        // covers it.
        ASSERT_TRUE(RunUntil([] { return Hud()->IsMaxLimit && !IsShown("coolTimeMask"); }));
        Shot("hud_limit");
        Tap("changeCharaButton");
        RunFor(1);
        EXPECT_TRUE(ThePlayer()->IsRageMode);
        EXPECT_TRUE(IsShown("coolTimeMask"));
        EXPECT_EQ(ThePlayer()->CurrentLimit, 0);
        // After one second about a tenth of the rage is gone. The second round must show 0.9 as
        // well, so a new rage starts from full instead of going on from the rest of the first.
        EXPECT_NEAR(FillOf("rageBar/gaugeSlider"), 0.9, 0.02);
    }
    Shot("hud_rage");
    const auto rage = FindComponent<RageGaugePresenter>();
    const int left = Hud()->RageValue();
    rage->Pause();
    RunFor(1);
    EXPECT_EQ(Hud()->RageValue(), left);
    rage->Play();
    EXPECT_TRUE(RunWithin(10, [] { return !ThePlayer()->IsRageMode; }));
    EXPECT_FALSE(IsShown("rageGauge"));
}

TEST_F(HudTest, APartyOfOneHasNoChangeButton) {
    // Party is set before StartArena so that the battle begins with a single agent. Filling the
    // gauge by hand must then have no effect.
    Party = {8};
    StartArena();
    Hud()->MaxLimitGauge(false);
    EXPECT_FALSE(Hud()->IsMaxLimit);
    EXPECT_FALSE(IsShown("changeCharaButton"));
}

TEST_F(HudTest, LevelStepsPlayInOrderAndHoldWhileAStageChanges) {
    StartArena();
    const Ref<Node> copy = Clone(Inspection::Find("lvGaugeObject")->Target, Hud()->GetNode()->FindChild("hudCanvas"));
    const auto gauge = copy->GetComponent<LevelGaugePresenter>();
    std::vector<int> levels;
    gauge->OnLevelUp().Subscribe(gauge, [&](int level) { levels.push_back(level); });

    // While this flag is set, the steps queue up and the gauge stays at 0.
    Battle()->IninitializingStage = true;
    // Two full steps and a quarter are queued. They report levels 2 and 3, and the last leaves the
    // gauge at 0.25 without a further report. Only the first task is waited for, so it has to
    // cover the whole queue.
    const Task<> run = gauge->StartGaugeReduction(1, 2);
    gauge->StartGaugeReduction(1, 3);
    gauge->StartGaugeReduction(0.25F, 3);
    RunFor(2);
    EXPECT_EQ(FillOf("levelGaugeSlider"), 0);

    Battle()->IninitializingStage = false;
    RunUntilDone(run);
    EXPECT_EQ(levels, (std::vector{2, 3}));
    EXPECT_EQ(FillOf("levelGaugeSlider"), 0.25F);
    EXPECT_EQ(TextOf("levelText"), "3");

    gauge->ResetGauge(ThePlayer()->PlayerMaxLevel);
    EXPECT_EQ(FillOf("levelGaugeSlider"), 1);
    EXPECT_EQ(TextOf("levelText"), "MAX");
}

TEST_F(HudTest, AClearedStageFillsTheLevelGaugeAndCountsTheGold) {
    StartBattle();
    Wake();
    ASSERT_TRUE(RunUntil([] { return !Enemies().empty(); }));
    RunFor(1);
    Shot("hud_fight");
    EXPECT_EQ(TextOf("acquiredGoldText"), "0");
    EXPECT_EQ(TextOf("levelText"), "1");

    ASSERT_TRUE(FightUntil([] { return IsShown("levelUpText"); }));
    RunFor(0.25);
    Shot("hud_level_up");
    ASSERT_TRUE(FightUntil([] { return Battle()->IsClearStage; }));
    ASSERT_TRUE(FightUntil([] { return Hud()->GetAcquiredGoldValue() > 0; }));
    const int total = Battle()->GetTotalGoldToCurrentStage(1);
    EXPECT_EQ(Hud()->GetAcquiredGoldValue(), total) << "a result or a save must not get a number half counted";
    // The text counts up to the total over time, while the value behind it is complete at once.
    EXPECT_TRUE(FightUntil([&] { return TextOf("acquiredGoldText") == std::to_string(total); }));
    EXPECT_GT(ThePlayer()->CurrentLimit, 0);
}

TEST_F(HudTest, TheCountDownBringsTheNextWaveAndTheBossBarFollowsItsHealth) {
    // The server plans by its own tables, so the second wave comes by way of a resumed battle.
    StartBattle();
    KillBattle();
    const auto saved = LocalBattleSaveData::LoadResumeData();
    const int waveId = saved->WaveList.at(0).WaveIds[0];
    // Listing the same wave twice turns the stage into one of two waves, which the counter shows
    // as 1/2 and then 2/2.
    saved->WaveList.at(0).WaveIds = {waveId, waveId};
    saved->SaveResumeData();
    UseOneStage({{"WaveTimes", 2}, {"WaveInterval", 1500}, {"IsBoss", 1}});
    StartBattle();
    Wake();
    PlacePlayer({}); // The first of several waves waits for the player to come up the field.
    ASSERT_TRUE(RunUntil([] { return TextOf("waveTimerText") == "0.7"; }));
    EXPECT_EQ(TextOf("waveCountText"), "1/2");
    EXPECT_TRUE(IsShown("bossGaugeObject"));
    // The boss bar takes the place of the level gauge, which comes back once the boss is beaten.
    EXPECT_FALSE(IsShown("lvGaugeObject"));
    Shot("hud_boss");

    ASSERT_TRUE(RunUntil([] { return TextOf("waveCountText") == "2/2"; }));
    EXPECT_FALSE(IsShown("waveTimerText"));
    RunFor(1);
    Defeat(Enemies().at(0));
    RunFor(1);
    EXPECT_LT(FillOf("bossGaugeImage"), 1);
    EXPECT_TRUE(FightUntil([] { return IsShown("lvGaugeObject"); }));
}

TEST_F(HudTest, ARageOutlivesAKill) {
    StartArena();
    Battle()->TutorialSetLimitGaugeMax();
    RunFor(1);
    Tap("changeCharaButton");
    ASSERT_TRUE(RunUntil([] { return ThePlayer()->IsRageMode; }));
    RunFor(2);
    Hud()->MaxLimitGauge(false); // The next rage can be earned meanwhile.
    Battle()->EndStage();
    ASSERT_TRUE(RunUntil([] { return Battle()->CurrentStage == 2 && Battle()->CanPause; }));
    // The fill is noted just before the battle is killed, so the resumed rage can be compared with
    // it. It must go on from there and not start anew.
    const float left = FillOf("rageBar/gaugeSlider");
    EXPECT_LT(left, 1);
    EXPECT_TRUE(IsShown("rageButtonEffect"));

    KillBattle();
    StartBattle();
    Shot("hud_resumed_rage");
    EXPECT_TRUE(ThePlayer()->IsRageMode);
    EXPECT_TRUE(ThePlayer()->GetNode()->FindDescendant("rageModeEffect")->IsActiveInHierarchy());
    EXPECT_NEAR(FillOf("rageBar/gaugeSlider"), left, 0.02);
    EXPECT_TRUE(Hud()->IsMaxLimit);
    EXPECT_TRUE(IsShown("rageButtonEffect"));
}

TEST_F(HudTest, AHitFlashesOnceAndLowHealthPulses) {
    StartArena();
    const Ref<CanvasGroup> flash = Hud()->GetNode()->FindDescendant("damageEffectView")->GetComponent<CanvasGroup>();
    // Health persists between calls, so their order matters: falling to 90 percent flashes,
    // staying there lets the flash fade, 30 keeps it pulsing, and rising to 95 ends it.
    const auto alphaAfter = [&](int healthPercent, double seconds) {
        ThePlayer()->HitPoint = ThePlayer()->MaxHitPoint * healthPercent / 100;
        RunFor(seconds);
        return flash->Alpha;
    };
    EXPECT_GT(alphaAfter(90, 0.15), 0);
    EXPECT_EQ(alphaAfter(90, 1), 0);
    EXPECT_GE(alphaAfter(30, 5), 0.29);
    Shot("hud_low_health");
    EXPECT_EQ(alphaAfter(95, 0.1), 0);
}

TEST_F(HudTest, TheRedFlashCanBeSwitchedOff) {
    // The scene is entered without waiting for the battle, so the option is already off when the
    // battle becomes ready. A quarter of the health would otherwise make the view pulse.
    EnterBattleScene();
    Options::Change([](LocalUserData::Values& options) { options.IsShowDamageEffect = false; });
    ASSERT_TRUE(RunUntil([] { return Battle() && Battle()->CanPause; }));
    ThePlayer()->HitPoint = ThePlayer()->MaxHitPoint / 4;
    RunFor(1);
    EXPECT_FALSE(Hud()->GetNode()->FindDescendant("damageEffectView")->IsActiveSelf());
}

} // namespace
} // namespace Quor
