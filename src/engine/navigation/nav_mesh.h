#pragma once

#include "engine/math/rect.h"
#include "engine/navigation/nav_path.h"
#include "engine/physics/shape.h"

#include <memory>

class dtNavMesh;
class dtNavMeshQuery;

namespace Quor {

/// Level ground and what stands on it.
struct NavLayout {
    /// Ground under a shape that only some may cross.
    struct Patch {
        Shape Footprint;
        int Area = 0;
    };

    static constexpr int AreaCount = 16;

    /// In x and z.
    Rect Ground;
    std::vector<Shape> Obstacles;
    std::vector<Patch> Patches;
    /// How far paths keep from edges, obstacles and patches they may not cross.
    float Clearance = 0.4F;
};

/// The walkable ground of one layout, cut into polygons by Recast and searched by Detour.
class NavMesh {
public:
    explicit NavMesh(const NavLayout& layout);
    ~NavMesh();

    /// Both ends are moved to the nearest ground that `areas` allows. False when the path is invalid.
    bool FindPath(Vector3 from, Vector3 to, NavAreaMask areas, NavPath& path) const;

private:
    struct Spot;
    struct Corridor;

    std::optional<Spot> Snap(Vector3 position, NavAreaMask areas) const;
    Corridor FindCorridor(const Spot& start, const Spot& goal, NavAreaMask areas) const;

    Rect _ground;
    float _clearance;
    std::unique_ptr<dtNavMesh> _mesh;
    std::unique_ptr<dtNavMeshQuery> _query;
};

} // namespace Quor
