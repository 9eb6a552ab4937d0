/*
 * Supplies the vector types and the arithmetic that the bounds, rectangles and rotations are built
 * from. Vectors are small values: the operators return new ones, and only the compound assignments
 * change an operand. Cheap functions are defined here, most of them constexpr, while those that
 * need normalizing or angles are declared here and defined in the source file. Float vectors
 * compare exactly with ==, so computed points are better compared with Approximately.
 */
#pragma once

#include "engine/math/scalar.h"

namespace Quor {

/// A point or direction in a plane.
struct Vector2 {
    float x = 0;
    float y = 0;

    // Declared here and defined after the struct, since a member of the type itself needs the
    // complete type.
    static const Vector2 Zero, One, Up, Down, Right, Left;

    // The compiler's built-in root lets this header do without <cmath>.
    float Length() const { return __builtin_sqrtf(LengthSquared()); }
    // Enough for comparing two lengths, and it saves the root.
    constexpr float LengthSquared() const { return x * x + y * y; }
    /// A vector too short to have a direction gives zero.
    Vector2 Normalized() const;

    constexpr bool operator==(const Vector2&) const = default;
};

inline constexpr Vector2 Vector2::Zero{0, 0};
inline constexpr Vector2 Vector2::One{1, 1};
inline constexpr Vector2 Vector2::Up{0, 1};
inline constexpr Vector2 Vector2::Down{0, -1};
inline constexpr Vector2 Vector2::Right{1, 0};
inline constexpr Vector2 Vector2::Left{-1, 0};

constexpr Vector2 operator+(Vector2 a, Vector2 b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr Vector2 operator-(Vector2 a, Vector2 b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr Vector2 operator-(Vector2 v) {
    return {-v.x, -v.y};
}
constexpr Vector2 operator*(Vector2 v, float factor) {
    return {v.x * factor, v.y * factor};
}
constexpr Vector2 operator*(float factor, Vector2 v) {
    return v * factor;
}
// A zero divisor is not caught and gives infinities or NaN, so callers test the length first, as
// Normalized does.
constexpr Vector2 operator/(Vector2 v, float divisor) {
    return {v.x / divisor, v.y / divisor};
}
constexpr Vector2& operator+=(Vector2& a, Vector2 b) {
    // The sum is complete before it is stored, and `b` is a copy, so adding a vector to itself
    // works.
    return a = a + b;
}
constexpr Vector2& operator-=(Vector2& a, Vector2 b) {
    return a = a - b;
}
constexpr Vector2& operator*=(Vector2& v, float factor) {
    return v = v * factor;
}
constexpr Vector2& operator/=(Vector2& v, float divisor) {
    return v = v / divisor;
}

// Positive when the two point broadly the same way, 0 when they are perpendicular. For unit
// vectors it is the cosine of the angle between them.
constexpr float Dot(Vector2 a, Vector2 b) {
    return a.x * b.x + a.y * b.y;
}
/// Multiplies axis by axis.
constexpr Vector2 Scale(Vector2 a, Vector2 b) {
    return {a.x * b.x, a.y * b.y};
}
// Picks each axis on its own, so the result may be neither input: (1, 5) and (3, 2) give (1, 2).
constexpr Vector2 Min(Vector2 a, Vector2 b) {
    return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y};
}
constexpr Vector2 Max(Vector2 a, Vector2 b) {
    return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y};
}
// A t of 1.5 between 0 and 10 gives 15.
constexpr Vector2 LerpUnclamped(Vector2 from, Vector2 to, float t) {
    return from + (to - from) * t;
}
constexpr Vector2 Lerp(Vector2 from, Vector2 to, float t) {
    return LerpUnclamped(from, to, Clamp01(t));
}
// The normal must have unit length. (1, -1) against (0, 1) has a dot product of -1 and becomes (1,
// 1).
constexpr Vector2 Reflect(Vector2 direction, Vector2 normal) {
    return direction - normal * (2 * Dot(direction, normal));
}
inline float Distance(Vector2 a, Vector2 b) {
    return (a - b).Length();
}
/// In degrees from 0 to 180; 0 when either has no direction.
float Angle(Vector2 from, Vector2 to);
// Returns the target itself once it is within reach, so repeated calls arrive exactly. A negative
// step moves away.
Vector2 MoveTowards(Vector2 current, Vector2 target, float maxStep);
/// Whether two points are the same but for rounding.
bool Approximately(Vector2 a, Vector2 b);
/// Positive from +x towards +y.
float SignedAngle(Vector2 from, Vector2 to);

/// A point or direction in the world, which is left-handed: x right, y up, z
/// forward.
struct Vector3 {
    float x = 0;
    float y = 0;
    float z = 0;

    static const Vector3 Zero, One, Up, Down, Right, Left, Forward, Back;

