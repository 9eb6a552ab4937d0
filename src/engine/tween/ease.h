#pragma once

namespace Quor {

/// How a change is paced. `In` starts gently, `Out` ends gently.
enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InExpo,
    OutExpo,
    InOutExpo,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
    /// Holds the start until the very end.
    Step,
};

/// Of every tween that names no other.
inline constexpr Ease DefaultEase = Ease::OutQuad;

/// The share of the way covered at time `t`: exactly 0 up to 0 and exactly 1 from 1 on.
float Eased(Ease ease, float t);

} // namespace Quor
