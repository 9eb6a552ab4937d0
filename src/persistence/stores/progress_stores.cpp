/*
 * Puts what the server sends about chapters, stages, comics and events into the stores, mostly as
 * copies, so later changes to the caller's list do not reach them. A list that is replaced this
 * way is emptied for whoever still holds it.
 */
#include "persistence/stores/progress_stores.h"

#include "persistence/stores/record_lists.h"
#include "protocol/local_app_const.h"

namespace Quor {

void CurrentChapterDataStore::Set(Shared<Models::UserChapter> chapter) {
    Data = Required(chapter);
}

void UserChaptersDataStore::Set(const RecordList<Models::UserChapter>& chapters) {
    RecordLists::Replace(List, Required(chapters));
}

// Null leaves the plan of the former battle in place, whereas an empty list clears it.
void StageWavesDataStore::Set(const RecordList<Models::StageWave>& waves) {
    if (waves) {
        RecordLists::Replace(List, waves);
    }
}

Shared<Models::StageWave> StageWavesDataStore::GetStageWave(int stageNumber) const {
    return List.Find([&](const auto& wave) { return wave->StageNumber == stageNumber; });
}

// A stage without a wave counts as off.
bool StageWavesDataStore::IsOnNpcFlag(int stageNumber) const {
    const auto wave = GetStageWave(stageNumber);
    return wave && wave->NpcFlag == LocalAppConst::On;
}

void StageDropItemsDataStore::Set(const RecordList<Models::StageDropItem>& drops) {
    if (drops) {
        RecordLists::Replace(List, drops);
    }
}

// Holds the caller's list itself, so a comic that the other overload puts in shows up there too.
void ComicDataStore::Set(RecordList<Models::UserComic> comics) {
    RecordLists::Adopt(ComicList, Required(comics));
}

// A comic with a known `ComicId` is replaced where it stands; a new one goes to the end.
void ComicDataStore::Set(const Shared<Models::UserComic>& comic) {
    RecordLists::Upsert(ComicList, Required(comic), &Models::UserComic::ComicId);
}

void EventListDataStore::Set(const RecordList<Models::EventQuest>& quests) {
    RecordLists::Replace(_eventList, Required(quests));
}

void UserEventListDataStore::Set(const RecordList<Models::UserEventQuest>& quests) {
    RecordLists::Replace(_userEventList, Required(quests));
}

void UserEventListDataStore::Set(const RecordList<Models::UserEventChapter>& chapters) {
    RecordLists::Replace(_userEventChapterList, Required(chapters));
}

} // namespace Quor
