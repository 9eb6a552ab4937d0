#pragma once

#include "engine/async/task.h"

#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

namespace Quor::Http {
struct Progress;
struct Request;
} // namespace Quor::Http

namespace Quor::Kestrel {

/// Files that come from the asset host in one piece, and are then kept in the cache on the device.
class AssetBundle : public std::enable_shared_from_this<AssetBundle> {
public:
    /// Where one file lies in the bundle.
    struct Member {
        std::string Path;
        std::int64_t Offset = 0;
        std::int64_t Size = 0;
    };

    /// Throws `ContentError` unless the name and hash are fit for a file name and the members lie inside the bundle.
    AssetBundle(std::string name, std::string hash, std::int64_t size, std::vector<Member> members);

    const std::string& Name() const { return _name; }

    /// The bytes still to download: all of them, or none.
    std::int64_t ComputeSize() const;

    /// The completed share of the running download, from 0 to 1.
    float Progress() const;

    /// Brings the bundle into the cache, unless a sound copy is there. False when that failed.
    Task<bool> Download();

    /// Downloads it if need be and adds its files to `Content`.
    Task<bool> Mount();
    bool MountBlocking();
    bool IsMounted() const { return _isMounted; }
    void Unmount();

    /// Deletes every cached bundle. False when that failed.
    static bool ClearCache();

private:
    enum class Goal { Cached, Mounted };

    std::string FileName() const;
    std::string CachePath() const;
    Http::Request MakeRequest();
    Task<bool> FetchInBackground(Goal goal);

    // These three run on any thread.
    bool Fetch(const Http::Request& request, const std::string& cachePath, Goal goal);
    void EnsureCached(const Http::Request& request, const std::string& cachePath) const;
    bool IsIntact(std::string_view bytes) const;

    const std::string _name;
    const std::string _hash;
    const std::int64_t _size;
    const std::vector<Member> _members;
    std::atomic<bool> _isMounted = false;
    std::shared_ptr<Http::Progress> _progress;
    Task<bool> _mounting;
};

} // namespace Quor::Kestrel
