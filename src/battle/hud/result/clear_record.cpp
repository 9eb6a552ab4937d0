/*
 * Looks up the best stored result of a chapter and decides which parts of a new result beat it.
 * Rank comes first: a better rank makes the time and hit count new as well, and those two are
 * compared on their own only between equal ranks.
 */
#include "battle/hud/result/clear_record.h"

#include "persistence/local_app_const.h"
#include "persistence/stores/progress_stores.h"

#include <algorithm>

namespace Quor {

namespace {

template <class Chapter>
std::optional<ClearRecord> FindRecord(const RecordList<Chapter>& chapters, int chapterId) {
    for (const Shared<Chapter>& chapter : chapters) {
        if (chapter->ChapterId == chapterId) {
            return ClearRecord{chapter->BestRank, chapter->BestTime, chapter->BestEnemyHitCount};
        }
    }
    return std::nullopt;
}

} // namespace

std::optional<ClearRecord> ClearRecord::BestOf(int chapterId) {
    const auto inEvent = FindRecord(GetDataStore<UserEventListDataStore>()->GetUserEventChapterList(), chapterId);
    // An event chapter's record takes precedence, and the ordinary list is searched only when
    // there is none.
    return inEvent ? inEvent : FindRecord(GetDataStore<UserChaptersDataStore>()->List, chapterId);
}

bool ClearRecord::IsNewRank(const ClearRecord& best) const {
    return best.Rank == ClearRank::NoRank || best.Rank < Rank;
}

bool ClearRecord::IsNewTime(const ClearRecord& best) const {
    const bool isMeasured = Milliseconds < LocalAppConst::ResumeTime;
    // A stored time of 0 means that none has been kept, so it loses to a measured one.
    const bool isFaster = best.Milliseconds == 0 || Milliseconds < best.Milliseconds;
    return IsNewRank(best) || (Rank == best.Rank && isMeasured && isFaster);
}

bool ClearRecord::IsNewHitCount(const ClearRecord& best) const {
    return IsNewRank(best) || (Rank == best.Rank && HitCount < best.HitCount);
}

// A better rank brings its own figures even when they are worse: rank 3 with 12 hits over rank 2
// with 5 hits keeps the 12.
ClearRecord ClearRecord::MergedInto(const ClearRecord& best) const {
    return {
        .Rank = std::max(Rank, best.Rank),
        .Milliseconds = IsNewTime(best) ? Milliseconds : best.Milliseconds,
        .HitCount = IsNewHitCount(best) ? HitCount : best.HitCount,
    };
}

} // namespace Quor
