#pragma once

#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/math/vector.h"
#include "engine/render/pictures/bitmap.h"
#include "engine/render/pictures/sprite.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace Quor {

struct AtlasRegion;
struct PlacedGlyph;
struct TextLayout;
struct TextPaint;
class PictureCells;

/// Maps a shape's own units to pixels of the target. Both have y up; pixel (0,
/// 0) is the bottom left corner.
struct Placement {
    Vector2 origin;
    Vector2 xAxis{1, 0};
    Vector2 yAxis{0, 1};

    Vector2 Apply(Vector2 point) const { return origin + xAxis * point.x + yAxis * point.y; }
    float Magnification() const;
    bool IsUpright() const;
};

/// What applies to every shape drawn until it is changed.
struct DrawState {
    Placement placement;
    /// In pixels of the target. Clipping costs no draw call.
    std::optional<Rect> clip;
    /// Multiplies every colour; its alpha is the opacity of a group.
    Color tint{1, 1, 1, 1};
    bool grey = false;
    /// Adds light instead of covering what is behind.
    bool additive = false;
    /// Moves upright boxes and small glyphs onto whole pixels, which keeps them sharp.
    bool snapsToPixels = true;
};

/// A rounded rectangle, sharp at any scale. A radius of half the shorter side
/// or more makes a pill or a disc.
struct BoxPaint {
    Color color{1, 1, 1, 1};
    /// When set, the fill fades from `color` at the top to this at the bottom.
    std::optional<Color> bottomColor;
    float radius = 0;
    /// Drawn inside the rectangle, over the fill.
    float borderWidth = 0;
    Color borderColor{0, 0, 0, 1};
    /// Softens the fill's edge over this distance to either side: a shadow or a
    /// glow.
    float blur = 0;
};

/// Where the pixels of a draw list lie in the world: pixel (x, y) is at `origin
/// + right * x + up * y`.
struct DrawSurface {
    Vector3 origin;
    Vector3 right{1, 0, 0};
    Vector3 up{0, 1, 0};
};

/// A corner of a triangle, as the graphics card takes it.
struct DrawVertex {
    Vector3 position;
    Vector2 uv;
    Pixel color;
    float grey = 0;
};

/// A run of triangles that share a texture, or have none: one draw call.
struct DrawBatch {
    std::shared_ptr<Texture> texture;
    std::uint32_t firstIndex = 0;
    std::uint32_t indexCount = 0;
};

/// Collects flat shapes in painting order. Text, boxes and small sprites share
/// an atlas, and so a draw call. Needs no graphics context.
class DrawList {
public:
    void AddBox(Rect area, const BoxPaint& paint);
    void AddSprite(Rect area, const Sprite& sprite, Color color);
    /// Draws a part of a sprite, given in fractions of it from its bottom left
    /// corner.
    void AddSpritePart(Rect area, const Sprite& sprite, Rect part, Color color);
    /// Stretches the middle only. Borders shrink when the area is too small for
    /// them.
    void AddSlicedSprite(Rect area, const Sprite& sprite, SliceBorder border, Color color);
    void AddTiledSprite(Rect area, const Sprite& sprite, Vector2 tileSize, Color color);
    /// Draws the sector of a sprite that a clock hand sweeps from twelve o'clock;
    /// `amount` 1 is all of it.
    void AddSpriteSector(Rect area, const Sprite& sprite, float amount, bool clockwise, Color color);
    /// `corner` is the bottom left corner of the box that the text was laid out
    /// in.
    void AddText(Vector2 corner, const TextLayout& layout, const TextPaint& paint);
    /// A quad anywhere in the world, past placement, clip and surface. The
    /// corners are the picture's bottom left, bottom right, top right and top
    /// left.
    void AddWorldQuad(const std::array<Vector3, 4>& corners, const std::array<Color, 4>& colors,
                      const AtlasRegion& picture);

    /// Cuts away what lies off the screen or behind opaque shapes; true if one of them covers the whole screen. For a
    /// finished list that is drawn in pixels. Tells `cells` what is left.
    bool RemoveHidden(Rect screen, PictureCells* cells = nullptr);

    void RemoveFirstBatch() { _batches.erase(_batches.begin()); }

    /// Forgets the shapes and resets the state, but keeps the memory.
    void Clear();
    const std::vector<DrawVertex>& Vertices() const { return _vertices; }
    const std::vector<std::uint32_t>& Indices() const { return _indices; }
    const std::vector<DrawBatch>& Batches() const { return _batches; }

    DrawState state;
    DrawSurface surface;

private:
    /// A corner of a polygon, in pixels of the target.
    struct Corner {
        Vector2 position;
        Vector2 uv;
        Color color;
    };

    /// A colour that changes with height.
    struct Gradient {
        Color bottom;
        Color top;
        float bottomY = 0;
        float topY = 0;

        Color At(float y) const { return bottom == top ? top : Lerp(bottom, top, InverseLerp(bottomY, topY, y)); }
    };

    /// One of the layers of a text: its shadow, its outline or its face.
    struct GlyphPass {
        Vector2 offset;
        float outlineWidth = 0;
        std::optional<Color> color;
    };

    void AddQuad(Rect area, const AtlasRegion& picture, Rect part, const Gradient& gradient);
    void AddFill(Rect area, const Gradient& gradient);
    void AddRoundedShape(Rect area, float radius, float ringWidth, float blur, const Gradient& gradient);
    void AddGlyphs(Vector2 corner, const TextLayout& layout, const TextPaint& paint, const GlyphPass& pass);
    void AddGlyph(Vector2 pen, const PlacedGlyph& glyph, float outlineWidth, Color top, Color bottom);
    void AddPolygon(std::span<const Corner> corners, const std::shared_ptr<Texture>& texture);
    void AddClippedPolygon(std::span<const Corner> corners, const std::shared_ptr<Texture>& texture);
    void AddFan(std::span<const Corner> corners, const std::shared_ptr<Texture>& texture);
    void AddVertex(Vector3 position, Vector2 uv, Color color);
    void CloseFan(std::size_t cornerCount, const std::shared_ptr<Texture>& texture);
    void IndexFan(std::size_t firstCorner, std::size_t cornerCount, const std::shared_ptr<Texture>& texture);
    void KeepUncovered(std::size_t firstCorner, std::size_t cornerCount, const std::shared_ptr<Texture>& texture,
                       Rect screen, std::vector<Rect>& covers, PictureCells* cells);
    AtlasRegion PictureFor(const Sprite& sprite, Vector2 drawnSize) const;
    bool IsClippedAway(Rect area) const;
    Rect SnappedToPixels(Rect area) const;

    std::vector<DrawVertex> _vertices;
    std::vector<std::uint32_t> _indices;
    std::vector<DrawBatch> _batches;
};

} // namespace Quor
