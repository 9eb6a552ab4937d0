/*
 * Checks the script side of the story without any view: text goes through the parser into lines,
 * tags into typed arguments, and a runner hands messages to a subscriber. The parser tests pin
 * down which faults give a line with an empty command and which throw for the whole script. The
 * runner tests play text put in the place of adv_test and step from message to message, running
 * frames after each request so that it takes effect.
 */
#include "scenario/adv_dialog_paramater.h"
#include "scenario/script/adv_const.h"
#include "scenario/script/adv_dialog_model.h"
#include "scenario/script/commands.h"
#include "tests/support/game_test.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using testing::ElementsAre;

std::vector<std::string> CommandsOf(std::string_view script) {
    std::vector<std::string> commands;
    for (const ScriptData& line : ScriptParser::Parse(script)) {
        commands.push_back(line.Command);
    }
    return commands;
}

TEST(ScriptParser, ReadsCommandsLabelsAndTags) {
    const auto lines =
        ScriptParser::Parse("; a comment\r\n\r*start\n *indented\n[bg_show bg=\"two　words\" fade=\"1\"]\n"
                            "[mes lang=\"en\" text=\"Hello,  you\"]\n[mes lang=\"en\" text=\"\"]");
    // The comment and the bare carriage return give no line, which leaves the two starred lines,
    // one bg_show and two mes.
    ASSERT_EQ(lines.size(), 5U);
    EXPECT_TRUE(lines[0].IsLabel && lines[0].Command == "start");
    EXPECT_FALSE(lines[1].IsLabel);
    // The wide space in the value of bg comes out as a plain one. In the text below, the two
    // spaces become one and one is added at the end; an empty text stays empty.
    EXPECT_EQ(lines[2].Tags, (ScriptTags{{"bg", "two words"}, {"fade", "1"}}));
    EXPECT_EQ(lines[3].Tags, (ScriptTags{{"lang", "en"}, {"text", "Hello, you "}}));
    EXPECT_EQ(lines[4].Tags.at("text"), "");
}

TEST(ScriptParser, ABrokenLineIsEmptyAndAMalformedOneFailsTheScript) {
    for (const char* line : {"[wait time=5]", "[mes_clear", "[mes text=\"a＝b\"]"}) {
        EXPECT_THAT(CommandsOf(line), ElementsAre("")) << line;
    }
    for (const char* line :
         {"   ", "[]", "[mes text=\"two words\"]", "[wait time=\"1\" time=\"2\"]", "[mes lang=\"en\"]"}) {
        EXPECT_THROW(ScriptParser::Parse(line), FormatError) << line;
    }
}

TEST(ScriptParser, AChoiceBlockHoldsOneOrTwoChoicesAndEndsWithItsScript) {
    // In the block the wait and the third choice come out empty. In the next script the end of a
    // block without a choice does too, and so does a select inside an open block.
    EXPECT_THAT(CommandsOf("[select]\n[choice]\n[wait]\n[choice]\n[choice]\n[/select]"),
                ElementsAre("select", "choice", "", "choice", "", "/select"));
    EXPECT_THAT(CommandsOf("[select]\n[/select]\n[select]\n[select]"), ElementsAre("select", "", "select", ""));
    // The script before left its block open; this wait is accepted, so the block did not carry
    // over.
    EXPECT_THAT(CommandsOf("[wait]"), ElementsAre("wait"));
}

TEST(ScriptParser, ItsSampleIsWhatAScriptOfThoseLinesGives) {
    const auto sample = ScriptParser::TestParse();
    const auto lines = ScriptParser::Parse("[mes text=\"あいうえお\"]\n[mes text=\"かきくけこ\"]\n"
                                           "[mes_cc chara=\"kaelis\" name=\"kaelis\"]\n[mes text=\"さしすせそ\"]");
    ASSERT_EQ(sample.size(), lines.size());
    for (std::size_t index = 0; index < lines.size(); ++index) {
        EXPECT_EQ(sample[index].Command, lines[index].Command);
        EXPECT_EQ(sample[index].Tags, lines[index].Tags);
    }
}

TEST(AdvPrefs, AQuickerSettingShortensThePauses) {
    using enum AdvPrefs::MessageSpeedType;
    // Without a setting the rate is 2, slower than Normal at 1; Skip gives 0, no pause at all.
    EXPECT_EQ(AdvPrefs().GetMessageSpeedRate(), 2);
    EXPECT_EQ(AdvPrefs{Normal}.GetMessageSpeedRate(), 1);
    EXPECT_FLOAT_EQ(AdvPrefs{Quick}.GetMessageSpeedRate(), 2.0F / 3);
    EXPECT_EQ(AdvPrefs{Skip}.GetMessageSpeedRate(), 0);
}

