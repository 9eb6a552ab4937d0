/*
 * Builds the tweens that move, scale, turn, shake, hop or lead a node along a curve. Plain changes
 * of a value give `Change` a getter and a setter. The rest give `Custom` a begin function, which
 * reads the pose once the tween starts to run and returns the step that writes the pose for a
 * given progress. Shakes and curves are laid out at that moment as a `Polyline`, which the steps
 * then sample.
 */
#include "engine/tween/node_tweens.h"

#include "engine/loop/random.h"
#include "engine/scene/node.h"

#include <algorithm>
#include <cmath>

namespace Quor::Tweens {
namespace {

/// A node's pose, in the space that a tween works in.
struct Placed {
    Ref<Node> Target;
    Space In = Space::World;

    Vector3 Position() const { return In == Space::World ? Target->Position() : Target->LocalPosition(); }
    Quaternion Rotation() const { return In == Space::World ? Target->Rotation() : Target->LocalRotation(); }
    void Set(Vector3 position) const {
        In == Space::World ? Target->SetPosition(position) : Target->SetLocalPosition(position);
    }
    void Set(Quaternion rotation) const {
        In == Space::World ? Target->SetRotation(rotation) : Target->SetLocalRotation(rotation);
    }
};

/// Straight lines through points, each reached at a share of the whole.
class Polyline {
public:
    // Stops lie at running totals: weights 0, 2 and 3 put them at 0, 2 and 5. The first weight is
    // ignored, and none may be negative, since `Sample` relies on the order.
    void Add(Vector3 point, float weight) { _stops.push_back({point, _stops.empty() ? 0 : _stops.back().At + weight}); }
    Vector3 Last() const { return _stops.back().Point; }

    Vector3 Sample(float progress) const {
        const float at = Clamp01(progress) * _stops.back().At;
        // The first stop strictly beyond `at`, so the two around it differ in `At` even where
        // stops coincide. At progress 1 none lies beyond and the last point comes out exactly.
        const auto next = std::ranges::upper_bound(_stops, at, {}, &Stop::At);
        if (next == _stops.end()) {
            return Last();
        }
        const Stop& previous = *(next - 1);
        return Lerp(previous.Point, next->Point, InverseLerp(previous.At, next->At, at));
    }

private:
    struct Stop {
        Vector3 Point;
        float At = 0;
    };

