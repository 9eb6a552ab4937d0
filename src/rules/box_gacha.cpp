#include "rules/box_gacha.h"

#include "masterdata/master_utility.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quests.h"

namespace Quor::BoxGacha {

using namespace MasterData;

Shared<Models::Gacha> Foremost() {
    Shared<Models::Gacha> foremost;
    for (const Shared<Models::Gacha>& gacha : GetDataStore<GachaResultDataStore>()->PlayGachaResponse()->Gachas) {
        const bool isBox = gacha->Category == LocalAppConst::GachaCategory::BoxEventGacha;
        if (isBox && (!foremost || gacha->SortPriority > foremost->SortPriority)) {
            foremost = gacha;
        }
    }
    return foremost;
}

EventQuest Quest() {
    constexpr int BoxEventType = static_cast<int>(LocalAppConst::EventType::BoxGachaEvent);
    const auto event = MasterUtility::GetTable<EventManagements>().First(&EventManagement::Type, BoxEventType);
    return event.IsValid() ? MasterUtility::GetTable<EventQuests>().First(&EventQuest::EventManagementId, event.Id())
                           : EventQuest();
}

} // namespace Quor::BoxGacha
