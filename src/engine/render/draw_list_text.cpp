/*
 * Turns laid-out text into textured quads, painted in layers: the shadow, the outline and then the
 * face. A glyph gets a raster size from its size on the target, is fetched from the atlas as a
 * picture, and goes to `AddQuad` under a placement that maps texels to pixels. Small undistorted
 * glyphs can be moved onto whole pixels; others keep their exact place and are scaled. The glyph's
 * placement stands in `state` only while its quad is added.
 */
#include "engine/render/draw_list.h"
#include "engine/render/pictures/atlas.h"
#include "engine/render/text/text_layout.h"

#include <cmath>

namespace Quor {
namespace {

constexpr float ItalicSlant = 0.2F;
/// Up to this size in pixels a glyph is rasterised for the very size and place it is drawn at.
constexpr float LargestExactSize = 40;
/// Beyond it sizes come in steps, so that text that grows and shrinks does not flood the atlas.
constexpr float LargeSizeStep = 4;
constexpr float ExactSizeStep = 0.5F;
constexpr float Steps = GlyphRequest::StepsPerPixel;

// In steps of 0.5, 17.3 pixels become 17.5; in steps of 4, 50 become 52.
float RasterSize(float pixels) {
    const float step = pixels <= LargestExactSize ? ExactSizeStep : LargeSizeStep;
    return Clamp(std::round(pixels / step) * step, 1.0F, float{GlyphRequest::LargestSize});
}

// Clamped before the cast, because a negative number would wrap in 16 bits.
std::uint16_t InSteps(float pixels) {
    return static_cast<std::uint16_t>(RoundToInt(Clamp(pixels, 0.0F, float{GlyphRequest::LargestSize}) * Steps));
}

/// A placement whose origin is the glyph's pen, and which slants and turns it.
Placement PlaceGlyph(const Placement& text, Vector2 pen, const PlacedGlyph& glyph) {
    Placement own{.origin = pen, .yAxis = {glyph.italic ? ItalicSlant : 0, 1}};
    if (glyph.rotation != 0) {
        const float angle = DegreesToRadians(glyph.rotation);
        const Placement turn{.xAxis = {std::cos(angle), std::sin(angle)}, .yAxis = {-std::sin(angle), std::cos(angle)}};
        const Vector2 middle{glyph.advance / 2, glyph.size * GlyphMiddle};
        // Keeps the glyph's middle in place. For a quarter turn and a middle at (5, 4), `turn`
        // gives (-4, 5), so the origin moves by (9, -1) and the middle lands on (5, 4) again.
        own = {pen + middle - turn.Apply(middle), turn.xAxis, turn.Apply(own.yAxis)};
    }
    // Axes are directions and must not pick up the text's origin.
    const Placement axes{.xAxis = text.xAxis, .yAxis = text.yAxis};
    return {text.Apply(own.origin), axes.Apply(own.xAxis), axes.Apply(own.yAxis)};
}

} // namespace

void DrawList::AddText(Vector2 corner, const TextLayout& layout, const TextPaint& paint) {
    if (paint.shadowColor.a > 0) {
        // The shadow takes the outline's width too, so that it matches the outlined letters.
        AddGlyphs(corner, layout, paint, {paint.shadowOffset, paint.outlineWidth, paint.shadowColor});
    }
    if (paint.outlineWidth > 0) {
        AddGlyphs(corner, layout, paint, {Vector2::Zero, paint.outlineWidth, paint.outlineColor});
    }
    AddGlyphs(corner, layout, paint, {});
}

void DrawList::AddGlyphs(Vector2 corner, const TextLayout& layout, const TextPaint& paint, const GlyphPass& pass) {
    for (const PlacedGlyph& glyph : layout.glyphs) {
        // Returning at the first hidden character relies on glyphs that come in the order of their
        // characters. A negative number shows all.
        if (paint.visibleCharacters >= 0 && glyph.character >= paint.visibleCharacters) {
            return;
        }
        const Vector2 pen = corner + pass.offset + glyph.position;
        const float alpha = paint.color.a * glyph.alpha;
        // The margin of one glyph size leaves room for slant, turn and outline.
        if (alpha <= 0 || IsClippedAway(Rect{pen.x, pen.y, glyph.advance, glyph.size}.Expanded(glyph.size))) {
            continue;
        }
        const std::optional<Color>& fixedColor = pass.color ? pass.color : glyph.color;
        const Color fade = Color::White.WithAlpha(alpha);
        // The paint's alpha is taken out because `fade` carries it: 0.5 for the paint and 0.5 for
        // the glyph must give 0.25, not 0.125.
        const Color top = fixedColor.value_or(paint.color.WithAlpha(1));
        const Color bottom = fixedColor.value_or(paint.bottomColor.value_or(top));
        AddGlyph(pen, glyph, pass.outlineWidth, top * fade, bottom * fade);
    }
}

void DrawList::AddGlyph(Vector2 pen, const PlacedGlyph& glyph, float outlineWidth, Color top, Color bottom) {
    const Placement textPlacement = state.placement;
    const float pixels = glyph.size * textPlacement.Magnification();
    const float rasterSize = RasterSize(pixels);
    const float unitsPerTexel = glyph.size / rasterSize;
    GlyphRequest request{.id = static_cast<std::uint16_t>(glyph.id),
                         .size = InSteps(rasterSize),
                         .outline = InSteps(outlineWidth / unitsPerTexel),
                         .bold = glyph.bold};

    Placement texels = PlaceGlyph(textPlacement, pen, glyph);
    texels.xAxis *= unitsPerTexel;
    texels.yAxis *= unitsPerTexel;
    const bool isUndistorted = texels.IsUpright() && std::abs(texels.xAxis.x - texels.yAxis.y) < 0.01F;
    // Below one pixel the raster size has been raised to 1, and drawing texel for pixel would
    // enlarge the glyph.
    if (state.snapsToPixels && isUndistorted && pixels >= 1 && pixels <= LargestExactSize) {
        // Texels fall exactly on pixels; the fraction of a pixel that is left goes into the glyph's picture.
        const float column = std::floor(texels.origin.x);
        request.shift = static_cast<std::uint8_t>(FloorToInt((texels.origin.x - column) * Steps));
        // The axes fall back to one pixel per texel, which suits only a glyph without slant, turn
        // or uneven scale.
        texels = {.origin = {column, std::round(texels.origin.y)}};
    }

    const AtlasGlyph& picture = Atlas::Instance().Glyph(request);
    const Rect area{picture.offset.x, picture.offset.y, picture.size.x, picture.size.y};
    state.placement = texels;
    // The gradient runs, in texels, from the pen's height to twice the height of the glyph's
    // middle.
    AddQuad(area, picture.region, {0, 0, 1, 1}, {bottom, top, 0, rasterSize * GlyphMiddle * 2});
    state.placement = textPlacement;
}

} // namespace Quor
