#pragma once

#include "base/files.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Quor {

namespace LocalServer {
class Host;
}

/// The command line of `quor` and `quor-drive`.
struct LaunchOptions {
    std::string DataFolder;
    std::string ProfileFile;

    // Only the driver takes these.
    std::optional<std::uint64_t> Seed;
    std::string FirstScene = "Title";
    std::string ScenarioFile;
    std::string ScreenSize;
    /// The player has the tutorial and all other greetings behind them.
    bool IsSettled = false;
    /// Only benchmarks give the local server other content than the game's.
    std::string ServerContentFolder;

    enum class Program { Game, Driver };

    /// Ends the process after printing the help, or one line on a bad option.
    static LaunchOptions Parse(Program program, int argc, char** argv);
};

/// One run of the game: holds the data folder and, without a profile, the local server.
class Session {
public:
    /// Throws one clear sentence when the data folder or the profile cannot be used.
    explicit Session(LaunchOptions options);
    ~Session();

    /// Starts the framework and loads the first scene.
    void Begin();

private:
    void ClaimDataFolder();

    LaunchOptions _options;
    std::optional<LockFile> _lock;
    std::unique_ptr<LocalServer::Host> _server;
};

} // namespace Quor
