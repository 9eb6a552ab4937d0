#pragma once

#include "base/bytes.h"
#include "engine/async/task.h"
#include "persistence/save/payload.h"
#include "persistence/save_keys.h"

#include <functional>

/// Typed values on the device, one file to a key. A worker writes them in the order of the calls, and a load sees what
/// is still on its way. A request to the server leaves only when all earlier changes are on the disk.
///
/// No operation throws for the disk's sake: a change that it refuses is logged, and kept in memory until it is taken.
/// Each file has a twin, which stands in for it when it is damaged or missing.
namespace Quor::QuorSaveUtility {
namespace Detail {

/// Hands `decode` the key's payload. Does nothing when there is none.
void Read(std::string_view key, const std::function<void(ByteView)>& decode);
Task<> Write(std::string_view key, Bytes payload);

} // namespace Detail

/// Nothing when there is no file, when it is unreadable or holds another type, or when it and its twin are damaged.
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

/// The same, for whoever has to know when the disk has it.
template <class T>
Task<> SaveAsync(std::string_view key, const T& value) {
    return Detail::Write(key, Payload::Encode(value));
}

Task<> Delete(std::string_view key);
Task<> DeleteAll(std::vector<std::string> keptKeys = {});
/// Finishes when the disk has taken or refused every change so far.
Task<> Written();

/// The save that holds the only key to an account.
namespace Account {

/// False when the save is damaged beyond mending, which leaves it where it is. Throws `FileError` when the disk does
/// not tell whether there is an account.
bool Read(std::string_view key, const std::function<void(ByteView)>& decode);
/// For another account than before. Fails with `FileError` unless it has reached the disk.
Task<> Replace(std::string_view key, Bytes payload);
/// Moves it to where damaged files are kept. Fails with `FileError`.
Task<> SetAside(std::string_view key);

} // namespace Account

} // namespace Quor::QuorSaveUtility
