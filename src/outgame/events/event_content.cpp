/*
 * Joins one event quest's server data, master data and stored player progress into one record, and
 * answers questions about its levels and chapters. Both Of overloads end in WithProgress, which
 * gathers the progress and the level rows by quest id. StoreList and StoreRecovery work the other
 * way: they write replies to the stores, from which a later Of call reads the progress.
 */
#include "outgame/events/event_content.h"

#include "masterdata/queries/events.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "network/store_writers.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "rules/text/text_manager.h"

#include <algorithm>

namespace Quor {

using MasterData::EventQuestLevel;

namespace {

Shared<EventContent> WithProgress(EventContent content, int questId) {
    const auto progress = GetDataStore<UserEventListDataStore>();
    const auto isOfQuest = [questId](const auto& record) { return record->EventQuestId == questId; };
    content.UserEventQuest = progress->GetUserEventList().Find(isOfQuest);
    content.UserEventChapter = progress->GetUserEventChapterList().Where(isOfQuest).View();
    content.EventQuestLevelList =
        MasterUtility::GetTable<MasterData::EventQuestLevels>().Where(&EventQuestLevel::EventQuestId, questId);
    return Share(std::move(content));
}

} // namespace

Shared<EventContent> EventContent::Of(Shared<Models::EventQuest> quest, int level) {
    const int id = quest->Id;
    return WithProgress({.EventQuest = quest, .EventQuestMaster = MasterUtility::GetEventQuest(id), .Level = level},
                        id);
}

Shared<EventContent> EventContent::Of(const MasterData::EventQuest& quest, int level) {
    // EventQuest stays null here, so Challenges, PaymentItemQuantity and HasStarted must not be
    // called on the result.
    return WithProgress({.EventQuestMaster = quest, .Level = level}, quest.Id());
}

void EventContent::StoreList(const Models::GetEventListResponse& reply) {
    StoreWriters::UpdateEventList(reply.EventQuests);
    StoreWriters::UpdateUserEventList(reply.UserEventQuests);
    StoreWriters::UpdateUserEventChapterList(reply.UserEventChapters);
}

void EventContent::StoreRecovery(const Models::RecoverEventChallengeCountResponse& reply) {
    const auto user = GetDataStore<UserDataStore>();
    // Read before UpdateUser writes the reply's user and put back after it: if 30 points are shown
    // and the reply brings 35, 30 stays.
    const int shownActionPoints = user->ActionPoint.Value();
    StoreWriters::UpdateUser(reply.User);
    user->SetActionPoint(shownActionPoints);
    StoreWriters::UpdateUserItem(reply.UserItem);
    StoreWriters::UpdateUserEventList(reply.UserEventQuest);
}

bool EventContent::HasStarted() const {
    // A quest without a start time counts as started, and so does one whose start is this very
    // moment.
    return !EventQuest->StartAt || !ServerClock().IsBefore(*EventQuest->StartAt);
}

bool EventContent::IsSecret() const {
    return EventQuestMaster.BannerViewSelect() == LocalAppConst::EventBannerViewType::Hidden;
}

Shared<Models::UserEventChapter> EventContent::ChapterRecord(int chapterId) const {
    const auto found =
        std::ranges::find(UserEventChapter, chapterId, [](const auto& record) { return record->ChapterId; });
    return found != UserEventChapter.end() ? *found : nullptr;
}

int EventContent::LatestLevel() const {
    if (IsLocked()) {
        return 1;
    }
    // The last record is taken for the newest chapter, so the result depends on the order in the
    // store. The locked test above keeps back() off an empty list.
    const auto row =
        std::ranges::find(EventQuestLevelList, UserEventChapter.back()->ChapterId, &EventQuestLevel::ChapterId);
    return row != EventQuestLevelList.end() ? row->Level() : 1;
}

std::string EventContent::LevelText(int level) const {
    if (!IsSecret()) {
        return TextManager::Format("event_quest_level_select_textformat", level);
    }
    // A secret quest has two fixed texts in place of a number: one for level 1, the other for 2
    // and above.
    return TextManager::Get(level > 1 ? "event_quest_difficult_ex_level_select_text"
                                      : "event_quest_ex_level_select_text");
}

EventQuestLevel EventContent::LevelRow() const {
    const auto row = std::ranges::find(EventQuestLevelList, Level, &EventQuestLevel::Level);
    // Level 0, or a level without a row, gives the empty row, and Chapter then looks up that row's
    // chapter id.
    return row != EventQuestLevelList.end() ? *row : EventQuestLevel();
}

MasterData::Chapter EventContent::Chapter() const {
    return MasterUtility::GetChapter(LevelRow().ChapterId());
}

} // namespace Quor
