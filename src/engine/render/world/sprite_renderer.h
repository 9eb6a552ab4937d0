#pragma once

#include "engine/render/pictures/sprite.h"
#include "engine/render/text/text_layout.h"
#include "engine/render/world/facing.h"
#include "engine/render/world/renderer.h"

namespace Quor {

/// A picture in the world. It can also be a plain rectangle, rounded and with a border.
class SpriteRenderer final : public FlatRenderer {
public:
    void Draw(WorldCanvas& canvas) override;

    Shared<Sprite> Picture;
    Vector2 Size = Vector2::One;
    /// The point of the picture that lies on the node, in fractions from its bottom left corner.
    Vector2 Pivot{0.5F, 0.5F};
    Quor::Facing Facing = Quor::Facing::Node;
    /// Repeats the picture in tiles of this size.
    std::optional<Vector2> Tile;
    /// Below 1, only a sector is shown, clockwise from the top.
    float Fill = 1;

    /// Makes the renderer a rectangle of this colour, multiplied by `Color`.
    std::optional<Quor::Color> Box;
    float Round = 0;
    float Border = 0;
    Quor::Color BorderColor = Quor::Color::White;
    FIELDS(Picture, Size, Pivot, Facing, Tile, Fill, Box, Round, Border, BorderColor)
};

/// A line of rich text in the world, centred on its node.
class TextRenderer final : public FlatRenderer {
public:
    void Draw(WorldCanvas& canvas) override;

    std::string Text;
    /// In world units, like the outline's width.
    float Size = 0.5F;
    float Outline = 0.05F;
    Quor::Color OutlineColor{0.13F, 0.11F, 0.22F};
    Quor::Facing Facing = Quor::Facing::Camera;

private:
    std::string _laidOutText;
    TextLayout _layout;
    FIELDS(Text, Size, Outline, OutlineColor, Facing)
};

/// A soft dark patch on the ground under its node. It shrinks as the node rises.
class BlobShadow final : public FlatRenderer {
public:
    BlobShadow();
    void Draw(WorldCanvas& canvas) override;

    /// Across and along the node.
    Vector2 Size = Vector2::One;
    float GroundHeight = 0;

private:
    Shared<Sprite> _picture;
    FIELDS(Size, GroundHeight)
};

} // namespace Quor
