/*
 * Plays scripts through the spawned story player and checks what shows on the screen, what is
 * logged and what is reported to subscribers. Most tests put their own text in the place of one
 * shipped script, start the play, and then move time on by frames while they tap named nodes. The
 * returned task ends with the play, so tests hold it when they care about the end and drop it when
 * they only look at the middle. The last tests reach the player through a battle, where the
 * story's music has to give way to the stage's.
 */
#include "app/android_back_key_manager.h"
#include "engine/assets/templates.h"
#include "framework/components/change_color_data.h"
#include "masterdata/queries/resources.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "protocol/schema/adv_characters.h"
#include "protocol/schema/resource_bgms.h"
#include "scenario/adv_dialog_presenter.h"
#include "scenario/adv_dialog_view.h"
#include "scenario/script/adv_dialog_model.h"
#include "scenario/window/mode_views.h"
#include "sound/sound_manager.h"
#include "tests/support/battle_test.h"

#include <filesystem>
#include <gmock/gmock.h>
#include <set>

namespace Quor {
namespace {

using testing::HasSubstr;

/// Only a shipped script can be loaded, so tests put their own in the place of this one.
constexpr const char* TestScriptPath = "scenarios/adv_test.txt";

class PlayerTest : public GameTest {
protected:
    PlayerTest() { Loop::RunFrames(1); }

    // Puts blind_hide before the script, so a play starts with the blind lifted and even an empty
    // script has one command to run.
    Task<> Play(const std::string& script) {
        Provide(TestScriptPath, "[blind_hide]\n" + script);
        return Player->PlayTestAdv();
    }

    /// False when it is still playing after minutes.
    static bool Finishes(const Task<>& play, bool taps) {
        // Bounds the wait at 1000 steps of 15 frames, 15000 frames in all, so a script that hangs
        // fails its test and does not stop the run.
        constexpr int MostSteps = 1000;
        for (int step = 0; step < MostSteps && !play.IsDone(); ++step) {
            Loop::RunFrames(15);
            if (const auto screen = Inspection::Find("touchView"); taps && screen && screen->TapPoint) {
                Tap("touchView");
            }
        }
        return play.IsDone();
    }

    static bool Says(std::string_view text) {
        return RunUntil([&] { return TextOf("messageText") == text; });
    }

    // Applies the slot's tint to a fresh Appearance and compares the outcome with white. A slot
    // without the tint component is judged by the default Appearance.
    bool IsLit(std::string_view slot) const {
        const auto tint = Player->GetNode()->FindDescendant(slot)->GetComponentInChildren<ChangeColorData>();
        Appearance appearance;
        if (tint) {
            tint->Affect(appearance);
        }
        return appearance.Tint == Color::White;
    }

