/*
 * Turns one sphere into repeated swings. InitializeMelee sets the radius and loads the effect
 * once, then Play opens the hit window and Update or Stop closes it. Window and effect are timed
 * apart, so the effect can outlast the hits. The first touch by a target shuts the collider, and
 * the fan check then decides whether that touch does damage.
 */
#include "battle/bullets/kinds/unit_melee_bullet_base.h"

#include "battle/units/unit_base.h"
#include "engine/render/world/particles.h"
#include "framework/extensions/number_extensions.h"

#include <cmath>

namespace Quor {

REGISTER_COMPONENT(UnitMeleeBulletBase);

Task<> UnitMeleeBulletBase::InitializeMelee(Ref<UnitBase> unit, Shared<BulletInfo> info) {
    Initialize(unit, unit->Weapon, std::move(info));
    // Keeps the collider off until Play. The effect arrives later, and Play copes without it.
    Stop();
    SetSphereRadius(ThousandthRateToFloat(_weapon.AttackRange()));
    co_await LoadAttackEffect();
}

Task<> UnitMeleeBulletBase::LoadAttackEffect() {
    ReturnPart(_melleAttackEffectObject);
    // Cleared before the wait, so that Update does not ask particles that have gone back. If no
    // effect comes, the swing is timed by its window alone.
    _meleeAttackEffectParticleSystem = nullptr;
    const Ref<Node> effect = co_await RentPart(_weapon.AmmoModel());
    if (!effect) {
        co_return;
    }
    effect->SetLocalPosition(Vector3::Forward * static_cast<float>(ThousandthRate(_weapon.ValueB())));
    effect->SetLocalScale(Vector3::One * ThousandthRateToFloat(_weapon.AmmoScale()));
    _melleAttackEffectObject = effect;
    _meleeAttackEffectParticleSystem = ParticlesOf(effect);
}

void UnitMeleeBulletBase::Play() {
    SetShown(_melleAttackEffectObject, true);
    if (_meleeAttackEffectParticleSystem) {
        _meleeAttackEffectParticleSystem->Restart();
    }
    SetColliderEnabled(true);
    _attackTime = 0;
    _isPlay = true;
}

void UnitMeleeBulletBase::Stop() {
    SetShown(_melleAttackEffectObject, false);
    SetColliderEnabled(false);
    _isPlay = false;
}

void UnitMeleeBulletBase::Update() {
    if (!_isPlay) {
        return;
    }
    // The window is open for the contacts of at least one frame.
    const bool isWindowOver = _attackTime > ThousandthRateToFloat(_weapon.ValueA());
    // Added after the comparison: with a ValueA of 0 the first frame compares 0 > 0 and stays
    // open, and the next one closes.
    _attackTime += Time::Delta();
    if (isWindowOver) {
        SetColliderEnabled(false);
    }
    const Ref<Particles> effect = _meleeAttackEffectParticleSystem;
    // With an effect the swing ends when the particles die or their duration is reached, without
    // one when the window is over.
    if (effect ? !effect->IsAlive() || effect->Duration <= _attackTime : isWindowOver) {
        Stop();
    }
}

void UnitMeleeBulletBase::OnTriggerEnter(Ref<Collider> other) {
    const Ref<Node> target = other->GetNode();
    if (!IsLive() || !IsTarget(*target)) {
        return;
    }
    SetColliderEnabled(false);
    if (IsEnabled() && _targetType == UnitType::Player && CollisionCheck(other)) {
        Damage(target, false, false);
    }
}

bool UnitMeleeBulletBase::CollisionCheck(Ref<Collider> body) const {
    const auto capsule = body.As<CapsuleCollider>();
    // Without a capsule there is no radius, and the body counts only if its centre lies in the
    // fan.
    const auto radius = capsule ? std::optional(capsule->Radius()) : std::nullopt;
    const Vector3 offset = body->GetNode()->Position() - GetNode()->Position();
    return DamageFanCheck(offset, _unit->GetNode()->Forward(), static_cast<float>(_weapon.CloseCombatAngle()), radius);
}

// Works on the ground plane, so height does not matter. Example: in a fan of 90, a body 2 away and
// 60 degrees off the facing is 15 degrees past the edge. It misses by 2 * sin(15), about 0.52, so
// a radius of 0.6 is hit and one of 0.5 is not.
bool UnitMeleeBulletBase::DamageFanCheck(Vector3 offset, Vector3 facing, float fanAngle, std::optional<float> radius) {
    constexpr float RightAngle = 90;
    const float pastEdge = Angle(offset.XZ(), facing.XZ()) - fanAngle / 2;
    if (pastEdge <= 0) {
        return true;
    }
    // The edge starts at the apex: what stands behind it is as far from the edge as from the apex.
    const float missDistance = offset.XZ().Length() * std::sin(DegreesToRadians(std::min(pastEdge, RightAngle)));
    return radius && missDistance <= *radius;
}

void UnitMeleeBulletBase::OnDispose() {
    // Stop hides the effect, so it has to run while the effect is still held.
    Stop();
    ReturnPart(_melleAttackEffectObject);
    _meleeAttackEffectParticleSystem = nullptr;
}

} // namespace Quor
