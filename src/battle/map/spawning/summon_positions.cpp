/*
 * Finds places for summoned enemies by drawing candidates within the bounds and keeping those the
 * caller accepts. Corners are tried once each in random order, while the other kinds draw anew
 * after a refusal. The result may hold fewer places than asked for, even none.
 */
#include "battle/map/spawning/summon_positions.h"

#include "engine/loop/random.h"
#include "engine/math/scalar.h"
#include "framework/utility/math_utility.h"

#include <array>
#include <optional>

namespace Quor {
namespace {

using Kind = SummonPositions::Kind;

constexpr int TriesPerSummon = 20;

// The arc lies evenly on both sides of the facing, so a half turn reaches 90 degrees each way. A
// place beyond the bounds is pulled to the edge, which may take it out of the arc.
Vector3 DrawInArc(const MapEdges& bounds, Vector3 center, float range, Vector3 facing, float arcDegrees) {
    const float degrees = MathUtility::GetDegreeByXZ(facing) + Random::Range(-arcDegrees / 2, arcDegrees / 2);
    const Vector3 place = MathUtility::GetPositionByXZ(center, degrees, Random::Range(0.0F, range));
    return {Clamp(place.x, bounds.Left, bounds.Right), place.y, Clamp(place.z, bounds.Bottom, bounds.Top)};
}

// The kind may be cast from a plain number, so an unknown one gives no candidate and Draw ends up
// with no places.
std::optional<Vector3> DrawCandidate(const SummonPositions& summon) {
    const MapEdges& bounds = summon.Bounds;
    const Vector3 forward = summon.SummonerForward;
    switch (summon.PositionKind) {
    case Kind::Anywhere:
        return Vector3{Random::Range(bounds.Left, bounds.Right), summon.Summoner.y,
                       Random::Range(bounds.Bottom, bounds.Top)};
    case Kind::AroundTarget:
        return DrawInArc(bounds, summon.Target.WithY(summon.Summoner.y), summon.TargetRange, forward, FullTurnDegrees);
    case Kind::AroundSummoner:
        return DrawInArc(bounds, summon.Summoner, summon.SummonerRange, forward, FullTurnDegrees);
    case Kind::BeforeSummoner:
        return DrawInArc(bounds, summon.Summoner, summon.SummonerRange, forward, HalfTurnDegrees);
    case Kind::BehindSummoner:
        return DrawInArc(bounds, summon.Summoner, summon.SummonerRange, -forward, HalfTurnDegrees);
    default:
        return std::nullopt;
    }
}

std::array<Vector3, 4> ShuffledCorners(const MapEdges& bounds, float height) {
    std::array<Vector3, 4> corners{{
        {bounds.Right, height, bounds.Top},
        {bounds.Right, height, bounds.Bottom},
        {bounds.Left, height, bounds.Bottom},
        {bounds.Left, height, bounds.Top},
    }};
    // Makes it a matter of chance which corners are used when fewer than four are wanted.
    Random::Generator().Shuffle(corners);
    return corners;
}

} // namespace

std::vector<Vector3> SummonPositions::Draw(int count, const std::function<bool(Vector3)>& isUsable) const {
    std::vector<Vector3> places;
    if (PositionKind == Kind::Corners) {
        for (const Vector3 corner : ShuffledCorners(Bounds, Summoner.y)) {
            // The count is tested first, so no further corner is checked once there are enough. A
            // count of 6 still gives at most 4 places.
            if (std::ssize(places) < count && isUsable(corner)) {
                places.push_back(corner);
            }
        }
        return places;
    }
    for (int summon = 0; summon < count; ++summon) {
        // A summon whose tries all fail is dropped, and the next one still gets its full number.
        // Places are not compared with each other, so two may lie close together.
        for (int attempt = 0; attempt < TriesPerSummon; ++attempt) {
            const std::optional<Vector3> candidate = DrawCandidate(*this);
            if (candidate && isUsable(*candidate)) {
                places.push_back(*candidate);
                break;
            }
        }
    }
    return places;
}

} // namespace Quor
