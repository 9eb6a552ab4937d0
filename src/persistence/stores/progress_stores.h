#pragma once

#include "persistence/stores/data_store.h"
#include "protocol/models/battle.h"
#include "protocol/models/comic.h"
#include "protocol/models/event.h"
#include "protocol/models/quest.h"

namespace Quor {

/// The chapter that the player has got to in one mode.
class CurrentChapterDataStore : public DataStoreBase {
public:
    void Set(Shared<Models::UserChapter> chapter);

    Shared<Models::UserChapter> Data;
};

/// The current chapter of the normal mode.
class UserChapterDataStore final : public CurrentChapterDataStore {};

/// The current chapter of the hard mode; null while that mode is locked.
class UserHardChapterDataStore final : public CurrentChapterDataStore {};

/// The player's record of every chapter that has opened.
class UserChaptersDataStore final : public DataStoreBase {
public:
    void Set(const RecordList<Models::UserChapter>& chapters);

    RecordList<Models::UserChapter> List = EmptyList;
};

/// The server's plan for each stage of the latest battle.
class StageWavesDataStore final : public DataStoreBase {
public:
    void Set(const RecordList<Models::StageWave>& waves);
    Shared<Models::StageWave> GetStageWave(int stageNumber) const;
    bool IsOnNpcFlag(int stageNumber) const;

    RecordList<Models::StageWave> List = EmptyList;
};

/// What the enemies of the latest battle drop.
class StageDropItemsDataStore final : public DataStoreBase {
public:
    void Set(const RecordList<Models::StageDropItem>& drops);

    RecordList<Models::StageDropItem> List = EmptyList;
};

/// The comics that the player owns, and which of them were read.
class ComicDataStore final : public DataStoreBase {
public:
    void Set(RecordList<Models::UserComic> comics);
    void Set(const Shared<Models::UserComic>& comic);

    RecordList<Models::UserComic> ComicList = EmptyList;
};

/// The event quests on offer.
class EventListDataStore final : public DataStoreBase {
public:
    void Set(const RecordList<Models::EventQuest>& quests);
    RecordList<Models::EventQuest> GetEventList() const { return _eventList; }

private:
    RecordList<Models::EventQuest> _eventList = EmptyList;
};

/// The player's progress in event quests and their chapters.
class UserEventListDataStore final : public DataStoreBase {
public:
    void Set(const RecordList<Models::UserEventQuest>& quests);
    void Set(const RecordList<Models::UserEventChapter>& chapters);
    RecordList<Models::UserEventQuest> GetUserEventList() const { return _userEventList; }
    RecordList<Models::UserEventChapter> GetUserEventChapterList() const { return _userEventChapterList; }

private:
    RecordList<Models::UserEventQuest> _userEventList = EmptyList;
    RecordList<Models::UserEventChapter> _userEventChapterList = EmptyList;
};

} // namespace Quor
