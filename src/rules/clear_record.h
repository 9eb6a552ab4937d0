#pragma once

#include "protocol/battle_outcome.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Quor {

namespace ClearRank {
/// The rank's place in a list of pictures from S down to D. Anything that is no rank is drawn as D.
constexpr int PictureIndex(int rank) {
    return RankS - (rank > RankD && rank <= RankS ? rank : RankD);
}
/// Of that picture: it is pale until a rank is earned.
constexpr float PictureOpacity(int rank) {
    return rank == NoRank ? 0.4F : 1;
}
} // namespace ClearRank

/// Minutes and seconds. A time that was not measured, or is too long for two digits, reads as all nines.
std::string FormatClearTime(std::int64_t milliseconds);

/// How well a chapter was cleared: in one battle, or at the player's best.
struct ClearRecord {
    int Rank = ClearRank::NoRank;
    /// 0 when there is none yet.
    std::int64_t Milliseconds = 0;
    int HitCount = 0;

    /// Empty for a chapter that the player has no record of.
    static std::optional<ClearRecord> BestOf(int chapterId);

    /// A better rank makes everything a new record, and a worse one nothing.
    bool IsNewRank(const ClearRecord& best) const;
    bool IsNewTime(const ClearRecord& best) const;
    bool IsNewHitCount(const ClearRecord& best) const;
    /// What the best record is once this battle counts.
    ClearRecord MergedInto(const ClearRecord& best) const;
};

} // namespace Quor
