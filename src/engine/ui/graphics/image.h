#pragma once

#include "base/shared.h"
#include "engine/render/pictures/sprite.h"
#include "engine/ui/graphics/graphic.h"

namespace Quor {

enum class ImageFit { Contain, Cover, Stretch, Sliced, Tiled };

/// The side from which a partly filled image grows, or its sense of turning from twelve o'clock.
enum class FillMethod { Left, Right, Bottom, Top, Clockwise, Anticlockwise };

/// Shows a sprite, which may be a render texture. Without one it shows nothing.
class Image : public Graphic {
public:
    const Shared<Sprite>& GetSprite() const { return _sprite; }
    void SetSprite(Shared<Sprite> sprite);
    /// By picture name, such as "icons/coin".
    void LoadSprite(std::string_view name) { SetSprite(Sprite::Load(name)); }

    float FillAmount() const { return _fillAmount; }
    /// Clamped to 0..1.
    void SetFillAmount(float amount);

    Extent MeasureWidth() override;
    Extent MeasureHeight(float width) override;
    void Paint(DrawList& list, Rect area) override;

    ImageFit Fit = ImageFit::Contain;
    /// The point of a contained or covering picture that keeps its place, in fractions from the lower left corner.
    Vector2 Focus{0.5F, 0.5F};
    FillMethod FillFrom = FillMethod::Left;
    /// The edges of a sliced sprite that keep their size. Left unset, the sprite's own.
    std::optional<Edges> Slice;

protected:
    bool IsRadial() const { return FillFrom == FillMethod::Clockwise || FillFrom == FillMethod::Anticlockwise; }
    /// What a straight fill leaves of an area.
    Rect FilledPart(Rect area) const;

private:
    Extent NaturalExtent(Axis axis) const;
    void PaintPlain(DrawList& list, Rect area) const;

    Shared<Sprite> _sprite;
    float _fillAmount = 1;
    FIELDS(_sprite, _fillAmount, Fit, Focus, FillFrom, Slice)
};

/// A rounded rectangle that is sharp at any size: panels, buttons, gauges. Its colour tints all of it. It is an image
/// so that code may fill it like one; given a sprite, it shows that instead.
class Box final : public Image {
public:
    bool IsSolid() const override { return true; }
    void Paint(DrawList& list, Rect area) override;

    Color Fill = Color::White;
    /// When set, the fill fades to this at the bottom.
    std::optional<Color> FillBottom;
    float Radius = 0;
    float Border = 0;
    Color BorderColor = Color::Black;
    /// The height of a darker edge at the bottom that makes the box look raised.
    float Lip = 0;
    std::optional<Color> LipColor;
    /// The opacity of a highlight over the upper half.
    float Gloss = 0;
    /// How far a soft shadow reaches.
    float Shadow = 0;
    Color ShadowColor{0.04F, 0.04F, 0.16F, 0.35F};

private:
    void PaintShadow(DrawList& list, Rect area) const;
    void PaintGloss(DrawList& list, Rect face) const;

    FIELDS(Fill, FillBottom, Radius, Border, BorderColor, Lip, LipColor, Gloss, Shadow, ShadowColor)
};

} // namespace Quor
