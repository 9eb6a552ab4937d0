/*
 * Runs a breath weapon whose hits come from geometry instead of the collider. Initialize fits the
 * look to the fan and collects the capsule bodies that carry the target tag; Update then tests
 * them against the fan at the weapon's damage interval. When the attack time is over, FinishDamage
 * stops the hits and lets the effect end before the object is returned.
 */
#include "battle/bullets/kinds/unit_bless.h"

#include "battle/units/unit_base.h"
#include "engine/reactive/streams.h"
#include "engine/render/world/particles.h"
#include "engine/render/world/sprite_renderer.h"
#include "engine/scene/lookup.h"
#include "framework/extensions/number_extensions.h"
#include "framework/extensions/transform_extensions.h"

namespace Quor {

REGISTER_COMPONENT(UnitBless);

void UnitBless::Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) {
    UnitBulletBase::Initialize(unit, weapon, std::move(info));
    SetColliderEnabled(false);
    _damageIntervalTimer = 0;
    _isDamageFinished = false;
    _fanAngle = static_cast<float>(weapon.DamageAngle());
    _range = ThousandthRateToFloat(weapon.AttackRange());
    FitEffectToFan();

    _targets.clear();
    for (const Ref<Node>& target : FindNodesWithTag(_targetTag)) {
        if (const auto body = target->GetComponent<CapsuleCollider>()) {
            _targets.push_back(body);
        }
    }
    _rentalSubscriptions +=
        Streams::Timer(ThousandthRateToFloat(weapon.AttackTime())).Subscribe(this, [this] { FinishDamage(); });
}

/// So that what is seen is what hurts, whichever weapon uses the look.
void UnitBless::FitEffectToFan() {
    if (!_attackEffectObject) {
        return;
    }
    TransformExtension::SetWorldScale(_attackEffectObject, Vector3::One * _range);
    if (const Ref<Particles> stream = ParticlesOf(_attackEffectObject)) {
        stream->Angle = _fanAngle / 2;
    }
    if (_fan) {
        _fan->SetEnabled(true);
        // An angle of 90 degrees fills a quarter of the disc, which is then turned back by 45 so
        // that the sector is centred on the forward direction.
        _fan->Fill = _fanAngle / FullTurnDegrees;
        _fan->GetNode()->SetLocalRotation(Quaternion::AngleAxis(-_fanAngle / 2, Vector3::Up));
        _fan->GetNode()->SetPosition(GetNode()->Position().WithY(GroundHeight));
    }
}

void UnitBless::Update() {
    if (!IsLive()) {
        return;
    }
    if (!_unit || _unit->IsDead() || IsBattleInterrupted()) {
        Destroy();
    } else if (!_isDamageFinished) {
        UpdateCheckFanArea();
    }
}

// The timer is read only before the loop, so one pass can hurt several targets. If nobody is hit
// it is not restarted, and the next frame tests again.
void UnitBless::UpdateCheckFanArea() {
    if (_damageIntervalTimer > 0) {
        _damageIntervalTimer -= Time::Delta();
        return;
    }
    for (const Ref<CapsuleCollider>& body : _targets) {
        // Tested for each target, because a body may have gone since the start and a hit may have
        // ended the breath.
        if (!body || _isDestroyed) {
            continue;
        }
        const Ref<Node> target = body->GetNode();
        if (IsInFan(target->Position() - GetNode()->Position(), body->Radius(), GetNode()->Forward(), _fanAngle,
                    _range)) {
            Damage(target, false, false);
            CheckBuffWhenDamaged(target);
            _damageIntervalTimer = ThousandthRateToFloat(_weapon.DamageInterval());
        }
    }
}

// Treats the body as a circle on the floor. A body that covers the mouth is hit in whatever
// direction it stands; otherwise its edge must reach both the range and the sector.
bool UnitBless::IsInFan(Vector3 offset, float radius, Vector3 forward, float fanAngle, float range) {
    const float distance = offset.XZ().Length();
    if (distance < radius) {
        return true;
    }
    // Turns the angle past the fan's edge into an arc length that can be compared with the radius.
    // With a fan of 60 degrees, a body 4 away and 40 degrees off centre is 10 degrees past the
    // edge, an arc of about 0.7: a radius of 0.8 is hit, 0.5 is not. Inside the fan the result is
    // negative.
    const float arcPastEdge = distance * DegreesToRadians(Angle(offset.WithY(0), forward) - fanAngle / 2);
    return distance <= range + radius && arcPastEdge < radius;
}

void UnitBless::FinishDamage() {
    _isDamageFinished = true;
    if (_fan) {
        _fan->SetEnabled(false);
    }
    // With a particle stream the return is left to DelayDestroy; without one there is nothing to
    // wait for.
    if (const Ref<Particles> stream = ParticlesOf(_attackEffectObject)) {
        DelayDestroy(stream);
    } else {
        Destroy();
    }
}

void UnitBless::OnDispose() {
    _destroySubject.Send();
    _destroySubject.ClearSubscribers();
}

} // namespace Quor
