/*
 * Turns living particles into flat pictures or mesh instances. Draw serves the cameras and
 * PaintFlat a caller's own draw list; both pass each particle through AppearanceOf, which applies
 * the keys for its age and moves it into the target space. Pictures take the renderer's colour
 * from the list's tint, which must be set before DrawPicture runs, whereas DrawMesh multiplies it
 * in itself.
 */
#include "engine/render/pictures/texture.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/particles.h"
#include "engine/render/world/world_canvas.h"

#include <algorithm>
#include <cmath>

namespace Quor {
namespace {

constexpr std::uint8_t MeshSegments = 5;
// Unequal rates let the single roll angle turn a mesh about all three axes: a roll of 90 becomes
// 90, 63 and 36.
constexpr Vector3 TumbleRates{1, 0.7F, 0.4F};

/// The value at `progress` of a row of evenly spaced keys.
template <class T>
T Sample(const std::vector<T>& keys, float progress, T otherwise) {
    // A single key holds for the whole life, and blending below needs at least two.
    if (keys.size() < 2) {
        return keys.empty() ? otherwise : keys.front();
    }
    const float place = Clamp01(progress) * static_cast<float>(keys.size() - 1);
    // The limit keeps index + 1 inside the row at the very end. With keys 1, 1, 0, progress 0.75
    // is place 1.5, halfway between the last two, so 0.5; progress 1 uses the same pair and gives
    // 0.
    const std::size_t index = std::min(static_cast<std::size_t>(place), keys.size() - 2);
    return Lerp(keys[index], keys[index + 1], place - static_cast<float>(index));
}

/// The unit axes along which pictures lie.
Basis PlaneFor(Facing facing, const Node& node, const View& view) {
    if (facing == Facing::Camera) {
        return view.eye;
    }
    // Only x and y are filled in, which is all that DrawPicture reads of the plane.
    return {node.Right(), facing == Facing::Ground ? node.Forward() : node.Up()};
}

} // namespace

void Particles::Draw(WorldCanvas& canvas) {
    if (_particles.empty() || IsPaintedFlat) {
        return;
    }
    const Basis pose = BasisOf(*GetNode());
    // World-space particles were already converted at birth, so applying the pose again would move
    // them twice. Their size still follows the node's scale.
    const Basis space = WorldSpace ? Basis() : pose;
    const float scale = pose.x.Length();
    if (Mesh) {
        for (const Particle& particle : _particles) {
            DrawMesh(canvas, AppearanceOf(particle, space, scale));
        }
        return;
    }
    const View& view = canvas.GetView();
    // One region serves all the particles, chosen by the node's depth. The near plane is the least
    // depth used, so a node at or behind the eye does not give a zero or negative one.
    const AtlasRegion picture =
        PictureAt(scale * view.PixelsPerUnit(std::max(view.Depth(pose.origin), view.nearPlane)));
    const Basis plane = PlaneFor(Facing, *GetNode(), view);
    DrawList& list = ListIn(canvas);
    for (const Particle& particle : _particles) {
        DrawPicture(list, plane, AppearanceOf(particle, space, scale), picture);
    }
}

void Particles::PaintFlat(DrawList& list) {
    const Placement& placement = list.state.placement;
    const Basis space{ToVector3(placement.xAxis), ToVector3(placement.yAxis), Vector3::Zero,
                      ToVector3(placement.origin)};
    const float scale = placement.Magnification();
    const AtlasRegion picture = PictureAt(scale);
    // A copy, so that the caller's tint and blending can be put back after the loop.
    const DrawState outer = list.state;
    list.state.tint = outer.tint * ShownColor();
    list.state.additive = Additive;
    for (const Particle& particle : _particles) {
        const Appearance look = AppearanceOf(particle, space, scale);
        // Tests the centre alone, so a particle whose centre leaves the clip vanishes whole.
        if (!outer.clip || outer.clip->Contains(look.position.XY())) {
            DrawPicture(list, Basis(), look, picture);
        }
    }
    list.state = outer;
}

AtlasRegion Particles::PictureAt(float pixelsPerUnit) {
    if (!Picture) {
        Picture = Resources::Load<Sprite>("effects/glow");
    }
    // The region is sized for the largest particle at its largest key: Size.y 0.3, a peak of 2 and
    // 100 pixels a unit ask for 60 pixels.
    const float growth = Sizes.empty() ? 1 : *std::max_element(Sizes.begin(), Sizes.end());
    return Picture->GetTexture()->RegionFor(Vector2::One * (Size.y * growth * pixelsPerUnit));
}

Particles::Appearance Particles::AppearanceOf(const Particle& particle, const Basis& space, float scale) const {
    const float progress = InverseLerp(0, particle.lifetime, particle.age);
    Quor::Color color = particle.color * Sample(Colors, progress, Quor::Color::White);
    color.a *= Sample(Alphas, progress, 1.0F);
    return {space.Point(particle.position), space.Direction(particle.velocity),
            particle.size * scale * Sample(Sizes, progress, 1.0F), particle.roll, color};
}

void Particles::DrawPicture(DrawList& list, const Basis& plane, const Appearance& look,
                            const AtlasRegion& picture) const {
    const Vector2 flight{Dot(look.velocity, plane.x), Dot(look.velocity, plane.y)};
    const float roll = DegreesToRadians(look.roll);
    // Flight straight along the view has no direction within the plane, so the picture then falls
    // back to its roll.
    const bool isStretched = Stretch > 0 && flight.Normalized() != Vector2::Zero;
    const Vector2 top = isStretched ? flight.Normalized() : Vector2{std::sin(roll), std::cos(roll)};
    // Only the height grows: a speed of 10 with Stretch 0.05 adds 0.5, while the width stays at
    // the particle's size.
    const float height = look.size + (isStretched ? flight.Length() * Stretch : 0);
    const Vector3 up = (plane.x * top.x + plane.y * top.y) * (height / 2);
    // This is up turned by a quarter: at roll 0, up follows the plane's y and right its x.
    const Vector3 right = (plane.x * top.y - plane.y * top.x) * (look.size / 2);
    const Vector3 centre = look.position;
    list.AddWorldQuad({centre - right - up, centre + right - up, centre + right + up, centre - right + up},
                      {look.color, look.color, look.color, look.color}, picture);
}

void Particles::DrawMesh(WorldCanvas& canvas, const Appearance& look) const {
    // The size is enough as a radius, since the corner of a unit cube is about 0.87 from its
    // middle.
    if (!canvas.GetView().Sees(look.position, look.size)) {
        return;
    }
    const Quaternion tumble = Quaternion::Euler(TumbleRates * look.roll);
    const Basis basis{tumble * Vector3::Right * look.size, tumble * Vector3::Up * look.size,
                      tumble * Vector3::Forward * look.size, look.position};
    // A box takes the default recipe, the same one that a sharp-edged MeshRenderer box uses, so
    // both share a mesh.
    const MeshRecipe recipe =
        *Mesh == Primitive::Box ? MeshRecipe() : MeshRecipe{*Mesh, MeshSegments, {MeshRecipe::InSteps(0.5F)}, true};
    canvas.AddMesh(recipe, {.basis = basis,
                            .color = look.color * ShownColor(),
                            .emission = ShownEmission(),
                            .cover = Additive ? 0.0F : 1.0F});
}

} // namespace Quor
