#pragma once

#include "base/numeric.h"
#include "protocol/schema/time_bonuses.h"

namespace Quor::TimeBonusCount {

constexpr int MinutesInHour = 60;

inline bool IsItem(const MasterData::TimeBonus& row) {
    return row.TargetType() == 0;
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
