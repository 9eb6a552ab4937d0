#pragma once

#include <vector>

namespace Quor {

class Player;

/// The skills that a level-up offers, and those that pass on the reels before they stop.
struct SkillOffer {
    /// Battle, level and stage fix which skills come up; only their order is left to chance.
    static SkillOffer Draw(const Player& player, int level, int count);
    /// One skill of a group, for a field character, from the battle's lottery as it stands. 0 when none is of use.
    static int GetWeightRandomSkillId(const Player& player, int groupId);

    std::vector<int> Selectable;
    std::vector<int> Reel;
};

} // namespace Quor
