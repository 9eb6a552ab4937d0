#pragma once

#include "base/bytes.h"
#include "engine/async/task.h"

/// One encrypted file per key, which is an ASCII text. A save replaces its file in one step, so a failure or a kill
/// leaves the old value.
///
/// Failures are thrown: `FileNotFoundError` for a missing file, `CryptoError` for a damaged one, else `FileError`.
namespace Quor::Kestrel::SaveUtility {

constexpr const char* BackupSuffix = "_bkup";

/// When it is empty, the pass phrase of the framework settings applies.
inline std::string EncryptPassphrase;

/// Ends with "/".
std::string SavePath();
std::string GetEncryptSavePath(std::string_view key);

bool Exists(std::string_view key);

/// Deletes the backup copy too.
void Delete(std::string_view key);
void DeleteAll(const std::vector<std::string>& excludeKeys = {});

/// Writes a serialised record, and keeps the file that it replaces under `BackupSuffix`.
void Save(std::string_view key, ByteView record);
void SaveWithPath(const std::string& path, ByteView record);

void SaveBinary(std::string_view key, ByteView bytes);
void SaveBinaryWithPath(const std::string& path, ByteView bytes);

/// These read what either kind of save wrote.
Bytes LoadBinary(std::string_view key);
Bytes LoadBinaryWithPath(const std::string& path);

/// The payload of a file that is already in memory.
Bytes LoadBinary(ByteView file);

/// The same work on a worker thread. Callers keep two operations on one key apart.
Task<> SaveAsync(std::string_view key, Bytes record);
Task<> SaveBinaryAsync(std::string_view key, Bytes bytes);
Task<Bytes> LoadBinaryAsync(std::string_view key);
Task<Bytes> LoadBinaryWithPathAsync(std::string path);
Task<Bytes> LoadBinaryAsync(Bytes file);

} // namespace Quor::Kestrel::SaveUtility
