#include "engine/tween/ease.h"

#include "engine/math/scalar.h"

#include <array>
#include <cmath>

namespace Quor {
namespace {

float Sine(float t) {
    return 1 - std::cos(t * Pi / 2);
}
float Quad(float t) {
    return t * t;
}
float Cubic(float t) {
    return t * t * t;
}
float Quart(float t) {
    return t * t * t * t;
}

float Expo(float t) {
    constexpr float Doublings = 10;
    return std::exp2(Doublings * (t - 1));
}

float Back(float t) {
    constexpr float TenPercentOvershoot = 1.70158F;
    return t * t * ((TenPercentOvershoot + 1) * t - TenPercentOvershoot);
}

float Elastic(float t) {
    constexpr float Period = 0.3F;
    return Expo(t) * std::cos((t - 1) * 2 * Pi / Period);
}

/// A fall played backwards: three hops, each twice as long as the last, then half of a fourth.
float Bounce(float t) {
    constexpr float TotalLength = 2.75F;
    float position = t * TotalLength;
    float hop = 0.25F;
    while (position > hop) {
        position -= hop;
        hop *= 2;
    }
    return position * (hop - position);
}

/// Each family is given by its `In` form, in the order of `Ease`.
constexpr std::array Families{Sine, Quad, Cubic, Quart, Expo, Back, Elastic, Bounce};
enum Form { In, Out, InOut, FormCount };

} // namespace

float Eased(Ease ease, float t) {
    if (t <= 0 || t >= 1 || ease == Ease::Linear) {
        return Clamp01(t);
    }
    if (ease == Ease::Step) {
        return 0;
    }
    const int index = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    const auto easeIn = Families.at(index / FormCount);
    switch (index % FormCount) {
    case In:
        return easeIn(t);
    case Out:
        return 1 - easeIn(1 - t);
    default:
        return 2 * t < 1 ? easeIn(2 * t) / 2 : 1 - easeIn(2 - 2 * t) / 2;
    }
}

} // namespace Quor
