/*
 * Breaks marked-up text into lines, shrinks it if need be and places its glyphs in a box. A
 * `Typesetter` parses and shapes the text once, at full size; an attempt at wrapping then just
 * multiplies the stored advances by a scale. `LayOut` settles the scale first, evens out the lines
 * at that scale and places them from the top down, with y pointing up. Characters, styles,
 * advances and breaks share one index, to which glyphs refer through `character`.
 */
#include "engine/render/text/text_layout.h"

#include "engine/render/text/font.h"
#include "engine/render/text/rich_text.h"

#include <linebreak.h>

#include <algorithm>

namespace Quor {
namespace {

/// Lets text fit a box that was sized by measuring it, whatever the rounding.
constexpr float FitTolerance = 0.05F;
/// The part of a line that ink can reach, in sizes. The spacing beyond it may stick out of a box.
constexpr float InkHeight = 1.1F;
/// Shaping takes the square of the length where accents follow one another without end.
constexpr std::size_t LongestRun = 1000;
// Each step halves the gap between a size that is accepted and one that is too large: between 20
// and 40 it ends at 20 / 128, about 0.16.
constexpr int ShrinkSteps = 7;
constexpr int BalanceSteps = 6;

std::uint64_t layoutCount = 0;

/// A range of characters set on one line.
struct Line {
    // The range stops before `end`. It takes in trailing blanks and the line's own '\n', which
    // `width` leaves out.
    std::size_t begin = 0;
    std::size_t end = 0;
    float width = 0;
    float height = 0;
    float largestSize = 0;
};

/// One way to break the text into lines, at a fraction of its full size.
struct Wrapping {
    float scale = 1;
    /// No line gets wider than this.
    float limit = 0;
    std::vector<Line> lines;
    Vector2 size;
    bool splitsWord = false;

    void Add(const Line& line) {
        lines.push_back(line);
        size = {std::max(size.x, line.width), size.y + line.height};
    }
};

/// The character as the library for line breaks gets it: that one ends the program at the letters of flags and at
/// U+FFFF, and lets lines begin with a small kana.
char32_t ForLineBreaks(char32_t character) {
    constexpr std::u32string_view SmallKana = U"ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶー"
                                              U"ㇰㇱㇲㇳㇴㇵㇶㇷㇸㇹㇺㇻㇼㇽㇾㇿｧｨｩｪｫｬｭｮｯｰ";
    constexpr char32_t Letter = U'A';
    constexpr char32_t NeverFirst = U'々';
    // One character goes in and one comes out, so that the breaks keep the text's indices.
    const bool isOfFlag = character >= U'🇦' && character <= U'🇿';
    if (isOfFlag || character == U'\uFFFF') {
        return Letter;
    }
    return SmallKana.find(character) == std::u32string_view::npos ? character : NeverFirst;
}

bool IsBlank(char32_t character) {
    // Blanks may hang over the end of a line. An ideographic space is not among them and takes up
    // width.
    return character == U' ' || character == U'\n';
}

float ShareBefore(TextAlign align) {
    if (align == TextAlign::Center) {
        return 0.5F;
    }
    return align == TextAlign::Right ? 1 : 0;
}

float ShareAbove(TextVerticalAlign align) {
    if (align == TextVerticalAlign::Middle) {
        return 0.5F;
    }
    return align == TextVerticalAlign::Bottom ? 1 : 0;
}

/// Shapes a text once, then finds the size and the line breaks with which it fits its box.
class Typesetter {
public:
    Typesetter(std::string_view text, const TextFormat& format, Vector2 box)
        : _format(format), _box(box), _text(ParseRichText(text, format)) {
        Shape();
        FindBreakOpportunities();
    }

    TextLayout LayOut() const {
        const Wrapping wrapping = Balanced(BestWrapping());
        TextLayout layout{.size = wrapping.size,
                          .fontSize = _format.size * wrapping.scale,
                          .lineCount = static_cast<int>(wrapping.lines.size())};
        // A side of zero or less sets no bound. The text's own size stands in for it, so shorter
        // lines are still aligned against the widest.
        const Vector2 box{_box.x > 0 ? _box.x : layout.size.x, _box.y > 0 ? _box.y : layout.size.y};
        // In a box 100 high, text 40 high set in the middle starts at 100 - 60 * 0.5 = 70.
        float top = box.y - (box.y - layout.size.y) * ShareAbove(_format.verticalAlign);
        for (const Line& line : wrapping.lines) {
            const float left = (box.x - line.width) * ShareBefore(_format.align);
            Place(line, {left, top - line.height}, wrapping.scale, layout);
            top -= line.height;
        }
        return layout;
    }

private:
    std::size_t Length() const { return _text.characters.size(); }

