#pragma once

#include "protocol/schema/fwd.h"
#include "server/rules/player/player.h"

// Which chapters are open to a player, what entering one costs, and the records of how they went.
namespace Quor::LocalServer {

/// Gives each unlocked chapter its record, which the client needs before the first play.
void OpenChapters(Player& player);

/// The furthest open chapter of a mode; null while the mode is locked.
Shared<Models::UserChapter> CurrentChapter(const Player& player, LocalAppConst::ChapterMode mode);

/// The event to whose quests the chapter belongs, or 0.
int EventOf(const GameData& data, int chapterId);

bool IsCleared(const Player& player, int chapterId);
bool WasTried(const Player& player, int chapterId);
/// The ids of the cleared chapters of a mode, without the tutorial's.
std::vector<int> ClearedChapters(const Player& player, LocalAppConst::ChapterMode mode);

/// Takes the action points and, for an event chapter, a challenge. Refuses a chapter that is locked or over.
void EnterChapter(Player& player, const MasterData::Chapter& chapter);

void RecordDefeat(Player& player, int chapterId, int stagesCleared);
/// Also opens what the win unlocks. Returns whether it was the first.
bool RecordWin(Player& player, int chapterId, int stagesCleared, const Models::BattleLog& log, int clearRank);

/// The player's record of an event quest, with the counts of an earlier day reset.
Shared<Models::UserEventQuest> EventQuestRecord(Player& player, const MasterData::EventQuest& quest);

} // namespace Quor::LocalServer