    Ref<AdvDialogPresenter> Player = Templates::Spawn<AdvDialogPresenter>("ui/story/player");
};

std::vector<std::string> ShippedScripts() {
    std::vector<std::string> names;
    for (const std::filesystem::path file : Content::List("scenarios")) {
        names.push_back(file.stem());
    }
    return names;
}

// Labels are left out and repeats fall together, so the set holds what a script uses and not how
// often. A line with an error fails the calling test but does not stop the collecting.
std::set<std::string> CommandsIn(const std::string& script) {
    std::set<std::string> commands;
    for (const ScriptData& line : ScriptParser::Parse(Content::Read("scenarios/" + script + ".txt"))) {
        EXPECT_EQ(line.LineError, "");
        if (!line.IsLabel) {
            commands.insert(line.Command);
        }
    }
    return commands;
}

TEST_F(PlayerTest, EveryScriptIsSoundAndPlaysToItsEndByTaps) {
    // This script is the yardstick for the others, so its number of commands is fixed here: one
    // dropped from it would show at once.
    const std::set<std::string> allCommands = CommandsIn("adv_test");
    EXPECT_EQ(allCommands.size(), 30U); // Two commands share a name.
    for (const std::string& script : ShippedScripts()) {
        SCOPED_TRACE(script);
        EXPECT_THAT(CommandsIn(script), testing::IsSubsetOf(allCommands));
        EXPECT_TRUE(Finishes(Player->Play(script), true));
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    }
}

TEST_F(PlayerTest, AutoModeReadsEveryStorySceneThroughAndEachStartsWithItOff) {
    for (const MasterData::Scenario& scene : MasterUtility::GetTable<MasterData::Scenarios>()) {
        SCOPED_TRACE(scene.Script());
        const Task<> play = Player->PlayAdv(scene.Id());
        ASSERT_TRUE(RunUntil([] { return Inspection::Find("symbolImage").has_value(); }));
        const std::string firstLine = TextOf("messageText");
        // Eight seconds without a tap must leave the first line standing. The same player runs all
        // the scenes, so auto mode left on by the scene before would move the text here.
        Loop::RunSeconds(8);
        ASSERT_EQ(TextOf("messageText"), firstLine);
        Tap("autoView");
        ASSERT_TRUE(Finishes(play, false)) << TextOf("messageText");
    }
}

TEST_F(PlayerTest, AutoModeEndsAtTheWindowsOwnButton) {
    Play("[mes text=\"One\"]\n[mes text=\"Two\"]");
    ASSERT_TRUE(Says("One"));
    Tap("autoView");
    Tap("autoOnButton");
    Loop::RunSeconds(8);
    EXPECT_EQ(TextOf("messageText"), "One");
    EXPECT_FALSE(Inspection::Find("autoOnButton"));
}

TEST_F(PlayerTest, TheSpeakerIsLitAndTheOthersGrey) {
    Play("[chara_show chara=\"kaelis\" pos=\"left\"]\n[chara_show chara=\"quill\" pos=\"right\"]\n"
         "[mes_cc chara=\"quill\"]\n[mes text=\"Who\"]\n[mes_cc chara=\"kaelis\"]\n[mes text=\"Me\"]");
    ASSERT_TRUE(Says("Who"));
    EXPECT_EQ(TextOf("nameText"), "Postmaster Quill");
    EXPECT_TRUE(!IsLit("leftSlot") && IsLit("rightSlot"));
    Loop::RunFrames(5);
    Tap("touchView");
    ASSERT_TRUE(Says("Me"));
    EXPECT_TRUE(IsLit("leftSlot") && !IsLit("rightSlot"));
}

TEST_F(PlayerTest, AScriptThatFailsIsLoggedAndEndsItsPlay) {
    int ends = 0;
    // Counts only the closing reports; the three scripts below and the missing one make 3 + 1 = 4.
    Player->AdvAsObservable().Subscribe(Player, [&](bool isOpen) { ends += isOpen ? 0 : 1; });
    for (const char* script : {"[mes text=\"two words\"]", "[wait time=\"soon\"]", "*twice\n*twice"}) {
        RunUntilDone(Play(script));
        EXPECT_EQ(TakeErrors().size(), 1U) << script;
    }
    RunUntilDone(Player->Play("no_such_script"));
    EXPECT_FALSE(TakeErrors().empty());
    EXPECT_EQ(ends, 4);
    EXPECT_TRUE(AndroidBackKeyManager::IsEnableBackKey());
}

TEST_F(PlayerTest, ACharacterWhoCannotBeShownIsLoggedAndTheSceneGoesOn) {
    TestTables::Use<MasterData::AdvCharacters>(
        {{{"Id", 1}, {"Keyname", "ghost"}, {"CharaPrefab2d", "tests/story/none"}},
         {{"Id", 2}, {"Keyname", "owl"}, {"CharaPrefab2d", "tests/story/flat_quill"}}});
    // Three reasons to fail: a key with no row, a row whose prefab is tests/story/none, and a
    // known character at the position Extra1. RunUntilDone shows that the play still ends.
    for (const char* tags : {"chara=\"nobody\"", "chara=\"ghost\"", "chara=\"owl\" pos=\"Extra1\""}) {
        RunUntilDone(Play("[chara_show " + std::string(tags) + "]"));
        EXPECT_FALSE(TakeErrors().empty()) << tags;
    }
}

TEST_F(PlayerTest, AShakeOfNothingHoldsNothingUp) {
    EXPECT_TRUE(Finishes(Play("[effect_shake during=\"500\" sync=\"1\" range=\"7\"]"), true));
}

TEST_F(PlayerTest, NothingWaitsForATapBehindABlind) {
    EXPECT_TRUE(Finishes(Play("[mes_shake during=\"500\" sync=\"1\"]\n[blind_show fade=\"100\"]\n[img_hide]"), true));
}

TEST_F(PlayerTest, TheSkipQuestionGoesAwayWithItsScene) {
    // The wait is 2 seconds and the question stays unanswered, so the scene ends by itself beneath
    // the open dialog.
    const Task<> play = Play("[wait time=\"2000\"]");
    Tap("skipView");
    ASSERT_TRUE(RunUntil([] { return Inspection::Find("positiveButton").has_value(); }));
    RunUntilDone(play);
    EXPECT_TRUE(RunUntil([] { return !Inspection::Find("positiveButton"); }));
}

TEST_F(PlayerTest, MovesThatNoCommandAsksForHoldTheScriptUntilTheyEnd) {
    Play("[chara_show chara=\"kaelis\"]\n[img_hide]\n[img_hide]\n[img_hide]");
    const Ref<AdvDialogView> view = Player->View();
    ASSERT_TRUE(RunUntil([&] { return Player->IsOpened() && view->CanNextCommand(); }));
    const Ref<Node> slot = view->GetNode()->FindDescendant("centerSlot");
    const std::vector<std::function<void()>> moves = {
        [&] { view->MoveCharacter("kaelis", CommandConst::CharacterPosition::left_half); },
        [&] { view->JumpCharacter("kaelis", true, 2); }, [&] { view->BowCharacter("kaelis", true, 1); },
        [&] { view->HideOtherMessageWindow(); }, [&] { view->ShowOtherMessageWindow(); }};
    for (const auto& move : moves) {
        move();
        EXPECT_FALSE(view->CanNextCommand());
        ASSERT_TRUE(RunUntil([&] { return view->CanNextCommand(); }));
        // The first move takes the slot to x = -125. Jump, bow and the window moves must leave it
        // there, so the same position is expected after each.
        EXPECT_EQ(slot->LocalPosition(), (Vector3{-125, 0, 0}));
    }
}

TEST_F(PlayerTest, AnEventPictureTakesOneTapOfItsOwnAndTheEndOfItsFadeGoesOn) {
    Play("[mes text=\"One\"]\n[mes text=\"Two\"]");
    const Ref<AdvDialogView> view = Player->View();
    ASSERT_TRUE(Says("One"));
    view->SetEventImgOver(true);
    Loop::RunSeconds(1);
    // This tap is used up by the event picture and the text stays at One; the end of the fade then
    // brings Two without another tap.
    Tap("touchView");
    Loop::RunSeconds(1);
    EXPECT_EQ(TextOf("messageText"), "One");
    view->EndEventImgFade();
    EXPECT_TRUE(Says("Two"));
}

TEST_F(PlayerTest, HiddenControlsTakeOneTapOfTheirOwn) {
    Play("[mes text=\"One\"]\n[mes text=\"Two\"]");
    ASSERT_TRUE(Says("One"));
    Player->View()->GetComponent<DisplayRootView>()->Hide();
    Loop::RunSeconds(1);
    EXPECT_FALSE(Inspection::Find("messageText"));
    // The first tap only brings the controls back, with One still in place; the second moves the
    // script on.
    Tap("touchView");
    Loop::RunSeconds(1);
    EXPECT_EQ(TextOf("messageText"), "One");
    Tap("touchView");
    EXPECT_TRUE(Says("Two"));
}

TEST_F(PlayerTest, ASkipIsReportedBesideTheEnd) {
    std::string reports;
    Player->EndAsObservable().Subscribe(Player, [&] { reports += "end "; });
    Player->SkipAsObservable().Subscribe(Player, [&] { reports += "skip "; });
    RunUntilDone(Play(""));
    EXPECT_EQ(reports, "end ");
    const Task<> play = Play("[mes text=\"One\"]");
    Tap("skipView");
    Tap("positiveButton");
    RunUntilDone(play);
    // The subscriptions last over both plays, so the reports add up: end from the empty script,
    // then skip and end from the skipped one.
    EXPECT_EQ(reports, "end skip end ");
}

TEST_F(PlayerTest, BlackTakesThePicturesPlaceUntilTheNextOne) {
    Play("[img_hide]\n[bg_show bg=\"meadow\"]\n[img_hide]");
    const Ref<AdvDialogView> view = Player->View();
    ASSERT_TRUE(RunUntil([&] { return Player->IsOpened() && view->CanNextCommand(); }));
    view->AlphaBg();
    view->MaskComplete();
    EXPECT_TRUE(Inspection::Find("blackAlphaBg"));
    Tap("touchView");
    EXPECT_TRUE(RunUntil([] { return Inspection::Find("bgImage") && !Inspection::Find("blackAlphaBg"); }));
}

class BattleStoryTest : public BattleTest {
protected:
    static constexpr int SecondChapter = 102;

