#include "persistence/quor_save_utility.h"

#include "base/files.h"
#include "base/log.h"
#include "engine/async/background.h"
#include "engine/loop/loop.h"
#include "framework/save/save_utility.h"

#include <algorithm>
#include <deque>
#include <map>
#include <mutex>

namespace Quor::QuorSaveUtility {
namespace {

namespace SaveUtility = Kestrel::SaveUtility;
using Decoder = std::function<void(ByteView)>;

constexpr const char* DamagedFolder = "/damaged/";

/// Runs the operations on the saves one at a time, and in the order in which they were asked for.
class Operations {
public:
    /// Leaves it to whichever thread next takes a turn.
    Task<> RunLater(std::function<void()> work) {
        const auto entry = std::make_shared<Entry>(std::move(work));
        {
            const std::scoped_lock lock(_entriesMutex);
            _entries.push_back(entry);
        }
        return RunInBackground([this, entry] {
            const auto turn = TakeTurn();
            if (entry->Error) {
                std::rethrow_exception(entry->Error);
            }
        });
    }

    /// Finishes all earlier operations, and keeps later ones waiting for as long as the result lives.
    [[nodiscard]] std::unique_lock<std::mutex> TakeTurn() {
        std::unique_lock turn(_turnMutex);
        for (const auto& entry : TakeAll()) {
            try {
                entry->Work();
            } catch (const std::exception&) {
                entry->Error = std::current_exception();
            }
        }
        return turn;
    }

private:
    struct Entry {
        std::function<void()> Work;
        std::exception_ptr Error;
    };

    std::deque<std::shared_ptr<Entry>> TakeAll() {
        const std::scoped_lock lock(_entriesMutex);
        return std::exchange(_entries, {});
    }

    std::mutex _turnMutex;
    std::mutex _entriesMutex;
    std::deque<std::shared_ptr<Entry>> _entries;
};

/// What a key should hold. No payload means that it is deleted.
struct Change {
    std::optional<Bytes> Payload;
    bool IsAccount = false;
};

// Never destroyed: a worker may still be writing when main ends.
Operations& operations = *new Operations;
/// By key, what the disk has refused. Loads see it, and every later change tries it again.
auto& unsaved = *new std::map<std::string, Change, std::less<>>;

const Loop::System ForgetUnsaved(Loop::Phase::Late, nullptr, [] {
    const auto turn = operations.TakeTurn();
    unsaved.clear();
});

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

/// An account's backup is a twin, not the former value, which might be another account.
void Mirror(const std::string& path) {
    Attempt([&] {
        const Bytes file = Files::ReadBytes(path);
        if (ReadIfPresent(BackupOf(path)) != file) {
            Files::Delete(BackupOf(path));
            Files::Write(BackupOf(path), file);
        }
    });
}

void Apply(std::string_view key, const Change& change) {
    if (!change.Payload) {
        SaveUtility::Delete(key);
    } else if (change.IsAccount) {
        SaveUtility::SaveBinary(key, *change.Payload);
        Mirror(SaveUtility::GetEncryptSavePath(key));
    } else {
        SaveUtility::Save(key, *change.Payload);
    }
}

void ApplyOrKeep(const std::string& key, Change change) {
    const bool isNews = !unsaved.contains(key);
    unsaved[key] = std::move(change);
    std::erase_if(unsaved, [&](const auto& entry) {
        try {
            Apply(entry.first, entry.second);
            return true;
        } catch (const FileError& error) {
            if (isNews && entry.first == key) {
                Log::Error("the save " + key + " is kept in memory only: " + error.what());
            }
            return false;
        }
    });
}

enum class FileState { Sound, Missing, Damaged };

/// Throws `FileError` for a file that cannot be read, which says nothing about what it holds.
FileState Load(const std::string& path, const Decoder& decode) {
    const std::optional<Bytes> file = ReadIfPresent(path);
    if (!file) {
        return FileState::Missing;
    }
    try {
        decode(SaveUtility::LoadBinary(*file));
        return FileState::Sound;
    } catch (const std::runtime_error& error) {
        Log::Warning("the save " + path + " is damaged: " + error.what());
        return FileState::Damaged;
    }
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

void LoadOrRecover(std::string_view key, bool isAccount, const Decoder& decode) {
    if (const auto kept = unsaved.find(key); kept != unsaved.end()) {
        if (kept->second.Payload) {
            decode(*kept->second.Payload);
        }
        return;
    }
    const std::string path = SaveUtility::GetEncryptSavePath(key);
    const FileState state = Load(path, decode);
    if (state == FileState::Sound && isAccount) {
        Mirror(path);
    }
    if (state == FileState::Sound || (state == FileState::Missing && !isAccount)) {
        return;
    }
    const FileState backup = Load(BackupOf(path), decode);
    Attempt([&] {
        if (state == FileState::Damaged) {
            MoveAside(path);
        }
        if (backup == FileState::Sound) {
            Files::Write(path, Files::ReadBytes(BackupOf(path)));
        }
    });
}

} // namespace

void Detail::Read(std::string_view key, const Decoder& decode) {
    const auto turn = operations.TakeTurn();
    try {
        LoadOrRecover(key, false, decode);
    } catch (const FileError& error) {
        Log::Warning(error.what());
    }
}

void Detail::Write(std::string_view key, Bytes payload) {
    const auto turn = operations.TakeTurn();
    ApplyOrKeep(std::string(key), {std::move(payload)});
}

Task<> Detail::WriteAsync(std::string_view key, Bytes payload) {
    return operations.RunLater([key = std::string(key), payload = std::move(payload)] { ApplyOrKeep(key, {payload}); });
}

void Delete(std::string_view key) {
    const auto turn = operations.TakeTurn();
    ApplyOrKeep(std::string(key), {});
}

void DeleteAll(const std::vector<std::string>& keptKeys) {
    const auto turn = operations.TakeTurn();
    std::erase_if(unsaved, [&](const auto& entry) { return std::ranges::count(keptKeys, entry.first) == 0; });
    try {
        SaveUtility::DeleteAll(keptKeys);
    } catch (const FileError& error) {
        Log::Error(error.what());
    }
}

void Account::Read(std::string_view key, const Decoder& decode) {
    const auto turn = operations.TakeTurn();
    LoadOrRecover(key, true, decode);
}

Task<> Account::Replace(std::string_view key, Bytes payload) {
    return operations.RunLater([key = std::string(key), payload = std::move(payload)] {
        Apply(key, {payload, true});
        unsaved.erase(key);
    });
}

Task<> Account::Update(std::string_view key, Bytes payload) {
    return operations.RunLater(
        [key = std::string(key), payload = std::move(payload)] { ApplyOrKeep(key, {payload, true}); });
}

void Account::SetAside(std::string_view key) {
    const auto turn = operations.TakeTurn();
    const std::string path = SaveUtility::GetEncryptSavePath(key);
    for (const std::string& file : {BackupOf(path), path}) {
        if (Files::Exists(file)) {
            MoveAside(file);
        }
    }
}

} // namespace Quor::QuorSaveUtility
