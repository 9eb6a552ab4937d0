#include "programs/session.h"

#include "base/crypto.h"
#include "engine/loop/loop.h"
#include "engine/loop/random.h"
#include "engine/scene/scenes.h"
#include "framework/kestrel_framework.h"
#include "persistence/quor_save_utility.h"
#include "persistence/stores/local_user_data_store.h"
#include "platform/http/abort_scope.h"
#include "platform/http/address.h"
#include "programs/memory.h"
#include "programs/settled_start.h"
#include "protocol/wire/server_profile.h"
#include "server/local_server.h"

#include <random>

namespace Quor {
namespace {

constexpr std::string_view SecureMark = "https://";

/// The host, and whether it proves who it is. Servers on the player's own machine are told apart by their secrets,
/// since their ports change.
std::string IdentityOf(const Kestrel::ServerProfile& profile) {
    const std::string host = Http::HostOf(profile.BaseUri);
    if (Http::NearnessOf(host) == Http::Nearness::ThisMachine) {
        return Crypto::Sha256Hex(profile.HashSecret);
    }
    return profile.BaseUri.starts_with(SecureMark) ? std::string(SecureMark) + host : host;
}

bool HoldsAccount() {
    bool found = false;
    try {
        QuorSaveUtility::Account::Read(LocalUserDataStore::GetLocalUserDataKey(), [&](ByteView) { found = true; });
    } catch (const FileError&) {
        return true; // It may be readable again next time.
    }
    return found;
}

} // namespace

Session::Session(LaunchOptions options) : _options(std::move(options)) {
    ClaimDataFolder();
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

void Session::ClaimAccount(const std::string& server) {
    const auto former = QuorSaveUtility::TryLoad<std::string>(SaveKeys::ServerOfAccount);
    if (former == server) {
        return;
    }
    const bool hasBecomeSecure = former && std::string(SecureMark) + *former == server;
    if (former && !hasBecomeSecure && HoldsAccount()) {
        throw std::runtime_error("the data folder " + DataFolder() +
                                 " holds the account of another server; name another folder with --data-dir");
    }
    QuorSaveUtility::Save(SaveKeys::ServerOfAccount, server);
}

void Session::Begin() {
    const auto profile = _server ? _server->ClientProfile() : LocalServer::Profile::Read(_options.ProfileFile);
    ClaimAccount(_server ? "local" : IdentityOf(profile));
    Kestrel::KestrelFramework::Init();
    Kestrel::KestrelFramework::SetServerProfile(profile);
    if (_options.IsSettled) {
        SettleDevice();
    }
    GiveMemoryBack();
    Scenes::LoadNow(_options.FirstScene);
}

} // namespace Quor
