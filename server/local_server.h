#pragma once

#include "base/date_time.h"
#include "server/profile.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace Quor::LocalServer {

/// How to run a server.
struct Options {
    /// Holds the accounts. It is created if need be.
    std::string DataFolder;
    /// The packed content. Empty means the folder that the build made beside the program's.
    std::string ContentFolder;
    LocalServer::Profile Profile = Profile::Generate();
    /// Zero picks a free port.
    int Port = 0;
    /// Seeds the game's draws, never ids or keys. Without it each run differs.
    std::optional<std::uint64_t> Seed;
    /// Called from the server's own threads.
    std::function<DateTime()> Clock = DateTime::UtcNow;
    /// For tests: a JSON file that stages maintenance, failures and the like. See `TestScenario`.
    std::string ScenarioFile;
    /// For tests: new accounts have the tutorial and all other greetings behind them.
    bool SettlesAccounts = false;
};

/// The game server. It answers on loopback, from threads of its own, for as long as this object lives.
class Host {
public:
    /// Throws when the content, the data folder or the port cannot be used.
    explicit Host(Options options);
    ~Host();

    /// "http://127.0.0.1:PORT/"
    std::string Address() const;

    /// The profile with which a client reaches this server.
    Profile ClientProfile() const;

private:
    struct State;
    std::unique_ptr<State> _state;
};

} // namespace Quor::LocalServer
