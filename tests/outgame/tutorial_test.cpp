/*
 * Takes the tutorial through its battle steps as a new player and checks when its text shows,
 * closes and returns, and where the player goes afterwards. The manager is a shared instance, so
 * the fixture initializes it again for every test. The last test empties a page of the tips
 * dialog.
 */
#include "app/tutorial_manager.h"
#include "engine/assets/templates.h"
#include "masterdata/queries/resources.h"
#include "persistence/records/local_battle_save_data.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/trigger_helps.h"
#include "tests/support/game_test.h"
#include "widgets/dialogs/tips_image.h"

namespace Quor {
namespace {

using enum TutorialManager::TutorialType;

class TutorialSteps : public GameTest {
protected:
    static constexpr double UntilTextCloses = 5;

    // The base starts the game before the member fetches the instance, and the member is ready
    // before this body uses it.
    TutorialSteps() : GameTest(Start::NewPlayer) { Tutorial->Initialize(); }

    static bool IsSpeaking() { return Inspection::Find("stepText").has_value(); }

    Ref<TutorialManager> Tutorial = TutorialManager::Instance();
};

TEST_F(TutorialSteps, AStepsTextClosesOnceThePlayerMovesAndIsBackWithTheStep) {
    Tutorial->OpenBattleTutorial(BattleRageMode_3);
    // The first round reopens the step after one second, while its text is still up. The close
    // already under way must then be dropped, or the text would vanish during the next five
    // seconds.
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
    // Bringing the arrow back is enough to return the text, without opening the step again.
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

TEST_F(TutorialSteps, ABattleThatHasKeptItsEndIsNotRepeated) {
    // An end log counts by being there, even when it is empty. The fixture has already initialized
    // the manager, so it must be done again to take in this record.
    LocalBattleSaveData{.EndLog = Share(Server::Models::BattleLog())}.SaveResumeData();
    Tutorial->Initialize();
    EXPECT_TRUE(Tutorial->CheckReachedTutorial(GoToEquip));
}

TEST_F(TutorialSteps, ATipsPageCanBeEmptied) {
    const auto page =
        Clone(Templates::Load("ui/tips/page"), Templates::Spawn("tests/ui/shelf"))->GetComponent<TipsImage>();
    page->SetData(MasterUtility::GetTriggerHelperData(LocalAppConst::TriggerHelpScene::Equip).at(0), /*page=*/1,
                  /*lookIndex=*/1);
    Loop::RunFrames(1);
    EXPECT_NE(TextOf("topText") + TextOf("bottomText"), "");
    page->Initialize();
    EXPECT_EQ(TextOf("topText") + TextOf("bottomText"), "");
}

} // namespace
} // namespace Quor
