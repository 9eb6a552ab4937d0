#include "persistence/quor_save_utility.h"

#include "base/crypto.h"
#include "base/files.h"
#include "base/log.h"
#include "base/twin_file.h"
#include "engine/loop/loop.h"
#include "framework/save/save_utility.h"
#include "persistence/save/object_graph_format.h"
#include "persistence/save/pending_changes.h"

#include <algorithm>
#include <map>
#include <set>

namespace Quor::QuorSaveUtility {
namespace {

namespace SaveUtility = Kestrel::SaveUtility;
using Decoder = std::function<void(ByteView)>;

/// What the files held when they were last read or written, so that a frame that asks again does not touch the disk.
/// Nothing for a key without a value.
std::map<std::string, std::optional<Bytes>, std::less<>> known;

const Loop::System system(Loop::Phase::Late, nullptr, [] { known.clear(); });

TwinFile FileOf(std::string_view key) {
    return {SaveUtility::GetEncryptSavePath(key), SaveUtility::BackupSuffix, DataFolder() + "/damaged"};
}

/// Earlier versions stored no digest: their files end in the last record's mark, which is no hexadecimal digit.
bool HasDigest(ByteView stored) {
    return !stored.empty() && stored.back() != static_cast<std::uint8_t>(ObjectGraph::Format::Tag::MessageEnd);
}

// What a worker does for each kind of change.

void WriteValue(const SaveChange& change) {
    // The cipher has no checksum, so a wrong byte might well decode to something. Readers of the payload's format stop
    // at its last record and do not mind what follows.
    SaveUtility::SaveBinary(change.Key, AddDigest(*change.Payload, DigestPlace::Back));
    FileOf(change.Key).RenewTwin();
}

void DeleteValue(const SaveChange& change) {
    SaveUtility::Delete(change.Key);
}

void SetAsideAccount(const SaveChange& change) {
    FileOf(change.Key).SetAside();
}

void Wipe(const SaveChange& change) {
    SaveUtility::DeleteAll(*change.KeptKeys);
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

std::optional<Bytes> PayloadIn(ByteView file) {
    try {
        return SaveUtility::LoadBinary(file);
    } catch (const CryptoError&) {
        return std::nullopt;
    }
}

bool AreOfOneWrite(ByteView file, ByteView twin) {
    constexpr std::size_t SaltSize = 16; // Drawn for each write, and the first in the file.
    return std::ranges::equal(file.first(SaltSize), twin.first(SaltSize));
}

std::size_t CountDifferentBytes(ByteView payload) {
    return std::set(payload.begin(), payload.end()).size();
}

/// What a file of an earlier version and its twin were to hold. They have no digest, but the cipher turns a wrong byte
/// into a block of noise, so the damaged one has more different bytes. Nothing when the twin is from another time.
std::optional<Bytes> FindSoundPayload(const TwinFile& twins) {
    const Bytes file = Files::ReadBytes(twins.Path());
    const Bytes twin = Files::Exists(twins.TwinPath()) ? Files::ReadBytes(twins.TwinPath()) : Bytes();
    const auto payload = PayloadIn(file);
    const auto twinsPayload = PayloadIn(twin);
    if (!payload || !twinsPayload) {
        return payload ? payload : twinsPayload;
    }
    if (!AreOfOneWrite(file, twin)) {
        return std::nullopt;
    }
    return CountDifferentBytes(*twinsPayload) < CountDifferentBytes(*payload) ? twinsPayload : payload;
}

void RenewFormerFile(std::string_view key, const TwinFile& twins, const Decoder& decode) {
    try {
        if (const auto payload = FindSoundPayload(twins); payload && TryDecode(payload, decode)) {
            Detail::Write(key, *payload);
        }
    } catch (const FileError& error) {
        Log::Warning(error.what());
    }
}

/// False for a damaged file that was left where it is.
bool ReadOrRecover(std::string_view key, const Decoder& decode, TwinFile::IfLost ifLost) {
    const TwinFile twins = FileOf(key);
    bool isOfEarlierVersion = false;
    const auto read = [&](ByteView file) {
        const Bytes stored = SaveUtility::LoadBinary(file);
        isOfEarlierVersion = !HasDigest(stored);
        decode(isOfEarlierVersion ? stored : CheckDigest(stored, DigestPlace::Back));
        return !isOfEarlierVersion;
    };
    const bool isRead = twins.Read(read, ifLost);
    if (isRead && isOfEarlierVersion) {
        RenewFormerFile(key, twins, decode);
    }
    return isRead || ifLost == TwinFile::IfLost::SetAside || !twins.Exists();
}

bool LoadOrRecover(std::string_view key, const Decoder& decode, TwinFile::IfLost ifLost) {
    if (const auto change = PendingChanges::Find(key); change && TryDecode(change->Payload, decode)) {
        return true;
    }
    if (const auto entry = known.find(key); entry != known.end() && TryDecode(entry->second, decode)) {
        return true;
    }
    std::optional<Bytes> held;
    const auto decodeAndHold = [&](ByteView payload) {
        decode(payload);
        held = Bytes(payload.begin(), payload.end());
    };
    if (!ReadOrRecover(key, decodeAndHold, ifLost)) {
        return false;
    }
    known.insert_or_assign(std::string(key), std::move(held));
    return true;
}

} // namespace

void Detail::Read(std::string_view key, const Decoder& decode) {
    try {
        LoadOrRecover(key, decode, TwinFile::IfLost::SetAside);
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

bool Account::Read(std::string_view key, const Decoder& decode) {
    return LoadOrRecover(key, decode, TwinFile::IfLost::Leave);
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
