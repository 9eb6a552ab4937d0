/*
 * Runs the player's ad skip check under battle access, with the skip flag on, and returns no data.
 */
#include "server/endpoint.h"

namespace Quor::LocalServer {
namespace {

void CheckAdSkipPassLimit(Player& player) {
    player.CheckAdSkip(LocalAppConst::On);
}

const Endpoints ItemEndpoints{
    {"/item/check_ad_skip_pass_limit", CheckAdSkipPassLimit, Access::Battle},
};

} // namespace
} // namespace Quor::LocalServer
