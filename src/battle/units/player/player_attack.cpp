/*
 * Finds the nearest enemy in sight, attacks it at set intervals while the agent stands still, and
 * keeps a marker on the target. CheckAttack, called from Update, adds up time, searches, turns the
 * agent and starts SetAttack as a routine, with more such routines for repeated blows. SetAttack
 * waits for motion, blow and shot in turn, then hands over to ReleaseShot, whose shots come from
 * MakeShot. The search result stays in _nearestEnemy and _targetEnemyUnit, which the routines and
 * the marker read later.
 */
#include "battle/ai/enemy_unit.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/effects/effect_object.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/agent_motion.h"
#include "battle/units/attacks/player_unit_attacks.h"
#include "battle/units/player.h"
#include "battle/units/player_unit.h"
#include "battle/units/player_unit_info.h"
#include "engine/animation/animator.h"
#include "engine/async/wait.h"
#include "engine/loop/time.h"
#include "engine/scene/lookup.h"
#include "rules/buff_utility.h"

#include <limits>

namespace Quor {
namespace {

constexpr std::string_view EffectCircleName = "EnemyCircleEffect";
constexpr float EffectCircleHeight = 0.01F;
constexpr float SightRadius = 0.05F;

/// What may hide an enemy. Nothing hides it from shots that pass through.
LayerMask CoverLayers(const BuffManager& buffs) {
    // The buff takes away only the Obstacle layer; what is on the Wall layer can still hide an
    // enemy.
    if (buffs.HasBuffEffect(BuffEffectId::PierceObstacle)) {
        return Layers::Mask({BattleLayers::Wall});
    }
    return Layers::Mask({BattleLayers::Wall, BattleLayers::Obstacle});
}

// Sweeps a small ball, so a wall edge within SightRadius of the line also blocks the view. A hit
// on something not tagged Wall hides nothing, even on the Obstacle layer.
bool IsBehindWall(Vector3 eye, Vector3 target, LayerMask layers) {
    const CastHit hit = Physics::Cast(Shape::Sphere(eye, SightRadius), target - eye, Distance(eye, target), layers);
    return hit && hit.GetNode()->Tag() == BattleTags::Wall;
}

} // namespace

// Clears _targetEnemyUnit first, so with no enemy in sight both it and the returned node are null.
Ref<Node> Player::SearchNearestEnemyPos() {
    const Vector3 position = GetNode()->Position();
    const LayerMask cover = CoverLayers(*CurrentBuffManager());
    float nearestDistance = std::numeric_limits<float>::infinity();
    _targetEnemyUnit = nullptr;
    for (const Ref<Node>& node : FindNodesWithTag(BattleTags::Enemy)) {
        const auto enemy = node->GetComponent<EnemyUnit>();
        const float distance = Distance(position, node->Position());
        // The sweep stands last, so it runs only for an attackable enemy nearer than the best so
        // far.
        if (enemy && enemy->CanAttackTarget() && distance < nearestDistance &&
            !IsBehindWall(position, node->Position(), cover)) {
            nearestDistance = distance;
            _targetEnemyUnit = enemy;
        }
    }
    return _targetEnemyUnit ? _targetEnemyUnit->GetNode() : nullptr;
}

void Player::CheckAttack() {
    // Nothing is timed or fired while IsReady is set; OnSteered clears it when the stick is
    // pushed.
    if (BattleManager::Instance()->IsReady) {
        return;
    }
    _timer += Time::Delta();
    // Time goes on adding up while the agent runs or sees no enemy. With an interval of 1 and
    // frames of 0.1, firing at 1.04 carries 0.04 over, but firing at 3 after a long run starts
    // again from 0, or extra shots would follow at once.
    const float overdue = _timer - CurrentUnit()->UnitStatus.BulletFireInterval;
    if (overdue < 0) {
        return;
    }
    _nearestEnemy = SearchNearestEnemyPos();
    if (!_nearestEnemy || !_isStopping) {
        return;
    }
    // Keeps the beat, which would otherwise wait for the next whole frame each time.
    _timer = overdue < Time::Delta() ? overdue : 0;
    const Ref<Node> node = GetNode();
    node->SetRotation(Quaternion::LookRotation((_nearestEnemy->Position() - node->Position()).WithY(0)));
    StartRoutine(SetAttack({}));
    AddMultiAttacks();
    CheckSummonWhenAttacked(node->Position(), node->LocalRotation());
}

void Player::AddMultiAttacks() {
    const Ref<BuffManager> buffs = CurrentBuffManager();
    if (!buffs->HasBuffEffect(BuffEffectId::MultiAttack)) {
        return;
    }
    const bool repeatsMelee = BuffUtility::IsEnableMelee(buffs->GetBuffByBuffEffectId(BuffEffectId::MultiAttack));
    // When the first blow is a swing and the repeats are shots only, they play no motion, which
    // would break into the swing.
    const bool repeatsMotion = !repeatsMelee && !CurrentUnit()->CanMeleeAttack(_nearestEnemy);
    const float interval = buffs->GetBuffAttackInterval(BuffEffectId::MultiAttack);
    // The first blow is already started, so a count of 3 with an interval of 0.2 adds blows at 0.2
    // and 0.4 seconds.
    for (int blow = 1; blow < buffs->GetBuffAttackCount(BuffEffectId::MultiAttack); ++blow) {
        StartRoutine(SetAttack({.Delay = interval * static_cast<float>(blow),
                                .IsShootEffect = false,
                                .IsCheckMelee = repeatsMelee,
                                .IsPlayAttackMotion = repeatsMotion,
                                .IsPlayVoice = false}));
    }
}

// A clock that stands still while the agent is frozen, as UpdateFrozen adds to _heldSeconds. A
// freeze of 2 seconds thus puts the rest of a begun attack off by 2 seconds.
double Player::FreeTime() const {
    return Time::Now() - _heldSeconds;
}

Routine Player::SetAttack(AttackOptions options) {
    const Ref<PlayerUnitInfo> agent = CurrentVeyra();
    const bool isMelee = options.IsCheckMelee && agent->Unit->CanMeleeAttack(_nearestEnemy);
    const float rate = agent->Unit->BuffManager->AttackSpeedRate();
    const float motionSpeed = isMelee ? agent->DefaultMeleeAnimationSpeed : agent->DefaultAttackAnimationSpeed;
    // A rate below 1 is faster: 0.8 runs the motion at 1.2 times its speed and cuts the later wait
    // for the shot to 0.8 of its length.
    _playerAnimator->SetFloat(isMelee ? AgentMotion::MeleeSpeed : AgentMotion::AttackSpeed, (2 - rate) * motionSpeed);

    const double motionTime = FreeTime() + options.Delay;
    const double blowTime = motionTime + _delayAttack;
    // Copies _switchCount as it is now, so a later change of it ends this routine at the next
    // check.
    const auto isCalledOff = [this, switchCount = _switchCount] {
        return IsDead || IsSpecialAttackProcess || switchCount != _switchCount;
    };

    co_await WaitUntil([&] { return FreeTime() >= motionTime; });
    if (isCalledOff()) {
        co_return;
    }
    if (options.IsPlayAttackMotion) {
        _playerAnimator->Play(isMelee ? AgentMotion::Melee : AgentMotion::Attack, 0);
    }
    if (options.IsPlayVoice) {
        agent->PlayVoice(LocalAppConst::IngameVoice::Attack);
    }

    co_await WaitUntil([&] { return FreeTime() >= blowTime; });
    if (isCalledOff()) {
        co_return;
    }
    RangedAttack()->PlayAttackAnimEffect();
    if (isMelee) {
        agent->Unit->AttackMelee->PlayAttackAnimEffect();
    }

    const double shotTime = FreeTime() + (isMelee ? agent->AttackDelayTime2 : agent->AttackDelayTime1) * rate;
    // Puts at least one frame between effect and shot, even when the delay is 0.
    co_await NextFrame();
    co_await WaitUntil([&] { return FreeTime() >= shotTime; });
    if (!IsSpecialAttackProcess) {
        ReleaseShot(isMelee, options.IsShootEffect);
    }
}

// A swing fires the ranged shot too, without its flash.
void Player::ReleaseShot(bool isMelee, bool isShootEffect) {
    const Ref<PlayerUnitInfo> agent = CurrentVeyra();
    const Ref<UnitAttackBase> attack = RangedAttack();
    attack->StartAttack();
    // The callback holds the agent of this moment, so a shot made later is still of its kind;
    // _nearestEnemy is read only when the callback runs.
    attack->ShootBullet([player = Ref<Player>(this), agent] { return player->MakeShot(agent); },
                        isShootEffect && !isMelee);
    if (isMelee) {
        agent->Unit->AttackMelee->StartAttack();
        agent->Unit->AttackMelee->MeleeAttack(_nearestEnemy, isShootEffect);
    }
}

Ref<UnitBulletBase> Player::MakeShot(Ref<PlayerUnitInfo> agent) const {
    if (agent->IsLaser) {
        return agent->MakeLaser(_nearestEnemy);
    }
    const Ref<CapsuleCollider> targetCollider = _targetEnemyUnit ? _targetEnemyUnit->Collider : nullptr;
    return agent->MakeBullet(GetNode()->Position().y, _nearestEnemy, targetCollider);
}

Ref<UnitAttackBase> Player::RangedAttack() const {
    const Ref<PlayerUnitInfo> agent = CurrentVeyra();
    if (agent->IsLaser) {
        return agent->Unit->AttackLaser;
    }
    return agent->Unit->AttackShoot;
}

void Player::CheckSummonWhenAttacked(Vector3 position, Quaternion rotation) {
    const Ref<BuffManager> buffs = CurrentBuffManager();
    const int veyraId = CurrentVeyra()->VeyraId;
    if (buffs->HasBuffEffect(BuffEffectId::SummonSquad)) {
        buffs->CheckSummonByVeyra({BuffEffectId::SummonSquad}, veyraId, position, rotation, false);
        buffs->RemoveBuffInfoByBuffEffectId(BuffEffectId::SummonSquad);
    }
    if (buffs->HasBuffEffect(BuffEffectId::SummonOnAttack)) {
        buffs->CheckSummonByVeyra({BuffEffectId::SummonOnAttack}, veyraId, position, rotation, true);
    }
}

void Player::ShowEffectCircle() {
    // The target dates from the last search and may have been lost since, so it is tested again.
    const bool hasTarget = _targetEnemyUnit && _targetEnemyUnit->GetNode()->IsActiveInHierarchy() &&
                           _targetEnemyUnit->CanAttackTarget() && !IsDead;
    if (!hasTarget) {
        HideEffectCircle();
        return;
    }
    // Rented for the first target and kept; hiding does not give it back.
    if (!_effectCircle) {
        _effectCircle = BattlePoolManager::Instance()->Rent<EffectObject>(PoolType::CommonEffect, EffectCircleName,
                                                                          CacheArea::Permanent);
    }
    _effectCircle->Show(_targetEnemyUnit->GetNode()->Position().WithY(EffectCircleHeight), _targetMarkerSize);
}

void Player::HideEffectCircle() {
    if (_effectCircle) {
        _effectCircle->Hide();
    }
}

} // namespace Quor
