/*
 * Collects collider shapes by layer into a layout, builds a mesh from it and sends path requests
 * to the mesh built last. The surface owns that mesh and a weak pointer here only watches it, so
 * requests fail once the owner is gone. Area names share one table, which gives a name the same
 * bit in surfaces and masks.
 */
#include "engine/navigation/nav_surface.h"

#include "engine/navigation/nav_mesh.h"
#include "engine/physics/collider_index.h"

#include <algorithm>
#include <stdexcept>

namespace Quor {
namespace {

std::weak_ptr<const NavMesh> currentMesh;

int AreaIndex(std::string_view name) {
    static std::vector<std::string> names{"Walkable"};
    const auto index = std::ranges::find(names, name) - names.begin();
    // An unknown name gets the table's size as its index, so this is reached when a seventeenth
    // name is asked for.
    if (index == NavLayout::AreaCount) {
        throw std::length_error("There are too many navigation areas");
    }
    if (index == std::ssize(names)) {
        names.emplace_back(name);
    }
    return static_cast<int>(index);
}

std::vector<Shape> ShapesOn(const std::vector<std::string>& layers) {
    std::vector<Shape> shapes;
    for (const std::string& layer : layers) {
        for (const auto& entry : ColliderIndex::Instance().EntriesOf(Layers::Index(layer))) {
            shapes.push_back(entry.Form);
        }
    }
    return shapes;
}

} // namespace

REGISTER_COMPONENT(NavSurface);

void NavSurface::Build(Rect ground) {
    // Entries hold the shapes of the last refresh, so later moves must be taken in before reading
    // them.
    ColliderIndex::Instance().Refresh();
    NavLayout layout{.Ground = ground, .Obstacles = ShapesOn(Obstacles), .Clearance = Clearance};
    for (const Area& area : Areas) {
        for (const Shape& shape : ShapesOn(area.Layers)) {
            layout.Patches.push_back({shape, AreaIndex(area.Name)});
        }
    }
    currentMesh = _mesh = std::make_shared<NavMesh>(layout);
}

NavAreaMask Navigation::AreaMask(std::string_view name) {
    return NavAreaMask{1} << AreaIndex(name);
}

bool Navigation::FindPath(Vector3 from, Vector3 to, NavAreaMask areas, NavPath& path) {
    if (const auto mesh = currentMesh.lock()) {
        return mesh->FindPath(from, to, areas, path);
    }
    path = {};
    return false;
}

} // namespace Quor
