/*
 * Shapes runs of text with HarfBuzz and rasterises single glyphs with FreeType. Both libraries
 * open the same file for a weight, so the glyph ids that shaping returns are the ones rasterising
 * can load. Shaping gives distances as shares of the font size, while a request for a picture
 * carries its size in quarter pixels. Both weights are opened at the first use of either and then
 * kept.
 */
#include "engine/render/text/font.h"

#include <freetype/freetype.h>
#include <freetype/ftglyph.h>
#include <freetype/ftoutln.h>
#include <freetype/ftstroke.h>
#include <hb.h>

#include <memory>
#include <stdexcept>
#include <string>

namespace Quor {
namespace {

constexpr const char* RegularFile = "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc";
constexpr const char* BoldFile = "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc";
/// FreeType counts in 64ths of a pixel.
constexpr int FixedPerStep = 64 / GlyphRequest::StepsPerPixel;

template <auto Release>
struct Releaser {
    void operator()(auto* handle) const { Release(handle); }
};

template <class T, auto Release>
using Handle = std::unique_ptr<T, Releaser<Release>>;

using GlyphHandle = Handle<FT_GlyphRec, FT_Done_Glyph>;

/// One weight of the typeface, opened for shaping and for rasterising.
class Face {
public:
    explicit Face(const char* file) {
        FT_Library library = nullptr;
        FT_Init_FreeType(&library);
        _library.reset(library);
        if (FT_New_Face(library, file, 0, &_face) != 0) {
            throw std::runtime_error(std::string("Cannot open the font ") + file);
        }
        // HarfBuzz counts references: the font keeps its face and the face its blob, so both
        // handles may go when the constructor ends. Index 0 has to match the one given to
        // FreeType, or the glyph ids could differ.
        const Handle<hb_blob_t, hb_blob_destroy> blob(hb_blob_create_from_file(file));
        const Handle<hb_face_t, hb_face_destroy> face(hb_face_create(blob.get(), 0));
        _shaper.reset(hb_font_create(face.get()));
    }

    std::vector<ShapedGlyph> Shape(std::u32string_view text) const {
        // Without ligatures every character can be coloured, revealed and wrapped by itself.
        constexpr hb_feature_t NoLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START,
                                           HB_FEATURE_GLOBAL_END};
        const Handle<hb_buffer_t, hb_buffer_destroy> buffer(hb_buffer_create());
        const auto length = static_cast<int>(text.size());
        hb_buffer_add_utf32(buffer.get(), reinterpret_cast<const std::uint32_t*>(text.data()), length, 0, length);
        hb_buffer_set_direction(buffer.get(), HB_DIRECTION_LTR);
        hb_buffer_set_language(buffer.get(), hb_language_from_string("en", -1));
        // Fills in what is still unset, here the script. Direction and language are set before it,
        // so neither follows the text or the process's locale.
        hb_buffer_guess_segment_properties(buffer.get());
        hb_shape(_shaper.get(), buffer.get(), &NoLigatures, 1);

        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
        const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer.get(), nullptr);
        const float unitsPerSize = _face->units_per_EM;
        std::vector<ShapedGlyph> glyphs(count);
        for (unsigned i = 0; i < count; ++i) {
            // A new HarfBuzz font measures in font units, so an advance of 500 at 1000 units per
            // em becomes 0.5. The cluster is an index into `text`, and several glyphs can share
            // one, as a letter and its accent may.
            glyphs[i] = {.id = infos[i].codepoint,
                         .character = infos[i].cluster,
                         .advance = static_cast<float>(positions[i].x_advance) / unitsPerSize,
                         .offset = ToVector2({positions[i].x_offset, positions[i].y_offset}) / unitsPerSize};
        }
        return glyphs;
    }

    /// The glyph's coverage as a bitmap glyph, or null.
    GlyphHandle Render(const GlyphRequest& request) const {
        // Without a resolution a point is a pixel, so 96 steps give 1536 / 64 = 24 pixels. The
        // face is shared between requests and keeps its size, so it is set before each load.
        FT_Set_Char_Size(_face, 0, request.size * FixedPerStep, 0, 0);
        FT_Glyph glyph = nullptr;
        if (FT_Load_Glyph(_face, request.id, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
            FT_Get_Glyph(_face->glyph, &glyph) != 0) {
            return nullptr;
        }
        if (request.outline > 0) {
            Widen(glyph, request.outline * FixedPerStep);
        }
        const FT_Vector shift{request.shift * FixedPerStep, 0};
        const bool rendered = FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &shift, true) == 0;
        // Taken over after the conversion, which swaps the pointer on success and leaves the old
        // glyph on failure. Either way the handle frees what is there.
        GlyphHandle result(glyph);
        return rendered ? std::move(result) : nullptr;
    }

private:
    void Widen(FT_Glyph& glyph, FT_Fixed distance) const {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(_library.get(), &stroker);
        FT_Stroker_Set(stroker, distance, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Replaces the glyph by its outer border, which, once filled, is the glyph grown by
        // `distance`.
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }

    Handle<FT_LibraryRec_, FT_Done_FreeType> _library;
    /// Owned by the library.
    FT_Face _face = nullptr;
    Handle<hb_font_t, hb_font_destroy> _shaper;
};

const Face& FaceFor(bool bold) {
    static const Face regularFace(RegularFile);
    static const Face boldFace(BoldFile);
    return bold ? boldFace : regularFace;
}

} // namespace

std::vector<ShapedGlyph> ShapeRun(std::u32string_view text, bool bold) {
    return FaceFor(bold).Shape(text);
}

std::optional<GlyphPicture> RasteriseGlyph(const GlyphRequest& request) {
    const GlyphHandle handle = FaceFor(request.bold).Render(request);
    const auto* glyph = reinterpret_cast<const FT_BitmapGlyphRec*>(handle.get());
    if (glyph == nullptr || glyph->bitmap.width == 0 || glyph->bitmap.rows == 0) {
        return std::nullopt;
    }
    // A clear frame lets the edges fade out when the glyph is scaled or turned.
    const Vector2Int ink{static_cast<int>(glyph->bitmap.width), static_cast<int>(glyph->bitmap.rows)};
    // `top` is the height of the upper edge above the baseline, so the lower edge is that less the
    // rows, and the frame takes one more. Ink of 10 by 12 with left 1 and top 11 gives a picture
    // of 12 by 14 at (0, -2).
    GlyphPicture picture{Bitmap(ink + Vector2Int{2, 2}), {glyph->left - 1, glyph->top - ink.y - 1}};
    for (int y = 0; y < ink.y; ++y) {
        for (int x = 0; x < ink.x; ++x) {
            picture.pixels.At(x + 1, y + 1) = Pixel::White(glyph->bitmap.buffer[y * glyph->bitmap.pitch + x]);
        }
    }
    return picture;
}

} // namespace Quor
