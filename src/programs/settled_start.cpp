#include "programs/settled_start.h"

#include "persistence/records/small_records.h"
#include "persistence/records/trigger_tips_data.h"

namespace Quor {
namespace {

/// The end of the tips' range in docs/content.md. Their table is not loaded yet.
constexpr int LastTipId = 199;

void MarkTipsAsRead() {
    TriggerTipsDialogData record;
    for (int id = 1; id <= LastTipId; ++id) {
        record.TriggerTipsData[id] = {.Id = id, .AlreadySetFlag = true, .AlreadyReadFlag = true};
    }
    QuorSaveUtility::Save(SaveKeys::TriggerTipsDialog, record);
}

} // namespace

// Each feature that greets a new player adds its step here.
void SettleDevice() {
    MarkTipsAsRead();
}

} // namespace Quor
