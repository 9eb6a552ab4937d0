#pragma once

#include "engine/scene/component.h"

#include <functional>

namespace Quor {

class Renderer;

/// An effect of a special move that flies onto a point and bursts there.
class OugiBullet final : public Component {
public:
    void SetBullet(Vector3 endValue, std::function<void()> onComplete = {});
    void SetActiveBulletParticle(bool isActive);
    void SetActiveHitParticle(bool isActive);
    void ShowFlight();
    /// What trailed behind stays in the air until it has faded.
    void ShowHit();

private:
    std::vector<Ref<Renderer>> FlightParts() const;

    OptionalRef<Node> _bulletParticle;
    OptionalRef<Node> _hitParticle;
    /// From the point to where the flight starts.
    Vector3 _trackingPosition{0, 0.5F, 0};
    /// The seconds of the flight.
    float _dulation = 0.5F;
    FIELDS(_bulletParticle, _hitParticle, _trackingPosition, _dulation)
};

} // namespace Quor
