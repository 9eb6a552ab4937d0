/*
 * Draws sprites and rounded boxes, whole or partly filled, into a draw list. Image::Paint gives
 * sliced and tiled sprites the filled rectangle itself, while PaintPlain first fits the picture
 * and then cuts it. Box falls back on that when it has a sprite; otherwise it layers shadow, lip,
 * face and gloss from back to front. Its layers share the tint and clip in list.state, so a helper
 * that narrows the clip has to put it back.
 */
#include "engine/ui/graphics/image.h"

#include "engine/render/draw_list.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(Image);
REGISTER_COMPONENT(Box);

namespace {

constexpr Color LipShade{0.72F, 0.66F, 0.7F};
constexpr float ShadowDropPerReach = 0.5F;
constexpr float GlossInset = 4;
constexpr float GlossHeightShare = 0.42F;
constexpr float GlossFade = 0.25F;

/// `part` in fractions of `whole`.
Rect FractionOf(Rect part, Rect whole) {
    return {(part.x - whole.x) / whole.width, (part.y - whole.y) / whole.height, part.width / whole.width,
            part.height / whole.height};
}

/// Draws the part of a box that lies in another rectangle of the same, upright space.
void AddBoxWithin(DrawList& list, Rect part, Rect area, const BoxPaint& paint) {
    const std::optional<Rect> clip = list.state.clip;
    const Placement& placement = list.state.placement;
    // Two corners are enough only because the placement is upright; on a turned one they would not
    // bound the part.
    const Rect shown = Rect::FromMinMax(placement.Apply(part.Min()), placement.Apply(part.Max()));
    list.state.clip = clip ? clip->Intersection(shown) : shown;
    list.AddBox(area, paint);
    list.state.clip = clip;
}

void AddFaceOverLip(DrawList& list, Rect body, float lip, const BoxPaint& face, Color lipColor) {
    const Rect faceArea = Edges{.Bottom = lip}.Inset(body);
    // Only the strip that the face leaves uncovered, since overdraw is what costs.
    const float radius = std::min({face.radius, faceArea.width / 2, faceArea.height / 2});
    // With a radius of 10 and a lip of 4 the strip is 24 high. Its sides stay straight up to 14,
    // just where the face's lower corners end, so its own upper corners stay hidden behind the
    // face.
    const Rect strip{body.x, body.y, body.width, std::min(body.height, 2 * radius + lip)};
    list.AddBox(strip, {.color = lipColor, .radius = radius});
    list.AddBox(faceArea, face);
}

/// Side by side, as the lip would show through a translucent face.
void AddFadingFaceAndLip(DrawList& list, Rect body, float lip, const BoxPaint& face, Color lipColor) {
    // The margin of 1 keeps the clips off the outer sides of the box, so that they cut only along
    // the edge between lip and face.
    const Rect outer = body.Expanded(1);
    const float edge = body.y + lip;
    AddBoxWithin(list, Rect::FromMinMax(outer.Min(), {outer.Max().x, edge}), body,
                 {.color = lipColor, .radius = face.radius});
    AddBoxWithin(list, Rect::FromMinMax({outer.x, edge}, outer.Max()), body, face);
}

} // namespace

void Image::SetSprite(Shared<Sprite> sprite) {
    // Layout depends on the sprite's size alone, so swapping pictures of equal size, as an
    // animation does, costs no new layout.
    const bool keepsSize = _sprite && sprite && _sprite->size == sprite->size;
    _sprite = std::move(sprite);
    if (!keepsSize) {
        InvalidateLayout();
    }
}

void Image::SetFillAmount(float amount) {
    _fillAmount = amount > 0 ? std::min(amount, 1.0F) : 0; // Written so that 0 / 0 gives an empty gauge.
}

/// A picture whose other side is given keeps its proportions.
Extent Image::NaturalExtent(Axis axis) const {
    // Sliced and tiled sprites adapt to any size, so they ask for none.
    if (!_sprite || Fit == ImageFit::Sliced || Fit == ImageFit::Tiled) {
        return {};
    }
    const Axis other = axis == Axis::X ? Axis::Y : Axis::X;
    const float otherSide = Along(_sprite->size, other);
    // A 200 by 100 picture whose height is given as 50 gets a width of 200 * 50 / 100 = 100.
    // Without a given side the division cancels out and leaves the picture's own length.
    const float length =
        Along(_sprite->size, axis) * GetRect()->LengthAlong(other).Units.value_or(otherSide) / otherSide;
    return {0, length};
}

Extent Image::MeasureWidth() {
    return NaturalExtent(Axis::X);
}

Extent Image::MeasureHeight(float width) {
    return NaturalExtent(Axis::Y);
}

