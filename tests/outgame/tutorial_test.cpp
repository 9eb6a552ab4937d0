#include "app/tutorial_manager.h"
#include "tests/support/game_test.h"

namespace Quor {
namespace {

using enum TutorialManager::TutorialType;

class TutorialSteps : public GameTest {
protected:
    static constexpr double UntilTextCloses = 5;

    TutorialSteps() : GameTest(Start::NewPlayer) { Tutorial->Initialize(); }

    static bool IsSpeaking() { return Inspection::Find("stepText").has_value(); }

    Ref<TutorialManager> Tutorial = TutorialManager::Instance();
};

TEST_F(TutorialSteps, AStepsTextClosesOnceThePlayerMovesAndIsBackWithTheStep) {
    Tutorial->OpenBattleTutorial(BattleRageMode_3);
    for (const bool isReopenedInTime : {true, false}) {
        Tutorial->SetCurrentTutrialTextArrow(false);
        Loop::RunSeconds(isReopenedInTime ? 1 : UntilTextCloses);
        EXPECT_EQ(IsSpeaking(), isReopenedInTime);
        Tutorial->OpenBattleTutorial(BattleRageMode_3);
        Loop::RunSeconds(UntilTextCloses);
        EXPECT_TRUE(IsSpeaking());
    }

    Tutorial->SetCurrentTutrialTextArrow(false);
    Loop::RunSeconds(UntilTextCloses);
    Tutorial->SetCurrentTutrialTextArrow(true);
    Loop::RunFrames(1);
    EXPECT_TRUE(IsSpeaking());
}

TEST_F(TutorialSteps, AfterTheLastOfTheBattleTheGearWaitsAtHome) {
    EXPECT_FALSE(Tutorial->IsEndTutorialBattle());
    Tutorial->OpenBattleTutorial(BattleRageMode_3);
    Tutorial->OpenBattleTutorial(None);
    EXPECT_TRUE(Tutorial->CheckReachedTutorial(GoToEquip));
    EXPECT_FALSE(IsSpeaking());
}

} // namespace
} // namespace Quor
