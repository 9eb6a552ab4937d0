#pragma once

#include "protocol/schema/fwd.h"

#include <string>
#include <vector>

/// Where the player stands in the running season. Outside a season the rows are empty and the numbers 0.
namespace Quor::SeasonProgress {

/// The points gained since the step before, and those that the whole step takes.
struct Band {
    /// 1 past the last step.
    float Fill() const { return Length > 0 ? static_cast<float>(Gained) / static_cast<float>(Length) : 1; }

    int Gained = 0;
    int Length = 0;
};

MasterData::Season Season();
/// In step order.
std::vector<MasterData::SeasonReward> Steps();
MasterData::SeasonReward Step(int step);
int Level();
int Points();
Band Towards(int step, int points);
/// Days, hours and minutes.
std::string RemainingTime();

} // namespace Quor::SeasonProgress
