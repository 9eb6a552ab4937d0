/*
 * Runs litehtml over a page once and turns what it would draw into a flat list of items. litehtml
 * calls back into the recorder, first for fonts, measures, style sheets and pictures while it
 * parses and lays out, then to draw. Each drawing call appends to the same list, which therefore
 * runs from back to front, and the links are added last, on top. A sheet or picture that the
 * source lacks is only noted by its address, so the caller can fetch it and lay the page out
 * again.
 */
#include "platform/web/page_layout.h"

#include "base/numeric.h"

#include <litehtml/litehtml.h>

#include <algorithm>

namespace Quor::Web {
namespace {

constexpr int DefaultFontSize = 26;
constexpr int LargestFontSize = 200;
// CSS counts 400 as normal and 700 as bold. The text format knows only bold or not, so the line is
// drawn between them.
constexpr int LeastBoldWeight = 600;
constexpr int PixelsPerInch = 96;
constexpr int PointsPerInch = 72;
constexpr float UnderlineThickness = 2;

/// What a page looks like before its own styles.
constexpr const char* DefaultStyleSheet = R"(
    html, body, div, p, h1, h2, h3, h4, ul, ol, hr, header, footer, main, section, article, nav { display: block }
    head, link, meta, script, style, title { display: none }
    body { margin: 8px }
    p, h1, h2, h3, h4, ul, ol, hr { margin: 0.7em 0 }
    h1 { font-size: 1.6em }
    h2 { font-size: 1.25em }
    h1, h2, h3, h4, b, strong, th { font-weight: bold }
    i, em { font-style: italic }
    small { font-size: 0.85em }
    a { color: #00e; text-decoration: underline }
    br { display: block }
    hr { border-top: 1px solid gray }
    img { display: inline-block }
    ul, ol { padding-left: 1.4em; list-style-type: disc }
    li { display: list-item }
    table { display: table; border-collapse: separate }
    thead, tbody { display: table-row-group; vertical-align: middle }
    tr { display: table-row; vertical-align: inherit }
    td, th { display: table-cell; vertical-align: inherit }
)";

Color ToColor(litehtml::web_color color) {
    return Color::FromBytes(color.red, color.green, color.blue, color.alpha);
}

/// A page may give any size, and only as fractions can such sizes be summed.
Rect ToRect(const litehtml::position& box) {
    return {static_cast<float>(box.x), static_cast<float>(box.y), static_cast<float>(box.width),
            static_cast<float>(box.height)};
}

// litehtml's list of styles begins with none and hidden, so the comparison rules out both.
bool IsVisible(const litehtml::border& side) {
    return side.width > 0 && side.style > litehtml::border_style_hidden;
}

/// litehtml follows a null pointer from a root that is laid out as a part of a table.
class Root final : public litehtml::html_tag {
public:
    using html_tag::html_tag;
    void parse_styles(bool isRepeated) override {
        html_tag::parse_styles(isRepeated);
        // This is set after the styles are parsed, so no `display` rule of the page can override
        // it.
        m_display = litehtml::display_block;
    }
};

/// Measures for the HTML engine, and writes down what it would draw.
class PageRecorder final : public litehtml::document_container {
public:
    PageRecorder(const PageSource& source, Vector2 viewSize)
        : _source(source), _view(0, 0, RoundToInt(viewSize.x), RoundToInt(viewSize.y)) {}

    PageLayout Record() {
        litehtml::context context;
        context.load_master_stylesheet(DefaultStyleSheet);
        // The document keeps a pointer to this recorder and calls it even while being destroyed,
        // to delete its fonts. It is local so that it goes first.
        const auto document = litehtml::document::createFromUTF8(_source.Html.c_str(), this, &context);
        document->render(_view.width);
        // The page fills at least the view: a document 250 high in a view of 600 is reported as
        // 600. The same box is the clip for drawing, and litehtml leaves out what lies outside it,
        // so it has to span the whole page and not just the visible part.
        const litehtml::position page(0, 0, _view.width, std::max(document->height(), _view.height));
        document->draw(0, 0, 0, &page);
        for (const auto& anchor : document->root()->select_all("a[href]")) {
            AddLink(*anchor);
        }
        _layout.Height = static_cast<float>(page.height);
        // This empties the recorder, so each one serves for a single page.
        return std::move(_layout);
    }

private:
    /// A font's place in `_fonts`, counted from 1.
    using Handle = litehtml::uint_ptr;

    struct Font {
        TextFormat Format;
        bool IsUnderlined = false;
        float Descent = 0;
    };

    // Text

