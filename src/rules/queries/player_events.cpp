#include "masterdata/master_utility.h"

#include "base/text.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quests.h"

#include <algorithm>

namespace Quor::MasterUtility {

using namespace MasterData;

namespace {

Shared<Models::Gacha> ForemostBoxGacha() {
    Shared<Models::Gacha> foremost;
    for (const Shared<Models::Gacha>& gacha : GetDataStore<GachaResultDataStore>()->PlayGachaResponse()->Gachas) {
        const bool isBox = gacha->Category == LocalAppConst::GachaCategory::BoxEventGacha;
        if (isBox && (!foremost || gacha->SortPriority > foremost->SortPriority)) {
            foremost = gacha;
        }
    }
    return foremost;
}

} // namespace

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
    return std::ranges::count(Split(countries, ','), GetDataStore<UserDataStore>()->Country.Value()) > 0;
}

bool ShowBoxEvent() {
    const Shared<Models::Gacha> gacha = ForemostBoxGacha();
    if (!gacha || !gacha->EndAt) {
        return false;
    }
    constexpr int BoxEventType = static_cast<int>(LocalAppConst::EventType::BoxGachaEvent);
    const EventManagement event = GetTable<EventManagements>().First(&EventManagement::Type, BoxEventType);
    if (!event.IsValid() || !GetTable<EventQuests>().First(&EventQuest::EventManagementId, event.Id()).IsValid()) {
        return false;
    }
    return ServerClock().IsBefore(*gacha->EndAt) && !IsCheckLimitTimeAndCountry(0, 0, event.Id());
}

} // namespace Quor::MasterUtility
