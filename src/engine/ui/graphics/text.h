#pragma once

#include "engine/render/text/text_layout.h"
#include "engine/ui/graphics/graphic.h"

#include <functional>

namespace Quor {

/// Rich text that wraps in its rectangle and shrinks rather than overflow it.
class Text final : public Graphic {
public:
    using Translator = std::function<std::string(const std::string& key)>;

    /// Installs the game's look-up of text keys. Without one a key is shown as it stands.
    static void SetTranslator(Translator translator);
    /// Looks every key up again, after the language has changed or the texts have loaded.
    static void Retranslate();

    Text();

    const std::string& GetText();
    /// What a reader sees: the text without its tags.
    std::string PlainText() { return _richText ? StripTags(GetText()) : GetText(); }
    /// Replaces the text, and any key.
    void SetText(std::string text);
    /// Shows the key's text, in whatever the language is from now on.
    void SetKey(std::string key);

    float FontSize() const { return _fontSize; }
    void SetFontSize(float size);
    void SetBold(bool isBold);

    /// The glyphs in the present rectangle, from its bottom left corner.
    const TextLayout& Layout();
    /// The id of the link tag under a screen point.
    std::optional<std::string> LinkAt(Vector2 screenPoint);

    Extent MeasureWidth() override;
    Extent MeasureHeight(float width) override;
    void Paint(DrawList& list, Rect area) override;

    /// When set, glyphs fade to this at their foot.
    std::optional<Color> ColorBottom;
    float Outline = 0;
    Color OutlineColor = Color::Black;
    /// How far a hard shadow, in the outline's colour, drops.
    float Drop = 0;
    /// For text that types itself out. Negative shows all.
    int VisibleCharacters = -1;

private:
    static constexpr float DefaultFontSize = 28;
    static constexpr float DefaultMinFontSize = 8;
    static constexpr float DefaultLineHeight = 1.3F;

    void Reshape();
    TextFormat Format() const;
    Vector2 NaturalSize();
    const TextLayout& LayoutIn(Vector2 box);

    std::string _text;
    std::string _key;
    float _fontSize = DefaultFontSize;
    float _minFontSize = DefaultMinFontSize;
    float _lineHeight = DefaultLineHeight;
    bool _bold = false;
    bool _italic = false;
    bool _wrap = true;
    bool _richText = true;
    TextAlign _align = TextAlign::Center;
    TextVerticalAlign _valign = TextVerticalAlign::Middle;
    FIELDS(_text, _key, _fontSize, _minFontSize, _lineHeight, _bold, _italic, _wrap, _richText, _align, _valign,
           ColorBottom, Outline, OutlineColor, Drop, VisibleCharacters)

    bool _isTranslated = false;
    std::optional<Vector2> _naturalSize;
    std::optional<Vector2> _layoutBox;
    TextLayout _layout;
};

} // namespace Quor
