/*
 * Tests terms and target countries, and filters events, chapter buffs and shop packs by them.
 * `IsCheckLimitTimeAndCountry` joins both tests for the present moment, while the event lists run
 * the same pair for a time that the caller may choose. Wherever a row names an event, the event's
 * term replaces the row's own dates. The country is read from the user store on each test.
 */
#include "rules/queries/terms.h"

#include "base/text.h"
#include "masterdata/queries/events.h"
#include "masterdata/queries/tables.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/chapter_buffs.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quests.h"
#include "protocol/schema/shop_packs.h"
#include "rules/box_gacha.h"

#include <algorithm>

namespace Quor::MasterUtility {

using namespace MasterData;

bool IsLimitTimeClear(std::int64_t startAt, std::int64_t endAt) {
    return IsLimitTimeClear(startAt, endAt, DateTime());
}

bool IsLimitTimeClear(std::int64_t startAt, std::int64_t endAt, DateTime now) {
    if (startAt == 0 && endAt == 0) {
        return true;
    }
    if (now == DateTime()) {
        return ServerClock().IsInTerm(startAt, endAt);
    }
    // `now` has to be local time, like the converted ends. A moment equal to either end is
    // outside: with a term from 100 to 200, both 100 and 200 are closed.
    return DataEndTime(startAt) < now && now < DataEndTime(endAt);
}

bool IsLeftPastTime(std::int64_t time1, std::int64_t time2) {
    // Equal times give false.
    return time1 < time2;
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
    // An event that lists no countries is meant for all of them, but an unknown id is still
    // refused.
    if (countries.empty()) {
        return event.IsValid();
    }
    return std::ranges::count(Split(countries, ','), GetDataStore<UserDataStore>()->Country.Value()) > 0;
}

bool IsHoldEvent(int eventManagementId, std::int64_t startAt, std::int64_t endAt, DateTime dateTime) {
    if (eventManagementId == 0) {
        return IsLimitTimeClear(startAt, endAt, dateTime);
    }
    const EventManagement event = GetEventManagement(eventManagementId);
    // The given dates play no part here. An event whose own term is (0, 0) is held at all times.
    return event.IsValid() && IsLimitTimeClear(event.StartAt(), event.EndAt(), dateTime);
}

bool IsCheckLimitTimeAndCountry(std::int64_t startAt, std::int64_t endAt, int eventManagementId) {
    return IsTargetCountry(eventManagementId) && IsHoldEvent(eventManagementId, startAt, endAt, DateTime());
}

std::vector<EventManagement> GetCheckLimitTimeAndCountryEventList() {
    return GetCheckLimitTimeAndCountryEventList(DateTime());
}

std::vector<EventManagement> GetCheckLimitTimeAndCountryEventList(DateTime dateTime) {
    return GetTable<EventManagements>().Where([&](const EventManagement& event) {
        // The zeros only fill the parameters; a row with a nonzero id is judged by its own term.
        return IsTargetCountry(event.Id()) && IsHoldEvent(event.Id(), 0, 0, dateTime);
    });
}

std::vector<ChapterBuff> GetChapterBuffList(int veyraId, DateTime dateTime) {
    std::vector<ChapterBuff> granted;
    for (const EventManagement& event : GetCheckLimitTimeAndCountryEventList(dateTime)) {
        for (const ChapterBuff& buff : GetTable<ChapterBuffs>().Where(&ChapterBuff::EventManagementId, event.Id())) {
            // The ids are compared as numbers, so agent 1 does not match a listed 12. A buff that
            // names the agent twice is still added once. The result is grouped by event, in the
            // order of the event list.
            if (std::ranges::count(GetDelimitedIntList(buff.VeyraIds()), veyraId) > 0) {
                granted.push_back(buff);
            }
        }
    }
    return granted;
}

std::vector<ShopPack> GetShopPackList(int shopId) {
    return GetTable<ShopPacks>().Where([&](const ShopPack& pack) {
        return pack.ShopId() == shopId &&
               IsCheckLimitTimeAndCountry(pack.StartAt(), pack.EndAt(), pack.EventManagementId());
    });
}

bool ShowBoxEvent() {
    const Shared<Models::Gacha> gacha = BoxGacha::Foremost();
    const EventQuest quest = gacha && gacha->EndAt ? BoxGacha::Quest() : EventQuest();
    // With an event from 50 to 100 and a gacha that ends at 200, this is true at 150. It is also
    // true when the event is not meant for the player's country. A quest with event id 0 gives
    // false, since (0, 0) without an event is always on offer.
    return quest.IsValid() && ServerClock().IsBefore(*gacha->EndAt) &&
           !IsCheckLimitTimeAndCountry(0, 0, quest.EventManagementId());
}

} // namespace Quor::MasterUtility
