/*
 * Runs a unit's attack from binding to clean-up. Initialize takes the weapon, the interval and the
 * effect ids from the unit. StartAttack must come before ShootBullet, because the volley code
 * reads the shot record it makes. Muzzle effects are made anew for each shot and dropped from
 * their list once they have ended, while attack animation effects stay in theirs and are played
 * again.
 */
#include "battle/units/attacks/unit_attack_base.h"

#include "battle/buffs/buff_manager.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/unit_bullet_effect.h"
#include "battle/units/player_manager.h"
#include "battle/units/unit_base.h"
#include "protocol/local_app_const.h"

#include <algorithm>

namespace Quor {

// The header only forward-declares UnitBulletEffect; here the type is complete for the lists that
// own such effects.
UnitAttackBase::UnitAttackBase() = default;
UnitAttackBase::~UnitAttackBase() = default;

void UnitAttackBase::Initialize(Ref<UnitBase> unit, bool isBuffInherit) {
    IsRestMultiAttack = false;
    IsInSetAttack = false;
    _unit = unit;
    _transform = unit->GetNode();
    _weapon = unit->Weapon;
    BulletFireInterval = unit->UnitStatus.BulletFireInterval;
    _muzzleEffectId = _weapon.EffectMuzzle();
    _attackAnimEffectId = _weapon.EffectAttackAnim();
    _isBuffInherit = isBuffInherit;
}

void UnitAttackBase::Destroy() {
    // The list is emptied before the loop, so a second call does not meet these effects again.
    for (const auto& effect : std::exchange(_effects, {})) {
        effect->IsDestroy = true;
    }
    for (const auto& effect : _attackAnimEffects) {
        effect->IsDestroy = true;
    }
}

void UnitAttackBase::StartAttack() {
    _isCanceledAttack = false;
    _bulletInfo = MakeShared<BulletInfo>(_unit, _weapon, _isBuffInherit);
}

void UnitAttackBase::ShootBullet(const BulletFactory& makeBullet, bool isShootEffect,
                                 const std::function<void()>& onPreFinish) {
    // The muzzle effect below plays once per call, however many bullets the volley or barrage has.
    Fire(makeBullet, onPreFinish);
    if (isShootEffect) {
        PlayShootEffect(_unit->GetBulletLaunchTransform()->Position(), MuzzleRotation());
    }
}

bool UnitAttackBase::CanAttackUpdate() const {
    return !_isCanceledAttack && !PlayerManager::Instance()->IsAllDead();
}

void UnitAttackBase::RecalcBuff() {
    // Starts from the default interval, not the current one, so repeated calls do not pile the
    // buffs up.
    BulletFireInterval = _unit->BuffManager->CalcAttackSpeedBuff(_unit->UnitStatus.DefaultBulletFireInterval);
}

bool UnitAttackBase::HasFamiliarPatterns() const {
    return _unit->Type == UnitType::Familiar;
}

bool UnitAttackBase::IsBarrageStopped() const {
    // The order matters: the unit may be gone, so it is tested before anything is read from it.
    return !_unit || !_unit->IsInitialized || !_unit->CanAttack() ||
           PlayerManager::Instance()->IsSpecialAttackProcess();
}

void UnitAttackBase::OnBarrageShot() {
    if (_unit->Weapon.EnableAnimShootTime() == LocalAppConst::On) {
        _bulletShooSubject.Send();
    }
}

Quaternion UnitAttackBase::MuzzleRotation() const {
    const Ref<Node> target = _unit->TargetObject();
    // Only a player's unit with a target turns the muzzle flash towards that target; other units
    // use the rotation of their node.
    if (_unit->Type != UnitType::Player || !target) {
        return _transform->Rotation();
    }
    return Quaternion::LookRotation((target->Position() - _unit->GetBulletLaunchTransform()->Position()).WithY(0));
}

Task<> UnitAttackBase::PlayShootEffect(Vector3 position, Quaternion rotation) {
    return PlayEffectOnce(_muzzleEffectId, position, rotation, std::nullopt);
}

Task<> UnitAttackBase::PlayEffectOnce(int effectId, Vector3 position, Quaternion rotation,
                                      std::optional<Vector3> scale) {
    if (effectId < 1) {
        co_return;
    }
    const auto effect = New<UnitBulletEffect>();
    co_await effect->Initialize(effectId);
    if (scale) {
        effect->Play(*scale, position, rotation);
    } else {
        effect->Play(position, rotation);
    }
    // Ended effects are dropped before the new one is added, so the list does not grow with every
    // shot.
    std::erase_if(_effects, [](const auto& earlier) { return !earlier->IsPlay(); });
    _effects.push_back(effect);
}

Task<Ref<UnitBulletEffect>> UnitAttackBase::LoadAttackAnimEffect() {
    if (_attackAnimEffectId < 1) {
        co_return nullptr;
    }
    const auto effect = New<UnitBulletEffect>();
    co_await effect->Initialize(_attackAnimEffectId);
    _attackAnimEffects.push_back(effect);
    co_return effect;
}

Task<> UnitAttackBase::PlayAttackAnimEffect(Vector3 position, Quaternion rotation) {
    // An effect that has finished is used again, and another is loaded only while the present ones
    // are still playing. Two overlapping calls thus need two effects, and a later call can reuse
    // either.
    const auto idle = std::ranges::find_if(_attackAnimEffects, [](const auto& effect) { return !effect->IsPlay(); });
    if (idle != _attackAnimEffects.end()) {
        // Only the latest effect is remembered, so CancelAttackAnimEffect leaves earlier ones
        // playing.
        _lastPlayAttackAnimEffect = *idle;
    } else {
        _lastPlayAttackAnimEffect = co_await LoadAttackAnimEffect();
    }
    if (_lastPlayAttackAnimEffect) {
        _lastPlayAttackAnimEffect->Play(position, rotation);
    }
}

void UnitAttackBase::PlayAttackAnimEffect() {
    PlayAttackAnimEffect(_unit->GetBulletLaunchTransform()->Position(), _transform->Rotation());
}

bool UnitAttackBase::CancelAttackAnimEffect() {
    // Taking the reference out makes a second cancel return false until another effect has been
    // played.
    const Ref<UnitBulletEffect> effect = std::exchange(_lastPlayAttackAnimEffect, nullptr);
    if (effect) {
        effect->EffectClear();
    }
    return static_cast<bool>(effect);
}

} // namespace Quor
