#include "engine/physics/shape.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

#include <cmath>

namespace Quor {
namespace {

/// A sweep has arrived when it is this near.
constexpr float TouchDistance = 2e-5F;
/// Closing in by less than this per unit travelled is sliding along.
constexpr float SlidingApproach = 2e-4F;
constexpr int MaxSweepSteps = 32;

btVector3 ToBullet(Vector3 v) {
    return {v.x, v.y, v.z};
}
Vector3 FromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}
Vector3 Abs(Vector3 v) {
    return {std::abs(v.x), std::abs(v.y), std::abs(v.z)};
}

/// The space between two surfaces; negative when they overlap.
struct Gap {
    float Width = 0;
    /// From the second shape towards the first.
    Vector3 Normal;
    Vector3 PointOnSecond;
};

/// A shape's inner box as Bullet sees it. Bullet's own margins would round off corners, so radii are added outside.
struct Core {
    Core(const Shape& shape, Vector3 origin)
        : Box(ToBullet(Vector3::One)),
          Pose(btQuaternion(shape.Rotation.x, shape.Rotation.y, shape.Rotation.z, shape.Rotation.w),
               ToBullet(shape.Center - origin)) {
        Box.setMargin(0);
        Box.setImplicitShapeDimensions(ToBullet(shape.HalfSize));
    }

    btBoxShape Box;
    btTransform Pose;
};

/// Measures between two shapes, in coordinates centred on the first so that precision does not depend on place.
class ShapePair {
public:
    ShapePair(const Shape& first, const Shape& second)
        : _origin(first.Center), _first(first, _origin), _second(second, _origin), _firstRadius(first.Radius),
          _secondRadius(second.Radius) {}

    void SetFirstOffset(Vector3 offset) { _first.Pose.setOrigin(ToBullet(offset)); }

    /// Nothing when the cores themselves meet.
    std::optional<Gap> Measure() const {
        btGjkEpaSolver2::sResults result;
        if (!btGjkEpaSolver2::Distance(&_first.Box, _first.Pose, &_second.Box, _second.Pose, Guess(), result) ||
            result.distance < TouchDistance) {
            return std::nullopt;
        }
        const Vector3 normal = FromBullet((result.witnesses[0] - result.witnesses[1]).normalized());
        const Vector3 point = _origin + FromBullet(result.witnesses[1]) + normal * _secondRadius;
        return Gap{result.distance - _firstRadius - _secondRadius, normal, point};
    }

    /// For cores that meet.
    Penetration Separate() const {
        const float radii = _firstRadius + _secondRadius;
        btGjkEpaSolver2::sResults result;
        if (btGjkEpaSolver2::Penetration(&_first.Box, _first.Pose, &_second.Box, _second.Pose, Guess(), result,
                                         false)) {
            const Vector3 way = FromBullet(result.witnesses[1] - result.witnesses[0]);
            if (way.Normalized() != Vector3::Zero) {
                return {way.Normalized(), way.Length() + radii};
            }
        }
        return {Sideways(), radii};
    }

private:
    /// Bullet searches in the first shape's frame.
    btVector3 Guess() const { return (_first.Pose.getOrigin() - _second.Pose.getOrigin()) * _first.Pose.getBasis(); }

    /// Points and lines that meet have no inside to be pushed out of, so any level direction will do.
    Vector3 Sideways() const {
        const Vector3 away = -FromBullet(_second.Pose.getOrigin()).WithY(0).Normalized();
        return away == Vector3::Zero ? Vector3::Right : away;
    }

    Vector3 _origin;
    Core _first;
    Core _second;
    float _firstRadius;
    float _secondRadius;
};

/// Advances to the plane that separates the two, again and again. That never overshoots, as both are convex.
std::optional<Impact> Approach(ShapePair& pair, Gap gap, Vector3 direction, float distance) {
    float travelled = 0;
    for (int step = 0; step < MaxSweepSteps; ++step) {
        const float approach = -Dot(gap.Normal, direction);
        if (approach < SlidingApproach) {
            return std::nullopt;
        }
        if (gap.Width <= TouchDistance) {
            break;
        }
        travelled += gap.Width / approach;
        if (travelled > distance) {
            return std::nullopt;
        }
        pair.SetFirstOffset(direction * travelled);
        const auto next = pair.Measure();
        if (!next) {
            // Sharp shapes have met on that plane. The nearest points were measured before the last advance.
            gap.PointOnSecond += ProjectOnPlane(direction * (gap.Width / approach), gap.Normal);
            break;
        }
        gap = *next;
    }
    return Impact{travelled, gap.PointOnSecond, gap.Normal};
}

} // namespace

Shape Shape::Capsule(Vector3 first, Vector3 second, float radius) {
    const Vector3 half = (second - first) / 2;
    const bool isUpright = half.x == 0 && half.z == 0;
    const Quaternion rotation = isUpright ? Quaternion::Identity : Quaternion::FromToRotation(Vector3::Up, half);
    return {first + half, rotation, {0, half.Length(), 0}, radius};
}

Shape Shape::Box(Vector3 center, Vector3 halfSize, Quaternion rotation) {
    return {center, rotation, Abs(halfSize)};
}

Bounds Shape::GetBounds() const {
    // Most shapes are balls and capsules, which reach along one axis at most.
    const auto along = [this](Vector3 axis, float half) {
        return half == 0 ? Vector3::Zero : Abs(Rotation * axis) * half;
    };
    const Vector3 reach =
        along(Vector3::Right, HalfSize.x) + along(Vector3::Up, HalfSize.y) + along(Vector3::Forward, HalfSize.z);
    return Bounds{Center - reach, Center + reach}.Expanded(Radius);
}

bool Touches(const Shape& first, const Shape& second, float margin) {
    const auto gap = ShapePair(first, second).Measure();
    return !gap || gap->Width <= margin;
}

std::optional<Impact> Sweep(const Shape& moving, Vector3 direction, float distance, const Shape& target,
                            StartOverlap startOverlap) {
    ShapePair pair(moving, target);
    const auto gap = pair.Measure();
    if (startOverlap == StartOverlap::Report && (!gap || gap->Width < 0)) {
        return Impact{0, gap ? gap->PointOnSecond : moving.Center, -direction};
    }
    if (!gap || gap->Width < -moving.Radius) {
        return std::nullopt;
    }
    return Approach(pair, *gap, direction, distance);
}

std::optional<Penetration> ComputePenetration(const Shape& shape, const Shape& obstacle) {
    const ShapePair pair(shape, obstacle);
    const auto gap = pair.Measure();
    if (!gap) {
        return pair.Separate();
    }
    return gap->Width < 0 ? std::optional(Penetration{gap->Normal, -gap->Width}) : std::nullopt;
}

} // namespace Quor
