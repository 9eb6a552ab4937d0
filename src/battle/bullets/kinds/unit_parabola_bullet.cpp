/*
 * Flies a lob along an arc worked out from the distance flown, without physics forces. Update cuts
 * the travel of a frame into short steps, and CheckMove advances the arc, moves with a hit test
 * and looks for the ground. The flight ends on a target in HitAndEnd, or on the ground or an
 * obstacle in OnLanding, which may then hit an area. `_isLanding` lets ProcCollision tell these
 * area hits from hits in flight.
 */
#include "battle/bullets/kinds/unit_parabola_bullet.h"

#include "battle/bullets/row_effects.h"
#include "battle/units/unit_base.h"
#include "framework/extensions/number_extensions.h"

#include <algorithm>
#include <cmath>

namespace Quor {

REGISTER_COMPONENT(UnitParabolaBullet);

namespace {

using WeaponConst::ChainToWeaponCondition;
using WeaponConst::DamageType;

// A travel of 2.5 is flown as 1, 1 and 0.5, so a long frame still follows the curve.
constexpr float MaxStep = 1;
constexpr float LandingEffectRise = 0.5F;
/// The landing effect of a lob that the wingman caught is smaller.
constexpr float WingmanEffectScale = 0.5F;

} // namespace

void UnitParabolaBullet::Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) {
    UnitBulletBase::Initialize(unit, weapon, std::move(info));
    SetSpeed(ThousandthRateToFloat(weapon.AmmoSpeed()));
    ShowInFlight();
    DefaultPosition = unit->GetBulletLaunchTransform()->Position();
    GetNode()->SetPosition(DefaultPosition);

    const auto sphere = _hitCollider.As<SphereCollider>();
    // Without a sphere the ground is tested at the centre of the bullet.
    _radius = sphere ? sphere->Radius() : 0;
    _maxHeight = static_cast<float>(ThousandthRate(weapon.ValueA()));
    _arc = 0;
    _offsetY = 0;
}

void UnitParabolaBullet::Update() {
    if (IsLive() && IsBattleInterrupted()) {
        Destroy();
    }
    // IsFlying is asked before each step, since a hit can end the flight in the middle of a frame.
    for (float travel = _buffedAmmoSpeed * Time::Delta(); travel > 0 && IsFlying(); travel -= MaxStep) {
        CheckMove(std::min(travel, MaxStep));
    }
}

void UnitParabolaBullet::CheckMove(float step) {
    const Vector3 to = AdvanceOnArc(step);
    MoveAndHit(to);
    // Asked again after the move, which may already have ended the flight. The lob lands when the
    // bottom of its sphere reaches height 0.
    if (IsFlying() && to.y - _radius <= 0) {
        GetNode()->SetPosition(to.WithY(GroundHeight));
        RaiseAfterAttackEvent(ChainToWeaponCondition::OnGround);
        OnLanding(false);
    }
}

/// The flight is timed as a half circle over the way to the landing point.
Vector3 UnitParabolaBullet::AdvanceOnArc(float step) {
    _arc += step;
    const Vector3 halfWay = (TargetPos() - DefaultPosition) / 2;
    const float circleRadius = halfWay.Length();
    // With the target 10 ahead the circle has a radius of 5, so an arc of 5 gives an angle of 1
    // and a way of 5 * (1 - cos 1), about 2.3. A distance of 0 counts as flown at once, which also
    // avoids the division.
    const float angle = circleRadius > 0 ? std::min(_arc / circleRadius, Pi) : Pi;
    if (angle < Pi) {
        // The second term takes the launch height away evenly over the flight, so that the curve
        // ends at height 0 and not at launch height.
        _offsetY = _maxHeight * std::sin(angle) - DefaultPosition.y * angle / Pi;
    } else {
        _offsetY -= DefaultPosition.y / HalfTurnDegrees;
    }

    const Vector3 ground = DefaultPosition + halfWay * (1 - std::cos(angle));
    // The node still has its position from before this step. So the first step at Pi brings it
    // over the landing point, and the later ones let it drop straight until CheckMove finds the
    // ground.
    const bool isAboveLandingPoint = angle == Pi && Approximately(ground.XZ(), GetNode()->Position().XZ());
    if (isAboveLandingPoint) {
        _offsetY -= step;
    }
    return ground.WithY(DefaultPosition.y + _offsetY);
}

void UnitParabolaBullet::OnLanding(bool isWingman) {
    // Set first, so that no contact during the landing starts a second one.
    _isLanding = true;
    const float damageRange = ThousandthRateToFloat(_weapon.DamageRange());
    const float effectScale = damageRange == 0 ? 1 : damageRange;
    PlayMistEffect(/*isActiveWallHit=*/false);
    PlayLandingEffect(_weapon.EffectImpactLanding(), GetNode()->Position() + Vector3::Up * LandingEffectRise,
                      GetNode()->Rotation(), isWingman ? effectScale * WingmanEffectScale : effectScale);

    const auto damageType = _weapon.DamageType();
    const bool hitsArea = damageType == DamageType::LandingRange || damageType == DamageType::LandingRangeSustainable;
    if (hitsArea && damageRange != 0) {
        HitLandingArea(damageRange);
    }
}

void UnitParabolaBullet::HitLandingArea(float diameter) {
    const float scale = GetNode()->LocalScale().x;
    // The radius is scaled by the node, so the scale is divided out: a diameter of 3 at a scale of
    // 0.5 needs a radius of 3 to reach 1.5 in the world.
    SetSphereRadius(scale == 0 ? 0 : diameter / 2 / scale);
    // Whoever was passed in flight can be hit again by the area.
    ResetPassInstanceIdList();
    CheckPierceTargetHits(GetNode()->Position());
    SetSphereRadius(_radius);
}

void UnitParabolaBullet::ProcCollision(Ref<Node> otherObj, Vector3 normal) {
    const bool isObstacle = otherObj->Tag() == BattleTags::Obstacle;
    if (!CanCollideWith(*otherObj) || (isObstacle && _info->PierceObstacleBuffInfo.CanRun())) {
        return;
    }
    // Pierces are spent in flight; the hits of the landing area leave the count alone.
    if (!_isLanding && _info->PierceBuffInfo.CanRun()) {
        _info->PierceBuffInfo.CountRun();
        return;
    }
    if (IsTarget(*otherObj)) {
        HitAndEnd(otherObj);
        return;
    }
    const bool isWingman = IsStopWingman(*otherObj);
    if (isObstacle || isWingman || otherObj->Tag() == BattleTags::Wall) {
        RaiseAfterAttackEvent(ChainToWeaponCondition::OnCollisionObject);
        if (!_isLanding) {
            OnLanding(isWingman);
        }
    }
}

void UnitParabolaBullet::HitAndEnd(Ref<Node> target) {
    RaiseAfterAttackEvent(ChainToWeaponCondition::OnCollisionTargetCharacter);
    Damage(target, false, false);
    CheckBuffWhenDamaged(target);
    if (!_info->PierceBuffInfo.CanRun()) {
        Destroy();
    }
}

} // namespace Quor
