#include "engine/navigation/nav_agent.h"

#include "engine/navigation/nav_surface.h"

namespace Quor {
namespace {

/// A corner this near has been rounded. Walkers take a tenth of a unit for arrival, so it is a little more than that.
constexpr float CornerReach = 0.12F;

} // namespace

REGISTER_COMPONENT(NavAgent);

bool NavAgent::SetDestination(Vector3 destination) {
    if (!IsEnabled()) {
        return false;
    }
    _destination = destination;
    return Plan();
}

void NavAgent::ClearDestination() {
    _destination.reset();
    _path.Status = NavPathStatus::Invalid;
    _path.Corners.clear();
}

void NavAgent::Warp(Vector3 position) {
    GetNode()->SetPosition(position);
    ClearDestination();
}

const NavPath& NavAgent::Path() {
    if (_destination && (_plannedFrom != GetNode()->Position() || _plannedAreas != AreaMask)) {
        Plan();
    }
    return _path;
}

Vector3 NavAgent::SteeringTarget() {
    const Vector3 position = GetNode()->Position();
    if (IsStopped || Path().Corners.empty()) {
        return position;
    }
    for (std::size_t i = 1; i < _path.Corners.size(); ++i) {
        if (Distance(_path.Corners[i], position) > CornerReach) {
            return _path.Corners[i];
        }
    }
    return _path.Corners.back();
}

bool NavAgent::Plan() {
    _plannedFrom = GetNode()->Position();
    _plannedAreas = AreaMask;
    return Navigation::FindPath(_plannedFrom, _destination.value(), AreaMask, _path);
}

} // namespace Quor
