#pragma once

#include "base/bytes.h"
#include "engine/async/task.h"
#include "persistence/save/payload.h"
#include "persistence/save_keys.h"

#include <functional>

/// Typed values on the device, one file to a key. Operations take effect in the order in which they were called, so a
/// load, a delete or a wipe first waits for the writes that are still under way.
///
/// No operation throws for the disk's sake: a change that it refuses is logged, and kept in memory until it is taken.
namespace Quor::QuorSaveUtility {
namespace Detail {

/// Hands `decode` the key's payload, or that of its backup if the file is damaged. Does nothing without either.
void Read(std::string_view key, const std::function<void(ByteView)>& decode);
void Write(std::string_view key, Bytes payload);
Task<> WriteAsync(std::string_view key, Bytes payload);

} // namespace Detail

/// Nothing when there is no file, when it is unreadable or holds another type, or when it and its backup are damaged.
template <class T>
std::optional<T> TryLoad(std::string_view key) {
    std::optional<T> value;
    Detail::Read(key, [&](ByteView payload) { value = Payload::Decode<T>(payload); });
    return value;
}

template <class T>
T LoadOrDefault(std::string_view key, T fallback = T()) {
    return TryLoad<T>(key).value_or(std::move(fallback));
}

template <class T>
void Save(std::string_view key, const T& value) {
    Detail::Write(key, Payload::Encode(value));
}

/// Takes the value as it is now and writes it off the main thread.
template <class T>
Task<> SaveAsync(std::string_view key, const T& value) {
    return Detail::WriteAsync(key, Payload::Encode(value));
}

void Delete(std::string_view key);
void DeleteAll(const std::vector<std::string>& keptKeys = {});

/// The save that holds the only key to an account. Its backup is a twin, which also stands in when the file is missing.
namespace Account {

/// Throws `FileError` when the disk does not tell whether there is an account.
void Read(std::string_view key, const std::function<void(ByteView)>& decode);
/// For another account than before. Fails with `FileError` unless it has reached the disk.
Task<> Replace(std::string_view key, Bytes payload);
/// For new options of the same account.
Task<> Update(std::string_view key, Bytes payload);
/// Moves it to where damaged files are kept. Throws `FileError`.
void SetAside(std::string_view key);

} // namespace Account

} // namespace Quor::QuorSaveUtility
