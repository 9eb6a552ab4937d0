#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

namespace Quor {

class DrawList;
class WorldCanvas;

/// The base of everything that shows in the world. Disabling it hides it.
class Renderer : public Component {
public:
    virtual void Draw(WorldCanvas& canvas) = 0;
    /// Nothing for what the depth test sorts out.
    virtual std::optional<int> PaintingOrder() const { return std::nullopt; }

    Quor::Color Color = Quor::Color::White;
    /// Multiplies the colour's alpha, so that a fade need not know the colour.
    float Opacity = 1;
    /// Light that a mesh gives off on top of its shading.
    Quor::Color Emission = Quor::Color::Black;
    /// Adds light to what is behind instead of covering it.
    bool Additive = false;
    /// Lets a texture slide over a mesh.
    Vector2 TextureOffset;

protected:
    /// With the opacity and every `Tint` above it applied.
    Quor::Color ShownColor() const;
    Vector3 ShownEmission() const;

private:
    friend class Tint;

    Quor::Color _groupColor = Quor::Color::White;
    Quor::Color _groupEmission = Quor::Color::Black;
    FIELDS(Color, Opacity, Emission, Additive, TextureOffset)
};

/// A renderer of flat, unlit, see-through shapes. These are painted by order, and within an order from far to near.
class FlatRenderer : public Renderer {
public:
    std::optional<int> PaintingOrder() const override { return Order; }

    /// Below 0 it is painted before see-through meshes, as marks on the ground should be.
    int Order = 0;
    /// Shows through whatever is in front of it.
    bool OnTop = false;

protected:
    /// The list to paint into, with this renderer's colour and blending set.
    DrawList& ListIn(WorldCanvas& canvas) const;

private:
    FIELDS(Order, OnTop)
};

/// Colours, fades or flashes every renderer at and below its node: a whole model or effect at once.
class Tint final : public Component {
public:
    /// Hands the tints of all scenes down to the renderers, for the frame that is about to be drawn.
    static void ApplyAll(const std::vector<Renderer*>& renderers);

    Quor::Color Color = Quor::Color::White;
    float Opacity = 1;
    Quor::Color Emission = Quor::Color::Black;

private:
    void Apply() const;

    FIELDS(Color, Opacity, Emission)
};

} // namespace Quor
