/*
 * Keeps the table from path to endpoint, which `Endpoints` objects fill and `Find` reads, and
 * wraps handlers that work on a logged-in player.
 */
#include "server/endpoint.h"

#include "server/rules/player/rounds.h"

namespace Quor::LocalServer {
namespace {

std::map<std::string, Endpoint, std::less<>>& Registry() {
    // Built on first use, so that static `Endpoints` objects in other sources can register in
    // whatever order they are initialised.
    static std::map<std::string, Endpoint, std::less<>> endpoints;
    return endpoints;
}

} // namespace

Endpoints::Endpoints(std::initializer_list<Endpoint> endpoints) {
    for (const Endpoint& endpoint : endpoints) {
        if (!Registry().emplace(endpoint.Path, endpoint).second) {
            throw std::logic_error("two endpoints have the path " + endpoint.Path);
        }
    }
}

const Endpoint* Endpoint::Find(std::string_view path) {
    const auto found = Registry().find(path);
    return found != Registry().end() ? &found->second : nullptr;
}

std::string Endpoint::AsPlayer(Call& call, const std::function<std::string(Player&)>& respond) {
    Player player = Player::LoggedIn(call);
    TurnRound(player);
    std::string reply = respond(player);
    // Not reached when `respond` throws, so a refused request saves nothing.
    call.Accounts.Save(player.Account);
    return reply;
}

} // namespace Quor::LocalServer
