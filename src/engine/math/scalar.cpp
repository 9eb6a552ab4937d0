/*
 * Wraps, steps and eases single numbers, with PingPong and DeltaAngle built on Repeat.
 */
#include "engine/math/scalar.h"

#include <cmath>

namespace Quor {

float Repeat(float value, float length) {
    // Rounding down handles negatives: -30 in 360 gives 330. The clamp catches rounding at the
    // ends.
    return length > 0 ? Clamp(value - std::floor(value / length) * length, 0.0F, length) : 0;
}

float PingPong(float value, float length) {
    // With a length of 3, a value of 4 gives 3 - |4 - 3| = 2.
    return length - std::abs(Repeat(value, length * 2) - length);
}

float DeltaAngle(float from, float to) {
    // From 350 to 10 the difference of -340 wraps to 20.
    const float turn = Repeat(to - from, FullTurnDegrees);
    return turn > HalfTurnDegrees ? turn - FullTurnDegrees : turn;
}

float MoveTowards(float current, float target, float maxStep) {
    return std::abs(target - current) <= maxStep ? target : current + Sign(target - current) * maxStep;
}

float SmoothStep(float from, float to, float t) {
    t = Clamp01(t);
    // The curve is flat at both ends and passes through one half at t = 0.5.
    return LerpUnclamped(from, to, t * t * (3 - 2 * t));
}

} // namespace Quor
