/*
 * Reads, writes and locks files through POSIX descriptors, and leaves paths, folders and renames
 * to std::filesystem. Check turns an error code into a FileError that names the action and the
 * path, and Checked does so for system calls. Write fills a partial file beside the target, syncs
 * it, renames it over the target and then syncs the folder, and depends on that order. LockFile
 * and TemporaryFolder tie a lock and a folder to the lifetime of an object.
 */
#include "base/files.h"

#include "base/text.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <filesystem>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Quor {
namespace {

namespace fs = std::filesystem;

constexpr mode_t OwnerOnly = 0600;
constexpr std::size_t ReadChunkSize = 64 * 1024;
constexpr std::string_view UnfinishedSuffix = ".partial";

std::string& ChosenDataFolder() {
    static std::string folder;
    return folder;
}

void Check(std::error_code error, std::string_view action, const std::string& path) {
    if (!error) {
        return;
    }
    const std::string message = "cannot " + std::string(action) + " " + path + ": " + error.message();
    if (error == std::errc::no_such_file_or_directory) {
        throw FileNotFoundError(message);
    }
    throw FileError(message);
}

/// Passes on the result of a system call, or throws when it reports a failure.
template <class Result>
Result Checked(Result result, std::string_view action, const std::string& path) {
    // errno must be read before another call can change it, so the result of the system call is
    // passed straight in.
    if (result < 0) {
        Check({errno, std::generic_category()}, action, path);
    }
    return result;
}

int OpenDescriptor(const std::string& path, int flags) {
    // O_CLOEXEC keeps a started program from inheriting the descriptor, and with it the lock of a
    // LockFile. OwnerOnly matters only when O_CREAT makes the file.
    return Checked(open(path.c_str(), flags | O_CLOEXEC, OwnerOnly), "open", path);
}

/// A file descriptor that closes itself.
class OpenFile {
public:
    OpenFile(const std::string& path, int flags) : _path(path), _descriptor(OpenDescriptor(path, flags)) {}
    ~OpenFile() { close(_descriptor); }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    template <class Buffer>
    Buffer ReadToEnd() const {
        struct stat status{};
        Checked(fstat(_descriptor, &status), "read", _path);
        // The spare byte lets the read that finds the end do without a larger buffer.
        Buffer content(status.st_size + 1, 0);
        std::size_t filled = 0;
        while (true) {
            // The size from fstat is only a first guess, as the file may grow meanwhile. A 10-byte
            // file gets 11 bytes of room: one read fills 10, the next returns 0, and the buffer is
            // cut to 10.
            if (filled == content.size()) {
                content.resize(filled + ReadChunkSize);
            }
            const std::size_t room = content.size() - filled;
            const ssize_t count = Checked(TEMP_FAILURE_RETRY(read(_descriptor, &content[filled], room)), "read", _path);
            if (count == 0) {
                content.resize(filled);
                return content;
            }
            filled += static_cast<std::size_t>(count);
        }
    }

    void WriteToDisk(ByteView content) const {
        // write may take fewer bytes than offered, so the loop goes on with the rest.
        while (!content.empty()) {
            const ssize_t count =
                Checked(TEMP_FAILURE_RETRY(write(_descriptor, content.data(), content.size())), "write", _path);
            content = content.subspan(static_cast<std::size_t>(count));
        }
        // The content has to be on the disk before Write renames the file, or a power cut could
        // leave the new name on missing data.
        Checked(fdatasync(_descriptor), "write", _path);
    }

private:
    std::string _path;
    int _descriptor;
};

std::string EnvironmentValue(const char* name) {
    const char* value = std::getenv(name);
    return value != nullptr ? value : "";
}

/// Without this a power cut might undo a rename that has been reported as done. Not every file system can do it.
void SyncFolderOf(const std::string& path) {
    const int folder = open(Files::FolderOf(path).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder >= 0) {
        fsync(folder);
        close(folder);
    }
}

void CreateFolderOf(const std::string& path) {
    if (const std::string folder = Files::FolderOf(path); !folder.empty()) {
        Files::CreateFolder(folder);
    }
}

int OpenLockFile(const std::string& path) {
    CreateFolderOf(path);
    // The lock lies on the file and not in its existence, so one left from an earlier run is
    // opened again. O_NOFOLLOW refuses a link at that path.
    return OpenDescriptor(path, O_RDWR | O_CREAT | O_NOFOLLOW);
}

} // namespace

std::string ExecutableFolder() {
    return fs::read_symlink("/proc/self/exe").parent_path();
}

std::string DataFolder() {
    if (!ChosenDataFolder().empty()) {
        return ChosenDataFolder();
    }
    const std::string dataHome = EnvironmentValue("XDG_DATA_HOME");
    // A relative path is to be ignored, and would lose the player's saves in the next folder.
    return (dataHome.starts_with('/') ? dataHome : EnvironmentValue("HOME") + "/.local/share") + "/quor";
}

