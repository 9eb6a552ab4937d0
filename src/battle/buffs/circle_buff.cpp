/*
 * Turns a set of bullets around a unit as an attack or shield circle. Initialize arms the bullets
 * and sets the speed, and SpaceAgainst picks a starting angle clear of similar circles. Update
 * then turns the circle until it may not be shown; from there a per-frame check waits to bring it
 * back. Dispose clears the buff and unit, so Initialize must run again before the circle is used.
 */
#include "battle/buffs/circle_buff.h"

#include "battle/buffs/current_player.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player_unit.h"
#include "engine/reactive/streams.h"
#include "framework/utility/math_utility.h"
#include "masterdata/buff_values.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(CircleBuff);

namespace {

constexpr float CircleHeight = 0.5F;
constexpr float HalfTurn = MathUtility::FullDeg / 2;

// Looks for the widest gap between neighbouring angles, in degrees, and returns its middle. For 0,
// 90, 180 and 270 every gap is 90; the strict comparison keeps the first, giving 45. An empty list
// gives 0.
float MiddleOfWidestGap(std::vector<float> angles) {
    std::ranges::sort(angles);
    float widestGap = 0;
    float middle = 0;
    for (std::size_t i = 0; i < angles.size(); ++i) {
        // The modulo pairs the last angle with the first, so the gap across the full turn counts
        // too.
        const float gap = MathUtility::GetDegDiff(angles[i], angles[(i + 1) % angles.size()]);
        if (gap > widestGap) {
            widestGap = gap;
            middle = angles[i] + gap / 2;
        }
    }
    return middle;
}

} // namespace

std::string CircleBuff::TemplateName(const BuffData& buff) {
    switch (buff.BuffEffectId) {
    case BuffEffectId::DebuffCircle:
        return BuffValues::DebuffCircle(buff).Template();
    case BuffEffectId::VoltCircle:
        return BuffValues::VoltCircle(buff).Template();
    case BuffEffectId::ShieldCircle:
        return BuffValues::ShieldCircle(buff).Template();
    default:
        return {};
    }
}

void CircleBuff::Initialize(Shared<const BuffData> buff, Ref<UnitBase> unit) {
    _buff = std::move(buff);
    _unit = unit;

    const BuffValues::Circle circle(*_buff);
    const float turnTime = circle.TurnTime();
    // A turn time of 0 leaves the circle still instead of dividing by zero. A turn time of 4 gives
    // 90 degrees a second, negated for counterclockwise.
    const float speed = turnTime > 0 ? MathUtility::FullDeg / turnTime : 0;
    _rotatePerSecond = IsCounterclockwise() ? -speed : speed;

    const float radius = circle.Radius();
    // Inactive bullets are included, so a circle can be armed while it is hidden.
    const auto bullets = GetComponentsInChildren<UnitBulletBase>(Inactive::Include);
    for (const Ref<UnitBulletBase>& bullet : bullets) {
        // The first bullet goes to one side and any others to the opposite side, half a turn away.
        Arm(*bullet, bullet == bullets.front() ? radius : -radius);
    }
    FollowUnit();
}

void CircleBuff::Arm(UnitBulletBase& bullet, float offset) {
    const Ref<Node> node = bullet.GetNode();
    node->SetLayerRecursively(Layers::Index(IsShield() ? "ShieldCircle" : "AttackCircle"));
    // Replaces only X; the template's own Y and Z stay.
    node->SetLocalPosition(node->LocalPosition().WithX(offset));

    const auto info = MakeShared<BulletInfo>(_unit, _unit->Weapon, /*isInitBuff=*/false, /*isHigherAtk=*/true);
    bullet.Initialize(_unit, _unit->Weapon, info);
    bullet.MarkAsBuffAttack();
    bullet.IsInvalidDamageIncrease = true;
    info->InitCircleBuff(_buff, _unit);
    bullet.SetShieldCircleTag(_buff);
}

void CircleBuff::Dispose() {
    // Has to end with the unit's release: a check still running would find no unit and destroy the
    // node.
    _activeCheck.Dispose();
    _buff = nullptr;
    _unit = nullptr;
    GetNode()->SetActive(false);
}

bool CircleBuff::IsShield() const {
    return _buff->BuffEffectId == BuffEffectId::ShieldCircle;
}

bool CircleBuff::IsCounterclockwise() const {
    switch (_buff->BuffEffectId) {
    case BuffEffectId::DebuffCircle:
        return BuffValues::DebuffCircle(*_buff).IsCounterclockwise();
    case BuffEffectId::VoltCircle:
        return BuffValues::VoltCircle(*_buff).IsCounterclockwise();
    // Shield circles land here, so they turn in the positive direction.
    default:
        return false;
    }
}

// Leave this circle out of `others`, or its own present angle counts as taken. Each one listed
// must still hold its buff, since its kind and direction are read from it.
void CircleBuff::SpaceAgainst(const std::vector<Ref<CircleBuff>>& others) {
    std::vector<float> takenAngles;
    for (const Ref<CircleBuff>& other : others) {
        // Shields and circles turning the other way are passed over, as no starting angle would
        // keep this one apart from them.
        if (!other->IsShield() && other->IsCounterclockwise() == IsCounterclockwise()) {
            const float angle = other->GetNode()->Rotation().EulerAngles().y;
            takenAngles.push_back(angle);
            // The opposite side is taken as well, because bullets sit on both.
            takenAngles.push_back(MathUtility::GetDeg(angle + HalfTurn));
        }
    }
    GetNode()->SetRotation(Quaternion::Euler(0, MiddleOfWidestGap(std::move(takenAngles)), 0));
}

bool CircleBuff::CanBeActive() const {
    const Ref<BattleManager> battle = BattleManager::Instance();
    const Ref<Player> player = CurrentPlayer();
    if (!player || player->IsSpecialAttackProcess || battle->IninitializingStage || battle->IsReady) {
        return false;
    }
    // Of the player's agents only the current one shows its circle; other kinds of unit have no
    // such limit. The callers check first that the unit exists.
    return _unit->Type != UnitType::Player || _unit == player->CurrentUnit();
}

void CircleBuff::StartCheckActiveObserver() {
    GetNode()->SetActive(false);
    // Drops any earlier check, so that one at most is running.
    _activeCheck.Dispose();
    _activeCheck = Streams::EveryFrame().Subscribe(this, [this] { CheckActive(); });
}

void CircleBuff::CheckActive() {
    if (!_unit) {
        GetNode()->Destroy();
    } else if (CanBeActive()) {
        _activeCheck.Dispose();
        // The unit may have moved while the circle was hidden, so it is placed before it is shown.
        FollowUnit();
        GetNode()->SetActive(true);
    }
}

void CircleBuff::Update() {
    const Ref<Node> node = GetNode();
    if (!_unit) {
        node->Destroy();
    } else if (!CanBeActive()) {
        StartCheckActiveObserver();
    } else {
        // Scaled by the frame time, so the speed does not depend on the frame rate: 90 degrees a
        // second over 0.02 seconds adds 1.8.
        node->SetRotation(node->Rotation() * Quaternion::Euler(0, _rotatePerSecond * Time::Delta(), 0));
    }
}

void CircleBuff::FollowUnit() {
    if (_unit) {
        GetNode()->SetPosition(_unit->GetNode()->Position() + Vector3::Up * CircleHeight);
    }
}

} // namespace Quor
