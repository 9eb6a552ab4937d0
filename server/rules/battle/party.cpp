/*
 * Checks the requested party in full before copying its two ids into the account, so a refused one
 * changes nothing.
 */
#include "server/rules/battle/party.h"

namespace Quor::LocalServer {

void SetParty(Player& player, const Shared<Models::UserParty>& party) {
    const auto owns = [&](std::int64_t id) {
        return FindBy(player.Account.Veyras, &Models::UserVeyra::Id, id) != nullptr;
    };
    Require(party, Code::EmptyArgument);
    Require(party->UserId == player.User.Id, Code::WrongUserid);
    // A second id of 0 leaves that place empty; the first has to match one of the player's own
    // records.
    Require(owns(party->UserVeyraId1) && (party->UserVeyraId2 == 0 || owns(party->UserVeyraId2)),
            Code::InvalidArgument);
    Require(party->UserVeyraId1 != party->UserVeyraId2, Code::InvalidArgument);
    player.Account.Party->UserVeyraId1 = party->UserVeyraId1;
    player.Account.Party->UserVeyraId2 = party->UserVeyraId2;
}

} // namespace Quor::LocalServer
