/*
 * Drives a beam made of straight pieces that hit what touches their trigger. Contacts gather in
 * `_colliderList` and are worked off once a frame in Update, nearest to the firer first. A hit
 * target can send a further piece on to another target, and a surface can reflect one. The pieces
 * hold the same BulletInfo, so the bounce and spring counts run over the whole shot and not per
 * piece.
 */
#include "battle/bullets/kinds/unit_laser.h"

#include "battle/bullets/bullet_layers.h"
#include "battle/units/drops/drop_shadow.h"
#include "battle/units/unit_base.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/math_utility.h"
#include "masterdata/queries/rates.h"

#include <map>

namespace Quor {

REGISTER_COMPONENT(UnitLaser);

namespace {

constexpr float EarlyCloseDelay = 0.5F;

} // namespace

void UnitLaser::Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) {
    UnitBulletBase::Initialize(unit, weapon, std::move(info));
    // The object is rented again and again, so what the last shot left must go before the first
    // Update.
    _isReflect = false;
    _colliderList.clear();
    _parentBulletTransform = nullptr;
    ShowInFlight();
    if (const auto shadow = FindDropShadow()) {
        shadow->Fadein();
    }
    DelayStopCollisionAndDestroy(ThousandthRateToFloat(weapon.AttackTime()));
    ArmEarlyClose();
}

// Arms the check when both constants ask for it and the beam has particles. Otherwise `_firedFrom`
// stays empty, which switches CheckEarlyClose off.
void UnitLaser::ArmEarlyClose() {
    const float speedUp = MasterUtility::GetConstRate("bullet_laser_move_detect_speed_up");
    const float detectLength = MasterUtility::GetConstRate("bullet_laser_move_detect_length");
    _firedFrom.reset();
    if (speedUp > 1 && detectLength > 0 && ParticlesOf(GetNode())) {
        _firedFrom = _unit->GetNode()->Position();
        _detectLengthSqr = detectLength * detectLength;
    }
}

void UnitLaser::CheckEarlyClose() {
    // Squares are compared to save a root: a length of 2 is kept as 4, and a firer who moved 1.5
    // in x and 1.5 in z gives 4.5, which closes the beam. The reset makes this happen once, not in
    // each later frame.
    if (_firedFrom && (_unit->GetNode()->Position() - *_firedFrom).LengthSquared() >= _detectLengthSqr) {
        _firedFrom.reset();
        DelayStopCollisionAndDestroy(EarlyCloseDelay);
    }
}

void UnitLaser::Stretch(std::optional<int> skipInstanceId) {
    const Ref<Node> node = GetNode();
    // Drops the former length, so ReScaleLaser starts from the same scale however long the piece
    // was before.
    node->SetLocalScale(node->LocalScale().WithZ(1));
    _laserEnd = ReScaleLaser(node->Position(), skipInstanceId);
}

void UnitLaser::Update() {
    if (!IsLive()) {
        return;
    }
    if (!_unit || _unit->IsDead() || IsBattleInterrupted()) {
        Destroy();
        return;
    }
    CheckEarlyClose();
    // Contacts come before the move, because a bounce starts from the `_laserEnd` of the last
    // Stretch. They may also end the beam, hence the test of `_isDestroyed` below.
    ProcessContacts();
    if (_parentBulletTransform && !_isDestroyed) {
        GetNode()->SetPosition(_parentBulletTransform->Position());
        Stretch();
    }
}

void UnitLaser::ProcessContacts() {
    const Vector3 firer = _unit->GetNode()->Position();
    // The map sorts by distance. Colliders on one node share its position and so its key, and the
    // node is handled once.
    std::map<float, Ref<Node>> nearestFirst;
    for (const Ref<Collider>& collider : _colliderList) {
        // A collider may have gone since it entered. A solid one counts on any layer, a trigger
        // only on a layer of the target's units.
        if (collider && (!collider->IsTrigger || IsContainTargetLayer(collider->GetNode()->Layer()))) {
            nearestFirst.emplace(Distance(firer, collider->GetNode()->Position()), collider->GetNode());
        }
    }
    _colliderList.clear();
    for (const auto& [distance, object] : nearestFirst) {
        ProcCollision(object, _laserEnd.Normal);
    }
}

