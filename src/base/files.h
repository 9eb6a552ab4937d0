#pragma once

#include "base/bytes.h"

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Quor {

/// A file operation failed. The message names the path and the cause.
class FileError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The file or folder to be read does not exist.
class FileNotFoundError : public FileError {
public:
    using FileError::FileError;
};

/// The folder of the running program. Folders are named without a final "/".
std::string ExecutableFolder();

/// Where the player's data lives: `$XDG_DATA_HOME/quor`, unless the program chose another folder at start-up.
std::string DataFolder();
void SetDataFolder(std::string folder);

namespace Files {

enum class Depth { TopOnly, Recursive };

bool Exists(const std::string& path);
bool FolderExists(const std::string& path);
std::uint64_t Size(const std::string& path);

Bytes ReadBytes(const std::string& path);
std::string ReadText(const std::string& path);

/// Creates the folder if need be and replaces the file in one step: whenever the process or the disk gives out, the
/// path holds either the old content or the new.
void Write(const std::string& path, ByteView content);
void Write(const std::string& path, std::string_view content);

/// The path that a write was for, if a kill has left this file of it. Otherwise the path itself.
std::string WithoutUnfinishedSuffix(std::string_view path);

/// Does nothing when there is no such file.
void Delete(const std::string& path);

/// These replace any file at `to`. Like a write, they never follow a link that lies there: a data folder may come from
/// somebody else.
void Copy(const std::string& from, const std::string& to);
void Move(const std::string& from, const std::string& to);

/// Creates missing parents too.
void CreateFolder(const std::string& path);

/// The paths of a folder's files, sorted.
std::vector<std::string> List(const std::string& folder, Depth depth = Depth::TopOnly);

/// What lies before and after the last "/".
std::string FolderOf(std::string_view path);
std::string NameOf(std::string_view path);

/// Whether a name from outside stays one entry of the folder it is joined to.
bool IsSafeName(std::string_view name);

/// Whether a relative path from outside stays below the folder it is joined to.
bool IsSafeRelativePath(std::string_view path);

} // namespace Files

/// Keeps other processes away from something for as long as it lives. The lock ends with the process, however it ends.
class LockFile {
public:
    /// Throws `FileError` when the file cannot be created.
    explicit LockFile(const std::string& path);
    ~LockFile();
    LockFile(const LockFile&) = delete;
    LockFile& operator=(const LockFile&) = delete;

    /// False when somebody else had the lock.
    bool IsHeld() const { return _isHeld; }

private:
    int _descriptor;
    bool _isHeld;
};

/// A fresh folder that is deleted with its content when this object ends.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::string& Path() const { return _path; }

private:
    std::string _path;
};

} // namespace Quor