    std::vector<Stop> _stops;
};

// Reads the whole position again at each step and replaces one component, so what others did to
// the remaining axes in the meantime is kept.
Tween MoveAlong(float Vector3::* axis, Owner owner, Placed placed, float to, float seconds) {
    const auto get = [=] { return placed.Position().*axis; };
    const auto set = [=](float value) {
        Vector3 position = placed.Position();
        position.*axis = value;
        placed.Set(position);
    };
    return Change(owner, get, set, to, seconds).SetTarget(placed.Target);
}

Polyline Jolts(const Shake& shake, float seconds) {
    // Legs from rest to rest: 10 jolts a second over 0.5 s give 5, which is four jolts and the way
    // back. At least 2 leaves room for one jolt however short the shake.
    const int count = std::max(FloorToInt(shake.Vibrato * seconds), 2);
    RandomGenerator& random = Random::Cosmetic();
    float heading = random.Range(0.0F, FullTurnDegrees);
    Polyline jolts;
    jolts.Add(Vector3::Zero, 0);
    for (int i = 1; i < count; ++i) {
        heading =
            Repeat(heading + HalfTurnDegrees + random.Range(-shake.Randomness, shake.Randomness), FullTurnDegrees);
        // With a count of 5 the jolts get 1, 0.8, 0.6 and 0.4 of the strength.
        const float left = shake.FadeOut ? 1 - static_cast<float>(i - 1) / count : 1;
        jolts.Add(Quaternion::Euler(0, 0, heading) * Vector3::Right * (shake.Strength * left), 1);
    }
    jolts.Add(Vector3::Zero, 1);
    return jolts;
}

// Leaves and arrives with half the span between the neighbours on either side, so adjoining legs
// share a direction where they meet. `bulge` is the part due to those directions. It is zero at
// `t` 0 and 1, hence the curve runs through its points.
Vector3 CatmullRom(Vector3 before, Vector3 from, Vector3 to, Vector3 after, float t) {
    const Vector3 leaving = (to - before) / 2;
    const Vector3 arriving = (after - from) / 2;
    const Vector3 bulge = (leaving * (1 - t) - arriving * t) * (t * (1 - t));
    return Lerp(from, to, SmoothStep(0, 1, t)) + bulge;
}

// Weighs the pieces by length, so that equal progress covers equal distance however unevenly the
// points lie. `points` must not be empty; a single one gives a curve that stays there.
Polyline SmoothCurve(const std::vector<Vector3>& points) {
    constexpr int PiecesPerLeg = 10;
    const int last = static_cast<int>(points.size()) - 1;
    // Past either end the end point stands in for the neighbour: leg 0 asks for index -1 and gets
    // 0.
    const auto point = [&](int index) { return points[Clamp(index, 0, last)]; };
    Polyline curve;
    curve.Add(points.front(), 0);
    for (int leg = 0; leg < last; ++leg) {
        for (int piece = 1; piece < PiecesPerLeg; ++piece) {
            const float t = static_cast<float>(piece) / PiecesPerLeg;
            const Vector3 next = CatmullRom(point(leg - 1), point(leg), point(leg + 1), point(leg + 2), t);
            curve.Add(next, Distance(curve.Last(), next));
        }
        curve.Add(point(leg + 1), Distance(curve.Last(), point(leg + 1)));
    }
    return curve;
}

} // namespace

Tween Move(Owner owner, Ref<Node> node, Vector3 to, float seconds, Space space) {
    const Placed placed{node, space};
    const auto get = [placed] { return placed.Position(); };
    const auto set = [placed](Vector3 position) { placed.Set(position); };
    return Change(owner, get, set, to, seconds).SetTarget(node);
}

Tween MoveX(Owner owner, Ref<Node> node, float to, float seconds, Space space) {
    return MoveAlong(&Vector3::x, owner, {node, space}, to, seconds);
}

Tween MoveY(Owner owner, Ref<Node> node, float to, float seconds, Space space) {
    return MoveAlong(&Vector3::y, owner, {node, space}, to, seconds);
}

Tween MoveZ(Owner owner, Ref<Node> node, float to, float seconds, Space space) {
    return MoveAlong(&Vector3::z, owner, {node, space}, to, seconds);
}

Tween Scale(Owner owner, Ref<Node> node, Vector3 to, float seconds) {
    const auto get = [node] { return node->LocalScale(); };
    const auto set = [node](Vector3 scale) { node->SetLocalScale(scale); };
    return Change(owner, get, set, to, seconds).SetTarget(node);
}

Tween Scale(Owner owner, Ref<Node> node, float to, float seconds) {
    return Scale(owner, node, Vector3::One * to, seconds);
}

Tween Rotate(Owner owner, Ref<Node> node, Vector3 degrees, float seconds, Space space) {
    const auto begin = [placed = Placed{node, space}, degrees](bool isRelative) -> Step {
        const Vector3 from = placed.Rotation().EulerAngles();
        // From 350 to 10 degrees this is +20, not -340. A relative turn goes without it, or 360
        // would come out as no turn.
        const Vector3 shortWay{DeltaAngle(from.x, degrees.x), DeltaAngle(from.y, degrees.y),
                               DeltaAngle(from.z, degrees.z)};
        const Vector3 turn = isRelative ? degrees : shortWay;
        return [=](float progress) { placed.Set(Quaternion::Euler(from + turn * progress)); };
    };
    return Custom(owner, seconds, begin).SetTarget(node);
}

// `rest` and the jolts are fixed when the tween begins, and the last stop is zero, so the node
// ends at `rest`. Linear ease keeps the jolts evenly spaced, where the default would crowd them at
// the start.
Tween ShakePosition(Owner owner, Ref<Node> node, float seconds, Shake shake) {
    const auto begin = [=](bool) -> Step {
        return [=, rest = node->LocalPosition(), jolts = Jolts(shake, seconds)](float progress) {
            const Vector3 offset = jolts.Sample(progress);
            node->SetLocalPosition(rest +
                                   (shake.Snapping ? Vector3{std::round(offset.x), std::round(offset.y)} : offset));
        };
    };
    return Custom(owner, seconds, begin).SetEase(Ease::Linear).SetTarget(node);
}

Tween Jump(Owner owner, Ref<Node> node, Vector3 to, float height, int hops, float seconds, Space space) {
    const auto begin = [=, placed = Placed{node, space}](bool isRelative) -> Step {
        const Vector3 from = placed.Position();
        const Vector3 end = isRelative ? from + to : to;
        return [=](float progress) {
            // With 2 hops, progress 0.25 gives `PingPong` 1, the top, and 0.5 gives 0, the ground.
            // `OutQuad` rounds the zigzag into an arc: halfway through the rise the lift is
            // already 0.75. Fewer than one hop counts as one.
            const float lift = Eased(Ease::OutQuad, PingPong(2 * progress * std::max(hops, 1), 1));
            placed.Set(Between(from, end, progress) + Vector3::Up * (height * lift));
        };
    };
    return Custom(owner, seconds, begin).SetEase(Ease::Linear).SetTarget(node);
}

Tween Path(Owner owner, Ref<Node> node, std::vector<Vector3> points, float seconds, Space space) {
    const auto begin = [placed = Placed{node, space}, points = std::move(points)](bool isRelative) -> Step {
        std::vector<Vector3> stops{placed.Position()};
        for (const Vector3 point : points) {
            const Vector3 stop = isRelative ? stops.front() + point : point;
            // A point repeated in a row would make a leg from a spot to itself, on which the curve
            // swings out and back. From 0, the points 1, 1, 2 give the stops 0, 1, 2.
            if (stop != stops.back()) {
                stops.push_back(stop);
            }
        }
        return [placed, curve = SmoothCurve(stops)](float progress) { placed.Set(curve.Sample(progress)); };
    };
    return Custom(owner, seconds, begin).SetTarget(node);
}

} // namespace Quor::Tweens
