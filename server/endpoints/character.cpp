#include "server/endpoint.h"
#include "server/rules/party.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

GetUserPartyResponse GetUserParty(Player& player) {
    return {.UserParty = player.Account.Party};
}

GetUserVeyraListResponse GetUserVeyraList(Player& player) {
    return {.UserVeyras = player.Account.Veyras, .UserEquipments = player.Account.Equipments};
}

void SetUserParty(Player& player, const SetUserPartyRequest& request) {
    SetParty(player, request.UserParty);
}

const Endpoints CharacterEndpoints{
    {"/character/get_user_party", GetUserParty},
    {"/character/get_user_veyra_list", GetUserVeyraList},
    {"/character/set_user_party", SetUserParty},
};

} // namespace
} // namespace Quor::LocalServer
