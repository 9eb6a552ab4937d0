/*
 * Looks up event rows in the loaded master tables: single rows by id, whole tables as lists, and
 * login bonus rewards by group. Nothing is kept between calls, so answers follow a reload of the
 * tables without any clearing.
 */
#include "masterdata/queries/events.h"

#include "masterdata/queries/tables.h"
#include "protocol/schema/chapter_buffs.h"
#include "protocol/schema/event_login_bonus_rewards.h"
#include "protocol/schema/event_login_bonuses.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quest_levels.h"
#include "protocol/schema/event_quests.h"

namespace Quor::MasterUtility {

using namespace MasterData;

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
    // The filter compares the group column, not the reward's own id; a group without rewards gives
    // an empty list.
    return GetTable<EventLoginBonusRewards>().Where(&EventLoginBonusReward::GroupId, groupId);
}

EventQuest GetEventQuest(int id) {
    return GetTable<EventQuests>().Find(id);
}

std::vector<EventQuestLevel> GetEventQuestLevels() {
    return GetTable<EventQuestLevels>().ToList();
}

std::vector<ChapterBuff> GetChapterBuffs() {
    return GetTable<ChapterBuffs>().ToList();
}

} // namespace Quor::MasterUtility
