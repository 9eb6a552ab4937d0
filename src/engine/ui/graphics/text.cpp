/*
 * Keeps a string, given directly or looked up from a key, and turns it into glyphs for measuring
 * and painting. GetText translates a key on first use, through one translator shared by all texts,
 * and keeps the result until the key is set again. Two results are cached: the unconstrained size,
 * and the glyphs for the last box asked for. The setters go through Reshape, which makes both
 * stale.
 */
#include "engine/ui/graphics/text.h"

#include "engine/loop/loop.h"
#include "engine/render/draw_list.h"
#include "engine/scene/lookup.h"

#include <cmath>

namespace Quor {

REGISTER_COMPONENT(Text);

namespace {

constexpr Color DefaultInk = Color::FromBytes(0x3B, 0x2F, 0x52);
/// The height that a text keeps when its neighbours need the room.
constexpr float LeastHeightInSizes = 0.75F;
/// Measured text is given this much more, so that rounding in the layout never makes it wrap or shrink.
constexpr float Leeway = 0.5F;

Text::Translator translate;

const Loop::System TranslatorReset(Loop::Phase::Layout, nullptr, [] { translate = nullptr; });

} // namespace

void Text::SetTranslator(Translator translator) {
    translate = std::move(translator);
    Retranslate();
}

void Text::Retranslate() {
    // Inactive texts are included because they keep their finished translation, and would come
    // back in the old language.
    for (const Ref<Text>& text : FindComponents<Text>(Inactive::Include)) {
        if (!text->_key.empty()) {
            text->SetKey(text->_key);
        }
    }
}

Text::Text() {
    _color = DefaultInk;
}

const std::string& Text::GetText() {
    // The exchange raises the flag as it tests it, so the translator runs once for each SetKey.
    if (!_key.empty() && !std::exchange(_isTranslated, true)) {
        _text = translate ? translate(_key) : _key;
    }
    return _text;
}

void Text::SetText(std::string text) {
    // The early return needs an empty key: with a key set, even equal text must go on to clear it,
    // or Retranslate would overwrite the text later.
    if (_key.empty() && text == _text) {
        return;
    }
    _key.clear();
    _text = std::move(text);
    Reshape();
}

void Text::SetKey(std::string key) {
    _key = std::move(key);
    _text.clear();
    _isTranslated = false;
    Reshape();
}

void Text::SetFontSize(float size) {
    _fontSize = size;
    Reshape();
}

void Text::SetBold(bool isBold) {
    _bold = isBold;
    Reshape();
}

void Text::Reshape() {
    _naturalSize = _layoutBox = std::nullopt;
    InvalidateLayout();
}

TextFormat Text::Format() const {
    return {.size = _fontSize,
            .minSize = _minFontSize,
            .lineHeight = _lineHeight,
            .bold = _bold,
            .italic = _italic,
            .wrap = _wrap,
            .richText = _richText,
            .align = _align,
            .verticalAlign = _valign};
}

Vector2 Text::NaturalSize() {
    if (!_naturalSize) {
        // Empty text still keeps one line's height, 28 * 1.3 = 36.4 by default. GetText must run
        // before `_text` is read, since it fills in the translation.
        _naturalSize = GetText().empty() ? Vector2{0, _fontSize * _lineHeight} : LayOutText(_text, Format(), {}).size;
    }
    return *_naturalSize;
}

Extent Text::MeasureWidth() {
    // A natural width of 100.2 becomes ceil(100.7) = 101.
    return {0, GetText().empty() ? 0 : std::ceil(NaturalSize().x + Leeway)};
}

Extent Text::MeasureHeight(float width) {
    Vector2 size = NaturalSize();
    // Only a width narrower than the natural one forces new line breaks; otherwise the cached size
    // serves.
    if (_wrap && width > 0 && width < size.x) {
        TextFormat unshrunk = Format();
        unshrunk.minSize = 0;
        size = LayOutText(_text, unshrunk, {width, 0}).size;
    }
    return {_fontSize * LeastHeightInSizes, std::ceil(size.y + Leeway)};
}

const TextLayout& Text::LayoutIn(Vector2 box) {
    // An unset `_layoutBox` differs from any box, so the first call after Reshape always lays out.
    if (_layoutBox != box) {
        _layoutBox = box;
        _layout = LayOutText(GetText(), Format(), Max(box, Vector2::One));
    }
    return _layout;
}

const TextLayout& Text::Layout() {
    return LayoutIn(GetRect()->Size());
}

std::optional<std::string> Text::LinkAt(Vector2 screenPoint) {
    const Ref<RectTransform> rect = GetRect();
    // Glyph positions count from the rectangle's bottom left corner, hence the subtraction of its
    // minimum.
    const std::string* id = Layout().LinkAt(rect->ScreenToLocal(screenPoint) - rect->LocalRect().Min());
    return id ? std::optional(*id) : std::nullopt;
}

void Text::Paint(DrawList& list, Rect area) {
    if (GetText().empty()) {
        return;
    }
    const TextLayout& layout = LayoutIn(area.Size());
    // Outline and drop shrink with the glyphs: at size 14 instead of 28, an outline of 4 is drawn
    // as 2.
    const float shrinkage = layout.fontSize / _fontSize;
    list.AddText(area.Min(), layout,
                 {.color = _color,
                  .bottomColor = ColorBottom,
                  .outlineWidth = Outline * shrinkage,
                  .outlineColor = OutlineColor,
                  .shadowOffset = {0, -Drop * shrinkage},
                  .shadowColor = Drop > 0 ? OutlineColor : Color::Clear,
                  .visibleCharacters = VisibleCharacters});
}

} // namespace Quor
