#pragma once

#include "protocol/event_challenges.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/event_quest_levels.h"
#include "protocol/schema/event_quests.h"

namespace Quor {

/// One event quest with the player's progress in it, as the stores held them when it was made.
struct EventContent {
    static Shared<EventContent> Of(Shared<Server::Models::EventQuest> quest, int level = 0);
    /// For a quest that the server does not list.
    static Shared<EventContent> Of(const MasterData::EventQuest& quest, int level);

    /// These two put a reply into the stores. A recovery never changes the action points that are shown.
    static void StoreList(const Server::Models::GetEventListResponse& reply);
    static void StoreRecovery(const Server::Models::RecoverEventChallengeCountResponse& reply);

    /// These three need the server's quest.
    EventChallenges Challenges() const { return {*EventQuest, UserEventQuest}; }
    int PaymentItemQuantity() const { return Challenges().NextPrice(); }
    /// The server may list a quest for a start that is yet to come.
    bool HasStarted() const;

    /// The player has a record of every chapter that has opened.
    bool IsLocked() const { return UserEventChapter.empty(); }
    /// Whether it stays out of the list while it is locked.
    bool IsSecret() const;
    Shared<Server::Models::UserEventChapter> ChapterRecord(int chapterId) const;
    /// The level that opened last; 1 while the quest is locked.
    int LatestLevel() const;
    std::string LevelText(int level) const;

    /// Of the chosen level; the empty row when there is none.
    MasterData::EventQuestLevel LevelRow() const;
    MasterData::Chapter Chapter() const;

    /// Null when the server does not list it.
    Shared<Server::Models::EventQuest> EventQuest;
    MasterData::EventQuest EventQuestMaster;
    /// Null when the player has never entered it.
    Shared<Server::Models::UserEventQuest> UserEventQuest;
    std::vector<Shared<Server::Models::UserEventChapter>> UserEventChapter;
    std::vector<MasterData::EventQuestLevel> EventQuestLevelList;
    /// 0 until one is chosen.
    int Level = 0;
};

} // namespace Quor
