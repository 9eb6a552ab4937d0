/*
 * Cuts a layout's level ground into polygons once, when a mesh is constructed, and then answers
 * path requests on it. A temporary builder lays cells, marks patches and obstacles on them, traces
 * polygons and hands the packed result to Detour. A request snaps both ends to allowed polygons,
 * finds the corridor of polygons between them and pulls it tight into corners. With no ground left
 * there is neither mesh nor query, and requests end as invalid. Searches write to the query's node
 * pool although they are const, so two threads must not search one mesh at once.
 */
#include "engine/navigation/nav_mesh.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include <array>
#include <cmath>
#include <span>
#include <stdexcept>

namespace Quor {
namespace {

constexpr float CellSize = 0.1F;
/// The ground is level, so heights only need to be consistent.
constexpr float Headroom = 1;
constexpr int HeadroomCells = 3;
constexpr int ClimbCells = 1;
constexpr float MaxOutlineErrorCells = 0.9F;
/// Shorter edges give rounder polygons, between which the search judges distances better.
constexpr int MaxEdgeCells = 30;
// An area in cells: 400 is a square of 20 by 20, or 2 by 2 units. Smaller regions are merged into
// a neighbour where possible.
constexpr int MergedRegionCells = 400;
constexpr int MaxSearchNodes = 2048;
// A longer corridor is cut short at this many, so it does not end at the goal's polygon and the
// path counts as partial.
constexpr int MaxPathPolygons = 512;
constexpr int MaxCorners = 128;
/// A goal in the corner of a room is this many clearances from the mesh, and still counts as reached.
constexpr float ReachInClearances = 1.5F;

using Point = std::array<float, 3>;

template <class T>
using RecastPointer = std::unique_ptr<T, void (*)(T*)>;

void Require(bool succeeded) {
    if (!succeeded) {
        throw std::runtime_error("The navigation mesh could not be built");
    }
}

/// Recast keeps area 0 for what cannot be walked on.
unsigned char RecastArea(int area) {
    return static_cast<unsigned char>(area + 1);
}

dtQueryFilter FilterFor(NavAreaMask areas) {
    dtQueryFilter filter;
    // Detour's flags have sixteen bits, one for each area a layout may have, and the cast drops
    // the mask's upper half. A polygon passes when it shares a bit with the filter.
    filter.setIncludeFlags(static_cast<unsigned short>(areas));
    return filter;
}

/// The rectangle under a shape, turned as the shape is and widened by `margin`.
std::array<Vector3, 4> Outline(const Shape& shape, float margin) {
    // Only the turn about the vertical axis is kept. Taking it out before measuring keeps the
    // bounds tight around a turned box, and the two side vectors put it back.
    const Quaternion heading = Quaternion::Euler(0, shape.Rotation.EulerAngles().y, 0);
    const Shape unturned{{}, heading.Inverse() * shape.Rotation, shape.HalfSize, shape.Radius + margin};
    const Vector3 reach = unturned.GetBounds().Max;
    const Vector3 right = heading * Vector3::Right * reach.x;
    const Vector3 forward = heading * Vector3::Forward * reach.z;
    const Vector3 center = shape.Center;
    // The corners go round the outline in turn, since Recast tests cells against the edges between
    // neighbours.
    return {center - right - forward, center - right + forward, center + right + forward, center + right - forward};
}

/// Runs Recast's stages over a layout.
class MeshBuilder {
public:
    explicit MeshBuilder(const NavLayout& layout) : _layout(layout) {}

