/*
 * Reads the command line, runs a `Host` and keeps it alive until SIGINT or SIGTERM arrives.
 * `Serve` chooses the profile, blocks the signals, builds the `Host` and waits; when it returns,
 * the destructor of `Host` stops the server. An exception on the way is printed and becomes a
 * failing exit code.
 */
#include "server/local_server.h"

#include <CLI/CLI.hpp>

#include <csignal>
#include <iostream>

namespace {

using namespace Quor::LocalServer;

constexpr int HighestPort = 65535;

/// Must come before any thread starts, so that only `sigwait` sees these signals.
sigset_t BlockStopSignals() {
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    return signals;
}

/// Without a profile the server keeps one of its own in the data folder, for clients to read.
void Serve(Options options, const std::string& profileFile) {
    const std::string ownProfileFile = options.DataFolder + "/profile.json";
    if (!profileFile.empty()) {
        options.Profile = Profile::Read(profileFile);
    } else if (const auto profile = Profile::ReadTwin(ownProfileFile)) {
        options.Profile = *profile;
    }

    const sigset_t stopSignals = BlockStopSignals();
    const Host host(std::move(options));
    if (profileFile.empty()) {
        // Written only now, because `ClientProfile` holds the port bound in this run, and because
        // `Host` has the folder's lock by then. A second server fails before this line and leaves
        // the first one's file alone.
        host.ClientProfile().WriteTwice(ownProfileFile);
    }
    std::cout << "listening on " << host.Address() << std::endl;

    int received = 0;
    sigwait(&stopSignals, &received);
}

} // namespace

int main(int argc, char** argv) {
    Options options;
    std::string profileFile;
    CLI::App app("Quor's local game server.");
    app.add_option("--data-dir", options.DataFolder, "Where the accounts are kept")->required();
    app.add_option("--profile", profileFile,
                   "The secrets shared with clients; by default profile.json in the data folder");
    app.add_option("--port", options.Port, "The loopback port; 0 picks one")->check(CLI::Range(0, HighestPort));
    app.add_option("--seed", options.Seed, "Makes the game's draws repeatable");
    app.add_option("--scenario", options.ScenarioFile, "A situation staged by a test");
    app.add_flag("--settled", options.SettlesAccounts, "For tests: nothing greets a new account");
    // Returns from `main` by itself after `--help` or a bad argument.
    CLI11_PARSE(app, argc, argv);

    try {
        Serve(std::move(options), profileFile);
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        std::cerr << "quor-server: " << error.what() << '\n';
        return EXIT_FAILURE;
    }
}
