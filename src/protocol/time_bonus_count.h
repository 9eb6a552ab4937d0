#pragma once

#include "base/numeric.h"
#include "protocol/local_app_const.h"
#include "protocol/master_const.h"
#include "protocol/schema/time_bonuses.h"

namespace Quor::TimeBonusCount {

constexpr int MinutesInHour = 60;

inline bool IsItem(const MasterData::TimeBonus& row) {
    return row.TargetType() == MasterConst::TimeBonusTargetType::Item;
}

/// The chapters that a player has won in each mode, without the tutorial's. In the functions below, `constant` looks up
/// a game constant by its key.
struct ChaptersWon {
    int Normal = 0;
    int Hard = 0;
};

/// What they add to the time for which the bonus piles up.
template <class Constant>
int AddedMinutes(const ChaptersWon& won, Constant constant) {
    return constant("time_bonus_term_limit_up_normal") * won.Normal +
           constant("time_bonus_term_limit_up_hard") * won.Hard;
}

template <class Constant>
int LimitMinutes(const ChaptersWon& won, Constant constant) {
    return constant("time_bonus_term_limit") * MinutesInHour + AddedMinutes(won, constant);
}

/// What they add to the bonus, as a fraction.
template <class Constant>
float ChapterRate(const ChaptersWon& won, Constant constant) {
    return (constant("time_bonus_normal_quest_clear_bonus_ratio") * static_cast<float>(won.Normal) +
            constant("time_bonus_hard_quest_clear_bonus_ratio") * static_cast<float>(won.Hard)) /
           LocalAppConst::HundredRate;
}

/// What the player's level adds to it, by the item's growth at that level.
template <class Constant>
float LevelRate(int growth, Constant constant) {
    return static_cast<float>(growth) / LocalAppConst::ThousandthRate * constant("time_bonus_player_level_bonus_ratio");
}

/// The items or packs that a row earns in so many minutes. `rate` is the bonus as a fraction, and leaves packs alone.
inline int Earned(const MasterData::TimeBonus& row, int minutes, float rate) {
    constexpr float MinutesInDay = 24 * MinutesInHour;
    if (!IsItem(row)) {
        return row.ItemQuantity() >= 1 ? minutes / (row.ItemQuantity() * MinutesInHour) : 1;
    }
    const int base = FloorToInt(static_cast<float>(std::int64_t{row.ItemQuantity()} * minutes) / MinutesInDay);
    return base + CeilToInt(rate * static_cast<float>(base));
}

} // namespace Quor::TimeBonusCount
