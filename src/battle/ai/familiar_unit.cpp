/*
 * Gives a companion its agent's buffs and a share of its attack, and lets summoned ones expire.
 * Initialize sets the unit up, keeps a copy of its own buffs, merges the agent's into them and
 * then works out the attack again. SetMotion sends some motions to other animator parameters when
 * the controller is an agent's. The temporary kind registers with the battle, lives by the buff
 * clock and leaves through Destroy, whether its time runs out or an enemy touches it.
 */
#include "battle/ai/familiar_unit.h"

#include "base/log.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/gauges/hp_gauge.h"
#include "battle/units/player_unit.h"
#include "engine/animation/animator.h"

namespace Quor {

REGISTER_COMPONENT(FamiliarUnit);
REGISTER_COMPONENT(TemporaryFamiliarUnit);

void FamiliarUnit::Initialize(int characterId) {
    UnitBase::Initialize(UnitType::Familiar, characterId);
    AIUnitBase::Initialize(characterId);
    RecalcBuff();
    TakeOverAgentBuffs();
    FamiliarRecalcBuff();

    HpGauge->GetNode()->SetActive(false);
    if (_ingameCharaCircleObject) {
        _ingameCharaCircleObject->SetActive(true);
    }
}

void FamiliarUnit::TakeOverAgentBuffs() {
    // The unit's own buffs are copied before the list is overwritten. RemakeBuffList starts from
    // this copy each time, so buffs of the agent from an earlier merge are not taken for its own.
    _familiarOriginalBuffInfoList = BuffManager->BuffInfoList();
    RemakeBuffList(_parentUnit ? _parentUnit->BuffManager->GetFamilairBuffList() : BuffList());
    BuffManager->RecalcBuff();
}

void FamiliarUnit::RemakeBuffList(const BuffList& agentBuffs) {
    BuffManager->OverwriteBuffInfoList(agentBuffs, _familiarOriginalBuffInfoList);
}

void FamiliarUnit::FamiliarRecalcBuff() {
    // GetAddAtk asks the buff manager for the share, so the agent's buffs must be merged first;
    // that is why Initialize calls this last.
    InitAttackStatus(UnitStatus, GetAddAtk());
    RecalcBuff();
}

void FamiliarUnit::InitStatus(Status& status) {
    status.Grade = _equipmentLevel;
    status.Level = 1;
    // One point is enough, as the gauge is hidden and Dead does nothing.
    status.MaxHp = 1;
    status.Hp = 1;
    InitAttackStatus(status, GetAddAtk());
}

int FamiliarUnit::GetAddAtk() const {
    return _parentUnit ? BuffManager->GetAttackHandOver(_parentUnit->UnitStatus.GetHigherAtk()) : 0;
}

bool FamiliarUnit::IsPlayerController() {
    // This tests whether an answer is stored, not whether it is true, so a false is kept as well.
    // A missing controller is therefore logged once, and the unit uses the base motions from then
    // on.
    if (!_isPlayerController) {
        const auto& controller = Animator->Controller();
        if (!controller) {
            Log::Error("AnimatorControllerが設定されていない " + GetNode()->Name);
        }
        _isPlayerController = controller && controller->Name.starts_with("player");
    }
    return *_isPlayerController;
}

void FamiliarUnit::SetMotion(Motion motion, int motionIndex) {
    if (!IsPlayerController()) {
        AIUnitBase::SetMotion(motion, motionIndex);
        return;
    }
    switch (motion) {
    case Motion::Idle:
    case Motion::MoveStart:
        Animator->SetBool(AIUnitConst::IsMove, motion == Motion::MoveStart);
        break;
    case Motion::Attack:
        Animator->SetTrigger(AIUnitConst::AttackTrigger);
        break;
    case Motion::Dead:
        Animator->SetTrigger(AIUnitConst::DeathTrigger);
        break;
    default:
        AIUnitBase::SetMotion(motion, motionIndex);
    }
}

void TemporaryFamiliarUnit::Initialize(int characterId, float lifetime, bool isCollisionDestroy) {
    const auto battle = BattleManager::Instance();
    // A unit back from the pool still has this set from its last Destroy; left so, Update would
    // return at once and it would never expire.
    _isDestroyed = false;
    battle->AddTemporarySummon(this);
    SetForcedMoveType(AIUnitConst::MoveType::Stay);
    FamiliarUnit::Initialize(characterId);
    if (HitCollider) {
        // As a trigger it blocks nobody, and enemies still notice it through OnTriggerEnter.
        HitCollider->IsTrigger = true;
    }
    _isCollisionDestroy = isCollisionDestroy;
    // Started at a BuffTime of 40 with a lifetime of 10, it ends at 50: at 45 GetTimeToLive gives
    // 5, and the first Update at 50 or later destroys it.
    _destroyTime = battle->BuffTime + lifetime;
}

void TemporaryFamiliarUnit::Update() {
    if (!IsInitialized || _isDestroyed) {
        return;
    }
    FamiliarUnit::Update();
    if (GetTimeToLive() <= 0) {
        Destroy();
    }
}

void TemporaryFamiliarUnit::SetStayHeading() {
    if (CanChangeHeading() && ResetNearestTargetObject(false)) {
        LookToTarget(NearestTargetObject);
    }
}

float TemporaryFamiliarUnit::GetTimeToLive() const {
    return _destroyTime - BattleManager::Instance()->BuffTime;
}

void TemporaryFamiliarUnit::CollisionNotice() {
    if (_isCollisionDestroy) {
        Destroy();
    }
}

void TemporaryFamiliarUnit::Destroy() {
    // The flag is set before anything else happens, so a second call, even one made from within
    // this one, ends here and the node is not returned to the pool twice.
    if (std::exchange(_isDestroyed, true)) {
        return;
    }
    if (const auto battle = BattleManager::Instance()) {
        battle->ReduceTemporarySummon(this);
    }
    BattlePoolManager::Instance()->Return(PoolType::Familiar, GetNode());
    IsInitialized = false;
}

} // namespace Quor
