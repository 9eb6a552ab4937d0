/*
 * Turns marked-up UTF-8 into characters with a style for each. The parser goes from one '<' to the
 * next and hands what lies between the brackets to `Obey`, which changes the current style, adds a
 * line break or refuses; a refused tag stays as text. Closing a colour or a size goes back to the
 * enclosing one, while the other closing tags go back to the format's style or to none. A parser
 * serves one text, as its result is moved out.
 */
#include "engine/render/text/rich_text.h"

#include "base/text.h"

#include <charconv>
#include <cmath>

namespace Quor {
namespace {

// Counts the closing '>' too, so at most 511 bytes fit between the brackets.
constexpr std::size_t LongestTag = 512;
constexpr float LargestNumber = 2000;
constexpr float Percent = 100;

/// A number in a tag, such as "+4", "150%" or "-0.2em".
struct Measure {
    float number = 0;
    std::string_view unit;
    bool hasSign = false;

    /// Percentages and ems are of `whole`.
    float Of(float whole) const {
        // Of 40, "150%" is 60 and "-0.2em" is -8, while "4" and "4px" are both 4.
        if (unit == "%") {
            return whole * number / Percent;
        }
        return unit == "em" ? whole * number : number;
    }
};

std::optional<Measure> ParseMeasure(std::string_view text) {
    Measure measure{.hasSign = text.starts_with('+') || text.starts_with('-')};
    if (text.starts_with('+')) {
        text.remove_prefix(1);
    }
    const char* end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, measure.number);
    measure.unit = std::string_view(rest, end);
    const bool knownUnit = measure.unit.empty() || measure.unit == "%" || measure.unit == "em" || measure.unit == "px";
    // The comparison is negated so that NaN, which `from_chars` can read, is refused too.
    if (error != std::errc() || !knownUnit || !(std::abs(measure.number) <= LargestNumber)) {
        return std::nullopt;
    }
    return measure;
}

std::string_view Unquoted(std::string_view value) {
    // The length keeps a lone quote from counting as both ends.
    const bool isQuoted = value.size() >= 2 && value.front() == '"' && value.back() == '"';
    return isQuoted ? value.substr(1, value.size() - 2) : value;
}

/// Walks through marked-up text, keeping track of the tags that are open.
class Parser {
public:
    explicit Parser(const TextFormat& format)
        : _base{.size = format.size, .lineHeight = format.lineHeight, .bold = format.bold, .italic = format.italic},
          _style(_base), _obeysTags(format.richText) {}

    RichText Parse(std::string_view text) {
        std::size_t plainStart = 0;
        std::size_t open = _obeysTags ? text.find('<') : std::string_view::npos;
        for (; open != std::string_view::npos; open = text.find('<', open + 1)) {
            const std::string_view rest = text.substr(open + 1, LongestTag);
            const std::size_t length = rest.find_first_of("<>");
            // With no '>' in reach, or another '<' before it, this one is plain text. `plainStart`
            // stays put, so it goes out with the next run.
            if (length == std::string_view::npos || rest[length] == '<') {
                continue;
            }
            // The text before a tag is added first, while its style is still in force. In "a<b>c"
            // the tag opens at 1 with length 1, so plain text resumes at 4; after a refused tag it
            // resumes at the '<' itself.
            AppendUtf8(text.substr(plainStart, open - plainStart));
            plainStart = Obey(rest.substr(0, length)) ? open + length + 2 : open;
        }
        AppendUtf8(text.substr(plainStart));
        return std::move(_result);
    }

private:
    void AppendUtf8(std::string_view text) {
        for (std::size_t position = 0; position < text.size();) {
            Append(NextCodePoint(text, position));
        }
    }

    void Append(char32_t character) {
        // Both arrays grow together, which keeps their indices equal. Dropping '\r' makes "\r\n" a
        // single line break.
        if (character != U'\r') {
            _result.characters.push_back(character == U'\t' ? U' ' : character);
            _result.styles.push_back(_style);
        }
    }

    bool Obey(std::string_view tag) {
        const std::size_t equals = tag.find('=');
        const std::string name = ToLower(tag.substr(0, equals));
        if (equals != std::string_view::npos) {
            return Open(name, Unquoted(tag.substr(equals + 1)));
        }
        return name.starts_with('/') ? Close(std::string_view(name).substr(1)) : Open(name);
    }

