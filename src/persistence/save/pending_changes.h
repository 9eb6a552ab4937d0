#pragma once

#include "base/bytes.h"
#include "engine/async/task.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Quor {

/// Something that is to happen to the save of one key, or to all but a few.
struct SaveChange {
    std::string Key;
    /// Of a wipe, which has no key.
    std::optional<std::vector<std::string>> KeptKeys;
    /// What is stored afterwards; nothing by a deletion.
    std::optional<Bytes> Payload;
    /// Runs on a worker. Throws `FileError`.
    void (*Apply)(const SaveChange&) = nullptr;
    /// If the disk refuses it, it is forgotten, and whoever awaits it gets the error.
    bool IsAllOrNothing = false;

    bool Concerns(std::string_view key) const;
};

/// The changes that the disk does not hold yet. They are written in the order in which they came, and off the main
/// thread, so that no frame waits for the disk. What it refuses stays here, and is tried again with the next change.
namespace PendingChanges {

/// Finishes when the disk has taken the change or refused it.
Task<> Add(SaveChange change);

/// The newest change that concerns the key; null when the disk has the last word.
std::shared_ptr<const SaveChange> Find(std::string_view key);

/// Finishes when each change has been tried.
Task<> Written();
/// Blocks until then.
void Finish();

} // namespace PendingChanges
} // namespace Quor