void SetDataFolder(std::string folder) {
    // Keeps a lone "/" whole. An empty folder brings back the default in DataFolder.
    while (folder.size() > 1 && folder.ends_with('/')) {
        folder.pop_back();
    }
    ChosenDataFolder() = std::move(folder);
}

bool Files::Exists(const std::string& path) {
    std::error_code ignored;
    return fs::is_regular_file(path, ignored);
}

bool Files::FolderExists(const std::string& path) {
    std::error_code ignored;
    return fs::is_directory(path, ignored);
}

std::uint64_t Files::Size(const std::string& path) {
    std::error_code error;
    const std::uint64_t size = fs::file_size(path, error);
    Check(error, "measure", path);
    return size;
}

Bytes Files::ReadBytes(const std::string& path) {
    return OpenFile(path, O_RDONLY).ReadToEnd<Bytes>();
}

std::string Files::ReadText(const std::string& path) {
    return OpenFile(path, O_RDONLY).ReadToEnd<std::string>();
}

void Files::Write(const std::string& path, ByteView content) {
    CreateFolderOf(path);
    // The name is unique to the thread, so that two writers of one path cannot mix their bytes.
    const std::string unfinished = path + "." + std::to_string(gettid()) + std::string(UnfinishedSuffix);
    try {
        // A killed write may have left this name behind, and O_EXCL refuses a file that exists.
        Delete(unfinished);
        // The temporary OpenFile closes at the end of this statement, before the rename.
        OpenFile(unfinished, O_WRONLY | O_CREAT | O_EXCL).WriteToDisk(content);
        Move(unfinished, path);
        SyncFolderOf(path);
    } catch (const FileError&) {
        // unlink reports failure by its result, so it cannot replace the exception being passed
        // on, as a throw from Delete would.
        unlink(unfinished.c_str());
        throw;
    }
}

void Files::Write(const std::string& path, std::string_view content) {
    Write(path, AsBytes(content));
}

std::string Files::WithoutUnfinishedSuffix(std::string_view path) {
    if (path.ends_with(UnfinishedSuffix)) {
        path.remove_suffix(UnfinishedSuffix.size());
        // Drops the thread number as well: "a.sav.712.partial" becomes "a.sav".
        path = path.substr(0, path.rfind('.'));
    }
    return std::string(path);
}

void Files::Delete(const std::string& path) {
    std::error_code error;
    // A missing file is no error here, and a link is removed itself, not its target.
    fs::remove(path, error);
    Check(error, "delete", path);
}

void Files::Copy(const std::string& from, const std::string& to) {
    // copy_file without options refuses an existing target.
    Delete(to);
    std::error_code error;
    fs::copy_file(from, to, error);
    Check(error, "copy", from);
}

void Files::Move(const std::string& from, const std::string& to) {
    std::error_code error;
    fs::rename(from, to, error);
    Check(error, "replace", to);
}

void Files::CreateFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    Check(error, "create", path);
}

std::vector<std::string> Files::List(const std::string& folder, Depth depth) {
    std::vector<std::string> paths;
    std::error_code error;
    // A failed step ends the loop with the error set, and Check reports it afterwards.
    for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        if (depth == Depth::TopOnly) {
            // Has to be set again for each entry, before increment would enter it.
            entry.disable_recursion_pending();
        }
        if (Exists(entry->path())) {
            paths.push_back(entry->path());
        }
    }
    Check(error, "list", folder);
    std::ranges::sort(paths);
    return paths;
}

std::string Files::FolderOf(std::string_view path) {
    return fs::path(path).parent_path();
}

std::string Files::NameOf(std::string_view path) {
    return fs::path(path).filename();
}

bool Files::IsSafeName(std::string_view name) {
    const auto isForbidden = [](unsigned char character) {
        return character < ' ' || character == '/' || character == '\\';
    };
    // Bytes are taken as unsigned so that UTF-8 letters do not count as control characters. Any
    // ".." is refused, even inside "a..b".
    return !name.empty() && name != "." && !Contains(name, "..") && std::ranges::none_of(name, isForbidden);
}

bool Files::IsSafeRelativePath(std::string_view path) {
    return std::ranges::all_of(Split(path, '/'), IsSafeName);
}

// LOCK_NB returns at once when another holder has the lock. The descriptor is declared first, so
// it is open before flock uses it.
LockFile::LockFile(const std::string& path)
    : _descriptor(OpenLockFile(path)), _isHeld(flock(_descriptor, LOCK_EX | LOCK_NB) == 0) {}

LockFile::~LockFile() {
    close(_descriptor);
}

TemporaryFolder::TemporaryFolder() : _path(fs::temp_directory_path() / "quor-XXXXXX") {
    // mkdtemp overwrites the six X in place, so _path then names the new folder.
    if (mkdtemp(_path.data()) == nullptr) {
        Check({errno, std::generic_category()}, "create", _path);
    }
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    // An exception must not leave a destructor, so a failed removal is passed over.
    fs::remove_all(_path, ignored);
}

} // namespace Quor