    bool Open(std::string_view name) {
        if (name == "br") {
            Append(U'\n');
        } else if (name == "b") {
            _style.bold = true;
        } else if (name == "i") {
            _style.italic = true;
        } else {
            return false;
        }
        return true;
    }

    bool Open(std::string_view name, std::string_view value) {
        if (name == "color") {
            return OpenColor(value);
        }
        if (name == "alpha") {
            return SetAlpha(value);
        }
        if (name == "link") {
            // A repeated id gets a new entry as well, so that neighbouring links can be told apart
            // by index.
            _style.link = _result.links.size();
            _result.links.emplace_back(value);
            return true;
        }
        const std::optional<Measure> measure = ParseMeasure(value);
        return measure && OpenMeasured(name, *measure);
    }

    bool OpenMeasured(std::string_view name, Measure measure) {
        if (name == "size") {
            _outerSizes.push_back(_style.size);
            // A sign makes the number a change to the format's size, not to the enclosing one:
            // from 40, "+4" gives 44, "-25%" 30, "150%" 60 and "20" 20.
            _style.size = Clamp((measure.hasSign ? _base.size : 0) + measure.Of(_base.size), 1.0F, LargestNumber);
        } else if (name == "rotate") {
            _style.rotation = measure.number;
        } else if (name == "voffset") {
            _style.rise = measure.Of(_style.size);
        } else if (name == "line-height") {
            // Line height is kept as a multiple of the size. At size 40 with a base of 1.2, "50%"
            // gives 0.6, "1.5em" gives 1.5, and so does "60".
            const float whole = measure.unit == "%" ? _base.lineHeight * _style.size : _style.size;
            _style.lineHeight = measure.Of(whole) / _style.size;
        } else {
            return false;
        }
        return true;
    }

    bool OpenColor(std::string_view value) {
        const std::optional<Color> color = ParseColor(value);
        if (color) {
            // May be empty, so that closing the outermost colour brings back having none.
            _outerColors.push_back(_style.color);
            _style.color = color;
        }
        return color.has_value();
    }

    bool SetAlpha(std::string_view value) {
        constexpr std::size_t Length = std::string_view("#FF").size();
        if (value.size() != Length || !value.starts_with('#')) {
            return false;
        }
        // The two digits become the alpha of a black: "#80" is read as "#00000080". No tag closes
        // alpha, so it lasts until the next one.
        const std::optional<Color> color = ParseColor("#000000" + std::string(value.substr(1)));
        if (color) {
            _style.alpha = color->a;
        }
        return color.has_value();
    }

    bool Close(std::string_view name) {
        if (name == "color") {
            Restore(_style.color, _outerColors);
        } else if (name == "size") {
            Restore(_style.size, _outerSizes);
        } else if (name == "b") {
            _style.bold = _base.bold;
        } else if (name == "i") {
            _style.italic = _base.italic;
        } else if (name == "link") {
            _style.link.reset();
        } else if (name == "rotate") {
            _style.rotation = 0;
        } else if (name == "voffset") {
            _style.rise = 0;
        } else if (name == "line-height") {
            _style.lineHeight = _base.lineHeight;
        } else {
            return false;
        }
        return true;
    }

    template <class T>
    static void Restore(T& value, std::vector<T>& outerValues) {
        // A closing tag without an opening one changes nothing here, yet is still taken out of the
        // text.
        if (!outerValues.empty()) {
            value = outerValues.back();
            outerValues.pop_back();
        }
    }

    // Has to stay ahead of `_style`, which is initialised from it.
    CharacterStyle _base;
    CharacterStyle _style;
    bool _obeysTags;
    std::vector<std::optional<Color>> _outerColors;
    std::vector<float> _outerSizes;
    RichText _result;
};

} // namespace

RichText ParseRichText(std::string_view text, const TextFormat& format) {
    return Parser(format).Parse(text);
}

std::string StripTags(std::string_view text) {
    // The same parser as for layout, so carriage returns go and tabs become spaces here too.
    const RichText parsed = ParseRichText(text, {});
    std::string plain;
    for (std::size_t i = 0; i < parsed.characters.size(); ++i) {
        // A fully transparent letter is how texts write a space that does not break.
        AppendCodePoint(plain, parsed.styles[i].alpha > 0 ? parsed.characters[i] : U' ');
    }
    return plain;
}

} // namespace Quor
