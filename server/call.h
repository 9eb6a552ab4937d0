#pragma once

#include "server/post_office.h"
#include "server/refusal.h"
#include "server/rules/battle/dice.h"
#include "server/rules/tables/game_data.h"
#include "server/sessions.h"
#include "server/storage/accounts.h"
#include "server/test_scenario.h"

namespace Quor::LocalServer {

/// Where the server is and which content it hands out.
struct Deployment {
    /// Without a final "/".
    std::string Origin;
    std::string CatalogHash;
    /// The hash of this month's archive, which is also its key.
    std::string MasterKey;
    /// Enciphered with `MasterKey`.
    std::string MasterArchive;
    /// Past, running and future ones.
    Records<Models::Campaign> Campaigns;
    PostOffice Post;
    bool SettlesAccounts = false;
};

/// Everything that one request may use.
struct Call {
    const LocalServer::Deployment& Deployment;
    const GameData& Data;
    const TestScenario& Scenario;
    LocalServer::Accounts& Accounts;
    LocalServer::Sessions& Sessions;
    LocalServer::Dice& Dice;
    /// Null for the endpoints that need none.
    LocalServer::Session* Session;
    UnixTime Now;
};

} // namespace Quor::LocalServer
