#pragma once

#include "engine/navigation/nav_path.h"
#include "engine/scene/component.h"

#include <optional>

namespace Quor {

/// Knows the way from its node to a destination. Walking it is up to the node's owner.
class NavAgent final : public Component {
public:
    /// Finds the path at once, and is cheap enough for every frame. False when there is none, or the agent is disabled.
    bool SetDestination(Vector3 destination);
    void ClearDestination();
    /// Puts the node there, forgetting the destination.
    void Warp(Vector3 position);

    /// From where the node is now.
    const NavPath& Path();
    /// The corner to walk straight towards; the node's own position when there is no path or the agent is stopped.
    Vector3 SteeringTarget();

    NavAreaMask AreaMask = AllNavAreas;
    bool IsStopped = false;

private:
    void OnDisable() override { ClearDestination(); }
    bool Plan();

    std::optional<Vector3> _destination;
    NavPath _path;
    Vector3 _plannedFrom;
    NavAreaMask _plannedAreas = AllNavAreas;
};

} // namespace Quor