    /// Null when no ground is left.
    std::unique_ptr<dtNavMesh> Build() {
        // Paths are planned for a point, so the clearance is taken off the ground here and added
        // to the shapes in `Mark`.
        const Rect ground = _layout.Ground.Expanded(-_layout.Clearance);
        if (ground.width < CellSize || ground.height < CellSize) {
            return nullptr;
        }
        LayGround(ground);
        for (const auto& patch : _layout.Patches) {
            Mark(patch.Footprint, RecastArea(patch.Area));
        }
        for (const Shape& obstacle : _layout.Obstacles) {
            Mark(obstacle, RC_NULL_AREA);
        }
        CutIntoPolygons();
        return _polygons->npolys > 0 ? MakeSearchable() : nullptr;
    }

private:
    void LayGround(Rect ground) {
        const Point min{ground.x, 0, ground.y};
        const Point max{ground.Max().x, Headroom, ground.Max().y};
        const int columns = RoundToInt(ground.width / CellSize);
        const int rows = RoundToInt(ground.height / CellSize);
        const RecastPointer<rcHeightfield> field(rcAllocHeightfield(), rcFreeHeightField);
        Require(rcCreateHeightfield(&_context, *field, columns, rows, min.data(), max.data(), CellSize, CellSize));
        for (int row = 0; row < rows; ++row) {
            for (int column = 0; column < columns; ++column) {
                // A solid span one cell high puts the floor at 0.1 units, the height that `Snap`
                // searches around.
                Require(rcAddSpan(&_context, *field, column, row, 0, 1, RecastArea(0), ClimbCells));
            }
        }
        Require(rcBuildCompactHeightfield(&_context, HeadroomCells, ClimbCells, *field, *_cells));
    }

    void Mark(const Shape& shape, unsigned char area) {
        std::vector<float> coordinates;
        for (const Vector3 corner : Outline(shape, _layout.Clearance)) {
            coordinates.insert(coordinates.end(), {corner.x, 0, corner.z});
        }
        const int corners = static_cast<int>(coordinates.size() / std::tuple_size_v<Point>);
        rcMarkConvexPolyArea(&_context, coordinates.data(), corners, -Headroom, Headroom, area, *_cells);
    }

    void CutIntoPolygons() {
        const RecastPointer<rcContourSet> outlines(rcAllocContourSet(), rcFreeContourSet);
        // Regions grow from the distance field, contours trace the regions and polygons fill the
        // contours, so this order is fixed.
        Require(rcBuildDistanceField(&_context, *_cells));
        Require(rcBuildRegions(&_context, *_cells, 0, 0, MergedRegionCells));
        Require(rcBuildContours(&_context, *_cells, MaxOutlineErrorCells, MaxEdgeCells, *outlines,
                                RC_CONTOUR_TESS_WALL_EDGES | RC_CONTOUR_TESS_AREA_EDGES));
        if (outlines->nconts > 0) {
            Require(rcBuildPolyMesh(&_context, *outlines, DT_VERTS_PER_POLYGON, *_polygons));
        }
        for (int i = 0; i < _polygons->npolys; ++i) {
            // Area 2 is stored as 3 and gets flag 1 << 2, the bit that a mask uses for it. Recast
            // leaves the flags at zero, and a polygon without one would pass no filter.
            _polygons->flags[i] = 1U << (_polygons->areas[i] - RecastArea(0));
        }
    }

    std::unique_ptr<dtNavMesh> MakeSearchable() const {
        dtNavMeshCreateParams params{};
        params.verts = _polygons->verts;
        params.vertCount = _polygons->nverts;
        params.polys = _polygons->polys;
        params.polyAreas = _polygons->areas;
        params.polyFlags = _polygons->flags;
        params.polyCount = _polygons->npolys;
        params.nvp = _polygons->nvp;
        params.walkableHeight = Headroom;
        params.cs = CellSize;
        params.ch = CellSize;
        params.buildBvTree = true;
        rcVcopy(params.bmin, _polygons->bmin);
        rcVcopy(params.bmax, _polygons->bmax);

        unsigned char* data = nullptr;
        int size = 0;
        Require(dtCreateNavMeshData(&params, &data, &size));
        auto mesh = std::make_unique<dtNavMesh>();
        Require(dtStatusSucceed(mesh->init(data, size, DT_TILE_FREE_DATA)));
        return mesh;
    }

    const NavLayout& _layout;
    rcContext _context{false};
    RecastPointer<rcCompactHeightfield> _cells{rcAllocCompactHeightfield(), rcFreeCompactHeightfield};
    RecastPointer<rcPolyMesh> _polygons{rcAllocPolyMesh(), rcFreePolyMesh};
};

} // namespace

/// A place on the mesh.
struct NavMesh::Spot {
    dtPolyRef Polygon = 0;
    Point Position{};
};

/// The polygons that a path leads over. Without a way to the goal they end near it.
struct NavMesh::Corridor {
    std::array<dtPolyRef, MaxPathPolygons> Polygons;
    int Length = 0;

