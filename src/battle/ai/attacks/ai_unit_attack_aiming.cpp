/*
 * Decides where an attack may go and shows it beforehand. A handler picks its target here, tests
 * the sight line and the space in front of its launch point, turns the unit and works out
 * directions and launch positions. The warning lines are rented, aimed and given back here as
 * well; their list order is the index by which callers aim them.
 */
#include "battle/ai/ai_unit_base.h"
#include "battle/ai/attacks/ai_unit_attack_base.h"
#include "battle/ai/headings.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/bullets/unit_phantom_line.h"
#include "battle/flow/battle_manager.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/math_utility.h"
#include "protocol/shot_directions.h"
#include "protocol/weapon_const.h"

namespace Quor {

namespace {

/// At which the unit looks for what is in the way.
constexpr float SightHeight = 1;
/// The test of the launch point starts this far behind the unit's middle.
constexpr float LaunchProbeBackset = 0.1F;

} // namespace

Ref<Node> AIUnitAttackBase::FindTarget() const {
    // A target that is already set is kept, even if another has come nearer; the search runs only
    // when there is none.
    if (!_aiUnit->NearestTargetObject) {
        _aiUnit->ResetNearestTargetObject(true);
    }
    return _aiUnit->NearestTargetObject;
}

bool AIUnitAttackBase::IsSightBlocked(Ref<Node> target, std::string_view tag) const {
    const Vector3 position = _transform->Position();
    const Vector3 way = target->Position() - position;
    const CastHit hit = Physics::Raycast(position + Vector3::Up * SightHeight, way, way.Length());
    // Only the first hit counts, so a wall behind some other object does not block the sight.
    return hit && hit.GetNode()->Tag() == tag;
}

bool AIUnitAttackBase::PassesObstacleCheck(bool obstacleCheck) {
    // The exchange marks the check as done whatever the answer, so CanAttack casts its ray once
    // until PrepareShot clears the mark. A refusal ends the attack through IsAttack.
    if (std::exchange(_canAttackCheck, true) || CanAttack(obstacleCheck)) {
        return true;
    }
    IsAttack = false;
    return false;
}

bool AIUnitAttackBase::CanAttack(bool obstacleCheck) const {
    // The role is tested first because the main handler has no parent to ask.
    const bool followsParent = _role == Role::Slave && _parentAttackHandler->IsAttack;
    if (!obstacleCheck || followsParent || _unit->Type == UnitType::Familiar) {
        return true;
    }
    // Both ends are brought to one height, so the ray runs level however high the launch point is.
    const Vector3 position = _transform->Position().WithY(SightHeight);
    const Vector3 way = _unit->GetBulletLaunchTransform()->Position().WithY(SightHeight) - position;
    const CastHit hit = Physics::Raycast(position - way.Normalized() * LaunchProbeBackset, way, way.Length());
    return !hit || hit.GetNode()->Tag() != BattleTags::Obstacle ||
           hit.GetNode()->Layer() == BattleManager::GetLayer(BattleLayers::SpecialObstacle);
}

bool AIUnitAttackBase::CanChangeHeading() const {
    // The shot record is read only during a series, when SetAttack has already used it; before the
    // first PrepareShot there is none.
    return !IsInSetAttack || !_bulletInfo->MultiAttackLockHeading;
}

void AIUnitAttackBase::UpdateHeading() {
    if (!CanChangeHeading()) {
        return;
    }
    switch (_weapon.CharacterHeading()) {
    case CharacterHeading::TargetDirection:
        if (_aiUnit->NearestTargetObject) {
            _aiUnit->LookToTarget(_aiUnit->NearestTargetObject);
        }
        break;
    case CharacterHeading::RandomDirection:
        Headings::FaceRandomly(_transform);
        break;
    case CharacterHeading::Spin: {
        // The heading value is a speed in turns per second: at 0.5 turns and a frame of 0.02
        // seconds the unit turns by 0.01 of a circle, or 3.6 degrees.
        const float turns = ThousandthRateToFloat(_weapon.CharacterHeadingValue()) * Time::Delta();
        Headings::FaceAlong(_transform, Headings::Yawed(_transform->Forward(), turns * FullTurnDegrees));
        break;
    }
    default:
        Headings::FaceScreenSide(_transform, _weapon.CharacterHeading());
    }
}

Vector3 AIUnitAttackBase::GetAttackDirection(Ref<Node> target, bool isMultiAttack) const {
    using LocalGameConstants::AttackDirection;
    switch (_weapon.AttackHeading()) {
    case AttackDirection::TargetDirection:
        // The height difference stays in the direction, and a lost target gives zero, which
        // callers must expect.
        return target ? (target->Position() - _transform->Position()).Normalized() : Vector3::Zero;
    case AttackDirection::ForwardDirection:
        return _transform->Forward();
    case AttackDirection::RandomDirection:
        return MathUtility::RandomDirectionVector();
    case AttackDirection::Spin:
        return UnitBulletBase::GetSpinVector(_unit, _weapon, isMultiAttack);
    default:
        return Headings::ScreenDirection(_weapon.AttackHeading()).value_or(Vector3::Zero);
    }
}

Vector3 AIUnitAttackBase::GetLaunchWorldPosition(Ref<AIUnitBase> unit, const MasterData::Weapon& weapon) {
    if (!unit || !weapon.IsValid()) {
        return Vector3::Up;
    }
    const Vector3 launch = unit->BulletLaunchPosition();
    const float limit = unit->AttackHeightLimit();
    const bool isStraight = weapon.Orbit() == WeaponConst::Orbit::Straight;
    // With a limit of 1.5, a launch height of 2 becomes 1.5 for a straight shot and stays 2 for
    // other orbits. A height of -0.2 becomes 1.5 for both, as it is raised to the limit and not to
    // zero.
    return launch.y <= 0 || (isStraight && launch.y > limit) ? launch.WithY(limit) : launch;
}

void AIUnitAttackBase::AddPhantomLine(Vector3 position, Vector3 direction, int reflectCount) {
    const Ref<UnitPhantomLine> line = UnitPhantomLine::Rent(position);
    line->SetReflectCount(reflectCount);
    line->Initialize(direction, _unit, CopyBulletInfo(true), _bulletWidth);
    line->GetNode()->SetActive(true);
    _phantomLineList.push_back(line);
}

void AIUnitAttackBase::AimPhantomLine(std::size_t index, Vector3 position, Vector3 direction) const {
    const Ref<UnitPhantomLine> line = index < _phantomLineList.size() ? _phantomLineList[index] : nullptr;
    // Lines are pooled, so a stored one may meanwhile serve another unit; the owner test keeps
    // this handler from moving it.
    if (line && line->BelongsTo(_unit)) {
        line->SetTarget(position, direction, _bulletWidth);
    }
}

void AIUnitAttackBase::ClearPhantomLine() {
    // The list is emptied before the loop, so a second call finds nothing left to end.
    for (const Ref<UnitPhantomLine>& line : std::exchange(_phantomLineList, {})) {
        if (line && line->BelongsTo(_unit)) {
            line->Dead();
        }
    }
}

void AIUnitAttackBase::CancelProcessBeforeAttack() {
    IsProcessBeforeAttack = false;
    ClearPhantomLine();
}

} // namespace Quor