bool UnitLaser::IsContainTargetLayer(int layer) const {
    return BulletLayers::Contains(BulletLayers::Get().UnitsOf(_targetType), layer);
}

void UnitLaser::ProcCollision(Ref<Node> otherObj, Vector3 normal) {
    if (!CanCollideWith(*otherObj)) {
        return;
    }
    if (IsTarget(*otherObj)) {
        // A piece reflects once, and a target does not reflect it but may pass it on.
        HitAndSpring(otherObj);
    } else if (!_isReflect && _info->BoundBuffInfo.CanRun() && !IsOwnSide(*otherObj)) {
        _isReflect = true;
        _info->BoundBuffInfo.CountRun();
        MakeLaser(_laserEnd.Position, Reflect(_moveDirection, MathUtility::GetSurfaceNormal(normal)), otherObj);
    }
}

void UnitLaser::HitAndSpring(Ref<Node> target) {
    // Noted before the search for the next target, and handed on by MakeLaser, so the further
    // pieces know whom the shot has already met.
    _springIgnoreInstanceIdList.push_back(target->InstanceId());
    if (!_isShieldHit) {
        Damage(target, false, false);
    }
    CheckBuffWhenDamaged(target);
    if (!_isDestroyed && _info->SpringBuffInfo.CanRun()) {
        _info->SpringBuffInfo.CountRun();
        SpringLaserToNearTarget(target);
    }
}

void UnitLaser::SpringLaserToNearTarget(Ref<Node> hitObj) {
    const Ref<Node> next = TakeNextSpringTarget(hitObj);
    if (!next) {
        return;
    }
    const Ref<Node> node = GetNode();
    const Vector3 corner = hitObj->Position();
    // The z scale is the length, so this cuts the piece off at the target: from (0, 1, 0) to (3,
    // 1, 4) it becomes 5. The next piece starts there, at the height of the beam.
    node->SetLocalScale(node->LocalScale().WithZ(Distance(node->Position(), corner)));
    MakeLaser(corner.WithY(node->Position().y), (next->Position() - corner).Normalized().WithY(_moveDirection.y),
              hitObj);
}

void UnitLaser::MakeLaser(Vector3 position, Vector3 moveDirection, Ref<Node> hitObj) {
    const Ref<Node> node = _instantiateBullet ? _instantiateBullet() : nullptr;
    if (!node) {
        return;
    }
    const auto piece = node->GetComponent<UnitLaser>();
    node->SetPosition(position.WithY(GetNode()->Position().y));
    node->SetLocalScale(GetNode()->LocalScale());
    node->SetLayerRecursively(GetNode()->Layer());
    piece->SetMoveDirection(moveDirection);
    piece->LookAtMoveDirection();
    node->SetActive(true);

    // Initialize clears `_isReflect`, so the new piece may bounce again while the shared count
    // allows it. What follows must come after that reset.
    piece->Initialize(_unit, _unit->Weapon, _info);
    piece->_springIgnoreInstanceIdList = _springIgnoreInstanceIdList;
    piece->SetInstantiateBullet(_instantiateBullet);
    // The new piece starts at the object just hit. That object is left out when the length is
    // measured, and then ignored as a contact.
    piece->Stretch(hitObj->InstanceId());
    piece->AddIgnoreInstanceId(hitObj->InstanceId());
}

void UnitLaser::OnDispose() {
    SetColliderEnabled(false);
    _instantiateBullet = nullptr;
    // Sent before the subscribers are cleared, so they hear of the end and the next rental starts
    // without them.
    _destroySubject.Send();
    _destroySubject.ClearSubscribers();
}

} // namespace Quor
