#include "persistence/save/pending_changes.h"

#include "base/log.h"
#include "engine/async/background.h"
#include "engine/loop/loop.h"

#include <algorithm>
#include <mutex>

namespace Quor {
namespace {

struct PendingChange {
    SaveChange Change;
    std::exception_ptr Error;
    bool WasTried = false;
    /// The disk's refusal of this key has been logged.
    bool IsKnownToFail = false;
};

using Entry = std::shared_ptr<PendingChange>;

struct Queue {
    /// Held while writing, so that one change reaches the disk after another.
    std::mutex Turn;
    /// Guards the entries, oldest first, and is never held for long.
    std::mutex Mutex;
    std::vector<Entry> Entries;
};

// Never destroyed: a worker may still be writing when main ends.
Queue& queue = *new Queue;
/// Done when every change has been tried. Main thread only.
Task<> writer;

void Settle(const Entry& entry, std::exception_ptr error, const std::string& complaint) {
    const std::scoped_lock lock(queue.Mutex);
    entry->WasTried = true;
    entry->Error = std::move(error);
    const auto place = std::ranges::find(queue.Entries, entry);
    if (place == queue.Entries.end()) {
        return; // A later change has replaced it meanwhile.
    }
    const bool isSuperseded = std::any_of(
        place + 1, queue.Entries.end(), [&](const Entry& later) { return later->Change.Concerns(entry->Change.Key); });
    if (!entry->Error || entry->Change.IsAllOrNothing || isSuperseded) {
        queue.Entries.erase(place);
    } else if (!std::exchange(entry->IsKnownToFail, true)) {
        Log::Error("the save " + entry->Change.Key + " is kept in memory only: " + complaint);
    }
}

void WriteAll() {
    const std::scoped_lock turn(queue.Turn);
    std::unique_lock lock(queue.Mutex);
    const std::vector<Entry> entries = queue.Entries;
    lock.unlock();
    for (const Entry& entry : entries) {
        try {
            entry->Change.Apply(entry->Change);
            Settle(entry, nullptr, {});
        } catch (const std::exception& error) {
            Settle(entry, std::current_exception(), error.what());
        }
    }
}

bool HasUntried() {
    const std::scoped_lock lock(queue.Mutex);
    return std::ranges::any_of(queue.Entries, [](const Entry& entry) { return !entry->WasTried; });
}

Task<> WriteUntilAllAreTried() {
    do {
        co_await RunInBackground(WriteAll);
    } while (HasUntried());
}

/// Takes the place of what the disk has refused before, and of a value that came just before it.
void Enqueue(const Entry& entry) {
    const std::scoped_lock lock(queue.Mutex);
    const Entry last = queue.Entries.empty() ? nullptr : queue.Entries.back();
    std::erase_if(queue.Entries, [&](const Entry& older) {
        const bool isReplaceable = older->IsKnownToFail || (older == last && !older->Change.IsAllOrNothing);
        const bool isReplaced = isReplaceable && entry->Change.Concerns(older->Change.Key);
        entry->IsKnownToFail |= isReplaced && older->IsKnownToFail;
        return isReplaced;
    });
    queue.Entries.push_back(entry);
}

const Loop::System system(Loop::Phase::Late, nullptr, [] {
    PendingChanges::Finish();
    queue.Entries.clear();
    writer = {};
});

} // namespace

bool SaveChange::Concerns(std::string_view key) const {
    return KeptKeys ? std::ranges::count(*KeptKeys, key) == 0 : Key == key;
}

Task<> PendingChanges::Add(SaveChange change) {
    const auto entry = std::make_shared<PendingChange>(std::move(change));
    Enqueue(entry);
    if (writer.IsDone()) {
        writer = WriteUntilAllAreTried();
    }
    co_await writer;
    if (entry->Error && entry->Change.IsAllOrNothing) {
        std::rethrow_exception(entry->Error);
    }
}

std::shared_ptr<const SaveChange> PendingChanges::Find(std::string_view key) {
    const std::scoped_lock lock(queue.Mutex);
    const auto newest = std::find_if(queue.Entries.rbegin(), queue.Entries.rend(),
                                     [&](const Entry& entry) { return entry->Change.Concerns(key); });
    return newest == queue.Entries.rend() ? nullptr : std::shared_ptr<const SaveChange>(*newest, &(*newest)->Change);
}

Task<> PendingChanges::Written() {
    return writer;
}

void PendingChanges::Finish() {
    WriteAll();
}

} // namespace Quor
