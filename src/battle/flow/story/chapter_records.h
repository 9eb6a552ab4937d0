#pragma once

#include "persistence/stores/progress_stores.h"

#include <algorithm>

/// The player's record of a chapter as the stores last heard it, or null. A battle's own finish does not update them.
namespace Quor::ChapterRecords {

template <class Record>
Shared<Record> FindIn(const RecordList<Record>& records, std::int64_t chapterId) {
    const auto found =
        std::ranges::find(records, chapterId, [](const Shared<Record>& record) { return record->ChapterId; });
    return found == records.end() ? nullptr : *found;
}

inline Shared<Models::UserChapter> Find(std::int64_t chapterId) {
    return FindIn(GetDataStore<UserChaptersDataStore>()->List, chapterId);
}

inline Shared<Models::UserEventChapter> FindEvent(std::int64_t chapterId) {
    return FindIn(GetDataStore<UserEventListDataStore>()->GetUserEventChapterList(), chapterId);
}

} // namespace Quor::ChapterRecords
