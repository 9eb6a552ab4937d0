/*
 * Sets up and tears down one run of the game. The constructor claims the data folder, seeds chance
 * and, without a profile file, creates the local server. Begin then takes the server profile from
 * that server or from the file, starts the framework with it and loads the first scene.
 */
#include "programs/session.h"

#include "engine/loop/loop.h"
#include "engine/loop/random.h"
#include "engine/scene/scenes.h"
#include "framework/kestrel_framework.h"
#include "platform/http/abort_scope.h"
#include "platform/http/address.h"
#include "programs/memory.h"
#include "programs/settled_start.h"
#include "protocol/wire/server_profile.h"
#include "server/local_server.h"
#include "title/server_of_account.h"

#include <random>

namespace Quor {
namespace {

/// Refuses what would later look like a lost connection.
LocalServer::Profile ReadProfile(const std::string& path) {
    auto profile = LocalServer::Profile::Read(path);
    profile.CheckKey();
    if (Http::HostOf(profile.BaseUri).empty()) {
        throw std::runtime_error("the profile's BaseUri is no http or https address");
    }
    return profile;
}

} // namespace

Session::Session(LaunchOptions options) : _options(std::move(options)) {
    // Comes first, since it may change DataFolder(), under which the server's own folder lies, and
    // since a second game must be turned away before a server is created on the same files.
    ClaimDataFolder();
    // The server below gets the same seed, or none, in which case only this side draws a random
    // one here.
    Random::Seed(_options.Seed ? *_options.Seed : std::random_device()());
    if (_options.ProfileFile.empty()) {
        _server =
            std::make_unique<LocalServer::Host>(LocalServer::Options{.DataFolder = DataFolder() + "/server",
                                                                     .ContentFolder = _options.ServerContentFolder,
                                                                     .Seed = _options.Seed,
                                                                     .ScenarioFile = _options.ScenarioFile,
                                                                     .SettlesAccounts = _options.IsSettled});
    }
}

// The abort scope covers the reset of the loop. The members go after this body in reverse order,
// the server before the lock, so the folder stays claimed until the server is gone.
Session::~Session() {
    const Http::AbortScope abortTransfers;
    Loop::Reset();
}

void Session::ClaimDataFolder() {
    if (!_options.DataFolder.empty()) {
        SetDataFolder(_options.DataFolder);
    }
    try {
        Files::CreateFolder(DataFolder());
        _lock.emplace(DataFolder() + "/game.lock");
    } catch (const FileError& error) {
        throw std::runtime_error("cannot use the data folder " + DataFolder() + ": " + error.what());
    }
    if (!_lock->IsHeld()) {
        throw std::runtime_error("another game is already using " + DataFolder());
    }
}

void Session::Begin() {
    const auto profile = _server ? _server->ClientProfile() : ReadProfile(_options.ProfileFile);
    if (_server) {
        ServerOfAccount::EnterLocal();
    } else {
        ServerOfAccount::Enter(profile.BaseUri, profile.HashSecret);
    }
    Kestrel::KestrelFramework::Init();
    Kestrel::KestrelFramework::SetServerProfile(profile);
    if (_options.IsSettled) {
        // Must precede the first scene, which would otherwise start without the tips marked as
        // read.
        SettleDevice();
    }
    GiveMemoryBack();
    Scenes::LoadNow(_options.FirstScene);
}

} // namespace Quor
