/*
 * Flies a special move's projectile in a straight line to its target, then swaps the flight effect
 * for the hit effect and reports back. Either effect may be missing; the flight and the callback
 * still run.
 */
#include "battle/units/special_moves/ougi_bullet.h"

#include "engine/render/world/line_renderer.h"
#include "engine/render/world/particles.h"
#include "engine/tween/node_tweens.h"

namespace Quor {

REGISTER_COMPONENT(OugiBullet);

void OugiBullet::SetBullet(Vector3 endValue, std::function<void()> onComplete) {
    // The start is the target plus a fixed offset, so the path has the same direction and length
    // for every target.
    GetNode()->SetPosition(endValue + _trackingPosition);
    ShowFlight();
    Tweens::Move(this, GetNode(), endValue, _dulation).SetEase(Ease::Linear).OnComplete([this, onComplete] {
        ShowHit();
        if (onComplete) {
            onComplete();
        }
    });
}

void OugiBullet::ShowFlight() {
    SetActiveHitParticle(false);
    SetActiveBulletParticle(false);
    for (const Ref<Renderer>& part : FlightParts()) {
        part->SetEnabled(true);
    }
    // Switched off above and on again here, so the effect restarts when the bullet is used again.
    SetActiveBulletParticle(true);
}

void OugiBullet::ShowHit() {
    for (const Ref<Renderer>& part : FlightParts()) {
        // Particles are only stopped and trails left alone, so both can fade out; other renderers
        // vanish at once.
        if (const auto particles = Cast<Particles>(part.Get())) {
            particles->Stop();
        } else if (!Cast<TrailRenderer>(part.Get())) {
            part->SetEnabled(false);
        }
    }
    SetActiveHitParticle(true);
}

std::vector<Ref<Renderer>> OugiBullet::FlightParts() const {
    return _bulletParticle ? _bulletParticle->GetComponentsInChildren<Renderer>(Inactive::Include)
                           : std::vector<Ref<Renderer>>();
}

void OugiBullet::SetActiveBulletParticle(bool isActive) {
    if (_bulletParticle) {
        _bulletParticle->SetActive(isActive);
    }
}

void OugiBullet::SetActiveHitParticle(bool isActive) {
    if (_hitParticle) {
        _hitParticle->SetActive(isActive);
    }
}

} // namespace Quor
