/*
 * Opens the deck dialog for a party of one agent and checks the tiles' deck tag, focus mark and
 * tap point, first as opened and then after a redraw for another agent.
 */
#include "app/dialogs/custom_dialog.h"
#include "network/store_writers.h"
#include "outgame/characters/deck_dialog.h"
#include "protocol/models/character.h"
#include "tests/support/game_test.h"

namespace Quor {
namespace {

constexpr int Kaelis = 8;
constexpr int Pellis = 9;

using CharactersTest = GameTest;

TEST_F(CharactersTest, ARedrawnRosterShowsWhomItIsToldAndLocksThoseWhoAreNotOwned) {
    StoreWriters::UpdateUserVeyras(
        {Share(Models::UserVeyra{.Id = 1, .VeyraId = Kaelis}), Share(Models::UserVeyra{.Id = 2, .VeyraId = Pellis})});
    const auto dialog = RunUntilDone(CustomDialog<DeckDialogView>::Open(Share(DeckDialogParameter{.Party = {Kaelis}})));
    // The first pass checks the dialog as opened, where even agent 1, which the player was not
    // given, can be tapped. The redraw names agent 9, so the focus moves there and agent 1 loses
    // its tap point.
    for (const bool isRedrawn : {false, true}) {
        if (isRedrawn) {
            dialog->RefreshVeyraList(Pellis, 0);
        }
        Loop::RunFrames(2);
        EXPECT_EQ(Inspection::Find("agent8/charaIconButton/tagDeck1stObject").has_value(), !isRedrawn);
        EXPECT_EQ(Inspection::Find("agent8/focusObject").has_value(), !isRedrawn);
        EXPECT_EQ(Inspection::Find("agent9/focusObject").has_value(), isRedrawn);
        EXPECT_EQ(Inspection::Find("agent1/charaIconButton")->TapPoint.has_value(), !isRedrawn);
    }
}

} // namespace
} // namespace Quor
