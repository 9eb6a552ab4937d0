/*
 * Gives two and three dimensions the same rules for direction, angle and stepping. The public
 * overloads forward to shared templates, and one small length decides when a vector has no
 * direction and when two points count as equal.
 */
#include "engine/math/vector.h"

#include <cmath>

namespace Quor {
namespace {

constexpr float NegligibleLength = 1e-5F;

template <class Vector>
Vector DirectionOf(Vector v) {
    const float length = v.Length();
    // Testing the length first also avoids a division by zero.
    return length > NegligibleLength ? v / length : Vector::Zero;
}

template <class Vector>
float AngleBetween(Vector from, Vector to) {
    const float lengths = std::sqrt(from.LengthSquared() * to.LengthSquared());
    // The limit is squared because it is compared with a product of two lengths.
    if (lengths < NegligibleLength * NegligibleLength) {
        return 0;
    }
    // Rounding can push the cosine just past 1, where acos would give NaN.
    return RadiansToDegrees(std::acos(Clamp(Dot(from, to) / lengths, -1.0F, 1.0F)));
}

template <class Vector>
Vector StepTowards(Vector current, Vector target, float maxStep) {
    const float distance = Distance(current, target);
    // The test for 0 matters when maxStep is negative, since the division below would otherwise be
    // by zero.
    if (distance == 0 || distance <= maxStep) {
        return target;
    }
    return current + (target - current) * (maxStep / distance);
}

} // namespace

Vector2 Vector2::Normalized() const {
    return DirectionOf(*this);
}
Vector3 Vector3::Normalized() const {
    return DirectionOf(*this);
}

float Angle(Vector2 from, Vector2 to) {
    return AngleBetween(from, to);
}
float Angle(Vector3 from, Vector3 to) {
    return AngleBetween(from, to);
}

float SignedAngle(Vector2 from, Vector2 to) {
    // Zero counts as positive, so exactly opposite vectors give 180 and not -180.
    return Angle(from, to) * Sign(from.x * to.y - from.y * to.x);
}
float SignedAngle(Vector3 from, Vector3 to, Vector3 axis) {
    return Angle(from, to) * Sign(Dot(axis, Cross(from, to)));
}

Vector2 MoveTowards(Vector2 current, Vector2 target, float maxStep) {
    return StepTowards(current, target, maxStep);
}
Vector3 MoveTowards(Vector3 current, Vector3 target, float maxStep) {
    return StepTowards(current, target, maxStep);
}

bool Approximately(Vector2 a, Vector2 b) {
    return Distance(a, b) < NegligibleLength;
}
bool Approximately(Vector3 a, Vector3 b) {
    return Distance(a, b) < NegligibleLength;
}

Vector3 ProjectOnPlane(Vector3 v, Vector3 normal) {
    // The normal may have any length. One too short to have a direction leaves `v` unchanged.
    const Vector3 unit = normal.Normalized();
    return v - unit * Dot(v, unit);
}

} // namespace Quor
