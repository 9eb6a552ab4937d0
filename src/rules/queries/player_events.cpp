/*
 * Decides whether dated content is open to the player, by testing a term against the server clock
 * and a country list against the player's country. The box event test builds on both: it looks for
 * a gacha that is still running while the event behind its quest is no longer on offer.
 */
#include "masterdata/master_utility.h"

#include "base/text.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quests.h"
#include "rules/box_gacha.h"

#include <algorithm>

namespace Quor::MasterUtility {

using namespace MasterData;

bool IsLimitTimeClear(std::int64_t startAt, std::int64_t endAt, DateTime now) {
    if (startAt == 0 && endAt == 0) {
        return true;
    }
    if (now == DateTime()) {
        return ServerClock().IsInTerm(startAt, endAt);
    }
    return DataEndTime(startAt) < now && now < DataEndTime(endAt);
}

DateTime DataEndTime(std::int64_t time) {
    return ServerClock().ToLoaclDateTime(time);
}

bool IsTargetCountry(int eventManagementId) {
    if (eventManagementId == 0) {
        return true;
    }
    const EventManagement event = GetEventManagement(eventManagementId);
    const std::string countries = event.TargetCountries();
    if (countries.empty()) {
        return event.IsValid();
    }
    // Whole entries are compared, so a country counts only if it stands in the list as an item of
    // its own.
    return std::ranges::count(Split(countries, ','), GetDataStore<UserDataStore>()->Country.Value()) > 0;
}

bool ShowBoxEvent() {
    const Shared<Models::Gacha> gacha = BoxGacha::Foremost();
    const EventQuest quest = gacha && gacha->EndAt ? BoxGacha::Quest() : EventQuest();
    // The quest is valid only if the gacha and its end were there, so this first test guards the
    // dereference after it.
    return quest.IsValid() && ServerClock().IsBefore(*gacha->EndAt) &&
           !IsCheckLimitTimeAndCountry(0, 0, quest.EventManagementId());
}

} // namespace Quor::MasterUtility
