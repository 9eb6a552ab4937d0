/*
 * Reads field values from text and copies them between components. The `ParseField` overloads
 * return whether the text fitted and lean on two helpers, `Assign` for single values and
 * `ParseAxes` for groups of numbers, which write nothing when it did not. `FieldLink` builds a
 * component's list by following its chain of links, and `FieldList::CopyFrom` then pairs two such
 * lists by position.
 */
#include "engine/scene/fields.h"

#include "base/numeric.h"
#include "base/text.h"
#include "engine/math/color.h"
#include "engine/math/quaternion.h"
#include "engine/math/rect.h"

namespace Quor {
namespace {

template <class T, class Parsed>
bool Assign(T& value, const std::optional<Parsed>& parsed) {
    if (parsed) {
        value = static_cast<T>(*parsed);
    }
    return parsed.has_value();
}

/// As many numbers as there are axes, or one for all.
bool ParseAxes(std::string_view text, std::initializer_list<float*> axes) {
    const std::vector<float> numbers = ParseNumbers(text);
    // An empty list, which also stands for unreadable text, fails here as well.
    if (numbers.size() != 1 && numbers.size() != axes.size()) {
        return false;
    }
    // A single number repeats, as any index modulo 1 is 0: "2" makes a `Vector3` of (2, 2, 2).
    // With a full set each axis gets its own number.
    for (std::size_t i = 0; float* axis : axes) {
        *axis = numbers[i++ % numbers.size()];
    }
    return true;
}

} // namespace

std::vector<float> ParseNumbers(std::string_view text) {
    std::vector<float> numbers;
    // Commas and runs of spaces separate alike, so "1, 2 3" gives three numbers.
    for (const std::string& word : Split(Replace(text, ",", " "), ' ', EmptyPieces::Remove)) {
        // Appends a zero and parses straight into it. One unreadable word discards the whole list,
        // so callers do not see a partial result.
        if (!Assign(numbers.emplace_back(), TryParseFloat(word))) {
            return {};
        }
    }
    return numbers;
}

bool ParseField(std::string_view text, bool& value) {
    return Assign(value, TryParseBool(text));
}

bool ParseField(std::string_view text, int& value) {
    return Assign(value, TryParseInt(text));
}

bool ParseField(std::string_view text, long& value) {
    return Assign(value, TryParseLong(text));
}

bool ParseField(std::string_view text, unsigned& value) {
    return Assign(value, TryParseLong(text));
}

bool ParseField(std::string_view text, float& value) {
    return Assign(value, TryParseFloat(text));
}

bool ParseField(std::string_view text, double& value) {
    return Assign(value, TryParseDouble(text));
}

// Takes the text as it is, spaces included, and cannot fail.
bool ParseField(std::string_view text, std::string& value) {
    value = text;
    return true;
}

bool ParseField(std::string_view text, Vector2& value) {
    return ParseAxes(text, {&value.x, &value.y});
}

bool ParseField(std::string_view text, Vector2Int& value) {
    // Goes through floats, so "1.9 2" is accepted and becomes (1, 2), and a single number fills
    // both axes.
    Vector2 exact;
    const bool isRead = ParseField(text, exact);
    value = {TruncateToInt(exact.x), TruncateToInt(exact.y)};
    return isRead;
}

bool ParseField(std::string_view text, Vector3& value) {
    return ParseAxes(text, {&value.x, &value.y, &value.z});
}

bool ParseField(std::string_view text, Quaternion& value) {
    const std::vector<float> angles = ParseNumbers(text);
    // Needs exactly three angles; unlike for vectors, a single number is not spread over the axes.
    if (angles.size() == 3) {
        value = Quaternion::Euler(angles[0], angles[1], angles[2]);
    }
    return angles.size() == 3;
}

bool ParseField(std::string_view text, Color& value) {
    return Assign(value, ParseColor(text));
}

bool ParseField(std::string_view text, Rect& value) {
    return ParseAxes(text, {&value.x, &value.y, &value.width, &value.height});
}

// Both lists must come from the same class, so that equal positions mean the same field. `at`
// throws if the originals are fewer.
void FieldList::CopyFrom(const FieldList& originals, const CloneMap& map) const {
    for (std::size_t i = 0; i < size(); ++i) {
        at(i).Copy(at(i).Address, originals.at(i).Address, map);
    }
}

void FieldLink::AppendTo(FieldList& list, Component& component) const {
    // Earlier links go first, which gives components of one class the same order of fields each
    // time, as `CopyFrom` needs.
    if (_previous) {
        _previous->AppendTo(list, component);
    }
    _list(component, list);
}

} // namespace Quor
