#pragma once

#include "base/numeric.h"

namespace Quor {

inline constexpr float Pi = 3.14159265358979323846F;
inline constexpr float HalfTurnDegrees = 180;
inline constexpr float FullTurnDegrees = 360;

constexpr float DegreesToRadians(float degrees) {
    return degrees * (Pi / HalfTurnDegrees);
}
constexpr float RadiansToDegrees(float radians) {
    return radians * (HalfTurnDegrees / Pi);
}

/// Unlike std::clamp this is defined when the bounds are crossed; the lower one
/// is tested first.
template <class T>
constexpr T Clamp(T value, T lowest, T highest) {
    if (value < lowest) {
        return lowest;
    }
    return value > highest ? highest : value;
}

constexpr float Clamp01(float value) {
    return Clamp(value, 0.0F, 1.0F);
}

/// Zero counts as positive.
constexpr float Sign(float value) {
    return value >= 0 ? 1.0F : -1.0F;
}

constexpr float LerpUnclamped(float from, float to, float t) {
    return from + (to - from) * t;
}
constexpr float Lerp(float from, float to, float t) {
    return LerpUnclamped(from, to, Clamp01(t));
}

/// Where `value` lies between the two, from 0 to 1. An empty range gives 0.
constexpr float InverseLerp(float from, float to, float value) {
    return from == to ? 0 : Clamp01((value - from) / (to - from));
}

/// Wraps into [0, length], negative values included.
float Repeat(float value, float length);
/// Rises to `length` and falls back to 0, over and over.
float PingPong(float value, float length);
/// The shortest turn between two headings, in degrees from -180 to 180.
float DeltaAngle(float from, float to);
float MoveTowards(float current, float target, float maxStep);
float SmoothStep(float from, float to, float t);

} // namespace Quor
