#pragma once

#include "base/record.h"

#include <map>

namespace Quor {

/// What the player has seen of one tip.
struct TriggerTipsData {
    int Id = 0;
    /// Its button has been hooked.
    bool AlreadySetFlag = false;
    bool AlreadyReadFlag = false;
    RECORD(Id, AlreadySetFlag, AlreadyReadFlag)
};

/// The saved record of all tips. Several screens write to it, so none keeps a copy: each change goes through `Put`.
struct TriggerTipsDialogData {
    /// A fresh one when nothing is saved for the id.
    static Quor::TriggerTipsData Get(int id);
    static void Put(const Quor::TriggerTipsData& tip);

    std::map<int, Quor::TriggerTipsData> TriggerTipsData;
    RECORD(TriggerTipsData)
};

} // namespace Quor
