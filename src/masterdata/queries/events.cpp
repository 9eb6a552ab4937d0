#include "masterdata/master_utility.h"

#include "base/date_time.h"
#include "protocol/schema/chapter_buffs.h"
#include "protocol/schema/event_login_bonus_rewards.h"
#include "protocol/schema/event_login_bonuses.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quest_levels.h"
#include "protocol/schema/event_quests.h"
#include "protocol/schema/shop_packs.h"

#include <algorithm>

namespace Quor::MasterUtility {

using namespace MasterData;

bool IsLimitTimeClear(std::int64_t startAt, std::int64_t endAt) {
    return IsLimitTimeClear(startAt, endAt, DateTime());
}

bool IsLeftPastTime(std::int64_t time1, std::int64_t time2) {
    return time1 < time2;
}

bool IsHoldEvent(int eventManagementId, std::int64_t startAt, std::int64_t endAt, DateTime dateTime) {
    if (eventManagementId == 0) {
        return IsLimitTimeClear(startAt, endAt, dateTime);
    }
    const EventManagement event = GetEventManagement(eventManagementId);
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
        return IsTargetCountry(event.Id()) && IsHoldEvent(event.Id(), 0, 0, dateTime);
    });
}

EventManagement GetEventManagement(int id) {
    return GetTable<EventManagements>().Find(id);
}

std::vector<EventLoginBonus> GetEventLoginBonusList() {
    return GetTable<EventLoginBonuses>().ToList();
}

EventLoginBonus GetEventLoginBonus(int id) {
    return GetTable<EventLoginBonuses>().Find(id);
}

std::vector<EventLoginBonusReward> GetEventLoginBonusRewardList(int groupId) {
    return GetTable<EventLoginBonusRewards>().Where(&EventLoginBonusReward::GroupId, groupId);
}

EventQuest GetEventQuest(int id) {
    return GetTable<EventQuests>().Find(id);
}

std::vector<EventQuestLevel> GetEventQuestLevels() {
    return GetTable<EventQuestLevels>().ToList();
}

std::vector<ShopPack> GetShopPackList(int shopId) {
    return GetTable<ShopPacks>().Where([&](const ShopPack& pack) {
        return pack.ShopId() == shopId &&
               IsCheckLimitTimeAndCountry(pack.StartAt(), pack.EndAt(), pack.EventManagementId());
    });
}

std::vector<ChapterBuff> GetChapterBuffs() {
    return GetTable<ChapterBuffs>().ToList();
}

std::vector<ChapterBuff> GetChapterBuffList(int veyraId, DateTime dateTime) {
    std::vector<ChapterBuff> granted;
    for (const EventManagement& event : GetCheckLimitTimeAndCountryEventList(dateTime)) {
        for (const ChapterBuff& buff : GetTable<ChapterBuffs>().Where(&ChapterBuff::EventManagementId, event.Id())) {
            if (std::ranges::count(GetDelimitedIntList(buff.VeyraIds()), veyraId) > 0) {
                granted.push_back(buff);
            }
        }
    }
    return granted;
}

} // namespace Quor::MasterUtility
