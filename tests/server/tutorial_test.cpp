#include "server_test.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr int TutorialChapter = 1;
constexpr int LastStage = 6;
constexpr int Prize = 50;

class Tutorial : public ServerTest {
protected:
    StartBattleRequest Entry() { return {.ChapterId = TutorialChapter, .UserParty = Owned().UserParty}; }

    User Win() {
        const auto battle = Post<StartBattleResponse>("/battle/start_battle", Entry());
        const FinishBattleRequest finish{
            .TransactionId = battle.TransactionId, .StageNumber = LastStage, .BattleLog = Share(BattleLog{.Hp = 1})};
        return *Post<FinishBattleResponse>("/battle/finish_battle", finish).User;
    }
};

TEST_F(Tutorial, ItsChapterIsFreePaysItsPrizeOnceAndClosesWithTheFirstReinforcement) {
    SignUpAsNewPlayer();
    const User before = Me();
    const User winner = Win();
    EXPECT_EQ(winner.ActionPoint, before.ActionPoint);
    EXPECT_EQ(winner.FreeCrystal - before.FreeCrystal, Prize);
    EXPECT_LT(Win().FreeCrystal - winner.FreeCrystal, Prize); // The level gained pays a few.

    Post<ReinforceAbilityResponse>("/ability/reinforce_ability");
    EXPECT_EQ(CodeOf("/battle/start_battle", Entry()), Code::ChapterCannotPlay);
}

} // namespace
} // namespace Quor::LocalServer
