/*
 * Flies a bullet straight, in a wave or towards an end point. Update first handles an interrupted
 * battle, then a popup wait during which the bullet stands still without a collider, and after
 * that steers and flies. Fly moves and hits, adds up the distance and checks for the end of the
 * flight, where the bullet may split before it is returned. A child weapon, if there is one,
 * attacks on its own interval until the bullet is hidden.
 */
#include "battle/bullets/kinds/unit_bullet.h"

#include "battle/bullets/attacks/unit_bullet_attacks.h"
#include "engine/reactive/streams.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/weapons.h"

#include <cmath>

namespace Quor {

REGISTER_COMPONENT(UnitBullet);

void UnitBullet::Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) {
    UnitBulletBase::Initialize(unit, weapon, std::move(info));
    SetSpeed(ThousandthRateToFloat(weapon.AmmoSpeed()));
    ShowInFlight();
    _popupWait = weapon.AmmoPopup() >= 1 ? ThousandthRateToFloat(weapon.AmmoPopupWait()) : 0;
    if (_popupWait > 0) {
        SetColliderEnabled(false);
    }
    _wave = WaveOf(weapon);
    _spinRate = SpinRateOf(weapon);
    if (_childWeapon) {
        StartChildAttack();
    }
}

std::optional<UnitBullet::Wave> UnitBullet::WaveOf(const MasterData::Weapon& weapon) {
    using Side = WeaponConst::AmmoMobilityWaveDirection;
    if (!MasterUtility::IsAmmoMobilityWave(weapon)) {
        return std::nullopt;
    }
    const auto side = static_cast<Side>(weapon.AmmoMobilityVal3());
    // Random tosses a coin; otherwise a value other than Right means left, which is a negative
    // amplitude.
    const bool isRight = side == Side::Random ? Utility::LotteryBool() : side == Side::Right;
    const float amplitude = ThousandthRateToFloat(weapon.AmmoMobilityVal2());
    return Wave{.Period = ThousandthRateToFloat(weapon.AmmoMobilityVal1()),
                .Amplitude = isRight ? amplitude : -amplitude};
}

void UnitBullet::StartChildAttack() {
    const float interval = ThousandthRateToFloat(_childWeapon->Weapon().AttackInterval());
    const Subscription ticks = Streams::Interval(interval).Subscribe(this, [this] { _childWeapon->StartAttack(); });
    _rentalSubscriptions += ticks;
    // The ticks are stopped here as well as at the end of the rental, because a hidden bullet may
    // not be returned yet. First keeps a second hide event from telling the child weapon again.
    _rentalSubscriptions += _onHideBulletEvent.First().Subscribe(this, [this, ticks] {
        ticks.Dispose();
        _childWeapon->OnHideParentBullet();
    });
}

void UnitBullet::Update() {
    if (!IsLive()) {
        return;
    }
    if (IsBattleInterrupted()) {
        _onHideBulletEvent.Send();
        Destroy();
        return;
    }
    if (_popupWait > 0) {
        CountDownPopup();
        return;
    }
    Steer();
    // Steer comes first and may change these flags, so a bullet that has just been stopped does
    // not move on in the same frame.
    if (!_isDestroyed && !_isWallHit && !_isShieldHit) {
        Fly();
    }
}

void UnitBullet::CountDownPopup() {
    _popupWait -= Time::Delta();
    if (_popupWait <= 0) {
        SetColliderEnabled(true);
    }
}

void UnitBullet::Fly() {
    MoveAndHit(_wave ? GetMoveBulletWavePos() : GetMoveBulletPos());
    // The move may have destroyed the bullet, and then it must not split, be destroyed again or
    // update its child weapon.
    if (_isDestroyed) {
        return;
    }
    // Counts speed times time, not the path really covered, so the sideways part of a wave does
    // not shorten the flight.
    _movedDistance += _buffedAmmoSpeed * Time::Delta();
    Spin(_spinRate);
    CheckEndOfFlight();
    if (_childWeapon) {
        _childWeapon->Update();
    }
}

void UnitBullet::CheckEndOfFlight() {
    // With an end point the flight ends by distance. Without one, only a split that is due at this
    // distance ends it here.
    const bool hasEnded = _endPoint ? _movedDistance >= MoveDistance : _info->SplitBuffInfo.CanRun(_movedDistance);
    if (!hasEnded) {
        return;
    }
    if (_endPoint) {
        RaiseAfterAttackEvent(WeaponConst::ChainToWeaponCondition::OnDestroy);
        _onHideBulletEvent.Send();
    }
    // Before the return, or this very object could be rented as one of its own pieces.
    if (_info->SplitBuffInfo.CanRun()) {
        SplitBullet(nullptr);
    }
    Destroy();
}

Vector3 UnitBullet::GetMoveBulletPos() const {
    const Vector3 position = GetNode()->Position();
    const float step = _buffedAmmoSpeed * Time::Delta();
    if (_endPoint) {
        return MoveTowards(position, *_endPoint, step).WithY(position.y);
    }
    return position + _moveDirection.WithY(0) * step;
}

Vector3 UnitBullet::GetMoveBulletWavePos() const {
    const Vector3 ahead = GetNode()->Position() + _moveDirection * (_buffedAmmoSpeed * Time::Delta());
    if (_wave->Period <= 0) {
        // A period of 0 or less would divide by zero or run backwards, so the bullet flies
        // straight.
        return ahead;
    }
    const float radiansPerSecond = 2 * Pi / _wave->Period;
    const float phase = radiansPerSecond * static_cast<float>(Time::Now() - _info->InitTime);
    // This is the slope of a sine, so the small steps add up to a sine-shaped path. With a period
    // of 2 seconds and an amplitude of 0.5, the sideways speed starts near 1.57, the offset peaks
    // at 0.5 after half a second, and it is back at 0 after one second.
    const float sideStep = radiansPerSecond * _wave->Amplitude * std::cos(phase) * Time::Delta();
    return ahead + Cross(Vector3::Up, _moveDirection).Normalized() * sideStep;
}

// Swaps the flying look for the wall hit effect and switches the collider off, so that the bullet
// cannot hit while the effect is showing.
void UnitBullet::PlayMistEffect() {
    constexpr float MistSeconds = 0.5F;
    SetShown(_attackEffectObject, false);
    SetShown(_wallHitEffectObject, true);
    SetShown(_dropShadowEffect, false);
    SetColliderEnabled(false);
    DelayDestroyOverwrite(MistSeconds);
}

} // namespace Quor
