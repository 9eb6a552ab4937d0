/*
 * Reads and writes single tips by loading the whole saved record each time.
 */
#include "persistence/records/trigger_tips_data.h"

#include "persistence/records/small_records.h"

namespace Quor {

TriggerTipsData TriggerTipsDialogData::Get(int id) {
    const auto tips =
        QuorSaveUtility::LoadOrDefault<TriggerTipsDialogData>(SaveKeys::TriggerTipsDialog).TriggerTipsData;
    const auto found = tips.find(id);
    // The fresh tip is not stored until it is given to Put.
    return found == tips.end() ? Quor::TriggerTipsData{id} : found->second;
}

void TriggerTipsDialogData::Put(const Quor::TriggerTipsData& tip) {
    // Loaded afresh, so that tips saved meanwhile by other screens survive this save.
    auto record = QuorSaveUtility::LoadOrDefault<TriggerTipsDialogData>(SaveKeys::TriggerTipsDialog);
    record.TriggerTipsData[tip.Id] = tip;
    QuorSaveUtility::Save(SaveKeys::TriggerTipsDialog, record);
}

} // namespace Quor