template <class Argument>
Argument Read(const ScriptTags& tags) {
    return Argument{tags};
}

TEST(ScriptCommands, ConvertTheirTags) {
    using namespace CommandConst;
    EXPECT_EQ(Read<CharaShowArgument>({{"pos", "4"}}).Position, CharacterPosition::right_half);
    EXPECT_THROW(Read<CharaShowArgument>({{"pos", "Left"}}), FormatError);
    EXPECT_THROW(Read<CharaMoveArgument>({}), FormatError);
    EXPECT_EQ(Read<TFingerArgument>({{"dir", "9"}}).Dir, FingerDir::Bottom);
    // Flags take only some spellings: here false leaves the voice in sync, while 1 and True both
    // give false.
    EXPECT_TRUE(Read<VoiceArgument>({{"sync", "false"}}).IsSync);
    EXPECT_FALSE(Read<EffectShakeArgument>({{"sync", "1"}}).IsSync);
    EXPECT_FALSE(Read<TMaskArgument>({{"show", "True"}}).IsShow);
    // Milliseconds in the script become seconds: 500 gives 0.5.
    EXPECT_EQ(Read<WaitArgument>({{"time", "500"}}).Time, 0.5F);
}

TEST(AdvDialogParamater, ADebugScriptStandsInForThatOfTheScene) {
    AdvDialogParamater parameter;
    EXPECT_FALSE(parameter.IsDebug);
    parameter.SetupForDebug("draft");
    EXPECT_TRUE(parameter.IsDebug);
    EXPECT_EQ(parameter.ScriptFileName, "draft");
}

class RunnerTest : public GameTest {
protected:
    void Run(const std::string& script) {
        Provide("scenarios/adv_test.txt", script);
        // Subscribes before the run so that the first message is caught. A second Run in one test
        // would subscribe again and collect each text twice.
        Model->GetCommandOvserver<MesCommand>().Subscribe(Ref<AdvDialogModel>(Model),
                                                          [this](const MesArgument& mes) { Said += mes.Text; });
        RunUntilDone(Model->Run("adv_test"));
    }

    void Next() {
        Model->NextCommand();
        Loop::RunFrames(1);
    }

    Owned<AdvDialogModel> Model = New<AdvDialogModel>();
    std::string Said;
};

TEST_F(RunnerTest, PlaysThePlayersLanguageAndWaitsAtEachMessage) {
    Run("[mes text=\"A\"]\n[mes lang=\"xx\" text=\"B\"]\n[goto label=\"end\"]\n[mes lang=\"en\" text=\"C\"]\n"
        "[mes text=\"D\"]\n*end");
    Loop::RunFrames(5);
    EXPECT_EQ(Said, "A");
    Next();
    // One step passes B, the goto and C and stops at D: the goto does not jump to end.
    EXPECT_EQ(Said, "AD");
    Next();
    EXPECT_FALSE(Model->IsOpened);
    EXPECT_THROW(Model->GetCommandOvserver<GotoCommand>(), std::out_of_range);
}

TEST_F(RunnerTest, JumpsBehindALabelAndPlaysOneMoreLineAfterAnExit) {
    Run("[mes text=\"A\"]\n[mes text=\"B\"]\n*later\n[mes text=\"C\"]\n[mes text=\"D\"]\n[mes text=\"E\"]");
    Model->TutorialLabelJump("later");
    Loop::RunFrames(1);
    Model->Exit();
    Loop::RunFrames(1);
    // The jump from A skips B and plays C; after Exit one more line, D, is played and E is not.
    EXPECT_EQ(Said, "ACD");
    EXPECT_FALSE(Model->IsOpened);
}

TEST_F(RunnerTest, AChoiceGoesOnBehindItsLabel) {
    Run("[mes text=\"A\"]\n[mes text=\"B\"]\n*tea\n[mes text=\"C\"]");
    Model->EnableChoice();
    Model->ChoiceLabelJump("tea");
    Loop::RunFrames(1);
    EXPECT_EQ(Said, "AC");
    EXPECT_FALSE(Model->IsChoice);
}

} // namespace
} // namespace Quor