    Handle create_font(const char*, int size, int weight, litehtml::font_style style, unsigned decoration,
                       litehtml::font_metrics* metrics) override {
        const TextFormat format{.size = static_cast<float>(std::clamp(size, 1, LargestFontSize)),
                                .bold = weight >= LeastBoldWeight,
                                .italic = style == litehtml::fontStyleItalic,
                                .wrap = false,
                                .richText = false,
                                .align = TextAlign::Left};
        // One letter stands for the whole font. The ascent is the difference of the two rounded
        // values, so that ascent and descent add up to the height. For 31.4 and 7.6 that gives 31,
        // 8 and 23, while rounding 23.8 by itself would give 24 and a sum of 32.
        const TextLayout sample = LayOutText("x", format, {});
        metrics->height = RoundToInt(sample.size.y);
        metrics->descent = RoundToInt(sample.end.y);
        metrics->ascent = metrics->height - metrics->descent;
        // This is an estimate and not a measure: a font of size 26 gets 13.
        metrics->x_height = RoundToInt(format.size / 2);
        _fonts.push_back({format, (decoration & litehtml::font_decoration_underline) != 0, sample.end.y});
        // The size after the push is the new font's handle. The first font gets 1, and lookups
        // subtract 1 again.
        return _fonts.size();
    }

    int text_width(const char* text, Handle font) override {
        // Widths are whole pixels here, and the exact comparison in `AddWord` relies on that.
        return RoundToInt(LayOutText(text, _fonts.at(font - 1).Format, {}).end.x);
    }

    void draw_text(Handle, const char* text, Handle handle, litehtml::web_color color,
                   const litehtml::position& box) override {
        const Font& font = _fonts.at(handle - 1);
        const Rect area = ToRect(box);
        if (font.IsUnderlined) {
            // The baseline lies the font's descent above the bottom of the box, and the line
            // starts one thickness below it. With the bottom at 100 and a descent of 7, it covers
            // 95 to 97.
            const float top = area.Max().y - font.Descent + UnderlineThickness;
            Add({area.x, top, area.width, UnderlineThickness}, BoxPaint{.color = ToColor(color)});
        }
        AddWord(area, {text, font.Format, ToColor(color)});
    }

    // Extends the latest run if this word starts exactly where that one ends, on the same line and
    // with the same look. A run at x 10 with width 40 takes in a word at x 50 with width 30 and
    // becomes 70 wide. Any gap or difference starts a new run.
    void AddWord(Rect area, TextRun word) {
        if (_lastRun) {
            PageItem& item = _layout.Items.at(*_lastRun);
            auto& run = std::get<TextRun>(item.Content);
            const bool isNeighbour = item.Area.y == area.y && item.Area.Max().x == area.x;
            if (isNeighbour && run.Format == word.Format && run.Ink == word.Ink) {
                run.Text += word.Text;
                item.Area.width += area.width;
                return;
            }
        }
        _lastRun = _layout.Items.size();
        Add(area, std::move(word));
    }

    // Twelve points make 16 pixels. The factor 1.0 keeps the division from truncating: 11 points
    // are 14.67 and become 15, not 14.
    int pt_to_px(int points) const override { return RoundToInt(1.0 * points * PixelsPerInch / PointsPerInch); }
    int get_default_font_size() const override { return DefaultFontSize; }
    const char* get_default_font_name() const override { return "sans-serif"; }

    // Shapes

    void draw_list_marker(Handle, const litehtml::list_marker& marker) override {
        const Rect area = ToRect(marker.pos);
        // Half the width as radius turns a square marker into a disc, whatever type of marker the
        // list asks for.
        Add(area, BoxPaint{.color = ToColor(marker.color), .radius = area.width / 2});
    }

    void draw_background(Handle, const litehtml::background_paint& paint) override {
        // Colour and picture are independent, and the picture is added second so that it covers
        // the colour. The top left radius serves for all four corners.
        if (paint.color.alpha != 0) {
            Add(ToRect(paint.clip_box),
                BoxPaint{.color = ToColor(paint.color), .radius = static_cast<float>(paint.border_radius.top_left_x)});
        }
        if (const Shared<Sprite> picture = FindPicture(paint.image)) {
            Add(ToRect({paint.position_x, paint.position_y, paint.image_size.width, paint.image_size.height}), picture);
        }
    }

    void draw_borders(Handle, const litehtml::borders& borders, const litehtml::position& box, bool) override {
        // The names follow the order of the members in litehtml's struct, which starts with the
        // left side, unlike CSS shorthand.
        const auto& [left, top, right, bottom, radius] = borders;
        // A rounded border becomes one outlined box, which has a single width and colour, so the
        // top side speaks for all four. Otherwise each side is a strip of its own.
        if (radius.top_left_x > 0 && IsVisible(top)) {
            Add(ToRect(box), BoxPaint{.color = Color::Clear,
                                      .radius = static_cast<float>(radius.top_left_x),
                                      .borderWidth = static_cast<float>(top.width),
                                      .borderColor = ToColor(top.color)});
            return;
        }
        const Rect area = ToRect(box);
        // The strips lie inside the box: for a box 100 wide, a right side of 3 starts at 97. They
        // overlap at the corners, where the one added later shows.
        const Vector2 first = ToVector2({left.width, top.width});
        const Vector2 last = ToVector2({right.width, bottom.width});
        AddSide(left, {area.x, area.y, first.x, area.height});
        AddSide(top, {area.x, area.y, area.width, first.y});
        AddSide(right, {area.Max().x - last.x, area.y, last.x, area.height});
        AddSide(bottom, {area.x, area.Max().y - last.y, area.width, last.y});
    }

