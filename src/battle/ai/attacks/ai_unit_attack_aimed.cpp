/*
 * Runs an attack that warns before it fires. Update advances one timer: up to the fix time the
 * unit keeps turning and its warning lines follow, after that both hold still, and at the interval
 * SetAttack starts the volley. AttackTo hands that volley to a delayed routine, which removes the
 * lines and then either fires or just finishes the attack.
 */
#include "battle/ai/attacks/ai_unit_attack_aimed.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/ai/headings.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/bullets/unit_phantom_line.h"
#include "battle/flow/battle_manager.h"
#include "framework/extensions/number_extensions.h"

namespace Quor {

void AIUnitAttackAimed::Update() {
    if (!IsAttack || !CanAttackUpdate()) {
        return;
    }
    Ref<Node> target = FindTarget();
    if (!target) {
        target = FindTargetOutOfReach();
    }
    // Leaving before the timer advances makes the warning stand still while a wall hides the
    // target.
    if (!target || IsSightBlocked(target, BattleTags::Wall)) {
        return;
    }
    _fireIntervalTimer += Time::Delta();
    if (!PassesObstacleCheck(true)) {
        return;
    }
    UpdateAim();
    const bool isDue = _fireIntervalTimer >= ThousandthRateToFloat(_weapon.PhantomLineInterval());
    // The charge gate comes last because asking it can start the charge motion, which must wait
    // until the shot is due.
    if (isDue && !_isShoot && PassesChargeGate()) {
        _isShoot = true;
        SetAttack(target);
    }
}

Ref<Node> AIUnitAttackAimed::FindTargetOutOfReach() {
    _aiUnit->ResetNearestTargetObject(false);
    return _aiUnit->NearestTargetObject;
}

void AIUnitAttackAimed::UpdateAim() {
    if (_fireIntervalTimer > ThousandthRateToFloat(_weapon.PhantomLineFix())) {
        return;
    }
    UpdateHeading();
    // After the volley has removed the lines, _isShoot keeps them from being added again while the
    // timer is still within the fix time.
    if (!IsProcessBeforeAttack && !_isShoot) {
        IsProcessBeforeAttack = true;
        ProcessBeforeAttack();
    }
    RefreshPhantomLines();
}

void AIUnitAttackAimed::ProcessBeforeAttack() {
    for (const Lane& lane : GetLanes()) {
        AddPhantomLine(lane.Origin, lane.Direction, _bulletInfo->BoundBuffInfo.Remaining);
    }
}

// Lines and lanes are matched by index, so GetLanes must keep the order it had when the lines were
// added.
void AIUnitAttackAimed::RefreshPhantomLines() {
    std::size_t index = 0;
    for (const Lane& lane : GetLanes()) {
        AimPhantomLine(index++, lane.Origin, lane.Direction);
    }
}

Vector3 AIUnitAttackAimed::GetPhantomLineOrigin() const {
    return LaunchPoint().WithY(UnitPhantomLine::Height);
}

std::vector<AIUnitAttackAimed::Lane> AIUnitAttackAimed::GetLanes() const {
    const Vector3 origin = GetPhantomLineOrigin();
    std::vector<Lane> lanes;
    for (const auto& [angle, shotCount] : GetShootDict()) {
        // A volley's angles run against the yaw.
        const auto yaw = static_cast<float>(-angle);
        const Vector3 direction = Headings::Yawed(_transform->Forward(), yaw);
        const Vector3 gap = Headings::Yawed(_transform->Right(), yaw) * BulletInfo::DoubldeShotDistance();
        // Centres the parallel shots: three lie at -1, 0 and 1 gaps, two at -0.5 and 0.5.
        const float middle = static_cast<float>(shotCount - 1) / 2;
        for (int shot = 0; shot < shotCount; ++shot) {
            lanes.push_back({origin + gap * (static_cast<float>(shot) - middle), direction});
        }
    }
    return lanes;
}

// The finish action is made before the delay, because it records whether the series has more
// attacks to come at this moment.
void AIUnitAttackAimed::AttackTo(Ref<Node> target, bool isMultiAttack) {
    ScheduleVolley({target, isMultiAttack, MakeFinishAction()});
}

void AIUnitAttackAimed::ScheduleVolley(Volley volley) {
    BattleManager::Instance()->StartRoutine(FireAfterDelay(std::move(volley)));
}

Routine AIUnitAttackAimed::FireAfterDelay(Volley volley) {
    co_await DelayWhileFree(_aiUnit->AttackToDelayTime);
    CancelProcessBeforeAttack();
    if (volley.Target && _aiUnit->IsInitialized && !HasLostUnit()) {
        FireVolley(volley);
    } else {
        // Even without a shot this must run, or a series' last attack would leave IsAttack set.
        volley.Finish();
    }
}

void AIUnitAttackAimed::AimBullet(Ref<UnitBulletBase> bullet, const Volley& volley) {
    bullet->SetMoveDirection(bullet->GetShotDirection(volley.Target->Position(), volley.IsMultiAttack));
    bullet->LookAtMoveDirection();
}

Vector3 AIUnitAttackAimed::LaunchPoint() const {
    return _unit->GetBulletLaunchTransform()->Position();
}

} // namespace Quor
