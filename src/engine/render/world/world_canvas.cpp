/*
 * Gathers one camera's meshes into batches of instances and its flat shapes into three draw lists.
 * `Begin` has to come before the rest, since it empties what was collected earlier and stores the
 * view by which `SetPlane` and `SegmentsFor` measure sizes. `AddMesh` finds or creates the batch
 * for a recipe, texture and translucency, and `Meshes` later hands out the solid or the
 * see-through batches.
 */
#include "engine/render/world/world_canvas.h"

#include <algorithm>

namespace Quor {
namespace {

/// The segments that do for round shapes up to a size on screen.
struct DetailLevel {
    float pixels;
    std::uint8_t segments;
};

// Must stay sorted by size, because `SegmentsFor` takes the first level that fits.
constexpr std::array DetailLevels{DetailLevel{5, 4}, DetailLevel{11, 6}, DetailLevel{22, 8}, DetailLevel{56, 12},
                                  DetailLevel{130, 20}};
constexpr std::uint8_t MostSegments = 32;
constexpr float SmallestScale = 1e-4F;

} // namespace

void WorldCanvas::Begin(const View& view) {
    _view = view;
    _batches.clear();
    // The indices are positions in `_batches`, so the two must be cleared together.
    _batchIndices.clear();
    for (DrawList& list : _flat) {
        list.Clear();
    }
}

void WorldCanvas::AddMesh(const MeshRecipe& recipe, const MeshInstance& instance, const Sprite* texture) {
    const bool translucent = instance.color.a < 1 || instance.cover < 1;
    const BatchKey key{recipe, texture != nullptr ? texture->GetTexture().get() : nullptr, translucent};
    // The size before the insertion is the index that a new batch is about to get. For a known key
    // it is ignored and the stored index stays.
    const auto [entry, isNew] = _batchIndices.try_emplace(key, _batches.size());
    if (isNew) {
        _batches.emplace_back(translucent,
                              MeshBatch{&Mesh::For(recipe), texture != nullptr ? texture->GetTexture() : nullptr});
    }
    Basis& basis = _batches[entry->second].second.instances.emplace_back(instance).basis;
    if (Dot(Cross(basis.x, basis.y), basis.z) < 0) {
        basis.x = -basis.x; // A mirrored mesh would be inside out, and every primitive is its own mirror image in x.
    }
}

void WorldCanvas::SetPlane(DrawList& list, const Basis& basis, Facing facing) const {
    Vector3 right = basis.x;
    Vector3 up = facing == Facing::Ground ? basis.z : basis.y;
    if (facing == Facing::Camera) {
        // Only the directions come from the camera; the lengths of the node's axes still scale the
        // shape.
        right = _view.eye.x * basis.x.Length();
        up = _view.eye.y * basis.y.Length();
    }
    // The list picks the resolution of pictures and glyphs by its placement, so that has to be in true pixels.
    const float pixelsPerUnit = _view.PixelsPerUnit(std::max(_view.Depth(basis.origin), _view.nearPlane));
    // With axes of length 2 at 100 pixels per unit the scale is 200: the placement enlarges by 200
    // and the surface shrinks by as much, so the shape keeps its size in the world. The lower
    // bound prevents a division by zero for a node scaled to nothing.
    const float scale = std::max(std::max(right.Length(), up.Length()) * pixelsPerUnit, SmallestScale);
    list.surface = {basis.origin, right / scale, up / scale};
    list.state.snapsToPixels = false;
    list.state.placement = {.xAxis = {scale, 0}, .yAxis = {0, scale}};
}

std::uint8_t WorldCanvas::SegmentsFor(Vector3 centre, float diameter) const {
    // A diameter of 0.5 at 40 pixels per unit is 20 pixels, which gives 8 segments. Depths before
    // the near plane count as lying on it, so the result is not negative behind the camera.
    const float pixels = diameter * _view.PixelsPerUnit(std::max(_view.Depth(centre), _view.nearPlane));
    for (const DetailLevel& level : DetailLevels) {
        if (pixels <= level.pixels) {
            return level.segments;
        }
    }
    return MostSegments;
}

bool WorldCanvas::IsEmpty() const {
    const auto isBlank = [](const DrawList& list) { return list.Batches().empty(); };
    return _batches.empty() && std::all_of(_flat.begin(), _flat.end(), isBlank);
}

// The pointers lead into `_batches`, so they hold only until `Begin` or an `AddMesh` that starts a
// new batch.
std::vector<const MeshBatch*> WorldCanvas::Meshes(bool translucent) const {
    std::vector<const MeshBatch*> batches;
    for (const auto& [isTranslucent, batch] : _batches) {
        if (isTranslucent == translucent) {
            batches.push_back(&batch);
        }
    }
    return batches;
}

} // namespace Quor
