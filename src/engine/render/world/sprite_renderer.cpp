/*
 * Paints pictures, lines of rich text and ground shadows into the flat draw lists of a world
 * canvas. Each `Draw` builds a basis from its node and returns early if a sphere around the shape
 * is out of view. It then takes a list from `ListIn` and places it with `SetPlane`, so that shapes
 * can be added in the units of that plane. The colour travels in the list's state, which is why
 * pictures are added in plain white.
 */
#include "engine/render/world/sprite_renderer.h"

#include "engine/render/pictures/texture.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/world_canvas.h"

#include <algorithm>

namespace Quor {
namespace {

/// Text is laid out at this size and scaled, so that size tags read as percentages.
constexpr float LayoutSize = 100;
constexpr Color ShadowColor{0.08F, 0.12F, 0.24F, 0.32F};
constexpr int ShadowOrder = -10;
constexpr float ShadowLift = 0.02F;
constexpr float ShadowShrinkPerUnit = 0.12F;

// The radius is the whole diagonal, not half of it, so that it still covers the shape when the
// pivot is a corner: 3 by 4 gives 5 at scale 1.
bool IsInSight(const WorldCanvas& canvas, const Basis& basis, Vector2 size) {
    const float scale = std::max({basis.x.Length(), basis.y.Length(), basis.z.Length()});
    return canvas.GetView().Sees(basis.origin, size.Length() * scale);
}

} // namespace

REGISTER_COMPONENT(SpriteRenderer);
REGISTER_COMPONENT(TextRenderer);
REGISTER_COMPONENT(BlobShadow);

void SpriteRenderer::Draw(WorldCanvas& canvas) {
    const Basis basis = BasisOf(*GetNode());
    if (!IsInSight(canvas, basis, Size)) {
        return;
    }
    DrawList& list = ListIn(canvas);
    canvas.SetPlane(list, basis, Facing);
    // A size of 2 by 1 with the pivot at (0.5, 0) spans x from -1 to 1 and y from 0 to 1.
    const Rect area{-Size.x * Pivot.x, -Size.y * Pivot.y, Size.x, Size.y};
    // Added before the picture, so the box lies behind it.
    if (Box) {
        list.AddBox(area, {.color = *Box, .radius = Round, .borderWidth = Border, .borderColor = BorderColor});
    }
    if (!Picture) {
        return;
    }
    // Tiling wins: with `Tile` set, `Fill` has no effect.
    if (Tile) {
        list.AddTiledSprite(area, *Picture, *Tile, Quor::Color::White);
    } else if (Fill < 1) {
        list.AddSpriteSector(area, *Picture, Fill, true, Quor::Color::White);
    } else {
        list.AddSprite(area, *Picture, Quor::Color::White);
    }
}

void TextRenderer::Draw(WorldCanvas& canvas) {
    if (Text != _laidOutText) {
        _layout = LayOutText(Text, {.size = LayoutSize, .bold = true}, Vector2::Zero);
        _laidOutText = Text;
    }
    const float scale = Size / LayoutSize;
    const Basis pose = BasisOf(*GetNode());
    const Basis basis{pose.x * scale, pose.y * scale, pose.z * scale, pose.origin};
    // A size of 0 or less has to leave here, because the outline's width is divided by the scale
    // below.
    if (scale <= 0 || !IsInSight(canvas, basis, _layout.size)) {
        return;
    }
    DrawList& list = ListIn(canvas);
    canvas.SetPlane(list, basis, Facing);
    // Moves the tint out of the list and into the text's own colour, so that it does not multiply
    // the outline's colour too.
    const Quor::Color color = std::exchange(list.state.tint, Quor::Color::White);
    list.AddText(-_layout.size / 2, _layout,
                 {.color = color, .outlineWidth = Outline / scale, .outlineColor = OutlineColor});
}

BlobShadow::BlobShadow() {
    Color = ShadowColor;
    Order = ShadowOrder;
}

void BlobShadow::Draw(WorldCanvas& canvas) {
    const Node& node = *GetNode();
    const Vector3 position = node.Position();
    // At 5 units above the ground this is 1 / (1 + 5 * 0.12) = 0.625; below the ground it stays 1.
    const float shrink = 1 / (1 + std::max(position.y - GroundHeight, 0.0F) * ShadowShrinkPerUnit);
    const Vector3 heading = node.Forward().WithY(0).Normalized();
    // A node that faces straight up or down has no heading left once it is flattened.
    const Vector3 along = heading == Vector3::Zero ? Vector3::Forward : heading;
    const Vector3 scale = node.WorldScale() * shrink;
    // The y axis can be zero because `Facing::Ground` takes the plane's up direction from z.
    const Basis basis{Cross(Vector3::Up, along) * scale.x, Vector3::Zero, along * scale.z,
                      position.WithY(GroundHeight + ShadowLift)};
    if (!IsInSight(canvas, basis, Size)) {
        return;
    }
    if (!_picture) {
        _picture = Resources::Load<Sprite>("effects/shadow");
    }
    DrawList& list = ListIn(canvas);
    canvas.SetPlane(list, basis, Quor::Facing::Ground);
    list.AddSprite(Rect::FromMinMax(-Size / 2, Size / 2), *_picture, Quor::Color::White);
}

} // namespace Quor
