#pragma once

#include "engine/math/vector.h"

namespace Quor {

/// A rotation. Angles are in degrees, and a positive yaw turns +z towards +x.
struct Quaternion {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    static const Quaternion Identity;

    /// Rolls about z, then pitches about x, then yaws about y.
    static Quaternion Euler(Vector3 degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler(Vector3{x, y, z}); }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    /// Points +z along `forward`. A zero `forward` gives the identity.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up);
    /// The shortest turn from one direction to another.
    static Quaternion FromToRotation(Vector3 from, Vector3 to);

    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Quaternion Normalized() const;
    /// Each angle is in [0, 360).
    Vector3 EulerAngles() const;

    constexpr bool operator==(const Quaternion&) const = default;
};

inline constexpr Quaternion Quaternion::Identity{};

/// Applies `b` first.
constexpr Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

constexpr Quaternion& operator*=(Quaternion& a, Quaternion b) {
    return a = a * b;
}

constexpr Vector3 operator*(Quaternion rotation, Vector3 v) {
    const Vector3 axis{rotation.x, rotation.y, rotation.z};
    const Vector3 twist = Cross(axis, v) * 2;
    return v + twist * rotation.w + Cross(axis, twist);
}

constexpr float Dot(Quaternion a, Quaternion b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

/// In degrees from 0 to 180.
float Angle(Quaternion from, Quaternion to);
/// Turns the short way round, at an even speed.
Quaternion Slerp(Quaternion from, Quaternion to, float t);
Quaternion SlerpUnclamped(Quaternion from, Quaternion to, float t);
/// Cheaper than Slerp, and a little faster in the middle of the turn.
Quaternion Lerp(Quaternion from, Quaternion to, float t);
Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees);

} // namespace Quor
