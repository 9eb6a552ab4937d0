/*
 * Drops bullets onto a point instead of shooting them along a path. AttackSequence picks a target,
 * waits out the delay and passes it to SetAttack; AttackTo turns it into a landing point for
 * Shoot. Shoot then launches one meteor or, with the LandingShot buff, has the shot manager name
 * several spots. Both ways end in SingleShoot, which rents and launches a single bullet.
 */
#include "battle/ai/attacks/ai_unit_attack_remote.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/bullets/attacks/multi_bullet_shot_manager.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/kinds/unit_remote_bullet_base.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "engine/loop/random.h"
#include "framework/extensions/number_extensions.h"
#include "protocol/schema/buff_effect_id.h"
#include "protocol/shot_directions.h"

namespace Quor {

AIUnitAttackRemote::AIUnitAttackRemote() = default;
AIUnitAttackRemote::~AIUnitAttackRemote() = default;

Task<> AIUnitAttackRemote::AttackSequence() {
    const Ref<Node> target = FindTarget();
    if (!target) {
        IsAttack = false;
        co_return;
    }
    // The target is chosen before this wait and may be gone after it, which is why AttackTo checks
    // it again.
    co_await DelayWhileFree(_aiUnit->AttackToDelayTime, _attackLifetime.Token());
    SetAttack(target);
}

void AIUnitAttackRemote::AttackTo(Ref<Node> target, bool isMultiAttack) {
    if (target) {
        Shoot(GetLandingPoint(target, isMultiAttack));
    } else {
        IsAttack = false;
    }
}

Task<> AIUnitAttackRemote::Shoot(Vector3 position) {
    const auto finish = MakeFinishAction();
    if (_bulletInfo->HasBuff(BuffEffectId::LandingShot)) {
        // Not awaited: the shoot effect and the wait for the motion go ahead while the meteors may
        // still be loading.
        MultiShoot(position);
    } else {
        co_await SingleShoot(position);
    }
    PlayShootEffect(_unit->GetBulletLaunchTransform()->Position(), _transform->Rotation());
    co_await _aiUnit->WaitWhileMotion(Motion::Attack, true);
    finish();
}

Task<> AIUnitAttackRemote::SingleShoot(Vector3 position) {
    const Ref<Node> object =
        co_await BattlePoolManager::Instance()->RentAsync(PoolType::BulletTemplate, "MeteorBullet");
    const auto meteor = object->GetComponentInChildren<UnitRemoteBulletBase>(Inactive::Include);
    co_await meteor->InitializeBullet(_unit, _weapon, CopyBulletInfo(true));
    object->SetActive(true);
    meteor->SetTargetPosition(position);
    meteor->Shoot();
}

void AIUnitAttackRemote::MultiShoot(Vector3 position) {
    // Created on first use and then kept, so the subscription is made once. Subscribing for each
    // attack would launch several meteors at every spot.
    if (!_multiBulletShotManager) {
        _multiBulletShotManager = New<MultiBulletShotManager>();
        _multiBulletShotManager->BulletShotObserble().Subscribe(this, [this](Vector3 spot) { SingleShoot(spot); });
    }
    _multiBulletShotManager->MultiBulletShot(position, _bulletInfo->GetBuff(BuffEffectId::LandingShot), _unit,
                                             ThousandthRateToFloat(_weapon.DamageRange()));
}

Vector3 AIUnitAttackRemote::GetLandingPoint(Ref<Node> target, bool isMultiAttack) const {
    // This heading lands on the target itself; range and walls limit only the other headings.
    if (_weapon.AttackHeading() == LocalGameConstants::AttackDirection::TargetDirection) {
        return target->Position();
    }
    const Vector3 direction = GetAttackDirection(target, isMultiAttack);
    if (direction == Vector3::Zero) {
        return Vector3::Zero;
    }
    const float reach = GetMaxDistance(target->Position(), direction);
    // Lands in the far half of the free way: a reach of 8 gives a distance between 4 and 8.
    return _unit->GetBulletLaunchTransform()->Position() + direction * Random::Range(reach / 2, reach);
}

// Takes the nearest of target, weapon range and wall. A target at 12 with a range of 10 gives 10,
// and a wall hit 6 from the launch point cuts that to 6.
float AIUnitAttackRemote::GetMaxDistance(Vector3 targetPosition, Vector3 direction) const {
    const float range = ThousandthRateToFloat(_weapon.AttackRange());
    const float reach = std::min(Distance(_transform->Position(), targetPosition), range);
    const Vector3 launch = _unit->GetBulletLaunchTransform()->Position();
    const CastHit wall = Physics::Raycast(launch, direction, reach, Layers::Mask({BattleLayers::Wall}));
    return wall ? wall.Distance : reach;
}

} // namespace Quor
