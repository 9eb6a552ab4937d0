#pragma once

#include "base/ordered_map.h"

#include <vector>

namespace Quor {

/// Spreads the drops that the server planned for a stage over its enemies.
class StageDropTable {
public:
    struct Drop {
        int ItemId = 0;
        int ItemCount = 0;

        bool operator==(const Drop&) const = default;
    };

    /// Gives each drop to a slot of the stage's waves. No slot gets a second before all have one.
    void Reset(const std::vector<int>& waveIds, const std::vector<Drop>& drops);
    /// The drops of each enemy that a wave placed. Gold is shared among them all.
    std::vector<std::vector<Drop>> Deal(int waveId, const std::vector<int>& characterIds) const;

private:
    struct Slot {
        int WaveId = 0;
        int CharacterId = 0;

        bool operator==(const Slot&) const = default;
    };

    OrderedMap<Slot, std::vector<Drop>> _drops;
};

} // namespace Quor