    void Shape() {
        _advances.resize(Length());
        for (std::size_t begin = 0, end = 0; begin < Length(); begin = end) {
            const bool bold = _text.styles[begin].bold;
            // A change of size or colour does not split a run: shaped distances are in sizes, and
            // the character's own size is applied below.
            while (end < Length() && end - begin < LongestRun && _text.styles[end].bold == bold) {
                ++end;
            }
            for (ShapedGlyph glyph : ShapeRun(std::u32string_view(_text.characters).substr(begin, end - begin), bold)) {
                glyph.character += begin;
                if (_text.characters[glyph.character] != U'\n') {
                    // Added up because a character may have several glyphs. A newline keeps an
                    // advance of 0 and gets no glyph.
                    _advances[glyph.character] += glyph.advance * _text.styles[glyph.character].size;
                    _glyphs.push_back(glyph);
                }
            }
        }
    }

    void FindBreakOpportunities() {
        _breaks.resize(Length());
        if (Length() > 0) {
            std::vector<utf32_t> characters(Length());
            std::ranges::transform(_text.characters, characters.begin(), ForLineBreaks);
            set_linebreaks_utf32(characters.data(), Length(), "ja", _breaks.data());
        }
    }

    Wrapping BestWrapping() const {
        Wrapping full = Wrap(0, Length(), 1, _box.x);
        if (_format.minSize <= 0 || _format.minSize >= _format.size || Fits(full)) {
            return full;
        }
        // The smallest size is the fallback even if it does not fit either. With `best` at 0.5 and
        // `tooLarge` at 1, the search tries 0.75, then 0.875 if that fits or 0.625 if not.
        Wrapping best = Wrap(0, Length(), _format.minSize / _format.size, _box.x);
        float tooLarge = 1;
        for (int step = 0; step < ShrinkSteps; ++step) {
            Wrapping candidate = Wrap(0, Length(), (best.scale + tooLarge) / 2, _box.x);
            if (Fits(candidate)) {
                best = std::move(candidate);
            } else {
                tooLarge = candidate.scale;
            }
        }
        return best;
    }

    /// Makes the lines of each paragraph as equal as their number allows. So no word is left alone on the last one.
    Wrapping Balanced(Wrapping wrapping) const {
        if (wrapping.lines.size() < 2 || wrapping.splitsWord) {
            return wrapping;
        }
        Wrapping balanced{.scale = wrapping.scale};
        for (std::size_t begin = 0, end = 0; begin < Length(); begin = end) {
            // Just past the newline, or the end of the text when there is none: "ab\ncd" gives 0
            // to 3, then 3 to 5.
            end = std::min(_text.characters.find(U'\n', begin), Length() - 1) + 1;
            for (const Line& line : BalancedParagraph(begin, end, wrapping.scale).lines) {
                balanced.Add(line);
            }
        }
        return balanced;
    }

    Wrapping BalancedParagraph(std::size_t begin, std::size_t end, float scale) const {
        Wrapping paragraph = Wrap(begin, end, scale, _box.x);
        float tooNarrow = 0;
        // Looks for the narrowest width that keeps the number of lines and splits no word. Lines
        // of 300 and 60 are tried at 150, where two cannot hold 360, and then at 225. An accepted
        // candidate's real width is the next upper bound.
        for (int step = 0; step < BalanceSteps && paragraph.lines.size() > 1; ++step) {
            Wrapping candidate = Wrap(begin, end, scale, (tooNarrow + paragraph.size.x) / 2);
            if (candidate.lines.size() == paragraph.lines.size() && !candidate.splitsWord) {
                paragraph = std::move(candidate);
            } else {
                tooNarrow = candidate.limit;
            }
        }
        return paragraph;
    }

    bool Fits(const Wrapping& wrapping) const {
        // There is a last line even for empty text, because `Wrap` adds one before it tests the
        // range.
        const Line& last = wrapping.lines.back();
        // At size 40 and line height 1.5 the last line is 60 high but its ink reaches 44, so 16
        // may stick out.
        const float spacing = std::max(last.height - last.largestSize * InkHeight, 0.0F);
        const bool fitsAcross = _box.x <= 0 || wrapping.size.x <= _box.x + FitTolerance;
        const bool fitsDown = _box.y <= 0 || wrapping.size.y - spacing <= _box.y + FitTolerance;
        return fitsAcross && fitsDown && !wrapping.splitsWord;
    }

    Wrapping Wrap(std::size_t begin, std::size_t end, float scale, float limit) const {
        Wrapping wrapping{.scale = scale, .limit = limit};
        do {
            // `end` lies just past a newline or at the end of the text, so a line cannot run
            // beyond it.
            const std::size_t endOfLine = EndOfLine(begin, wrapping);
            wrapping.Add(Measure(begin, endOfLine, scale));
            begin = endOfLine;
        } while (begin < end);
        // A final newline opens one more, empty line, so "a\n" has two.
        if (end == Length() && _text.characters.ends_with(U'\n')) {
            wrapping.Add(Measure(end, end, scale));
        }
        return wrapping;
    }

