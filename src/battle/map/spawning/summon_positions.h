#pragma once

#include "battle/flow/battle_types.h"
#include "engine/math/vector.h"

#include <functional>
#include <vector>

namespace Quor {

/// Finds places for the enemies that one summoning attack calls.
struct SummonPositions {
    enum class Kind { Anywhere, Corners, AroundTarget, AroundSummoner, BeforeSummoner, BehindSummoner };

    /// Up to `count` places that pass the test, at the summoner's height. An unknown kind gives none.
    std::vector<Vector3> Draw(int count, const std::function<bool(Vector3)>& isUsable) const;

    Kind PositionKind = Kind::Anywhere;
    /// No place lies outside these.
    MapEdges Bounds;
    Vector3 Summoner;
    Vector3 SummonerForward;
    float SummonerRange = 0;
    Vector3 Target;
    float TargetRange = 0;
};

} // namespace Quor