    void AddSide(const litehtml::border& side, Rect area) {
        if (IsVisible(side)) {
            Add(area, BoxPaint{.color = ToColor(side.color)});
        }
    }

    /// A link inside a paragraph gets an area on each of its lines.
    void AddLink(litehtml::element& anchor) {
        const Link link{.Id = anchor.get_attr("id", "link"),
                        .Target = anchor.get_attr("href", ""),
                        .IsMessage = anchor.get_attr("data-message") != nullptr};
        const Rect box = ToRect(anchor.get_placement());
        if (anchor.get_display() != litehtml::display_inline) {
            const litehtml::margins padding = anchor.get_paddings();
            // The placement covers the content alone, so the padding is added to make the whole
            // button respond. Content from 20 to 120 with a padding of 8 on both sides gives 12 to
            // 128.
            Add(Rect::FromMinMax(box.Min() - ToVector2({padding.left, padding.top}),
                                 box.Max() + ToVector2({padding.right, padding.bottom})),
                link);
            return;
        }
        litehtml::position::vector lines;
        anchor.get_inline_boxes(lines);
        for (const litehtml::position& line : lines) {
            const Rect part = ToRect(line);
            // The line boxes are relative to the anchor, so its own position is added to each.
            Add({box.x + part.x, box.y + part.y, part.width, part.height}, link);
        }
    }

    void Add(Rect area, decltype(PageItem::Content) content) { _layout.Items.push_back({area, std::move(content)}); }

    // Elements

    litehtml::element::ptr create_element(const char* tag, const litehtml::string_map&,
                                          const litehtml::document::ptr& document) override {
        // Null leaves it to litehtml to create its usual element for the tag.
        return tag == std::string_view("html") ? std::make_shared<Root>(document) : nullptr;
    }

    // Files

    void import_css(std::string& text, const std::string& address, std::string&) override {
        // A sheet that could not be fetched is present but empty, so it is not reported as missing
        // again. Each sheet is handed out once per page, which also ends a longer circle, where
        // one sheet imports another that imports the first.
        const auto sheet = _source.StyleSheets.find(address);
        if (sheet == _source.StyleSheets.end()) {
            _layout.MissingStyleSheets.insert(address);
        } else if (_importedSheets.insert(address).second) { // A sheet may import itself.
            text = sheet->second;
        }
    }

    void load_image(const char* address, const char*, bool) override {
        // Only the key counts here. A picture that is listed without a sprite is not asked for
        // again, and is simply not drawn.
        if (!_source.Pictures.contains(address)) {
            _layout.MissingPictures.insert(address);
        }
    }

    void get_image_size(const char* address, const char*, litehtml::size& size) override {
        // For an unknown picture the size stays as litehtml passed it in.
        if (const Shared<Sprite> picture = FindPicture(address)) {
            size.width = RoundToInt(picture->size.x);
            size.height = RoundToInt(picture->size.y);
        }
    }

    Shared<Sprite> FindPicture(const std::string& address) const {
        const auto picture = _source.Pictures.find(address);
        return picture == _source.Pictures.end() ? Shared<Sprite>() : picture->second;
    }

    // The view

    void get_client_rect(litehtml::position& client) const override { client = _view; }

    void get_media_features(litehtml::media_features& media) const override {
        media.type = litehtml::media_type_screen;
        // Media queries take the view for the whole screen, so a rule for at most 600 pixels
        // applies when the view is 600 wide or less.
        media.width = media.device_width = _view.width;
        media.height = media.device_height = _view.height;
        media.resolution = PixelsPerInch;
    }

    // What a recorded page has no use for

    void delete_font(Handle) override {}
    void set_caption(const char*) override {}
    void set_base_url(const char*) override {}
    void link(const litehtml::document::ptr&, const litehtml::element::ptr&) override {}
    void on_anchor_click(const char*, const litehtml::element::ptr&) override {}
    void set_cursor(const char*) override {}
    void transform_text(std::string&, litehtml::text_transform) override {}
    void set_clip(const litehtml::position&, const litehtml::border_radiuses&, bool, bool) override {}
    void del_clip() override {}
    void get_language(std::string&, std::string&) const override {}

    // Held by reference, so the source must outlive the recorder.
    const PageSource& _source;
    litehtml::position _view;
    std::vector<Font> _fonts;
    std::set<std::string> _importedSheets;
    PageLayout _layout;
    // The place of the latest text in the layout's items. It need not be the last item, since an
    // underlined word adds its line first. An index stays right when the vector grows, where a
    // pointer would not.
    std::optional<std::size_t> _lastRun;
};

} // namespace

PageLayout LayOutPage(const PageSource& source, Vector2 viewSize) {
    return PageRecorder(source, viewSize).Record();
}

} // namespace Quor::Web
