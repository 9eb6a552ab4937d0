#include "persistence/quor_save_utility.h"

#include "base/files.h"
#include "base/log.h"
#include "engine/async/background.h"
#include "framework/save/save_utility.h"

#include <deque>
#include <mutex>

namespace Quor::QuorSaveUtility {
namespace {

namespace SaveUtility = Kestrel::SaveUtility;

constexpr const char* DamagedFolder = "/damaged/";

/// The asynchronous writes that have not run yet. Whichever thread comes first runs them all, oldest first.
class WriteQueue {
public:
    struct Entry {
        std::string Path;
        Bytes Payload;
        std::exception_ptr Error;
    };

    void Push(std::shared_ptr<Entry> entry) {
        const std::scoped_lock lock(_entriesMutex);
        _entries.push_back(std::move(entry));
    }

    /// On return everything pushed so far has been written, or has its error.
    void Drain() {
        const std::scoped_lock lock(_drainMutex);
        for (const auto& entry : TakeAll()) {
            try {
                SaveUtility::SaveWithPath(entry->Path, entry->Payload);
            } catch (const std::exception&) {
                entry->Error = std::current_exception();
            }
        }
    }

private:
    std::deque<std::shared_ptr<Entry>> TakeAll() {
        const std::scoped_lock lock(_entriesMutex);
        return std::exchange(_entries, {});
    }

    std::mutex _drainMutex;
    std::mutex _entriesMutex;
    std::deque<std::shared_ptr<Entry>> _entries;
};

WriteQueue& PendingWrites() {
    static WriteQueue& queue = *new WriteQueue; // Never destroyed: a worker may still be writing when main ends.
    return queue;
}

bool TryRead(std::string_view key, const std::string& path, const std::function<void(ByteView)>& decode) {
    try {
        decode(SaveUtility::LoadBinaryWithPath(path));
        return true;
    } catch (const std::runtime_error& error) {
        Log::Warning("the save " + std::string(key) + " cannot be read: " + error.what());
        return false;
    }
}

/// A damaged file may be all that is left of an account, so it is kept, where no save or wipe will touch it.
void SetAside(const std::string& path, const std::string& backupToRestore) {
    try {
        Files::CreateFolder(DataFolder() + DamagedFolder);
        Files::Move(path, DataFolder() + DamagedFolder + Files::NameOf(path));
        if (!backupToRestore.empty()) {
            Files::Copy(backupToRestore, path);
        }
    } catch (const FileError& error) {
        Log::Warning(error.what());
    }
}

} // namespace

void Detail::Read(std::string_view key, const std::function<void(ByteView)>& decode) {
    PendingWrites().Drain();
    const std::string path = SaveUtility::GetEncryptSavePath(key);
    if (!Files::Exists(path) || TryRead(key, path, decode)) {
        return;
    }
    const std::string backup = path + SaveUtility::BackupSuffix;
    const bool isBackupSound = Files::Exists(backup) && TryRead(key, backup, decode);
    SetAside(path, isBackupSound ? backup : std::string());
}

void Detail::Write(std::string_view key, ByteView payload) {
    PendingWrites().Drain();
    SaveUtility::Save(key, payload);
}

Task<> Detail::WriteAsync(std::string_view key, Bytes payload) {
    const auto entry = std::make_shared<WriteQueue::Entry>(SaveUtility::GetEncryptSavePath(key), std::move(payload));
    PendingWrites().Push(entry);
    return RunInBackground([entry] {
        PendingWrites().Drain();
        if (entry->Error) {
            std::rethrow_exception(entry->Error);
        }
    });
}

void Delete(std::string_view key) {
    PendingWrites().Drain();
    SaveUtility::Delete(key);
}

void DeleteAll(const std::vector<std::string>& keptKeys) {
    PendingWrites().Drain();
    SaveUtility::DeleteAll(keptKeys);
}

} // namespace Quor::QuorSaveUtility