    float Length() const { return __builtin_sqrtf(LengthSquared()); }
    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    /// A vector too short to have a direction gives zero.
    Vector3 Normalized() const;

    constexpr Vector2 XY() const { return {x, y}; }
    // The z of this vector becomes the y of the result. Its length is the horizontal distance,
    // which the quaternion code uses to find a pitch.
    constexpr Vector2 XZ() const { return {x, z}; }
    // These three return a changed copy and leave this vector alone.
    constexpr Vector3 WithX(float value) const { return {value, y, z}; }
    constexpr Vector3 WithY(float value) const { return {x, value, z}; }
    constexpr Vector3 WithZ(float value) const { return {x, y, value}; }

    constexpr bool operator==(const Vector3&) const = default;
};

inline constexpr Vector3 Vector3::Zero{0, 0, 0};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Down{0, -1, 0};
inline constexpr Vector3 Vector3::Right{1, 0, 0};
inline constexpr Vector3 Vector3::Left{-1, 0, 0};
// A rotation's heading is where it sends this axis.
inline constexpr Vector3 Vector3::Forward{0, 0, 1};
inline constexpr Vector3 Vector3::Back{0, 0, -1};

constexpr Vector3 operator+(Vector3 a, Vector3 b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr Vector3 operator-(Vector3 a, Vector3 b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr Vector3 operator-(Vector3 v) {
    return {-v.x, -v.y, -v.z};
}
constexpr Vector3 operator*(Vector3 v, float factor) {
    return {v.x * factor, v.y * factor, v.z * factor};
}
constexpr Vector3 operator*(float factor, Vector3 v) {
    return v * factor;
}
// As in the plane, dividing by zero is left to the caller to prevent.
constexpr Vector3 operator/(Vector3 v, float divisor) {
    return {v.x / divisor, v.y / divisor, v.z / divisor};
}
constexpr Vector3& operator+=(Vector3& a, Vector3 b) {
    return a = a + b;
}
constexpr Vector3& operator-=(Vector3& a, Vector3 b) {
    return a = a - b;
}
constexpr Vector3& operator*=(Vector3& v, float factor) {
    return v = v * factor;
}
constexpr Vector3& operator/=(Vector3& v, float divisor) {
    return v = v / divisor;
}

constexpr float Dot(Vector3 a, Vector3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
/// Multiplies axis by axis.
constexpr Vector3 Scale(Vector3 a, Vector3 b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}
// With Max below, this finds the corners of the box around two others in Bounds::Union.
constexpr Vector3 Min(Vector3 a, Vector3 b) {
    return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z};
}
constexpr Vector3 Max(Vector3 a, Vector3 b) {
    return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z};
}
constexpr Vector3 LerpUnclamped(Vector3 from, Vector3 to, float t) {
    return from + (to - from) * t;
}
constexpr Vector3 Lerp(Vector3 from, Vector3 to, float t) {
    return LerpUnclamped(from, to, Clamp01(t));
}
// As in the plane, the normal must have unit length; a longer one throws the result too far.
constexpr Vector3 Reflect(Vector3 direction, Vector3 normal) {
    return direction - normal * (2 * Dot(direction, normal));
}
inline float Distance(Vector3 a, Vector3 b) {
    return (a - b).Length();
}
/// In degrees from 0 to 180; 0 when either has no direction.
float Angle(Vector3 from, Vector3 to);
// Moves in a straight line by at most maxStep, and does not pass the target when the step is
// positive.
Vector3 MoveTowards(Vector3 current, Vector3 target, float maxStep);
/// Whether two points are the same but for rounding.
bool Approximately(Vector3 a, Vector3 b);
/// About `Vector3::Up`, positive from +z towards +x.
float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);
/// What is left of `v` without its part along `normal`.
Vector3 ProjectOnPlane(Vector3 v, Vector3 normal);

// The order matters, since swapping the operands flips the sign: Right with Up gives Forward, and
// Up with Right gives Back. Parallel vectors give zero, so the result needs a check before it
// serves as an axis.
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

// Undoes XY, not XZ: the y of the input stays y.
constexpr Vector3 ToVector3(Vector2 v, float z = 0) {
    return {v.x, v.y, z};
}

/// A cell of a grid or a size in pixels.
struct Vector2Int {
    // Whole numbers, so == is reliable here, unlike for the float vectors.
    int x = 0;
    int y = 0;

    constexpr bool operator==(const Vector2Int&) const = default;
};

// Sums must fit in an int, because signed overflow is undefined.
constexpr Vector2Int operator+(Vector2Int a, Vector2Int b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr Vector2Int operator-(Vector2Int a, Vector2Int b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr Vector2 ToVector2(Vector2Int v) {
    // The casts are spelled out because braces refuse a narrowing conversion. Whole numbers up to
    // 16777216 convert exactly, and larger ones may be rounded.
    return {static_cast<float>(v.x), static_cast<float>(v.y)};
}

} // namespace Quor