    bool LeadsTo(const Spot& goal) const { return Length > 0 && Polygons.at(Length - 1) == goal.Polygon; }
};

NavMesh::NavMesh(const NavLayout& layout)
    : _ground(layout.Ground), _clearance(layout.Clearance), _mesh(MeshBuilder(layout).Build()) {
    if (_mesh) {
        _query = std::make_unique<dtNavMeshQuery>();
        Require(dtStatusSucceed(_query->init(_mesh.get(), MaxSearchNodes)));
    }
}

// Defined here because deleting the members needs the complete Detour types, which the header only
// declares.
NavMesh::~NavMesh() = default;

std::optional<NavMesh::Spot> NavMesh::Snap(Vector3 position, NavAreaMask areas) const {
    if (!_mesh || std::isnan(position.x) || std::isnan(position.z)) {
        return std::nullopt;
    }
    const Vector2 onGround = Min(Max(position.XZ(), _ground.Min()), _ground.Max());
    const Point center{onGround.x, CellSize, onGround.y};
    const dtQueryFilter filter = FilterFor(areas);
    // Nearly every position is on the mesh or beside it, and a short look finds that quickly.
    for (const float reach : {_clearance + CellSize, _ground.Size().Length()}) {
        const Point box{reach, Headroom, reach};
        Spot spot;
        _query->findNearestPoly(center.data(), box.data(), &filter, &spot.Polygon, spot.Position.data());
        // The search box is square, so its corners lie farther out than `reach`. A hit there may
        // not be the nearest, as closer ground can lie just past a side. It is left to the wider
        // pass, whose reach is the ground's diagonal.
        if (spot.Polygon != 0 && Distance(onGround, Vector2{spot.Position[0], spot.Position[2]}) <= reach) {
            return spot;
        }
    }
    return std::nullopt;
}

NavMesh::Corridor NavMesh::FindCorridor(const Spot& start, const Spot& goal, NavAreaMask areas) const {
    const dtQueryFilter filter = FilterFor(areas);
    Corridor corridor;
    float wallAt = 0;
    Point wallNormal;
    // The search measures between the midpoints of edges and may bend a path that could be straight.
    _query->raycast(start.Polygon, start.Position.data(), goal.Position.data(), &filter, &wallAt, wallNormal.data(),
                    corridor.Polygons.data(), &corridor.Length, MaxPathPolygons);
    // The ray stops short at a wall or a forbidden area. The full search then overwrites the
    // polygons and the length; if the goal is cut off, it gives the way to the closest polygon it
    // found.
    if (!corridor.LeadsTo(goal)) {
        _query->findPath(start.Polygon, goal.Polygon, start.Position.data(), goal.Position.data(), &filter,
                         corridor.Polygons.data(), &corridor.Length, MaxPathPolygons);
    }
    return corridor;
}

bool NavMesh::FindPath(Vector3 from, Vector3 to, NavAreaMask areas, NavPath& path) const {
    // Reset first, so that the early returns leave an invalid path without corners.
    path.Status = NavPathStatus::Invalid;
    path.Corners.clear();
    const auto start = Snap(from, areas);
    const auto goal = Snap(to, areas);
    if (!start || !goal) {
        return false;
    }
    const Corridor corridor = FindCorridor(*start, *goal, areas);
    if (corridor.Length == 0) {
        return false;
    }

    std::array<Point, MaxCorners> corners;
    int cornerCount = 0;
    _query->findStraightPath(start->Position.data(), goal->Position.data(), corridor.Polygons.data(), corridor.Length,
                             corners.front().data(), nullptr, nullptr, &cornerCount, MaxCorners);
    for (const Point& corner : std::span(corners).first(cornerCount)) {
        path.Corners.push_back({corner[0], from.y, corner[2]});
    }
    if (path.Corners.empty()) {
        return false;
    }
    // Measured to the requested point, not the snapped one. With a clearance of 0.4 the limit is
    // 0.4 * 1.5 + 0.1 = 0.7. A goal in a room's corner is 0.4 off along both walls, about 0.57
    // away, and counts as reached.
    const bool arrives = corridor.LeadsTo(*goal) &&
                         Distance(path.Corners.back().XZ(), to.XZ()) <= _clearance * ReachInClearances + CellSize;
    path.Status = arrives ? NavPathStatus::Complete : NavPathStatus::Partial;
    return true;
}

} // namespace Quor
