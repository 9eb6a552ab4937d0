/*
 * Builds a wheel in one pass. The rows are narrowed to those of use and the winner's id is settled
 * before slots are padded or shuffled, so neither step can change what wins. HitIndex is looked up
 * by that id only after the shuffle.
 */
#include "battle/hud/encounters/roulette/roulette_wheel.h"

#include "battle/flow/lottery_random.h"
#include "framework/extensions/collection_extensions.h"
#include "protocol/local_app_const.h"

#include <algorithm>

namespace Quor {

namespace {

using MasterData::Roulette;
using Rows = RouletteWheel::Rows;

Roulette DrawRow(const Rows& rows, LotteryRandom& lottery) {
    return rows.at(lottery.Range(0, static_cast<int>(rows.size())));
}

/// The server pays only the item that it chose, so any other prize is better than an item.
Roulette DrawSubstitute(const Rows& rows, LotteryRandom& lottery) {
    const Rows grantable = CollectionExtension::FindAll(
        rows, [](const Roulette& row) { return row.GiftType() != LocalAppConst::GiftType::Item; });
    // If the rows are items without exception, the draw falls back to all of them, because DrawRow
    // needs at least one row.
    return DrawRow(grantable.empty() ? rows : grantable, lottery);
}

} // namespace

RouletteWheel RouletteWheel::Arrange(const Rows& rows, int prizeId, int slotCount, const RowTest& isOfUse,
                                     LotteryRandom& lottery) {
    Rows pool = CollectionExtension::FindAll(rows, isOfUse);
    if (pool.empty()) {
        pool = {rows.at(0)};
    }

    RouletteWheel wheel{.Slots = pool};
    const auto prize = std::ranges::find(pool, prizeId, &Roulette::Id);
    wheel.IsServersHit = prize != pool.end();
    const int hitId = wheel.IsServersHit ? prizeId : DrawSubstitute(pool, lottery).Id();

    while (std::ssize(wheel.Slots) < slotCount) {
        wheel.Slots.push_back(DrawRow(pool, lottery));
    }
    wheel.Slots = ListExtension::Shuffle(wheel.Slots);
    wheel.HitIndex = static_cast<int>(std::ranges::find(wheel.Slots, hitId, &Roulette::Id) - wheel.Slots.begin());
    // With more rows than slots, the winner may lie past the cut. For 12 rows, 8 slots and a
    // HitIndex of 10, it is copied over a random slot before the resize drops the rest.
    if (wheel.HitIndex >= slotCount) {
        const int slot = Random::Range(0, slotCount);
        wheel.Slots.at(slot) = wheel.Hit();
        wheel.HitIndex = slot;
    }
    wheel.Slots.resize(slotCount);
    return wheel;
}

} // namespace Quor
