/*
 * Looks up the player's best result in a chapter, compares a new result with it and formats clear
 * times. Rank comes first: time and hit count are weighed against each other only between equal
 * ranks. MergedInto settles each field by its own test, so the merged record can join the time of
 * one battle to the hit count of another.
 */
#include "rules/clear_record.h"

#include "persistence/stores/progress_stores.h"
#include "protocol/local_app_const.h"
#include "rules/text/text_manager.h"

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

std::string FormatClearTime(std::int64_t milliseconds) {
    using namespace LocalAppConst;
    const std::int64_t total = milliseconds / LocalAppConst::ThousandthRate;
    // Minutes equal to the limit still fit and keep their real seconds. One minute more, and both
    // fields show the limit.
    const bool fits = total / ConversionTime <= LimitClearTime;
    const std::int64_t minutes = fits ? total / ConversionTime : LimitClearTime;
    const std::int64_t seconds = fits ? total % ConversionTime : LimitClearTime;
    return TextManager::Format("clear_rank_common_time_format", ToText(minutes, ClearTimeLen),
                               ToText(seconds, ClearTimeLen));
}

std::optional<ClearRecord> ClearRecord::BestOf(int chapterId) {
    const auto inEvent = FindRecord(GetDataStore<UserEventListDataStore>()->GetUserEventChapterList(), chapterId);
    // An event record wins. The story list is searched only when there is none.
    return inEvent ? inEvent : FindRecord(GetDataStore<UserChaptersDataStore>()->List, chapterId);
}

bool ClearRecord::IsNewRank(const ClearRecord& best) const {
    // Against a best of NoRank everything is new, even a result that has no rank itself.
    return best.Rank == ClearRank::NoRank || best.Rank < Rank;
}

bool ClearRecord::IsNewTime(const ClearRecord& best) const {
    const bool isMeasured = Milliseconds < LocalAppConst::ResumeTime;
    // A best time of 0 stands for no time yet. Without that check no result could ever beat it.
    const bool isFaster = best.Milliseconds == 0 || Milliseconds < best.Milliseconds;
    return IsNewRank(best) || (Rank == best.Rank && isMeasured && isFaster);
}

bool ClearRecord::IsNewHitCount(const ClearRecord& best) const {
    return IsNewRank(best) || (Rank == best.Rank && HitCount < best.HitCount);
}

// At equal ranks, 90 seconds with 3 hits against a best of 100 seconds with 1 hit gives 90 seconds
// and 1 hit.
ClearRecord ClearRecord::MergedInto(const ClearRecord& best) const {
    return {
        .Rank = std::max(Rank, best.Rank),
        .Milliseconds = IsNewTime(best) ? Milliseconds : best.Milliseconds,
        .HitCount = IsNewHitCount(best) ? HitCount : best.HitCount,
    };
}

} // namespace Quor
