#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/world/facing.h"
#include "engine/render/world/mesh.h"
#include "engine/render/world/mesh_batch.h"

#include <map>
#include <vector>

namespace Quor {

/// When a flat shape in the world is drawn. Solid meshes come first, and see-through ones after `Ground`.
enum class FlatPass { Ground, Air, OnTop };

/// Collects what one camera sees, sorted into as few draw calls as it can.
class WorldCanvas {
public:
    void Begin(const View& view);
    const View& GetView() const { return _view; }

    void AddMesh(const MeshRecipe& recipe, const MeshInstance& instance, const Sprite* texture = nullptr);
    DrawList& Flat(FlatPass pass) { return _flat.at(static_cast<std::size_t>(pass)); }
    /// Makes `list` draw in the units of a plane through the basis' origin.
    void SetPlane(DrawList& list, const Basis& basis, Facing facing) const;
    /// How many segments a round shape needs so that it looks round from here.
    std::uint8_t SegmentsFor(Vector3 centre, float diameter) const;

    bool IsEmpty() const;
    std::vector<const MeshBatch*> Meshes(bool translucent) const;

private:
    /// What instances must have in common to be drawn together.
    struct BatchKey {
        MeshRecipe recipe;
        const Texture* texture = nullptr;
        bool translucent = false;

        auto operator<=>(const BatchKey&) const = default;
    };

    View _view;
    /// In the order of first use, so that the picture does not depend on addresses.
    std::vector<std::pair<bool, MeshBatch>> _batches;
    std::map<BatchKey, std::size_t> _batchIndices;
    std::array<DrawList, 3> _flat;
};

} // namespace Quor
