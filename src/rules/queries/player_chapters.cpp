/*
 * Tells from the player's records whether a chapter is won, locked or affordable. IsLock wants
 * every prerequisite won in the story records. CheckLock and CheckEventIdLock ask about one other
 * chapter only, and differ in the records they search.
 */
#include "rules/queries/player_chapters.h"

#include "base/format.h"
#include "base/text.h"
#include "framework/extensions/string_extensions.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/chapters.h"
#include "rules/campaign_utility.h"

#include <algorithm>

namespace Quor::ChapterExtensions {
namespace {

using MasterData::Chapter;

/// Empty for a chapter that is open from the start. A piece that is not a number names no chapter that can be won.
std::vector<std::int64_t> Prerequisites(const Chapter& chapter) {
    const std::string list = chapter.UnlockChapterId();
    // An empty column and "0" both mean no prerequisites, while "3;5" names two chapters.
    if (list.empty() || list == "0") {
        return {};
    }
    return QuorStringExtensions::ParseLongToList(Split(list, ';'));
}

template <class Record>
bool IsWon(const RecordList<Record>& records, std::int64_t chapterId) {
    const Shared<Record> record =
        records.Find([&](const Shared<Record>& each) { return each->ChapterId == chapterId; });
    // A record alone is not enough: a chapter that was played but never won has no wins in it.
    return record && record->WinCount > 0;
}

template <class Record>
bool IsLockedBy(const Chapter& chapter, std::int64_t otherId, const RecordList<Record>& records) {
    const std::vector<std::int64_t> ids = Prerequisites(chapter);
    // With prerequisites "3;5", a won chapter 3 unlocks this one even if 5 is not won, while
    // chapter 7 leaves it locked whether won or not.
    return !ids.empty() && (std::ranges::count(ids, otherId) == 0 || !IsWon(records, otherId));
}

RecordList<Models::UserChapter> StoryRecords() {
    return GetDataStore<UserChaptersDataStore>()->List;
}

} // namespace

std::string GetRequireApText(const Chapter& chapter) {
    // The price after any stamina campaign, used for both the comparison and the text so that the
    // colour fits the number.
    const int price = CampaignUtility::GetCalcStaminaValue(chapter, chapter.RequireAp());
    const bool canPay = GetDataStore<UserDataStore>()->ActionPoint.Value() >= price;
    return Format(canPay ? "x{0}" : "<color=red>x{0}</color>", price);
}

bool IsClear(const Chapter& chapter) {
    return IsWon(StoryRecords(), chapter.Id());
}

bool IsLock(const Chapter& chapter) {
    // With no prerequisites there is nothing to fail the test, so the chapter is open.
    return std::ranges::any_of(Prerequisites(chapter), [](std::int64_t id) { return !IsWon(StoryRecords(), id); });
}

bool CheckLock(const Chapter& chapter, std::int64_t otherId) {
    return IsLockedBy(chapter, otherId, StoryRecords());
}

bool CheckEventIdLock(const Chapter& chapter, std::int64_t otherId) {
    return IsLockedBy(chapter, otherId, GetDataStore<UserEventListDataStore>()->GetUserEventChapterList());
}

} // namespace Quor::ChapterExtensions