Rect Image::FilledPart(Rect area) const {
    Rect part = area;
    if (FillFrom == FillMethod::Left || FillFrom == FillMethod::Right) {
        part.width *= Clamp01(_fillAmount);
        // Uses the width already reduced: 0.3 of a 100 wide area leaves 30, which starts at 70
        // when filling from the right.
        part.x += FillFrom == FillMethod::Right ? area.width - part.width : 0;
    } else {
        part.height *= Clamp01(_fillAmount);
        part.y += FillFrom == FillMethod::Top ? area.height - part.height : 0;
    }
    return part;
}

void Image::Paint(DrawList& list, Rect area) {
    if (!_sprite || area.IsEmpty() || _fillAmount <= 0) {
        return;
    }
    if (Fit == ImageFit::Sliced) {
        const SliceBorder border =
            Slice ? SliceBorder{Slice->Left, Slice->Bottom, Slice->Right, Slice->Top} : _sprite->border;
        list.AddSlicedSprite(FilledPart(area), *_sprite, border, _color);
    } else if (Fit == ImageFit::Tiled) {
        list.AddTiledSprite(FilledPart(area), *_sprite, _sprite->size, _color);
    } else {
        PaintPlain(list, area);
    }
}

void Image::PaintPlain(DrawList& list, Rect area) const {
    Rect picture = area;
    if (Fit != ImageFit::Stretch) {
        // The smaller factor fits the whole picture in, the larger leaves no gap. A 50 by 50
        // picture in a 100 by 50 area has factors 2 and 1, so it is contained at 50 by 50 and
        // covers at 100 by 100.
        const auto [contain, cover] = std::minmax({area.width / _sprite->size.x, area.height / _sprite->size.y});
        const Vector2 size = _sprite->size * (Fit == ImageFit::Cover ? cover : contain);
        // For a covering picture the difference is negative, which moves the corner outside the
        // area: 50 - 100 at a focus of 0.5 gives -25.
        const Vector2 corner = area.Min() + Scale(area.Size() - size, Focus);
        picture = {corner.x, corner.y, size.x, size.y};
    }
    if (IsRadial()) {
        list.AddSpriteSector(picture, *_sprite, _fillAmount, FillFrom == FillMethod::Clockwise, _color);
        return;
    }
    // The overhang is trimmed before filling, so the fill amount measures the visible part. The
    // covering picture above shows from 0.25 of its height, for 0.5 of it.
    const Rect shown = FilledPart(picture.Intersection(area));
    list.AddSpritePart(shown, *_sprite, FractionOf(shown, picture), _color);
}

void Box::Paint(DrawList& list, Rect area) {
    if (GetSprite()) {
        Image::Paint(list, area);
        return;
    }
    const Rect body = FilledPart(area);
    if (body.IsEmpty() || (Fill.a <= 0 && !FillBottom && Border <= 0)) {
        return;
    }
    // Tinting the state colours shadow, lip, face and gloss alike. DisplayList::Paint sets the
    // state again before the next graphic.
    list.state.tint = list.state.tint * _color;
    if (Shadow > 0) {
        PaintShadow(list, body);
    }
    const Rect face = Edges{.Bottom = Lip}.Inset(body);
    const BoxPaint facePaint{
        .color = Fill, .bottomColor = FillBottom, .radius = Radius, .borderWidth = Border, .borderColor = BorderColor};
    if (Lip > 0) {
        // Drawing side by side needs a clip that is upright on the screen, so a turned box keeps
        // the overlaid face even when translucent.
        const bool isFading = list.state.tint.a < 1 && list.state.placement.IsUpright();
        const auto addFaceAndLip = isFading ? AddFadingFaceAndLip : AddFaceOverLip;
        // Without a lip colour, the lip is a darker shade of the colour at the bottom of the face.
        addFaceAndLip(list, body, Lip, facePaint, LipColor.value_or(FillBottom.value_or(Fill) * LipShade));
    } else {
        list.AddBox(face, facePaint);
    }
    if (Gloss > 0) {
        PaintGloss(list, face);
    }
}

void Box::PaintShadow(DrawList& list, Rect area) const {
    // The shadow falls by half its reach: a reach of 10 lowers it by 5.
    area.y -= Shadow * ShadowDropPerReach;
    list.AddBox(area, {.color = ShadowColor, .radius = Radius, .blur = Shadow});
}

void Box::PaintGloss(DrawList& list, Rect face) const {
    const float radius = std::min(Radius, face.height / 2);
    const float inset = Border + GlossInset;
    const float height = face.height * GlossHeightShare;
    // A highlight too low for the face's own corners is drawn in, to stay inside them.
    const float sideInset = inset + std::max(0.0F, radius - inset - height / 2);
    const Rect shine{face.x + sideInset, face.Max().y - inset - height, face.width - 2 * sideInset, height};
    if (!shine.IsEmpty()) {
        list.AddBox(shine, {.color = Color::White.WithAlpha(Gloss),
                            .bottomColor = Color::White.WithAlpha(Gloss * GlossFade),
                            .radius = std::max(radius - inset, 0.0F)});
    }
}

} // namespace Quor
