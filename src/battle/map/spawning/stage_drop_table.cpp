/*
 * Plans the drops of a whole stage at random, then deals them out wave by wave. Reset ties each
 * drop to a pair of wave and character, and Deal looks up the pairs of one wave and spreads their
 * drops over the enemies really placed. Reset must come first, since Deal only reads the plan and
 * gives empty lists without one.
 */
#include "battle/map/spawning/stage_drop_table.h"

#include "engine/loop/random.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/stages.h"
#include "protocol/schema/waves.h"

namespace Quor {
namespace {

using DropLists = std::vector<std::vector<StageDropTable::Drop>>;

template <class T>
T TakeAtRandom(std::vector<T>& pool) {
    // The pool must not be empty; callers check or refill it first.
    const auto drawn = pool.begin() + Random::Range(0, static_cast<int>(pool.size()));
    const T taken = *drawn;
    pool.erase(drawn);
    return taken;
}

/// The first enemy gets the remainder.
void ShareEvenly(StageDropTable::Drop gold, DropLists& lists) {
    const int enemyCount = static_cast<int>(lists.size());
    // 10 gold among 3 enemies gives 4, 3 and 3. Deal gets here only with at least one candidate,
    // so the division is never by 0.
    int remainder = gold.ItemCount % enemyCount;
    for (auto& list : lists) {
        list.push_back({gold.ItemId, gold.ItemCount / enemyCount + std::exchange(remainder, 0)});
    }
}

std::vector<int> IndexesOf(int characterId, const std::vector<int>& characterIds) {
    std::vector<int> indexes;
    for (int index = 0; index < std::ssize(characterIds); ++index) {
        if (characterIds[index] == characterId) {
            indexes.push_back(index);
        }
    }
    return indexes;
}

} // namespace

void StageDropTable::Reset(const std::vector<int>& waveIds, const std::vector<Drop>& drops) {
    _drops.clear();
    std::vector<Slot> freeSlots;
    for (const int waveId : waveIds) {
        for (const int characterId : MasterUtility::GetWave(waveId).CharacterIdList()) {
            if (characterId != 0) {
                // Two enemies of one character in a wave give two equal slots, whose drops end up
                // under one key.
                freeSlots.push_back({waveId, characterId});
            }
        }
    }
    if (freeSlots.empty()) {
        return;
    }
    for (const Drop& drop : drops) {
        if (freeSlots.empty()) {
            // Some slot was taken before they ran out, so the plan has an entry to draw from.
            const auto drawn = _drops.begin() + Random::Range(0, static_cast<int>(_drops.size()));
            drawn->second.push_back(drop);
        } else {
            _drops[TakeAtRandom(freeSlots)].push_back(drop);
        }
    }
}

DropLists StageDropTable::Deal(int waveId, const std::vector<int>& characterIds) const {
    const int goldItemId = MasterUtility::GetConstInt("gold_item_id");
    DropLists lists(characterIds.size());
    for (const auto& [slot, drops] : _drops) {
        const std::vector<int> candidates = IndexesOf(slot.CharacterId, characterIds);
        if (slot.WaveId != waveId || candidates.empty()) {
            continue;
        }
        std::vector<int> emptyHanded;
        for (const Drop& drop : drops) {
            if (drop.ItemId == goldItemId) {
                ShareEvenly(drop, lists);
                continue;
            }
            // Refilled only when each candidate has had a turn: 3 drops for 2 candidates give one
            // of them 2 and the other 1. Gold does not use up a turn.
            if (emptyHanded.empty()) {
                emptyHanded = candidates;
            }
            lists[TakeAtRandom(emptyHanded)].push_back(drop);
        }
    }
    return lists;
}

} // namespace Quor
