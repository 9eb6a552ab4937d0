/*
 * Serves the content from a map in memory first, and from the folder on disk for what the map
 * lacks. The map is filled by the thread that ReadAhead starts, by Provide and by AddDownloaded,
 * and each entry records whether it counts as shipped. One mutex guards the map and is not held
 * while a file is read, so a slow disk does not block those who find their file in memory.
 */
#include "engine/assets/content.h"

#include "base/files.h"
#include "engine/assets/shared_content.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include <fcntl.h>
#include <unistd.h>

namespace Quor::Content {
namespace {

struct ProvidedFile {
    SharedBytes Bytes;
    bool IsShipped;
};

std::mutex providedMutex;
std::map<std::string, ProvidedFile, std::less<>> provided;

std::string ShippedPath(std::string_view path) {
    return Root() + "/" + std::string(path);
}

// Read and Map come through here before they touch the disk, so a path that leads out of the
// content is refused for both.
std::string RequireShipped(std::string_view path) {
    if (!IsShipped(path)) {
        throw ContentError("the content has no file \"" + std::string(path) + "\"");
    }
    return ShippedPath(path);
}

// Returns a copy of the entry, as another thread may replace or erase it once the lock is
// released.
std::optional<ProvidedFile> FindProvided(std::string_view path) {
    const std::lock_guard lock(providedMutex);
    const auto found = provided.find(path);
    return found != provided.end() ? std::optional(found->second) : std::nullopt;
}

void Prefetch(const std::string& path) {
    if (const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC); file >= 0) {
        // A length of 0 means up to the end of the file. The pages belong to the system's cache,
        // so the file can be closed at once; a failure costs only the head start.
        posix_fadvise(file, 0, 0, POSIX_FADV_WILLNEED);
        close(file);
    }
}

/// For a file that is read whole. Whoever needs it says what is wrong with it.
void Keep(const std::string& root, const std::filesystem::path& file) {
    std::string path = file.lexically_relative(root);
    if (FindProvided(path)) {
        return;
    }
    try {
        SharedBytes bytes(Files::ReadText(file));
        const std::lock_guard lock(providedMutex);
        // The file was read without the lock, so someone may have provided the same path
        // meanwhile. That entry stays, since try_emplace does not overwrite.
        provided.try_emplace(std::move(path), std::move(bytes), /*IsShipped=*/true);
    } catch (const FileError&) {
    }
}

/// Sounds, which are mapped, stay with the system. What only the server reads stays on the disk.
void ReadAheadIn(const std::string& root, const std::stop_token& isEnding) {
    std::error_code error;
    // With an error code the walk ends quietly instead of throwing, which on this thread would end
    // the program.
    std::filesystem::recursive_directory_iterator entry(root, error);
    for (; !error && entry != std::filesystem::end(entry) && !isEnding.stop_requested(); entry.increment(error)) {
        if (entry->path() == root + "/server") {
            // The folder itself is visited, but nothing below it.
            entry.disable_recursion_pending();
        } else if (entry->path().extension() == ".wav") {
            Prefetch(entry->path());
        } else if (entry->is_regular_file(error)) {
            Keep(root, entry->path());
        }
    }
}

} // namespace

const std::string& Root() {
    static const std::string root = Files::FolderOf(ExecutableFolder()) + "/content";
    return root;
}

bool IsShipped(std::string_view path) {
    const std::optional<ProvidedFile> file = FindProvided(path);
    // An entry in memory decides alone, and the disk is asked only without one. A downloaded file
    // therefore exists but is not shipped.
    return file ? file->IsShipped : Files::IsSafeRelativePath(path) && Files::Exists(ShippedPath(path));
}

bool Exists(std::string_view path) {
    return FindProvided(path) || IsShipped(path);
}

std::string Read(std::string_view path) {
    const std::optional<ProvidedFile> file = FindProvided(path);
    return file ? std::string(file->Bytes.View()) : Files::ReadText(RequireShipped(path));
}

SharedBytes Map(std::string_view path) {
    const std::optional<ProvidedFile> file = FindProvided(path);
    return file ? file->Bytes : SharedBytes::Map(RequireShipped(path));
}

std::vector<std::string> List(std::string_view folder) {
    std::vector<std::string> paths;
    if ((folder.empty() || Files::IsSafeRelativePath(folder)) && Files::FolderExists(ShippedPath(folder))) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(ShippedPath(folder))) {
            if (entry.is_regular_file()) {
                paths.push_back(entry.path().lexically_relative(Root()));
            }
        }
    }
    // The file system lists entries in no particular order.
    std::ranges::sort(paths);
    return paths;
}

void ReadAhead() {
    // Being static, the thread is started once, however often this is called. At the program's
    // exit its destructor asks it to stop and waits for it.
    static const std::jthread reader([root = Root()](const std::stop_token& isEnding) {
        // The system gives up what nobody has used for a while.
        constexpr std::chrono::seconds Pause(30);
        std::mutex mutex;
        std::unique_lock lock(mutex);
        // Nobody notifies this; the wait ends after the pause or when a stop is requested. Each
        // further round asks for the sounds again, while Keep passes over files already in memory.
        std::condition_variable_any never;
        do {
            ReadAheadIn(root, isEnding);
        } while (!never.wait_for(lock, isEnding, Pause, [&] { return isEnding.stop_requested(); }));
    });
}

void Provide(std::string path, std::string bytes) {
    const std::lock_guard lock(providedMutex);
    // Replaces an entry of the same path, unlike Keep and its try_emplace.
    provided[std::move(path)] = {SharedBytes(std::move(bytes)), /*IsShipped=*/true};
}

void AddDownloaded(std::string path, SharedBytes bytes) {
    // Asked before locking, because IsShipped takes the same mutex, which a thread must not lock
    // twice. A download cannot take the place of a shipped file.
    if (!IsShipped(path)) {
        const std::lock_guard lock(providedMutex);
        provided[std::move(path)] = {std::move(bytes), /*IsShipped=*/false};
    }
}

void Withdraw(std::string_view path) {
    const std::lock_guard lock(providedMutex);
    // If the disk has a shipped file of that path, it is the one read from now on.
    provided.erase(std::string(path));
}

} // namespace Quor::Content
