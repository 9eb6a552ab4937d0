/*
 * Reads curves from text and samples them. The text is split into keys at semicolons, and each key
 * at its colon into timing and channels. Keys are kept in order of time, which the binary search
 * in `Sample` depends on. Bad input throws `std::invalid_argument`, which `ParseField` turns into
 * false.
 */
#include "engine/animation/curve.h"

#include "base/enum_names.h"
#include "engine/math/color.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace Quor {
namespace {

constexpr std::string_view Blanks = " \t\r\n,";

[[noreturn]] void Refuse(std::string_view text, std::string_view expected) {
    throw std::invalid_argument(fmt::format("\"{}\" is not {}", text, expected));
}

std::vector<std::string_view> Pieces(std::string_view text, std::string_view separators) {
    std::vector<std::string_view> pieces;
    while (!text.empty()) {
        const std::string_view piece = text.substr(0, text.find_first_of(separators));
        // Blank pieces are dropped, so "1;;2;" has two keys.
        if (piece.find_first_not_of(Blanks) != std::string_view::npos) {
            pieces.push_back(piece);
        }
        // The last piece has no separator after it, and removing more than is left would be
        // undefined.
        text.remove_prefix(std::min(piece.size() + 1, text.size()));
    }
    return pieces;
}

float ParseNumber(std::string_view word) {
    float number = 0;
    const char* end = word.data() + word.size();
    const auto result = std::from_chars(word.data(), end, number);
    // The whole word must be used up, so "1x" is refused. `from_chars` accepts "inf" and "nan",
    // hence the last test.
    if (result.ec != std::errc() || result.ptr != end || !std::isfinite(number)) {
        Refuse(word, "a number");
    }
    return number;
}

Channels ParseChannels(std::string_view text) {
    const auto words = Pieces(text, Blanks);
    // Channels left out keep these values: "1 0 0" becomes 1, 0, 0, 1, an opaque red.
    Channels channels{0, 0, 0, 1};
    if (words.empty() || words.size() > channels.size()) {
        Refuse(text, "one to four numbers");
    }
    if (words.size() > 1) {
        std::ranges::transform(words, channels.begin(), ParseNumber);
    } else if (const auto color = ParseColor(words.front())) {
        channels = {color->r, color->g, color->b, color->a};
    } else {
        // "0.5" sets all four channels to 0.5, which makes a single number a uniform scale.
        channels.fill(ParseNumber(words.front()));
    }
    return channels;
}

/// What stands before the colon: a time, an ease, or both.
void ParseTiming(std::string_view text, AnimationCurve::Key& key) {
    for (const std::string_view word : Pieces(text, Blanks)) {
        // Words may come in either order; whatever is no ease must be a number.
        if (const auto ease = ParseEnum<Ease>(word)) {
            key.Easing = *ease;
        } else {
            key.Time = ParseNumber(word);
        }
    }
}

} // namespace

AnimationCurve AnimationCurve::Parse(std::string_view text, float length, Ease ease) {
    const auto keyTexts = Pieces(text, ";");
    // Three keys have two gaps, so over length 2 they fall at 0, 1 and 2. The minimum of 1 avoids
    // dividing by zero for a single key.
    const float intervals = std::max(static_cast<float>(keyTexts.size()) - 1, 1.0F);
    AnimationCurve curve;
    for (std::string_view keyText : keyTexts) {
        Key key{.Time = length * (static_cast<float>(curve._keys.size()) / intervals), .Easing = ease};
        if (const auto colon = keyText.find(':'); colon != std::string_view::npos) {
            ParseTiming(keyText.substr(0, colon), key);
            keyText.remove_prefix(colon + 1);
        }
        key.Value = ParseChannels(keyText);
        // Equal times pass and make a jump. Before the first key the end time is 0, so a negative
        // start is refused.
        if (key.Time < curve.EndTime()) {
            Refuse(text, "in order of time");
        }
        curve._keys.push_back(key);
    }
    return curve;
}

Channels AnimationCurve::Sample(float time) const {
    if (_keys.empty()) {
        return {};
    }
    // Finds the first key strictly later than `time`. The two keys around it thus never share a
    // time, and at a jump the later value shows.
    const auto next = std::ranges::upper_bound(_keys, time, {}, &Key::Time);
    if (next == _keys.begin()) {
        return next->Value;
    }
    const Key& previous = *(next - 1);
    if (next == _keys.end()) {
        return previous.Value;
    }
    return Mix(previous.Value, next->Value, Eased(next->Easing, InverseLerp(previous.Time, next->Time, time)));
}

Channels Mix(const Channels& from, const Channels& to, float t) {
    Channels mixed;
    for (std::size_t i = 0; i < mixed.size(); ++i) {
        // Unclamped, so an ease that overshoots can: from 0 to 10, 1.1 gives 11.
        mixed[i] = LerpUnclamped(from[i], to[i], t);
    }
    return mixed;
}

bool ParseField(std::string_view text, AnimationCurve& curve) {
    try {
        // Assigned only once parsing succeeds, so a failure leaves the old curve in place.
        curve = AnimationCurve::Parse(text);
        return true;
    } catch (const std::invalid_argument&) {
        return false;
    }
}

} // namespace Quor
