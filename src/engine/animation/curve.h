#pragma once

#include "engine/tween/ease.h"

#include <array>
#include <string_view>
#include <vector>

namespace Quor {

/// Up to four numbers that change together: a value, a vector or a colour.
using Channels = std::array<float, 4>;

/// Values over time, held level before the first key and after the last.
class AnimationCurve {
public:
    struct Key {
        float Time = 0;
        Channels Value{};
        /// Paces the way to this key.
        Ease Easing = Ease::InOutSine;
    };

    /// Reads keys such as "0: 0 0 0; 0.3 out-back: 0 1 0". Without times, as in "1; 1.2; 1", they are spread evenly
    /// over `length`. One number stands for all channels, and a colour may be "#RRGGBB". Throws on anything else.
    static AnimationCurve Parse(std::string_view text, float length = 1, Ease ease = Ease::InOutSine);

    /// The first channel. A curve without keys is 0.
    float Evaluate(float time) const { return Sample(time).front(); }
    Channels Sample(float time) const;
    float EndTime() const { return _keys.empty() ? 0 : _keys.back().Time; }

private:
    std::vector<Key> _keys;
};

Channels Mix(const Channels& from, const Channels& to, float t);
/// In a template a curve is written as its keys, spread over 0 to 1 when they have no times.
bool ParseField(std::string_view text, AnimationCurve& curve);

} // namespace Quor
