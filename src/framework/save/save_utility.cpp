/*
 * Stores each key's bytes in an encrypted file whose name is the enciphered key. The calls by key
 * work out a path and pass it to the calls by path, which encrypt and write or read and decrypt.
 * The asynchronous calls run those same functions in the background. Deletion works from a listing
 * of the folder and touches only names that decipher to a plausible key.
 */
#include "framework/save/save_utility.h"

#include "base/files.h"
#include "engine/async/background.h"
#include "framework/save/crypto_file_stream.h"
#include "framework/save/encrypt_utility.h"

#include <algorithm>
#include <cctype>
#include <functional>
#include <set>

namespace Quor::Kestrel {
namespace {

/// Whether the name begins with an enciphered key. The player may keep other files in the same folder.
bool IsSave(const std::string& path) {
    const std::string name = Files::NameOf(path);
    try {
        // Cuts off a suffix such as `_bkup`; a name with neither "_" nor "." is taken whole.
        const std::string key = EncryptUtility::Decrypt(name.substr(0, name.find_first_of("_.")));
        // A foreign name may happen to decipher, but hardly to printable text alone. The parameter
        // is unsigned because `isprint` is undefined for negative values.
        return std::ranges::all_of(key, [](unsigned char letter) { return std::isprint(letter) != 0; });
    } catch (const std::runtime_error&) {
        return false;
    }
}

/// Each backup before its file: a deletion that is cut short must leave no backup to bring the file back.
std::vector<std::string> SavedFiles() {
    const std::string folder = SaveUtility::SavePath();
    // Before the first save there may be no folder, which counts as no files.
    auto paths = Files::FolderExists(folder) ? Files::List(folder) : std::vector<std::string>();
    std::erase_if(paths, std::not_fn(IsSave));
    // In ascending order a name comes before the same name with a suffix; reversing puts the
    // backup first.
    std::ranges::reverse(paths);
    return paths;
}

} // namespace

std::string SaveUtility::SavePath() {
    return DataFolder() + "/cache/";
}

std::string SaveUtility::GetEncryptSavePath(std::string_view key) {
    return SavePath() + EncryptUtility::Encrypt(key);
}

bool SaveUtility::Exists(std::string_view key) {
    return Files::Exists(GetEncryptSavePath(key));
}

void SaveUtility::Delete(std::string_view key) {
    // The backup and whatever a killed save left behind begin with the same name.
    const std::string name = EncryptUtility::Encrypt(key);
    // A key without files matches nothing, so deleting it is no error.
    for (const std::string& path : SavedFiles()) {
        if (Files::NameOf(path).starts_with(name)) {
            Files::Delete(path);
        }
    }
}

void SaveUtility::DeleteAll(const std::vector<std::string>& excludeKeys) {
    std::set<std::string> keptNames;
    for (const std::string& key : excludeKeys) {
        keptNames.insert(EncryptUtility::Encrypt(key));
    }
    for (const std::string& path : SavedFiles()) {
        // Only the exact name is kept, so the backup of an excluded key goes with the rest.
        if (!keptNames.contains(Files::NameOf(path))) {
            Files::Delete(path);
        }
    }
}

void SaveUtility::Save(std::string_view key, ByteView record) {
    SaveWithPath(GetEncryptSavePath(key), record);
}

void SaveUtility::SaveWithPath(const std::string& path, ByteView record) {
    if (Files::Exists(path)) {
        // A copy, not a move: the current file stays in place until the write below replaces it.
        // The copy must come first, or the backup would hold the new record.
        Files::Copy(path, path + BackupSuffix);
    }
    SaveBinaryWithPath(path, record);
}

void SaveUtility::SaveBinary(std::string_view key, ByteView bytes) {
    SaveBinaryWithPath(GetEncryptSavePath(key), bytes);
}

void SaveUtility::SaveBinaryWithPath(const std::string& path, ByteView bytes) {
    // The pass phrase is read when the work runs, perhaps on a worker thread, so it must not
    // change while a save or load is under way.
    Files::Write(path, CryptoFileStream::Write(bytes, EncryptPassphrase));
}

Bytes SaveUtility::LoadBinary(std::string_view key) {
    return LoadBinaryWithPath(GetEncryptSavePath(key));
}

Bytes SaveUtility::LoadBinaryWithPath(const std::string& path) {
    return LoadBinary(Files::ReadBytes(path));
}

Bytes SaveUtility::LoadBinary(ByteView file) {
    return CryptoFileStream::Read(file, EncryptPassphrase);
}

Task<> SaveUtility::SaveAsync(std::string_view key, Bytes record) {
    // The path is worked out before the work starts, since the key is only a view and its text may
    // be gone by the time the worker runs. The record is moved in, so the task owns its bytes.
    return RunInBackground(
        [path = GetEncryptSavePath(key), record = std::move(record)] { SaveWithPath(path, record); });
}

Task<> SaveUtility::SaveBinaryAsync(std::string_view key, Bytes bytes) {
    return RunInBackground(
        [path = GetEncryptSavePath(key), bytes = std::move(bytes)] { SaveBinaryWithPath(path, bytes); });
}

Task<Bytes> SaveUtility::LoadBinaryAsync(std::string_view key) {
    return LoadBinaryWithPathAsync(GetEncryptSavePath(key));
}

Task<Bytes> SaveUtility::LoadBinaryWithPathAsync(std::string path) {
    return RunInBackground([path = std::move(path)] { return LoadBinaryWithPath(path); });
}

Task<Bytes> SaveUtility::LoadBinaryAsync(Bytes file) {
    return RunInBackground([file = std::move(file)] { return LoadBinary(file); });
}

} // namespace Quor::Kestrel
