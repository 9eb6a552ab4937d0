/*
 * Runs a strike from above as a chain of states: Non until Shoot, then Appearance, Stay, Move and
 * Explosion. Enter is the one place that changes the state, and it switches the marker, the body,
 * the blast and the collider to match. InitializeBullet rents these parts one after another, and
 * the code goes on without those that do not come. SetTargetPosition has to come before Shoot, and
 * disposal leads back to Non.
 */
#include "battle/bullets/kinds/unit_meteor_bullet.h"

#include "battle/bullets/row_effects.h"
#include "engine/render/world/particles.h"
#include "framework/extensions/number_extensions.h"
#include "framework/extensions/transform_extensions.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/resources.h"
#include "protocol/schema/effects.h"
#include "sound/sound_define.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(UnitMeteorBullet);

namespace {

constexpr int MeteorExplosionEffectId = 1;
constexpr int ThunderExplosionEffectId = 15;

// A column below 1 means natural size, as a scale of 0 would make the object vanish; 2500 gives
// 2.5.
float ScaleOrOne(int thousandths) {
    return thousandths < 1 ? 1 : ThousandthRateToFloat(thousandths);
}

float ExplosionScale(int effectId) {
    switch (effectId) {
    case MeteorExplosionEffectId:
        return MasterUtility::GetConstRate("effect_meteor_impact_scale");
    case ThunderExplosionEffectId:
        return MasterUtility::GetConstRate("effect_thunder_impact_scale");
    default:
        return 1;
    }
}

} // namespace

Task<> UnitMeteorBullet::InitializeBullet(Ref<UnitBase> unit, MasterData::Weapon weapon, Shared<BulletInfo> info) {
    Initialize(unit, weapon, std::move(info));
    IsDestroy = false;
    // The damage range sits in the node's scale, while the sphere keeps a fixed radius of its own.
    GetNode()->SetLocalScale(Vector3::One * ScaleOrOne(weapon.DamageRange()));
    SetSphereRadius(UnitSphereRadius);
    // Parts of an earlier run go back before the first wait, so the new ones do not overwrite
    // them.
    ReturnParts();
    Enter(BulletShootState::Non);

    _bulletObject = co_await RentPart(weapon.AmmoModel());
    if (_bulletObject) {
        // Set in world units, so the damage range does not blow up the body: with a DamageRange of
        // 3000 and an AmmoScale of 1500 it is 1.5 wide, not 4.5.
        TransformExtension::SetWorldScale(_bulletObject, Vector3::One * ScaleOrOne(weapon.AmmoScale()));
    }
    co_await LoadExplosion();
    _phantomSphere = co_await RentPart(MasterUtility::GetEffect(weapon.ValueC()).PrefabName());
}

Task<> UnitMeteorBullet::LoadExplosion() {
    const MasterData::Effect row = MasterUtility::GetEffect(_weapon.EffectImpactLanding());
    // Without a valid effect row the landing still has a sound.
    _explosionCue = row.IsValid() ? row.SeId() : SoundDefine::SEType::QuorSeBatPlayerAttackBomb;
    _explosionObject = co_await RentPart(row.PrefabName());
    _explosionParticleSystem = ParticlesOf(_explosionObject);
    if (_explosionObject) {
        _explosionObject->SetLocalScale(Vector3::One * ExplosionScale(row.Id()));
    }
}

// ValueA is the height of the drop. The marker is set after the node, so the node's move cannot
// carry it off the ground.
void UnitMeteorBullet::SetTargetPosition(Vector3 position) {
    if (_isShoot) {
        return;
    }
    GetNode()->SetPosition(position.WithY(ThousandthRateToFloat(_weapon.ValueA())));
    if (_phantomSphere) {
        _phantomSphere->SetPosition(position.WithY(GroundHeight));
    }
}

void UnitMeteorBullet::Shoot() {
    // The exchange makes a second call do nothing, where it would otherwise start Appearance
    // afresh.
    if (!std::exchange(_isShoot, true)) {
        Enter(BulletShootState::Appearance);
    }
}

// Each entry restarts the clock, so the states are timed from zero. `_isShoot` follows the state,
// and going back to Non lets the object take a new target.
void UnitMeteorBullet::Enter(BulletShootState state) {
    using enum BulletShootState;
    _state = state;
    _updateTime = 0;
    _isShoot = state != Non;
    SetShown(_phantomSphere, state == Appearance || state == Stay);
    SetShown(_bulletObject, state != Non && state != Explosion);
    SetShown(_explosionObject, state == Explosion);
    SetColliderEnabled(state == Explosion);
}

void UnitMeteorBullet::Update() {
    if (_state == BulletShootState::Non) {
        return;
    }
    if (IsBattleInterrupted()) {
        Destroy();
        return;
    }
    _updateTime += Time::Delta();
    switch (_state) {
    case BulletShootState::Appearance:
        // A ValueB of 800 keeps the marker and the hanging body for a little over 0.8 seconds.
        if (_updateTime > ThousandthRateToFloat(_weapon.ValueB())) {
            Enter(BulletShootState::Stay);
        }
        break;
    case BulletShootState::Stay:
        // Stay lasts a single Update; the marker goes with it, and the fall begins in the next
        // one.
        Enter(BulletShootState::Move);
        break;
    case BulletShootState::Move:
        Fall();
        break;
    case BulletShootState::Explosion:
        BurnOut();
        break;
    case BulletShootState::Non:
        break;
    }
}

void UnitMeteorBullet::Fall() {
    const Vector3 position = GetNode()->Position();
    const float height = position.y - ThousandthRateToFloat(_weapon.AmmoSpeed()) * Time::Delta();
    // A speed of 20000 falls 1 unit in a frame of 0.05 seconds. A step that would end below the
    // ground is stopped on it and lands in the same frame.
    GetNode()->SetPosition(position.WithY(std::max(height, GroundHeight)));
    if (height > GroundHeight) {
        return;
    }
    Enter(BulletShootState::Explosion);
    if (_explosionParticleSystem) {
        _explosionParticleSystem->Play();
    }
    PlayEffectSound(_explosionCue);
}

void UnitMeteorBullet::BurnOut() {
    // While time stands still there are no contacts, so the blast waits for them.
    if (_updateTime <= 0) {
        return;
    }
    // The blast hits for one moment, and the object then stays for its particles alone. Without
    // particles it ends here at once.
    SetColliderEnabled(false);
    if (!_explosionParticleSystem || !_explosionParticleSystem->IsAlive()) {
        Destroy();
    }
}

void UnitMeteorBullet::OnTriggerEnter(Ref<Collider> other) {
    if (IsLive() && IsTarget(*other->GetNode())) {
        Damage(other->GetNode(), false, false);
        CheckBuffWhenDamaged(other->GetNode());
    }
}

void UnitMeteorBullet::OnDispose() {
    IsDestroy = true;
    ReturnParts();
    // Turns the collider off and lowers `_isShoot`, so the object is ready for its next use.
    Enter(BulletShootState::Non);
}

void UnitMeteorBullet::ReturnParts() {
    ReturnPart(_bulletObject);
    ReturnPart(_explosionObject);
    ReturnPart(_phantomSphere);
    _explosionParticleSystem = nullptr;
}

} // namespace Quor
