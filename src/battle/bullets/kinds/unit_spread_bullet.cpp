/*
 * Flies a bullet that widens on its way, with a connecting piece stretched between its ends.
 * InitializeBullet rents the pieces while the node is hidden, and `_isInitialized`, set last, lets
 * Update begin. Each frame steers, moves with a hit test, and then sets one width for pieces and
 * collider together.
 */
#include "battle/bullets/kinds/unit_spread_bullet.h"

#include "battle/units/unit_base.h"
#include "framework/extensions/number_extensions.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(UnitSpreadBullet);

Task<> UnitSpreadBullet::InitializeBullet(Ref<UnitBase> unit, Shared<BulletInfo> info) {
    Initialize(unit, unit->Weapon, std::move(info));
    SetSpeed(ThousandthRateToFloat(_weapon.AmmoSpeed()));
    ShowInFlight();
    _collider = _hitCollider.As<CapsuleCollider>();
    _updateTime = 0;
    _widthPerSecond = ThousandthRateToFloat(_weapon.ValueA());
    _maxWidth = ThousandthRateToFloat(_weapon.ValueC());
    _spinRate = SpinRateOf(_weapon);
    // Hidden while the pieces load, so it is not seen half built.
    GetNode()->SetActive(false);

    const float scale = ThousandthRateToFloat(_weapon.AmmoScale());
    // The x scale is left at 1 here because SetWidth owns it.
    _connectObject = co_await RentPiece(_weapon.AmmoModel(), {1, scale, scale});
    for (Ref<Node>& end : _bulletObject) {
        end = co_await RentPiece(_weapon.AmmoModel2(), Vector3::One * scale);
    }
    // The bullet may have been returned during the waits, and must then not be woken again.
    if (!_isDestroyed) {
        SetWidth(0);
        GetNode()->SetActive(true);
        _isInitialized = true;
    }
}

Task<Ref<Node>> UnitSpreadBullet::RentPiece(std::string name, Vector3 scale) {
    const Ref<Node> piece = co_await RentPart(std::move(name));
    if (piece) {
        piece->SetLocalScale(scale);
        piece->SetActive(true);
    }
    co_return piece;
}

void UnitSpreadBullet::Update() {
    if (!_isInitialized) {
        return;
    }
    if (IsBattleInterrupted()) {
        Destroy();
        return;
    }
    Steer();
    if (_isDestroyed || _isWallHit || _isShieldHit) {
        return;
    }
    _updateTime += Time::Delta();
    // The direction is flattened, so the bullet keeps its height.
    MoveAndHit(GetNode()->Position() + _moveDirection.WithY(0) * (_buffedAmmoSpeed * Time::Delta()));
    // The move can end the bullet, and its pieces are then gone.
    if (!_isDestroyed) {
        // With a ValueA of 2000 and a ValueC of 3000 it is 2 wide after one second, and stays at 3
        // from 1.5 seconds on.
        SetWidth(std::min(_maxWidth, _widthPerSecond * _updateTime));
        Spin(_spinRate);
    }
}

void UnitSpreadBullet::SetWidth(float width) {
    if (_connectObject) {
        _connectObject->SetLocalScale(_connectObject->LocalScale().WithX(width));
    }
    // The ends lie evenly about the centre: at a width of 3 they stand at -1.5 and 1.5.
    float x = -width / 2;
    for (const Ref<Node>& end : _bulletObject) {
        if (end) {
            end->SetLocalPosition(end->LocalPosition().WithX(x));
        }
        x += width;
    }
    if (_collider) {
        // The radius is added at both ends for the round caps: a width of 3 and a radius of 0.5
        // give 4.
        _collider->SetHeight(width + 2 * _collider->Radius());
    }
}

void UnitSpreadBullet::ProcCollision(Ref<Node> otherObj, Vector3 normal) {
    // The base goes first and may end the bullet, which leaves nothing to hide.
    UnitBulletBase::ProcCollision(otherObj, normal);
    if (_isDestroyed) {
        return;
    }
    if (otherObj->Tag() == BattleTags::Wall || IsStopWingman(*otherObj)) {
        HidePieces();
        PlayMistEffect(/*isActiveWallHit=*/true);
    } else if (otherObj->Tag() == BattleTags::Obstacle && !_info->PierceObstacleBuffInfo.CanRun()) {
        HidePieces();
    }
}

void UnitSpreadBullet::HidePieces() {
    SetShown(_connectObject, false);
    for (const Ref<Node>& end : _bulletObject) {
        SetShown(end, false);
    }
}

void UnitSpreadBullet::OnDispose() {
    // Keeps Update idle until the next InitializeBullet has finished.
    _isInitialized = false;
    if (_info) {
        // The info is shared, so whoever else holds it sees this reset too.
        _info->PierceObstacleBuffInfo.ResetCount();
        _info->PierceObstacleBuffInfo.Disable();
    }
    SetColliderEnabled(false);
    ReturnPart(_connectObject);
    for (Ref<Node>& end : _bulletObject) {
        ReturnPart(end);
    }
}

} // namespace Quor
