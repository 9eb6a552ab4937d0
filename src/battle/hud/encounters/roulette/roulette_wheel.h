#pragma once

#include "protocol/schema/roulettes.h"

#include <functional>
#include <vector>

namespace Quor {

class LotteryRandom;

/// What the slots of one wheel show, and where it will halt.
struct RouletteWheel {
    using Rows = std::vector<MasterData::Roulette>;
    using RowTest = std::function<bool(const MasterData::Roulette&)>;

    /// Deals `rows`, which must not be empty, over the slots. Repeats take the place of rows that are of no use.
    static RouletteWheel Arrange(const Rows& rows, int prizeId, int slotCount, const RowTest& isOfUse,
                                 LotteryRandom& lottery);

    const MasterData::Roulette& Hit() const { return Slots.at(HitIndex); }

    Rows Slots;
    int HitIndex = 0;
    /// False when the server's prize was of no use, so that another row had to win.
    bool IsServersHit = true;
};

} // namespace Quor