    std::size_t EndOfLine(std::size_t begin, Wrapping& wrapping) const {
        const bool wraps = _format.wrap && wrapping.limit > 0;
        std::size_t lastOpportunity = begin;
        float width = 0;
        for (std::size_t i = begin; i < Length(); ++i) {
            if (_text.characters[i] == U'\n') {
                return i + 1;
            }
            width += _advances[i] * wrapping.scale;
            // `i > begin` leaves at least one character on a line, without which `Wrap` would not
            // advance. With 10 for each character and a limit of 100, "hello world" reaches 110 at
            // the 'd' and breaks after the space, at 6. If no break was allowed since `begin`, the
            // word is split before `i`.
            if (wraps && i > begin && width > wrapping.limit + FitTolerance && !IsBlank(_text.characters[i])) {
                wrapping.splitsWord = wrapping.splitsWord || lastOpportunity == begin;
                return lastOpportunity == begin ? i : lastOpportunity;
            }
            // Noted after the width test, since the break lies behind this character.
            if (_breaks[i] == LINEBREAK_ALLOWBREAK) {
                lastOpportunity = i + 1;
            }
        }
        return Length();
    }

    Line Measure(std::size_t begin, std::size_t end, float scale) const {
        if (begin == end) {
            // An empty line has no character to take a style from, so it gets the format's size
            // and line height.
            return {begin, end, 0, _format.size * _format.lineHeight * scale, _format.size * scale};
        }
        Line line{begin, end};
        float pen = 0;
        for (std::size_t i = begin; i < end; ++i) {
            const CharacterStyle& style = _text.styles[i];
            pen += _advances[i] * scale;
            // Blanks count once something follows them, so trailing ones do not shift centred or
            // right-aligned text.
            line.width = IsBlank(_text.characters[i]) ? line.width : pen;
            line.height = std::max(line.height, style.size * style.lineHeight * scale);
            line.largestSize = std::max(line.largestSize, style.size * scale);
        }
        return line;
    }

    void Place(const Line& line, Vector2 corner, float scale, TextLayout& layout) const {
        Vector2 pen{corner.x, corner.y + line.height / 2 - line.largestSize * GlyphMiddle};
        std::optional<std::size_t> previousLink;
        // The binary search relies on `_glyphs` being sorted by character, as shaping from left to
        // right leaves them.
        auto glyph = std::partition_point(_glyphs.begin(), _glyphs.end(),
                                          [&](const ShapedGlyph& shaped) { return shaped.character < line.begin; });
        for (; glyph != _glyphs.end() && glyph->character < line.end; ++glyph) {
            const PlacedGlyph& placed = layout.glyphs.emplace_back(PlaceGlyph(*glyph, pen, scale));
            const std::optional<std::size_t> link = _text.styles[glyph->character].link;
            // `previousLink` starts empty on each line, so a link that wraps gets an area on each
            // of its lines.
            if (link && link != previousLink) {
                layout.links.push_back({_text.links[*link], {pen.x, corner.y, 0, line.height}});
            }
            if (link) {
                layout.links.back().area.width += placed.advance;
            }
            previousLink = link;
            pen.x += placed.advance;
        }
        // Each line overwrites this, so it ends up as the pen's place after the last one.
        layout.end = pen;
    }

    PlacedGlyph PlaceGlyph(const ShapedGlyph& glyph, Vector2 pen, float scale) const {
        const CharacterStyle& style = _text.styles[glyph.character];
        const float size = style.size * scale;
        // The offset is in sizes, but `rise` is a length at full size and takes the scale alone.
        // Neither moves the pen.
        return {.id = glyph.id,
                .position = pen + glyph.offset * size + Vector2::Up * (style.rise * scale),
                .advance = glyph.advance * size,
                .size = size,
                .rotation = style.rotation,
                .character = static_cast<int>(glyph.character),
                .bold = style.bold,
                .italic = style.italic,
                .color = style.color,
                .alpha = style.alpha};
    }

    TextFormat _format;
    Vector2 _box;
    RichText _text;
    std::vector<ShapedGlyph> _glyphs;
    /// For each character: its width at full size, and whether a line may end after it.
    std::vector<float> _advances;
    std::vector<char> _breaks;
};

} // namespace

const std::string* TextLayout::LinkAt(Vector2 point) const {
    // The result points into `links`, so it lasts no longer than they do.
    for (const TextLink& link : links) {
        if (link.area.Contains(point)) {
            return &link.id;
        }
    }
    return nullptr;
}

TextLayout LayOutText(std::string_view text, const TextFormat& format, Vector2 box) {
    ++layoutCount;
    return Typesetter(text, format, box).LayOut();
}

std::uint64_t TextLayoutCount() {
    return layoutCount;
}

} // namespace Quor
