/*
 * Turns one node's shape settings into up to two mesh instances for the canvas. Draw places the
 * shape in the world; DrawCopy drops it when it is out of view, and otherwise pairs the instance
 * with a recipe. The recipe holds only stepped proportions and a segment count, while size, pose
 * and colour stay in the instance, so shapes of different sizes can share a mesh.
 */
#include "engine/render/world/mesh_renderer.h"

#include "engine/render/world/camera.h"
#include "engine/render/world/world_canvas.h"

#include <algorithm>
#include <cmath>

namespace Quor {
namespace {

constexpr int FewestSides = 3;
constexpr int MostSides = 48;
/// A disc is all outline and has few triangles, so it gets more segments than its size asks for.
constexpr float DiscDetail = 3;
constexpr float ThinnestTorusHole = 0.02F;

/// A mesh renderer that starts out as one shape, to give that shape a tag.
template <Primitive Kind>
class Preset : public MeshRenderer {
public:
    Preset() { Shape = Kind; }
};

class Cone final : public Preset<Primitive::Cylinder> {
public:
    Cone() { Taper = 0; }
};

class Torus final : public Preset<Primitive::Torus> {
public:
    Torus() { Inner = 0.6F; }
};

class Star final : public Preset<Primitive::Star> {
public:
    Star() {
        Inner = 0.5F;
        Sides = 5;
    }
};

// The mirror plane passes through the parent's position, at right angles to its x axis. Axes are
// directions and reflect as they are, but the origin must first be taken relative to the parent:
// with an unturned parent at x = 2, an origin at x = 3 lands at x = 1.
Basis MirroredIn(const Node& parent, const Basis& basis) {
    const Vector3 normal = parent.Right();
    const Vector3 pivot = parent.Position();
    return {Reflect(basis.x, normal), Reflect(basis.y, normal), Reflect(basis.z, normal),
            pivot + Reflect(basis.origin - pivot, normal)};
}

/// A radius as a share of a side: never nothing, and never more than half.
std::uint8_t RadiusInSteps(float radius, float side) {
    // A radius of 0.25 on a side of 2 is a share of 0.125, or 8 of the 64 steps.
    return std::max<std::uint8_t>(MeshRecipe::InSteps(std::min(radius / std::abs(side), 0.5F)), 1);
}

} // namespace

REGISTER_COMPONENT(MeshRenderer);
REGISTER_COMPONENT_AS("Cube", Preset<Primitive::Box>);
REGISTER_COMPONENT_AS("Sphere", Preset<Primitive::Sphere>);
REGISTER_COMPONENT_AS("Dome", Preset<Primitive::Dome>);
REGISTER_COMPONENT_AS("Capsule", Preset<Primitive::Capsule>);
REGISTER_COMPONENT_AS("Cylinder", Preset<Primitive::Cylinder>);
REGISTER_COMPONENT_AS("Disc", Preset<Primitive::Disc>);
REGISTER_COMPONENT_AS("Plane", Preset<Primitive::Plane>);
REGISTER_COMPONENT_AS("Quad", Preset<Primitive::Quad>);
REGISTER_COMPONENT_AS("Wedge", Preset<Primitive::Wedge>);
REGISTER_COMPONENT(Cone);
REGISTER_COMPONENT(Torus);
REGISTER_COMPONENT(Star);

void MeshRenderer::Draw(WorldCanvas& canvas) {
    const Quor::Color color = ShownColor();
    if (color.a <= 0) {
        return;
    }
    const Node& node = *GetNode();
    const Basis pose = BasisOf(node);
    // Offset goes through the pose before Size is applied, so changing Size does not move the
    // shape's middle.
    const Basis basis{pose.x * Size.x, pose.y * Size.y, pose.z * Size.z, pose.Point(Offset)};
    DrawCopy(canvas, basis, color);
    if (Mirror) {
        DrawCopy(canvas, MirroredIn(*node.Parent(), basis), color);
    }
}

void MeshRenderer::DrawCopy(WorldCanvas& canvas, const Basis& basis, Quor::Color color) const {
    // Half the diagonal of the box, which reaches its corners: perpendicular sides of 2, 3 and 6
    // give 3.5.
    const float radius = (basis.x + basis.y + basis.z).Length() / 2;
    if (radius <= 0 || !canvas.GetView().Sees(basis.origin, radius)) {
        return;
    }
    const MeshInstance instance{.basis = basis,
                                .color = color,
                                .emission = ShownEmission(),
                                .unlit = Unlit || Additive ? 1.0F : 0.0F,
                                .gloss = Gloss,
                                .cover = Additive ? 0.0F : 1.0F,
                                .textureArea = {TextureOffset.x, -TextureOffset.y, Tiling.x, Tiling.y}};
    canvas.AddMesh(RecipeFor(canvas, basis), instance, Picture.Get());
}

/// The diameter of the shape's widest curve, by which its detail is chosen.
float MeshRenderer::CurveWidth(const Basis& basis) const {
    if (Shape == Primitive::Box) {
        return 2 * Round * GetNode()->WorldScale().x;
    }
    const float width = std::sqrt(std::max(basis.x.LengthSquared(), basis.z.LengthSquared()));
    return Shape == Primitive::Disc ? width * DiscDetail : width;
}

MeshRecipe MeshRenderer::RecipeFor(const WorldCanvas& canvas, const Basis& basis) const {
    const bool isSharpBox = Shape == Primitive::Box && Round <= 0;
    if (isSharpBox || Shape == Primitive::Plane || Shape == Primitive::Quad || Shape == Primitive::Wedge) {
        // These shapes have no curve to refine, so they leave out segments and proportions and
        // share one recipe per shape.
        return {Shape};
    }
    MeshRecipe recipe{.primitive = Shape, .faceted = Sides > 0};
    // An explicit count is clamped before the cast, so it fits the byte: 2 becomes 3, and 300
    // becomes 48.
    recipe.segments = Sides > 0 ? static_cast<std::uint8_t>(Clamp(Sides, FewestSides, MostSides))
                                : canvas.SegmentsFor(basis.origin, CurveWidth(basis));
    if (Shape == Primitive::Box) {
        // The mesh is a unit cube that Size stretches, so one radius needs a different share on
        // each axis: Round 0.25 on a box of 4 by 1 by 2 gives 4, 16 and 8 steps.
        recipe.proportions[0] = RadiusInSteps(Round, Size.x);
        recipe.proportions[1] = RadiusInSteps(Round, Size.y);
        recipe.proportions[2] = RadiusInSteps(Round, Size.z);
    } else if (Shape == Primitive::Capsule) {
        recipe.proportions[0] = RadiusInSteps(std::min(Size.x, Size.z) / 2, Size.y);
    } else if (Shape == Primitive::Cylinder) {
        recipe.proportions[0] = MeshRecipe::InSteps(Taper);
    } else if (Shape == Primitive::Torus) {
        // What the hole leaves is split between the tube's two sides, hence the 2: Inner 0.6 gives
        // a tube of 0.2.
        recipe.proportions[0] = RadiusInSteps(1 - std::max(Inner, ThinnestTorusHole), 2);
    } else {
        recipe.proportions[0] = MeshRecipe::InSteps(Inner);
    }
    return recipe;
}

} // namespace Quor
