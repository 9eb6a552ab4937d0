#include "persistence/quor_save_utility.h"

#include "base/crypto.h"
#include "base/files.h"
#include "base/log.h"
#include "engine/loop/loop.h"
#include "framework/save/save_utility.h"
#include "persistence/save/object_graph_format.h"
#include "persistence/save/pending_changes.h"

#include <map>

namespace Quor::QuorSaveUtility {
namespace {

namespace SaveUtility = Kestrel::SaveUtility;
using Decoder = std::function<void(ByteView)>;

/// What the files held when they were last read or written, so that a frame that asks again does not touch the disk.
/// Nothing for a key without a value.
std::map<std::string, std::optional<Bytes>, std::less<>> known;

const Loop::System system(Loop::Phase::Late, nullptr, [] { known.clear(); });

constexpr const char* DamagedFolder = "/damaged/";
/// Of a SHA-256 in hexadecimal digits.
constexpr std::size_t DigestSize = 64;

/// The cipher has no checksum of its own, so a wrong byte might well decode to something. Readers of the payload's
/// format stop at its last record and do not mind what follows.
Bytes WithDigest(Bytes payload) {
    const std::string digest = Crypto::Sha256Hex(payload);
    payload.insert(payload.end(), digest.begin(), digest.end());
    return payload;
}

/// Earlier versions stored no digest: their files end in the last record's mark, which is no hexadecimal digit.
bool HasDigest(ByteView stored) {
    return !stored.empty() && stored.back() != static_cast<std::uint8_t>(ObjectGraph::Format::Tag::MessageEnd);
}

ByteView CheckedPayload(ByteView stored) {
    if (!HasDigest(stored)) {
        return stored;
    }
    const std::size_t size = stored.size() - std::min(stored.size(), DigestSize);
    if (AsText(stored.subspan(size)) != Crypto::Sha256Hex(stored.first(size))) {
        throw ObjectGraph::PayloadError("the content does not match its digest");
    }
    return stored.first(size);
}

std::string BackupOf(const std::string& path) {
    return path + SaveUtility::BackupSuffix;
}

std::optional<Bytes> ReadIfPresent(const std::string& path) {
    try {
        return Files::ReadBytes(path);
    } catch (const FileNotFoundError&) {
        return std::nullopt;
    }
}

/// For a step without which the save is still sound.
void Attempt(const std::function<void()>& step) {
    try {
        step();
    } catch (const FileError& error) {
        Log::Warning(error.what());
    }
}

/// The backup is a twin. A former value might be another account, or another battle than the other saves tell of.
void Mirror(const std::string& path) {
    Attempt([&] {
        if (ReadIfPresent(BackupOf(path)) != Files::ReadBytes(path)) {
            Files::Delete(BackupOf(path));
            Files::Copy(path, BackupOf(path));
        }
    });
}

/// The file may be all that is left of an account, so it goes where no save, wipe or later file will replace it.
void MoveAside(const std::string& path) {
    const std::string first = DataFolder() + DamagedFolder + Files::NameOf(path);
    std::string place = first;
    for (int number = 2; Files::Exists(place); ++number) {
        place = first + "." + std::to_string(number);
    }
    Files::CreateFolder(Files::FolderOf(place));
    Files::Move(path, place);
}

// What a worker does for each kind of change.

void WriteValue(const SaveChange& change) {
    SaveUtility::SaveBinary(change.Key, WithDigest(*change.Payload));
    Mirror(SaveUtility::GetEncryptSavePath(change.Key));
}

void DeleteValue(const SaveChange& change) {
    SaveUtility::Delete(change.Key);
}

void SetAsideAccount(const SaveChange& change) {
    const std::string path = SaveUtility::GetEncryptSavePath(change.Key);
    for (const std::string& file : {BackupOf(path), path}) {
        if (Files::Exists(file)) {
            MoveAside(file);
        }
    }
}

void Wipe(const SaveChange& change) {
    SaveUtility::DeleteAll(*change.KeptKeys);
}

enum class FileState { Sound, Unproven, Missing, Damaged };

/// Throws `FileError` for a file that cannot be read, which says nothing about what it holds.
FileState Load(const std::string& path, const Decoder& decode) {
    const std::optional<Bytes> file = ReadIfPresent(path);
    if (!file) {
        return FileState::Missing;
    }
    try {
        const Bytes stored = SaveUtility::LoadBinary(*file);
        decode(CheckedPayload(stored));
        return HasDigest(stored) ? FileState::Sound : FileState::Unproven;
    } catch (const std::runtime_error& error) {
        Log::Warning("the save " + path + " is damaged: " + error.what());
        return FileState::Damaged;
    }
}

/// For a file of an earlier version. That its twin is the same proves it as well.
void AddDigest(std::string_view key, const std::string& path) {
    const std::optional<Bytes> file = ReadIfPresent(path);
    if (file && file == ReadIfPresent(BackupOf(path))) {
        Detail::Write(key, SaveUtility::LoadBinary(*file));
    }
}

bool IsUsable(FileState state) {
    return state == FileState::Sound || state == FileState::Unproven;
}

void ReadOrRecover(std::string_view key, const Decoder& decode) {
    const std::string path = SaveUtility::GetEncryptSavePath(key);
    const FileState state = Load(path, decode);
    if (state == FileState::Sound) {
        Mirror(path);
    } else if (state == FileState::Unproven) {
        AddDigest(key, path);
    }
    if (IsUsable(state)) {
        return;
    }
    const bool hasBackup = IsUsable(Load(BackupOf(path), decode));
    Attempt([&] {
        if (state == FileState::Damaged) {
            MoveAside(path);
        }
        if (hasBackup) {
            Files::Write(path, Files::ReadBytes(BackupOf(path)));
        }
    });
}

/// False for a value that only its reader can tell to be damaged.
bool TryDecode(const std::optional<Bytes>& payload, const Decoder& decode) {
    try {
        if (payload) {
            decode(*payload);
        }
        return true;
    } catch (const std::runtime_error&) {
        return false;
    }
}

void LoadOrRecover(std::string_view key, const Decoder& decode) {
    if (const auto change = PendingChanges::Find(key); change && TryDecode(change->Payload, decode)) {
        return;
    }
    if (const auto entry = known.find(key); entry != known.end() && TryDecode(entry->second, decode)) {
        return;
    }
    std::optional<Bytes> held;
    ReadOrRecover(key, [&](ByteView payload) {
        decode(payload);
        held = Bytes(payload.begin(), payload.end());
    });
    known.insert_or_assign(std::string(key), std::move(held));
}

} // namespace

void Detail::Read(std::string_view key, const Decoder& decode) {
    try {
        LoadOrRecover(key, decode);
    } catch (const FileError& error) {
        Log::Warning(error.what());
    }
}

Task<> Detail::Write(std::string_view key, Bytes payload) {
    known.insert_or_assign(std::string(key), payload);
    return PendingChanges::Add({.Key = std::string(key), .Payload = std::move(payload), .Apply = WriteValue});
}

Task<> Delete(std::string_view key) {
    known.insert_or_assign(std::string(key), std::nullopt);
    return PendingChanges::Add({.Key = std::string(key), .Apply = DeleteValue});
}

Task<> DeleteAll(std::vector<std::string> keptKeys) {
    known.clear();
    try {
        co_await PendingChanges::Add({.KeptKeys = std::move(keptKeys), .Apply = Wipe, .IsAllOrNothing = true});
    } catch (const FileError& error) {
        Log::Error(error.what());
    }
}

Task<> Written() {
    return PendingChanges::Written();
}

void Account::Read(std::string_view key, const Decoder& decode) {
    LoadOrRecover(key, decode);
}

Task<> Account::Replace(std::string_view key, Bytes payload) {
    known.clear();
    return PendingChanges::Add(
        {.Key = std::string(key), .Payload = std::move(payload), .Apply = WriteValue, .IsAllOrNothing = true});
}

Task<> Account::SetAside(std::string_view key) {
    known.clear();
    return PendingChanges::Add({.Key = std::string(key), .Apply = SetAsideAccount, .IsAllOrNothing = true});
}

} // namespace Quor::QuorSaveUtility
