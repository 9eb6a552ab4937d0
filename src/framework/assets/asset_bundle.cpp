/*
 * Fetches a bundle from the asset host, checks it against the catalogue's size and hash, keeps it
 * as one file and publishes its members to Content. Download and Mount pass through
 * FetchInBackground to Fetch, while MountBlocking calls Fetch on its own thread. Fetch first has
 * EnsureCached provide an intact file and, for a mount, then maps it and registers the members. An
 * exception on that path ends in Fetch as a logged warning and false.
 */
#include "framework/assets/asset_bundle.h"

#include "base/crypto.h"
#include "base/files.h"
#include "base/log.h"
#include "engine/assets/content.h"
#include "engine/assets/shared_content.h"
#include "engine/async/background.h"
#include "framework/assets/remote_asset_utility.h"
#include "platform/http/http.h"

#include <algorithm>

namespace Quor::Kestrel {
namespace {

/// A download is held in memory, and several run at once.
constexpr std::int64_t LargestBundle = 128 << 20;
constexpr int BundleTimeoutSeconds = 60 * 60;

constexpr std::string_view Extension = ".bundle";

std::string CacheFolder() {
    return DataFolder() + "/bundles";
}

/// Whether the game stored the file, whole or in part. The player may keep others in the same folders.
bool IsStoredBundle(const std::string& path) {
    constexpr std::size_t HashLength = 64;
    const std::string name = Files::NameOf(Files::WithoutUnfinishedSuffix(path));
    const std::string prefix = Files::NameOf(Files::FolderOf(path)) + "_";
    // In the folder "ui" the prefix is "ui_", so the 64 digits must end at index 67 and only the
    // extension may follow. That comparison also stops a name without any other character, where
    // the search gives npos, before it reaches substr.
    const std::size_t hashEnd = name.find_first_not_of("0123456789abcdef", prefix.size());
    return name.starts_with(prefix) && hashEnd == prefix.size() + HashLength && name.substr(hashEnd) == Extension;
}

/// Each bundle has a folder of its own, so storing one version removes the older ones.
void Store(const std::string& cachePath, const std::string& bytes) {
    Files::Write(cachePath, bytes);
    for (const std::string& file : Files::List(Files::FolderOf(cachePath))) {
        // IsStoredBundle also accepts unfinished files, so the test of the ending leaves those
        // alone here.
        if (file != cachePath && file.ends_with(Extension) && IsStoredBundle(file)) {
            Files::Delete(file);
        }
    }
}

} // namespace

AssetBundle::AssetBundle(std::string name, std::string hash, std::int64_t size, std::vector<Member> members)
    : _name(std::move(name)), _hash(std::move(hash)), _size(size), _members(std::move(members)) {
    // Subtracting the offset avoids a sum that could overflow. In a bundle of 100 bytes, a member
    // at offset 90 may have 10 bytes but not 11.
    const auto liesInside = [size](const Member& member) {
        return member.Offset >= 0 && member.Size >= 0 && member.Offset <= size && member.Size <= size - member.Offset;
    };
    // The cache path is built from the name and the hash, so testing it also proves that the hash
    // is 64 lowercase hex digits.
    if (!Files::IsSafeName(_name) || !IsStoredBundle(CachePath()) || size > LargestBundle ||
        !std::ranges::all_of(_members, liesInside)) {
        throw ContentError("the catalogue's entry for the bundle \"" + _name + "\" is unsound");
    }
}

std::int64_t AssetBundle::ComputeSize() const {
    const std::string path = CachePath();
    // Only the size is compared, which spares reading the file. EnsureCached checks the hash
    // later.
    const bool isCached = Files::Exists(path) && std::cmp_equal(Files::Size(path), _size);
    return isCached ? 0 : _size;
}

float AssetBundle::Progress() const {
    if (!_progress || _size == 0) {
        return 0;
    }
    return std::min(static_cast<float>(_progress->ReceivedBytes) / static_cast<float>(_size), 1.0f);
}

Task<bool> AssetBundle::Download() {
    return FetchInBackground(Goal::Cached);
}

Task<bool> AssetBundle::Mount() {
    // Callers share a mount that is still running. Once it has ended, well or not, the next call
    // starts a new fetch, which returns at once if the bundle is mounted.
    if (_mounting.IsDone()) {
        _mounting = FetchInBackground(Goal::Mounted);
    }
    return _mounting;
}

bool AssetBundle::MountBlocking() {
    // Lets a running mount end first, so that two fetches do not work on the same file. Fetch then
    // finds the bundle mounted, or tries again on this thread.
    if (!_mounting.IsDone()) {
        Background::WaitUntilIdle();
    }
    return Fetch(MakeRequest(), CachePath(), Goal::Mounted);
}

void AssetBundle::Unmount() {
    // The exchange lets only one caller withdraw the members. The cached file stays.
    if (_isMounted.exchange(false)) {
        for (const Member& member : _members) {
            Content::Withdraw(member.Path);
        }
    }
}

bool AssetBundle::ClearCache() {
    try {
        if (Files::FolderExists(CacheFolder())) {
            for (const std::string& file : Files::List(CacheFolder(), Files::Depth::Recursive)) {
                // This takes unfinished files too. A FileError ends the loop, so files later in
                // the list stay.
                if (IsStoredBundle(file)) {
                    Files::Delete(file);
                }
            }
        }
        return true;
    } catch (const FileError& error) {
        Log::Warning(error.what());
        return false;
    }
}

std::string AssetBundle::FileName() const {
    return _name + "_" + _hash + std::string(Extension);
}

std::string AssetBundle::CachePath() const {
    return CacheFolder() + "/" + _name + "/" + FileName();
}

Http::Request AssetBundle::MakeRequest() {
    // Each request gets a new counter, so Progress follows the latest one.
    _progress = std::make_shared<Http::Progress>();
    return {.Url = RemoteAssetUtility::GetRemotCatalogPath() + PercentEncode(FileName()),
            .TimeoutSeconds = BundleTimeoutSeconds,
            .MaxBytes = _size,
            .Progress = _progress};
}

Task<bool> AssetBundle::FetchInBackground(Goal goal) {
    // The captures are evaluated on the calling thread, since MakeRequest writes a field that
    // Progress reads. Holding self keeps the bundle alive until the fetch ends, even if its
    // catalogue is removed meanwhile.
    return RunInBackground([self = shared_from_this(), request = MakeRequest(), cachePath = CachePath(), goal] {
        return self->Fetch(request, cachePath, goal);
    });
}

bool AssetBundle::Fetch(const Http::Request& request, const std::string& cachePath, Goal goal) {
    if (goal == Goal::Mounted && _isMounted) {
        return true;
    }
    try {
        EnsureCached(request, cachePath);
        if (goal == Goal::Mounted) {
            // Mapped anew, since the check has brought all of its own mapping into memory.
            const SharedBytes bytes = SharedBytes::Map(cachePath);
            for (const Member& member : _members) {
                Content::AddDownloaded(member.Path, bytes.Part(member.Offset, member.Size));
            }
            // Set after the loop, so IsMounted does not turn true before each member has been
            // added.
            _isMounted = true;
        }
        return true;
    } catch (const std::exception& error) {
        Log::Warning("The bundle \"" + _name + "\" could not be fetched: " + error.what());
        return false;
    }
}

void AssetBundle::EnsureCached(const Http::Request& request, const std::string& cachePath) const {
    if (Files::Exists(cachePath)) {
        // The temporary mapping ends with this condition and is gone before the file is deleted. A
        // damaged copy is then downloaded again in the same call.
        if (IsIntact(SharedBytes::Map(cachePath).View())) {
            return;
        }
        Files::Delete(cachePath);
    }
    const Http::Response response = Http::SendBlocking(request);
    if (response.Failed()) {
        throw ContentError(response.Error);
    }
    // Checked before Store, so a body that does not match never replaces an older version.
    if (!IsIntact(response.Body)) {
        throw ContentError("it does not match the catalogue's hash");
    }
    Store(cachePath, response.Body);
}

bool AssetBundle::IsIntact(std::string_view bytes) const {
    // The cheap comparison of sizes goes first, so bytes of the wrong length are not hashed.
    return std::ssize(bytes) == _size && Crypto::Sha256Hex(bytes) == _hash;
}

} // namespace Quor::Kestrel
