/*
 * Steers a bullet in flight and works out the directions and places it is fired from. Each frame
 * Update hands over to Steer, which ends a bullet past its limits, or turns it back to its shooter
 * or towards its homing target. Both kinds of turn end in UpdateMoveDirection, which keeps the
 * move direction and the node's rotation in step. The shot helpers read the weapon row and the
 * firing unit instead, and some of them need the bullet or unit to be in place already.
 */
#include "battle/bullets/unit_bullet_base.h"
#include "battle/map/map_manager.h"
#include "battle/units/unit_base.h"
#include "engine/loop/random.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/math_utility.h"
#include "masterdata/queries/weapons.h"
#include "protocol/shot_directions.h"

#include <array>

namespace Quor {

using namespace LocalGameConstants;

namespace {

// Squared length of a change in direction, so turns under 0.01, about 0.6 degrees for a level unit
// direction, are skipped.
constexpr float ChangeDirectionSqrMagnitude = 0.0001F;
// Squared as well: the bullet counts as back within 0.2 of its shooter, heights ignored.
constexpr float FinishReturnSqrMagnitude = 0.04F;
constexpr float FinishHomingSqrMagnitude = 0.04F;
constexpr int MaxScatterPicks = 100;

constexpr std::array ScreenDirections{MathUtility::UnderDirectionVector, MathUtility::UpDirectionVector,
                                      MathUtility::RightDirectionVector, MathUtility::LeftDirectionVector};

Vector3 LevelDirection(Vector3 from, Vector3 to) {
    return (to - from).WithY(0).Normalized();
}

bool IsTargetDistanceRange(Vector3 from, Vector3 to, float sqrDistance) {
    return (to - from).XZ().LengthSquared() <= sqrDistance;
}

} // namespace

void UnitBulletBase::Update() {
    if (IsLive() && !IsBattleInterrupted()) {
        UpdateNotCollideIdList();
        Steer();
    }
}

void UnitBulletBase::Steer() {
    // The order ranks the rules: a limit ends even a returning bullet, and a returning bullet does
    // not home.
    if (IsPastLimit()) {
        Destroy();
    } else if (_info->ReturnBuffInfo.IsReturn()) {
        UpdateReturn();
    } else if (_info->HomingBuffInfo.CanRun()) {
        UpdateHoming();
    }
}

bool UnitBulletBase::IsPastLimit() const {
    // Measured in a straight line from where the limit was set, not along the path, so a curving
    // bullet may fly further than the limit.
    if (_limitDistance &&
        (GetNode()->Position() - _limitDistance->Start).LengthSquared() >= _limitDistance->SqrDistance) {
        return true;
    }
    return _limitTime && *_limitTime <= Time::Now();
}

void UnitBulletBase::UpdateReturn() {
    const Vector3 position = GetNode()->Position();
    if (_info->IsDeadFromUnit() ||
        IsTargetDistanceRange(position, _info->FromTransform->Position(), FinishReturnSqrMagnitude)) {
        Destroy();
    } else {
        TurnTowards(_info->FromTransform);
    }
}

void UnitBulletBase::UpdateHoming() {
    BulletInfo::HomingBulletBuffInfo& homing = _info->HomingBuffInfo;
    const Ref<Node> target = _info->ToTransform;
    const Vector3 position = GetNode()->Position();
    const bool isTargetGone = !target || (_info->TargetCollider && !_info->TargetCollider->IsActiveAndEnabled());
    if (isTargetGone || IsTargetDistanceRange(position, target->Position(), FinishHomingSqrMagnitude)) {
        // The bullet is not destroyed here; it only stops homing and keeps its last direction.
        homing.Disable();
        return;
    }
    const double now = Time::Now();
    if (homing.LimitTime != 0 && now > homing.ShotTime + homing.LimitTime) {
        Destroy();
        return;
    }

    // A full turn means no cap, because the shortest turn to a target is at most 180 degrees.
    float limitDeg = FullTurnDegrees;
    if (homing.LimitDegPerSec > 0) {
        // With a turn rate, the first frame only notes the time, as there is no span yet to
        // multiply the rate by.
        if (homing.LastHomingTime <= 0 || now <= homing.LastHomingTime) {
            homing.LastHomingTime = now;
            return;
        }
        limitDeg = static_cast<float>(now - homing.LastHomingTime) * homing.LimitDegPerSec;
    }
    // The time moves on only when a turn was made, so turns too small to apply add up. At 10
    // degrees per second and 0.02 seconds a frame, the caps are 0.2, 0.4 and 0.6 degrees, and the
    // third one passes the threshold.
    if (UpdateMoveDirection(GetMoveDirection(position, target->Position(), _moveDirection, limitDeg))) {
        homing.LastHomingTime = now;
    }
}

// Turns the heading towards the target by the shorter way, by no more than limitDeg. From 350 to
// 10 degrees the difference is 20, and a limit of 5 cuts it to 5. The sign is flipped because the
// XZ angles run against a yaw about Up. The old y is put back last, so homing does not change
// climb or fall.
Vector3 UnitBulletBase::GetMoveDirection(Vector3 from, Vector3 to, Vector3 moveDirection, float limitDeg) {
    const float turn = DeltaAngle(MathUtility::GetDegreeByXZ(moveDirection), MathUtility::GetDegreeByXZ(from, to));
    const Quaternion yaw = Quaternion::AngleAxis(-Clamp(turn, -limitDeg, limitDeg), Vector3::Up);
    return (yaw * moveDirection).Normalized().WithY(moveDirection.y);
}

void UnitBulletBase::TurnTowards(Ref<Node> target) {
    UpdateMoveDirection((target->Position() - GetNode()->Position()).Normalized());
}

bool UnitBulletBase::UpdateMoveDirection(Vector3 targetDirection) {
    if ((_moveDirection - targetDirection).XZ().LengthSquared() < ChangeDirectionSqrMagnitude) {
        return false;
    }
    _moveDirection = targetDirection.WithY(_moveDirection.y);
    LookAtMoveDirection();
    return true;
}

void UnitBulletBase::LookAtMoveDirection() {
    GetNode()->SetLocalRotation(Quaternion::LookRotation(_moveDirection));
}

void UnitBulletBase::SetSpeed(float speed) {
    _ammoSpeed = speed;
    _buffedAmmoSpeed = BuffUtility::GetBuffedValue(_ammoSpeed, _ammoSpeedBuffRate);
}

void UnitBulletBase::SetAmmoSpeedBuffRate(float buffRate) {
    _ammoSpeedBuffRate = buffRate;
    // Starts from the unbuffed speed again, so rates set one after another do not compound.
    SetSpeed(_ammoSpeed);
}

void UnitBulletBase::SetLimitDistance(float sqrDistance) {
    // The start is the bullet's position at this moment, so place the bullet before setting the
    // limit.
    _limitDistance = DistanceLimit{GetNode()->Position(), sqrDistance};
}

void UnitBulletBase::SetLimitTime(float seconds) {
    _limitTime = Time::Now() + seconds;
}

float UnitBulletBase::SpinRateOf(const MasterData::Weapon& weapon) {
    if (!MasterUtility::IsAmmoMobilityRotate(weapon)) {
        return 0;
    }
    const float rate = ThousandthRateToFloat(weapon.AmmoMobilityVal1());
    const auto sense = static_cast<WeaponConst::AmmoMobilityRotateDirection>(weapon.AmmoMobilityVal2());
    return sense == WeaponConst::AmmoMobilityRotateDirection::Left ? -rate : rate;
}

void UnitBulletBase::Spin(float turnsPerSecond) {
    if (turnsPerSecond != 0) {
        // Half a turn per second over a frame of 0.02 seconds gives 3.6 degrees. Normalizing keeps
        // rounding errors from building up over many frames.
        const Quaternion turn = Quaternion::AngleAxis(Time::Delta() * turnsPerSecond * FullTurnDegrees, Vector3::Up);
        GetNode()->SetLocalRotation((GetNode()->LocalRotation() * turn).Normalized());
    }
}

Vector3 UnitBulletBase::GetShotDirection(std::optional<Vector3> targetPosition, bool isMultiAttack,
                                         const MasterData::Weapon& weapon,
                                         std::optional<Vector3> launchPosition) const {
    const MasterData::Weapon& aimed = weapon.IsValid() ? weapon : _weapon;
    switch (aimed.AttackHeading()) {
    case AttackDirection::TargetDirection:
        return LevelDirection(launchPosition ? *launchPosition : _unit->GetBulletLaunchTransform()->Position(),
                              targetPosition.value_or(Vector3::Zero));
    case AttackDirection::UnderDirection:
        return MathUtility::UnderDirectionVector;
    case AttackDirection::UpDirection:
        return MathUtility::UpDirectionVector;
    case AttackDirection::RightDirection:
        return MathUtility::RightDirectionVector;
    case AttackDirection::LeftDirection:
        return MathUtility::LeftDirectionVector;
    case AttackDirection::ForwardDirection:
        return _unit->GetNode()->Forward();
    case AttackDirection::RandomDirection:
        return MathUtility::RandomDirectionVector();
    case AttackDirection::Spin:
        return GetSpinVector(_unit, aimed, isMultiAttack);
    }
    return Vector3::Zero;
}

// The first shot of an attack stores its angle and time on the unit, and later shots work out
// their angle from these, so the first must come with isMultiAttack false. With 2 seconds per turn
// the speed is 180 degrees per second, and a shot 0.25 seconds after the first is turned by 45
// degrees. Zero seconds per turn keeps the start angle.
Vector3 UnitBulletBase::GetSpinVector(Ref<UnitBase> unit, const MasterData::Weapon& weapon, bool isMultiAttack) {
    if (!unit || !weapon.IsValid()) {
        return Vector3::Zero;
    }
    const auto now = static_cast<float>(Time::Now());
    if (!isMultiAttack) {
        unit->AttackStartAngle = unit->GetNode()->LocalRotation().EulerAngles().y;
        unit->AttackStartTime = now;
        return unit->GetNode()->Forward();
    }
    const float secondsPerTurn = ThousandthRateToFloat(weapon.AttackHeadingValueA());
    const float degreesPerSecond = secondsPerTurn == 0 ? 0 : FullTurnDegrees / secondsPerTurn;
    return MathUtility::GetVectorXZByAngle(unit->AttackStartAngle + (now - unit->AttackStartTime) * degreesPerSecond);
}

Vector3 UnitBulletBase::GetBulletPopupPosition(std::optional<Vector3> targetPosition) const {
    const auto popup = static_cast<AmmoPopup>(_weapon.AmmoPopup());
    // Compared by order, so a popup kind added after ScatterPopup scatters too.
    if (popup >= AmmoPopup::ScatterPopup) {
        return GetScatterPosition();
    }
    if (popup != AmmoPopup::NormalPopup) {
        return Vector3::Zero;
    }
    const Vector3 origin = _unit->GetNode()->Position();
    const Vector3 direction = LevelDirection(origin, targetPosition.value_or(Vector3::Zero));
    const Vector3 position = origin + direction * ThousandthRateToFloat(_weapon.AmmoPopupDistance());
    return position.WithY(_unit->GetBulletLaunchTransform()->Position().y);
}

// Draws places around the unit until one lies inside the map. After the last try the place is
// returned even if it lies outside, so the loop ends wherever the unit stands.
Vector3 UnitBulletBase::GetScatterPosition() const {
    Vector3 position;
    for (int pick = 0; pick < MaxScatterPicks; ++pick) {
        // Even steps in distance favour places near the unit: half the draws fall in the inner
        // quarter of the area.
        const float distance = Random::Range(0.0F, ThousandthRateToFloat(_weapon.AmmoPopupDistance()));
        const Vector3 direction{Random::Range(-1.0F, 1.0F), 0, Random::Range(-1.0F, 1.0F)};
        position = _unit->GetNode()->Position() + direction.Normalized() * distance;
        if (MapManager::Instance()->CheckInsideMap(position)) {
            break;
        }
    }
    return position;
}

Vector3 UnitBulletBase::GetPopupShotDirection(std::optional<Vector3> targetPosition) const {
    switch (_weapon.AmmoPopupDir()) {
    case AmmoPopupDirection::Target:
        return LevelDirection(_unit->GetNode()->Position(), targetPosition.value_or(Vector3::Zero));
    case AmmoPopupDirection::Self:
        // Points from the bullet back to its unit, so the bullet must already be at its popup
        // position.
        return LevelDirection(GetNode()->Position(), _unit->GetNode()->Position());
    case AmmoPopupDirection::Random:
        // Relies on the integer Range leaving out its upper bound, as at() throws on an index
        // equal to the size.
        return ScreenDirections.at(Random::Range(0, static_cast<int>(ScreenDirections.size())));
    }
    return Vector3::Zero;
}

} // namespace Quor
