/*
 * Runs the unit's state machine, from the wait after appearing through resting, moving and
 * attacking to death and the return to the pool. Update first checks death and targets, then hands
 * the frame to the current state. Resting, moving and attacking end by refreshing what the status
 * handler knows, and its decision comes back through ChangeState. The Enter methods set _state
 * themselves and may settle on another state than the one asked for. Dead is final until
 * ResetState clears it.
 */
#include "app/tutorial_manager.h"
#include "battle/ai/ai_status.h"
#include "battle/ai/ai_unit_base.h"
#include "battle/ai/attacks/ai_unit_attack_base.h"
#include "battle/ai/moves/ai_unit_move.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/effects/effect_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/gauges/hp_gauge.h"
#include "engine/animation/animator.h"
#include "engine/loop/random.h"
#include "engine/loop/time.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/constants.h"

namespace Quor {

void AIUnitBase::ChangeState(State state) {
    // Repeats are dropped, which lets CheckDeath and OnTargetsGone ask for the same state on every
    // frame without entering it again.
    if (state == _state || _state == State::Dead) {
        return;
    }
    switch (state) {
    case State::Stay:
        EnterStay();
        break;
    case State::Move:
        EnterMove();
        break;
    case State::Attack:
        EnterAttack();
        break;
    case State::Dead:
        EnterDead();
        break;
    case State::InitialWait:
        InitializeRandomStayTime();
        [[fallthrough]];
    default:
        _state = state;
    }
    // Copies _state and not the argument: a request for Move ends as Stay without a move handler,
    // and one for Attack ends as Move without an attack handler.
    _stateHandler->CurrentState = _state;
}

void AIUnitBase::EnterStay() {
    // An attack is part of the rest that it interrupted.
    if (_state != State::Attack) {
        StartInterval();
        _stateHandler->Initialize(this);
    }
    _state = State::Stay;
}

void AIUnitBase::EnterMove() {
    if (!_moveHandler) {
        _state = State::Stay;
        return;
    }
    _state = State::Move;
    _moveHandler->StartMove();
    _stateHandler->Initialize(this);
}

void AIUnitBase::EnterAttack() {
    if (!_attackHandler) {
        _state = State::Move;
        return;
    }
    if (HasMultiWeapon()) {
        ChangeWeapon();
    }
    _state = State::Attack;
    for (const Ref<AIUnitAttackBase>& handler : AttackHandlers()) {
        handler->StartAttack();
    }
    // UpdateMove raised this flag when the movement stopped; it is lowered so that the old stop
    // does not count after the attack.
    _stateHandler->Known.IsStopAction = false;
    // The fire interval is counted from the start of the attack, not from its end.
    _fireIntervalTimer = 0;
}

void AIUnitBase::EnterDead() {
    // Dead is called only if the death is not yet recorded, while the cleaning up below runs in
    // either case.
    if (!_isDead) {
        Dead();
    }
    SetFrozen(false);
    SetElectrify(false);
    for (const Ref<AIUnitAttackBase>& handler : AttackHandlers()) {
        handler->StopAttackMotion();
    }
    _state = State::Dead;
    _isDead = true;
    if (HitCollider) {
        HitCollider->SetEnabled(false);
    }
    VanishAttack();
    if (_killedByUnit) {
        _killedByUnit->BuffManager->DefeatedActivateBuff(_killedByUnit, this);
    }
}

void AIUnitBase::InitializeRandomStayTime() {
    const int shortest = MasterUtility::GetConstInt("active_interval_min");
    const int longest = MasterUtility::GetConstInt("active_interval_max");
    _initialWaitTime = ThousandthRateToFloat(Random::Range(shortest, longest));
    _initialWaitIntervalTimer = 0;
}

void AIUnitBase::StartInterval() {
    // Ends the subscriptions of the previous interval, whose late signals would otherwise set the
    // flags for the new one. UpdateStay is what advances the interval, so moving does not use it
    // up.
    _intervalDisposables.Clear();
    _intervalHandler->StartInterval(Character.MoveIntervalMin(), Character.MoveIntervalMax());
    _intervalDisposables += _intervalHandler->MinIntervalObserble().First().Subscribe(
        this, [this] { _stateHandler->Known.IsMinInterval = true; });
    _intervalDisposables += _intervalHandler->MaxIntervalObserble().First().Subscribe(
        this, [this] { _stateHandler->Known.IsMaxInterval = true; });
}

// A frame without elapsed time counts as a pause. A familiar waits only for IsReady, not for
// IsEnemyReady. During the tutorial neither flag is asked, and units run until the special attack
// step is reached.
bool AIUnitBase::CanUpdate() const {
    const bool isGamePaused = Time::Delta() == 0;
    if (!IsInitialized || !_stateHandler || isGamePaused) {
        return false;
    }
    const auto battle = BattleManager::Instance();
    if (battle->IninitializingStage) {
        return false;
    }
    if (Type == UnitType::Familiar) {
        return !battle->IsReady;
    }
    const auto tutorial = TutorialManager::Instance();
    if (tutorial->IsPlayTutorial()) {
        return !tutorial->CheckReachedTutorial(TutorialManager::TutorialType::BattleUseSpecialAttack);
    }
    return !battle->IsReady && !battle->IsEnemyReady;
}

void AIUnitBase::Update() {
    if (!CanUpdate()) {
        return;
    }
    UnitBase::Update();
    UpdateDebuffStateEffect();
    PlayerSpecialAttackObserver();
    // A paused unit still gets the base update, its debuff effects and the special attack
    // observer, but neither death nor state is looked at.
    if (_isPause) {
        return;
    }
    CheckDeath();
    if (!IsTargetAlive()) {
        OnTargetsGone();
    }
    CheckRandomIntervalAddBuff(Time::Delta());
    RecoverFromVisualKnockBack();
    // A held unit skips strikes, knock-back and its state, yet death and missing targets have
    // already been handled above.
    if (CanAttackTarget() && IsHeld()) {
        return;
    }
    CheckStrikeBuff();
    CheckKnockBackMove();
    UpdateState();
}

void AIUnitBase::CheckDeath() {
    if (UnitStatus.Hp >= 1) {
        return;
    }
    // Once the death is recorded, the extra life is not consulted any more, so a dead unit cannot
    // spend it.
    if (_isDead || !BuffManager->IsExtraLifeCond()) {
        ChangeState(State::Dead);
        return;
    }
    BuffManager->ActiveExtraLife(GetNode());
    UnitStatus.Hp = GetMaxHp();
    HpGauge->SetHitPointCurrent(UnitStatus.Hp);
}

// Runs on each frame without a living target. An attack is broken off first; then a familiar goes
// on moving, while an enemy cancels its move and rests. An enemy still in its initial wait is sent
// to rest as well.
void AIUnitBase::OnTargetsGone() {
    if (_state == State::Attack) {
        for (const Ref<AIUnitAttackBase>& handler : AttackHandlers()) {
            handler->AbortMove();
        }
        EndAttack();
    }
    if (Type == UnitType::Familiar) {
        ChangeState(State::Move);
        return;
    }
    if (_state == State::Move && _moveHandler) {
        _moveHandler->CancelMove();
        SetMotion(Motion::MoveEnd);
    }
    ChangeState(State::Stay);
}

void AIUnitBase::UpdateState() {
    switch (_state) {
    case State::Stay:
        UpdateStay();
        break;
    case State::Move:
        UpdateMove();
        break;
    case State::Attack:
        UpdateAttack();
        break;
    case State::Dead:
        UpdateDead();
        // Dead and InitialWait return before the status handler is updated, so it cannot choose
        // another state for them, and the fire interval stands still.
        return;
    case State::InitialWait:
        UpdateInitialWait();
        return;
    case State::Defautl:
        break;
    }
    UpdateStatusHandler();
}

void AIUnitBase::UpdateStay() {
    if (!IsInKnockBack()) {
        SetStayHeading();
    }
    _intervalHandler->Update();
}

void AIUnitBase::UpdateMove() {
    if (!_moveHandler || IsInKnockBack()) {
        return;
    }
    _moveHandler->Update();
    if (_moveHandler->IsStopped()) {
        _stateHandler->Known.IsStopAction = true;
    }
}

void AIUnitBase::UpdateDead() {
    SetMotion(Motion::Dead);
    // Shrinking starts only when the death animation has run past its end.
    if (!IsPlayingMotion(Motion::Dead) || Animator->NormalizedTime() <= 1) {
        return;
    }
    _deleteTimer += Time::Delta();
    const float progress = _deleteTimer * _deleteSpeed;
    // Scales from the stored default and not from the current size, so the shrinking is even: at a
    // speed of 2, the unit has half its size after 0.25 seconds and goes back to the pool at 0.5.
    GetNode()->SetLocalScale(_defaultScale * Lerp(1.0F, 0.0F, progress));
    if (progress >= 1) {
        ReturnToPool();
    }
}

void AIUnitBase::ReturnToPool() {
    // Read before the node goes back to the pool, because the effect is shown where the unit died.
    const Vector3 position = GetNode()->Position();
    const auto pools = BattlePoolManager::Instance();
    pools->Return(PoolType::Ui, HpGauge->GetNode());
    pools->Return(PoolType::Enemy, GetNode());
    EffectManager::Instance()->ShowEffect("eff_soul", position);
    // Stops further updates through CanUpdate until the unit is set up again.
    IsInitialized = false;
    _onReturnEnemy.Send();
}

void AIUnitBase::UpdateInitialWait() {
    _initialWaitIntervalTimer += Time::Delta();
    if (_initialWaitIntervalTimer > _initialWaitTime) {
        ChangeState(State::Move);
    }
}

void AIUnitBase::UpdateStatusHandler() {
    _fireIntervalTimer += Time::Delta();
    if (_moveHandler) {
        _moveHandler->IsAttackIntervalFinish = IsFireIntervalOver();
    }
    // The facts are refreshed before the handler's Update, so it decides on the values of this
    // frame.
    _stateHandler->Known.IsAttackInterval = IsFireIntervalOver();
    _stateHandler->Known.IsTarget = IsTarget();
    _stateHandler->Update();
}

} // namespace Quor
