/*
 * Finds the box gacha to show and the quest of its event, each looked up afresh.
 */
#include "rules/box_gacha.h"

#include "masterdata/queries/tables.h"
#include "protocol/local_app_const.h"
#include "protocol/models/gacha.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quests.h"
#include "rules/gacha_offers.h"

namespace Quor::BoxGacha {

using namespace MasterData;

Shared<Models::Gacha> Foremost() {
    return GachaOffers::GetGachaData(LocalAppConst::GachaCategory::BoxEventGacha);
}

EventQuest Quest() {
    // The type alone selects the event, so with several such events the first in the table wins.
    // The quest is likewise the first one that carries the event's id.
    const auto event = MasterUtility::GetTable<EventManagements>().First(&EventManagement::Type,
                                                                         LocalAppConst::EventType::BoxGachaEvent);
    return event.IsValid() ? MasterUtility::GetTable<EventQuests>().First(&EventQuest::EventManagementId, event.Id())
                           : EventQuest();
}

} // namespace Quor::BoxGacha
