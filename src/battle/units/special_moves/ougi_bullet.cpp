#include "battle/units/special_moves/ougi_bullet.h"

#include "engine/tween/node_tweens.h"

namespace Quor {

REGISTER_COMPONENT(OugiBullet);

void OugiBullet::SetBullet(Vector3 endValue, std::function<void()> onComplete) {
    GetNode()->SetPosition(endValue + _trackingPosition);
    ShowFlight();
    Tweens::Move(this, GetNode(), endValue, _dulation).SetEase(Ease::Linear).OnComplete([this, onComplete] {
        ShowHit();
        if (onComplete) {
            onComplete();
        }
    });
}

void OugiBullet::SwitchParticles(bool isHit) {
    SetActiveBulletParticle(!isHit);
    SetActiveHitParticle(isHit);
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
