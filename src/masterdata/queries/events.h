/*
 * Declares the event lookups. A single row comes back even on a miss, so check `IsValid` before
 * use; the lists simply come back empty.
 */
#pragma once

#include "protocol/schema/fwd.h"

#include <vector>

namespace Quor::MasterUtility {

MasterData::EventManagement GetEventManagement(int id);
std::vector<MasterData::EventLoginBonus> GetEventLoginBonusList();
MasterData::EventLoginBonus GetEventLoginBonus(int id);
std::vector<MasterData::EventLoginBonusReward> GetEventLoginBonusRewardList(int groupId);
MasterData::EventQuest GetEventQuest(int id);
std::vector<MasterData::EventQuestLevel> GetEventQuestLevels();
std::vector<MasterData::ChapterBuff> GetChapterBuffs();

} // namespace Quor::MasterUtility
