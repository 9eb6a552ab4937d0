/*
 * Carries an attack from its start to its end for the handlers built on this class. StartAttack
 * drops old waits and makes a fresh shot record; SetAttack then makes the first attack and
 * schedules the repeats, each going through AttackTo. IsAttack lasts until a finish action or a
 * cancellation clears it, while IsInSetAttack marks the series and goes out after it. Two
 * lifetimes separate the attack from its shots, so that cancelling one need not stop the other.
 */
#include "battle/ai/attacks/ai_unit_attack_base.h"

#include "base/scope_guard.h"
#include "battle/ai/ai_unit_base.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/attacks/bullet_models.h"
#include "battle/bullets/bullet_info.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/player_manager.h"
#include "engine/loop/time.h"
#include "engine/reactive/streams.h"
#include "network/server_utility.h"

namespace Quor {

namespace {

Ref<Node> RentAt(std::string_view modelName, Vector3 position) {
    const Ref<Node> object = BattlePoolManager::Instance()->Rent(PoolType::BulletModel, modelName);
    object->SetPosition(position);
    object->SetRotation(Quaternion::Identity);
    return object;
}

} // namespace

void AIUnitAttackBase::Initialize(Ref<AIUnitBase> unit, const Setup& setup) {
    UnitAttackBase::Initialize(unit, setup.IsBuffInherit);
    _aiUnit = unit;
    _weapon = setup.Weapon;
    _role = setup.WeaponRole;
    _parentAttackHandler = setup.Parent;
    // A dead unit cannot wind up.
    _usedChargingAnimation = ServerUtility::IntToBool(_weapon.PreAnim()) && _role != Role::Vanish;
    OnBulletShoot().Subscribe(this, [this] { InterruptPlayAttackAnimation(); });
    // The load is not awaited, so the handler can be in use before the model is there, and the
    // width of the warning lines stays zero until then.
    InitializeLoadBullet();
}

Task<> AIUnitAttackBase::InitializeLoadBullet() {
    _baseBulletModelName = BulletModels::GetBulletModeName(_weapon);
    if (!_baseBulletModelName.empty()) {
        co_await BattlePoolManager::Instance()->LoadObject(PoolType::BulletModel, _baseBulletModelName);
        _bulletWidth = BulletModels::GetBulletWidth(_weapon);
    }
}

Ref<Node> AIUnitAttackBase::RentBulletModel(Vector3 position) const {
    return RentAt(_baseBulletModelName, position);
}

std::function<Ref<Node>()> AIUnitAttackBase::MakeBulletModelRenter(Vector3 position) const {
    // Copies the name and position instead of capturing the handler, so the function does not
    // depend on its life.
    return [name = _baseBulletModelName, position] { return RentAt(name, position); };
}

void AIUnitAttackBase::WarmUpPool(std::string_view bulletTemplateName) {
    const auto pools = BattlePoolManager::Instance();
    if (!pools->IsPoolAlready(PoolType::BulletTemplate, bulletTemplateName)) {
        // The name is copied into a string because the caller's view may end before the preload
        // does.
        pools->PreloadAsync(PoolType::BulletTemplate, std::string(bulletTemplateName), 1);
    }
}

void AIUnitAttackBase::Destroy() {
    UnitAttackBase::Destroy();
    DropWaits();
    AbortMove();
    ClearPhantomLine();
}

void AIUnitAttackBase::StartAttack() {
    BeginAttack();
    PrepareShot();
    _aiUnit->SetMotion(Motion::Idle);
}

void AIUnitAttackBase::BeginAttack() {
    DropWaits();
    IsAttack = true;
    _isCanceledAttack = false;
    _isShoot = false;
    _fireIntervalTimer = 0;
    _aiUnit->SetIsEndAttack(false);
}

void AIUnitAttackBase::DropWaits() {
    // Renewing the lifetime cancels the tokens held by earlier finish actions, so a late volley
    // cannot end the attack that follows.
    _attackLifetime.Renew();
    _multiAttackDispose.Clear();
    _finishDispose.Dispose();
    IsRestMultiAttack = false;
    IsInSetAttack = false;
}

void AIUnitAttackBase::CancelAttack() {
    // The shot lifetime is left alone here, which is why a volley in its delay still leaves.
    DropWaits();
    AbortMove();
    CancelProcessBeforeAttack();
    IsAttack = false;
    _isCanceledAttack = true;
    _aiUnit->SetShield(_aiUnit->IsShield(), false);
}

void AIUnitAttackBase::PrepareShot() {
    const bool hasOwnBuffs = _role == Role::Chain || _role == Role::Slave;
    _bulletInfo = hasOwnBuffs ? MakeOwnBulletInfo() : MakeShared<BulletInfo>(_unit, _weapon, _isBuffInherit);
    // Rearms the obstacle check for the new shot record.
    _canAttackCheck = false;
    _aiUnit->SetShield(false, false);
}

Shared<BulletInfo> AIUnitAttackBase::MakeOwnBulletInfo() const {
    const Owned<BuffManager> buffs = New<BuffManager>();
    // The guard runs after the returned record has been built, and before the buff manager it
    // disposes is released.
    const ScopeGuard dispose([&] { buffs->Dispose(); });
    buffs->InitializeAIUnit([unit = _unit] { unit->RecalcBuff(); }, _unit, _weapon, _isBuffInherit);
    if (!_isBuffInherit) {
        buffs->AddWeaponBuff(_weapon);
    }
    return MakeShared<BulletInfo>(_unit, _weapon, Ref<BuffManager>(buffs));
}

Shared<BulletInfo> AIUnitAttackBase::CopyBulletInfo(bool isInitBuff) const {
    return MakeShared<BulletInfo>(*_bulletInfo, isInitBuff);
}

Wait AIUnitAttackBase::DelayWhileFree(float seconds, CancellationToken token) const {
    // Absorbs float error in the countdown: 0.1 seconds at 0.02 a frame should take five frames,
    // and a tiny remainder would cost a sixth. The starting frame is not counted, so even a delay
    // of zero waits for a later frame.
    constexpr float Rounding = 1e-5F;
    const auto isDue = [this, seconds, start = Time::FrameCount()]() mutable {
        const bool isHeld = _unit->IsHeld() || PlayerManager::Instance()->IsSpecialAttackProcess();
        if (isHeld || Time::FrameCount() == start) {
            return false;
        }
        seconds -= Time::Delta();
        return seconds <= Rounding;
    };
    return WaitUntil(isDue, std::move(token));
}

bool AIUnitAttackBase::HasLostUnit() const {
    return _role != Role::Vanish && _unit->IsDead();
}

void AIUnitAttackBase::SetAttack(Ref<Node> target) {
    if (HasLostUnit()) {
        IsAttack = false;
        return;
    }
    const int count = _bulletInfo->MultiAttackCount;
    IsInSetAttack = true;
    // Must be set before Attack, since the finish action made in there reads it to learn whether
    // it is the last.
    IsRestMultiAttack = count > 1;
    Attack(target, false);
    if (_role == Role::Vanish) {
        IsAttack = false;
        IsRestMultiAttack = false;
    }
    if (!IsRestMultiAttack) {
        FinishSetAttack();
        return;
    }
    // All repeats are scheduled at once, each with its delay from now: three attacks at an
    // interval of 0.2 seconds come at 0, 0.2 and 0.4.
    for (int repeat = 1; repeat < count; ++repeat) {
        ScheduleRepeat(target, _bulletInfo->MultiAttackInterval * static_cast<float>(repeat), repeat == count - 1);
    }
}

void AIUnitAttackBase::ScheduleRepeat(Ref<Node> target, float delay, bool isLast) {
    // A unit that is frozen or paused fires the rest later, and a dead one never.
    const auto isDue = [this, delay]() mutable {
        const bool canFire = _unit->CanAttack() && !PlayerManager::Instance()->IsSpecialAttackProcess();
        delay -= canFire ? Time::Delta() : 0;
        return canFire && delay <= 0;
    };
    _multiAttackDispose +=
        Streams::EveryFrame().Filter(isDue).First().Subscribe(this, [this, target, isLast] { Repeat(target, isLast); });
}

void AIUnitAttackBase::Repeat(Ref<Node> target, bool isLast) {
    // Cleared before the last attack, so that its finish action is the one that ends the series.
    IsRestMultiAttack = !isLast;
    Attack(target, true);
    if (isLast) {
        FinishSetAttack();
    }
}

void AIUnitAttackBase::FinishSetAttack() {
    // The series counts as running until its last attack has played out, which keeps a locked
    // heading locked that long.
    const auto isOver = [this] { return !IsAttack; };
    _finishDispose = Streams::EveryFrame().Filter(isOver).First().Subscribe(this, [this] { IsInSetAttack = false; });
}

void AIUnitAttackBase::Attack(Ref<Node> target, bool isMultiAttack) {
    PlayAttackAnimation();
    AttackTo(target, isMultiAttack);
}

std::function<void()> AIUnitAttackBase::MakeFinishAction() {
    // Both conditions are captured now and the token is checked at the call. In a series of three
    // the first two actions do nothing, and the third clears IsAttack unless the attack was
    // cancelled or replaced.
    return [self = Ref<AIUnitAttackBase>(this), isLast = !IsRestMultiAttack, attack = _attackLifetime.Token()] {
        if (isLast && !attack.IsCancelled()) {
            self->IsAttack = false;
        }
    };
}

} // namespace Quor
