#pragma once

#include "engine/render/pictures/sprite.h"
#include "engine/render/world/mesh.h"
#include "engine/render/world/renderer.h"

namespace Quor {

struct Basis;

/// One lit primitive. Templates name it by its shape: `<Sphere>`, `<Cube>`, `<Cone>` and so on.
class MeshRenderer : public Renderer {
public:
    void Draw(WorldCanvas& canvas) override;

    Primitive Shape = Primitive::Box;
    /// The box that the shape fills. Unlike the node's scale it does not reach the children.
    Vector3 Size = Vector3::One;
    /// From the node to the shape's middle, so that a limb can turn about its joint.
    Vector3 Offset;
    /// Draws a second copy, mirrored in the parent's x: both eyes or both ears with one node.
    bool Mirror = false;
    /// The radius of a box's corners.
    float Round = 0;
    /// The width of a cylinder's top, as a share of its foot.
    float Taper = 1;
    /// The width of the hole of a disc or torus, or between the points of a star, as a share of the whole.
    float Inner = 0;
    /// Makes a round shape angular, with so many flat sides. For a star, its points.
    int Sides = 0;
    float Gloss = 0;
    bool Unlit = false;
    /// Multiplies the colour, and repeats `Tiling` times.
    Shared<Sprite> Picture;
    Vector2 Tiling = Vector2::One;

private:
    void DrawCopy(WorldCanvas& canvas, const Basis& basis, Quor::Color color) const;
    float CurveWidth(const Basis& basis) const;
    MeshRecipe RecipeFor(const WorldCanvas& canvas, const Basis& basis) const;

    FIELDS(Shape, Size, Offset, Mirror, Round, Taper, Inner, Sides, Gloss, Unlit, Picture, Tiling)
};

} // namespace Quor
