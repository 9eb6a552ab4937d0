/*
 * Builds rotations from angles, axes and directions, reads them back as angles and blends between
 * them. Euler and AngleAxis make the basic turns that LookRotation combines, while both slerps and
 * Lerp differ only in the weights they hand to Mix. Inverse merely flips the sign of x, y and z,
 * so the code that relies on it, such as Angle and RotateTowards, needs rotations of unit length.
 */
#include "engine/math/quaternion.h"

#include <cmath>

namespace Quor {
namespace {

/// Above this cosine two directions count as one.
constexpr float ParallelCosine = 0.999999F;

// The weights need not add up to 1, because the sum is scaled back to unit length. A sum of zero
// gives the identity.
Quaternion Mix(Quaternion a, float weightA, Quaternion b, float weightB) {
    const Quaternion sum{a.x * weightA + b.x * weightB, a.y * weightA + b.y * weightB, a.z * weightA + b.z * weightB,
                         a.w * weightA + b.w * weightB};
    return sum.Normalized();
}

float WrappedDegrees(float radians) {
    // Without this, rounding just below zero would read as nearly a full turn.
    constexpr float RoundingDegrees = 1e-4F;
    const float degrees = RadiansToDegrees(radians);
    if (std::abs(degrees) < RoundingDegrees) {
        return 0;
    }
    // Turns -90 into 270.
    return degrees < 0 ? degrees + FullTurnDegrees : degrees;
}

} // namespace

Quaternion Quaternion::Euler(Vector3 degrees) {
    // A quaternion holds the sine and cosine of half the angle.
    const Vector3 half = degrees * DegreesToRadians(0.5F);
    const Quaternion pitch{std::sin(half.x), 0, 0, std::cos(half.x)};
    const Quaternion yaw{0, std::sin(half.y), 0, std::cos(half.y)};
    const Quaternion roll{0, 0, std::sin(half.z), std::cos(half.z)};
    return yaw * pitch * roll;
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    const Vector3 unit = axis.Normalized();
    // An axis too short to have a direction means no turn.
    if (unit == Vector3::Zero) {
        return Identity;
    }
    const float half = DegreesToRadians(degrees) / 2;
    const Vector3 part = unit * std::sin(half);
    return {part.x, part.y, part.z, std::cos(half)};
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    forward = forward.Normalized();
    if (forward == Vector3::Zero) {
        return Identity;
    }
    const float yaw = std::atan2(forward.x, forward.z);
    // A positive pitch tips +z downwards, hence the minus: looking straight up is a pitch of -90.
    const float pitch = std::atan2(-forward.y, forward.XZ().Length());
    const Quaternion aim = Euler(RadiansToDegrees(pitch), RadiansToDegrees(yaw), 0);
    // Yaw and pitch alone already keep the view upright, so the usual up needs no roll.
    if (up == Vector3::Up) {
        return aim;
    }
    // Seen from the aimed frame, the wanted up differs from the y axis by a roll about z. If it
    // lies along the view, nothing is left in the xy plane and the roll is 0.
    const Vector2 localUp = (aim.Inverse() * up).XY().Normalized();
    return aim * AngleAxis(SignedAngle(Vector2::Up, localUp), Vector3::Forward);
}

Quaternion Quaternion::FromToRotation(Vector3 from, Vector3 to) {
    from = from.Normalized();
    to = to.Normalized();
    const float cosine = Dot(from, to);
    // For opposite directions the cross product and 1 + cosine both vanish, so an axis must be
    // chosen. It is the upward direction made perpendicular to `from`, or the x axis when `from`
    // is itself vertical.
    if (cosine < -ParallelCosine) {
        const Vector3 axis = std::abs(from.y) > ParallelCosine ? Vector3::Right : ProjectOnPlane(Vector3::Up, from);
        return AngleAxis(HalfTurnDegrees, axis);
    }
    const Vector3 axis = Cross(from, to);
    // The cross product carries the sine of the angle, and together with 1 + cosine it points the
    // same way as the half-angle form. For 90 degrees that is 1 and 1, normalized to 0.707 each.
    return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(Dot(*this, *this));
    return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Identity;
}

Vector3 Quaternion::EulerAngles() const {
    const Vector3 forward = *this * Vector3::Forward;
    const Vector3 right = *this * Vector3::Right;
    const float pitch = WrappedDegrees(std::atan2(-forward.y, forward.XZ().Length()));
    if (std::abs(forward.y) > ParallelCosine) {
        // Looking straight up or down, yaw and roll are the same turn.
        return {pitch, WrappedDegrees(std::atan2(-right.z, right.x)), 0};
    }
    const Vector3 up = *this * Vector3::Up;
    // The heights of the right and up axes both shrink with the cosine of the pitch, which cancels
    // in their ratio and leaves the roll.
    return {pitch, WrappedDegrees(std::atan2(forward.x, forward.z)), WrappedDegrees(std::atan2(right.y, up.y))};
}

float Angle(Quaternion from, Quaternion to) {
    const Quaternion turn = from.Inverse() * to;
    // A quaternion and its negative are the same rotation, so the sign of w is dropped to measure
    // the shorter turn.
    return RadiansToDegrees(2 * std::atan2(Vector3{turn.x, turn.y, turn.z}.Length(), std::abs(turn.w)));
}

Quaternion Slerp(Quaternion from, Quaternion to, float t) {
    return SlerpUnclamped(from, to, Clamp01(t));
}

Quaternion SlerpUnclamped(Quaternion from, Quaternion to, float t) {
    const float cosine = Dot(from, to);
    // A negative cosine means the blend would go the long way round; flipping `to` takes the short
    // way.
    const float side = Sign(cosine);
    // Near a zero arc both sine weights below fade to nothing, so a straight blend takes over.
    if (std::abs(cosine) > ParallelCosine) {
        return Mix(from, 1 - t, to, side * t);
    }
    const float arc = std::acos(std::abs(cosine));
    // The usual division by the sine of the arc is left out, because Mix normalizes anyway.
    return Mix(from, std::sin((1 - t) * arc), to, side * std::sin(t * arc));
}

Quaternion Lerp(Quaternion from, Quaternion to, float t) {
    t = Clamp01(t);
    return Mix(from, 1 - t, to, Sign(Dot(from, to)) * t);
}

Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees) {
    const float degrees = Angle(from, to);
    // Turns of 90 degrees with a limit of 30 go a third of the way. Testing for 0 first avoids
    // dividing by it when the limit is negative.
    return degrees == 0 || degrees <= maxDegrees ? to : SlerpUnclamped(from, to, maxDegrees / degrees);
}

} // namespace Quor
