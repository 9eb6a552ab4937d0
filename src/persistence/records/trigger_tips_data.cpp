#include "persistence/records/trigger_tips_data.h"

#include "persistence/records/small_records.h"

#include <algorithm>

namespace Quor {

TriggerTipsData TriggerTipsDialogData::Get(int id) {
    const auto tips =
        QuorSaveUtility::LoadOrDefault<TriggerTipsDialogData>(SaveKeys::TriggerTipsDialog).TriggerTipsData;
    const auto found = std::ranges::find(tips, id, &Quor::TriggerTipsData::Id);
    return found == tips.end() ? Quor::TriggerTipsData{id} : *found;
}

void TriggerTipsDialogData::Put(const Quor::TriggerTipsData& tip) {
    auto record = QuorSaveUtility::LoadOrDefault<TriggerTipsDialogData>(SaveKeys::TriggerTipsDialog);
    std::erase_if(record.TriggerTipsData, [&](const auto& saved) { return saved.Id == tip.Id; });
    record.TriggerTipsData.push_back(tip);
    QuorSaveUtility::Save(SaveKeys::TriggerTipsDialog, record);
}

} // namespace Quor