    // The sound manager is initialized to the end first because Music reads the current name from
    // it.
    BattleStoryTest() {
        ShowsStory = true;
        RunUntilDone(SoundManager::Instance()->Initialize());
    }

    static std::string Music() { return SoundManager::Instance()->BGM()->CurrentBGMName; }
};

TEST_F(BattleStoryTest, AfterTheOpeningTheBattleHasItsOwnMusic) {
    EnterBattleScene(SecondChapter);
    ASSERT_TRUE(RunUntil([] { return Music() == "story_errand"; }));
    // The story's music is heard first; only after the skip and its answer can the battle's own
    // music be checked, once CanPause is set.
    Tap("skipView");
    Tap("positiveButton");
    ASSERT_TRUE(RunUntil([] { return Battle()->CanPause; }));
    EXPECT_EQ(Music(), MasterUtility::GetResourceBgm(Battle()->Stage.BgmId()).AssetName());
}

TEST_F(BattleStoryTest, WithABrokenOpeningTheBattleStillStarts) {
    Provide(TestScriptPath, "[wait time=\"soon\"]");
    const int openingId = MasterUtility::GetStageByStageNumber(SecondChapter, 1).PreScenarioId();
    // The table is replaced by a single row that ties the stage's opening to the broken script,
    // before the battle starts and needs it.
    TestTables::Use<MasterData::Scenarios>({{{"Id", openingId}, {"Script", "adv_test"}}});
    StartBattle(SecondChapter);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("adv_test")));
    Wake();
}

} // namespace
} // namespace Quor
