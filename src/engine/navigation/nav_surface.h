#pragma once

#include "engine/math/rect.h"
#include "engine/navigation/nav_path.h"
#include "engine/scene/component.h"

#include <memory>
#include <string>

namespace Quor {

class NavMesh;

/// Turns the colliders that stand on a piece of ground into the mesh that paths are found on.
class NavSurface final : public Component {
public:
    /// Ground under the colliders of some layers, which only paths with this area in their mask may cross.
    struct Area {
        std::string Name;
        std::vector<std::string> Layers;
        RECORD(Name, Layers)
    };

    /// `ground` is in x and z. All paths are found on this surface from now on, until it is destroyed.
    void Build(Rect ground);

    /// The layers that nobody crosses.
    std::vector<std::string> Obstacles;
    std::vector<Area> Areas;
    float Clearance = 0.4F;

private:
    FIELDS(Obstacles, Areas, Clearance)

    std::shared_ptr<const NavMesh> _mesh;
};

namespace Navigation {

/// The bit of a named area. A name gets the lowest free one when it is first used.
NavAreaMask AreaMask(std::string_view name);
/// False when the path is invalid, as it is before any surface has been built.
bool FindPath(Vector3 from, Vector3 to, NavAreaMask areas, NavPath& path);

} // namespace Navigation
} // namespace Quor
