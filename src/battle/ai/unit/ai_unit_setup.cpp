/*
 * Builds a unit from its character data, or rebuilds it for another use, and releases what it
 * holds when it is disposed of. Initialize runs the steps in an order they depend on: character
 * values first, then the model's settings, a cleared state, the body and shield, and last the
 * handlers that drive moving, resting and attacking. OnDispose is the counterpart that drops the
 * attacks and subscriptions and restores the scale. The first state change comes only after the
 * handlers exist, because ChangeState writes to the status handler.
 */
#include "battle/ai/ai_status.h"
#include "battle/ai/ai_unit_base.h"
#include "battle/ai/attacks/ai_unit_attack_base.h"
#include "battle/ai/moves/ai_unit_move.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/map/map_manager.h"
#include "battle/units/gauges/hp_gauge.h"
#include "battle/units/gauges/hp_gauge_manager.h"
#include "engine/animation/animator.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/contacts.h"
#include "framework/components/animator_finish_callback.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/resources.h"
#include "network/server_utility.h"
#include "protocol/schema/prefab_configurations.h"
#include "rules/agents/character_utility.h"

namespace Quor {

using ServerUtility::IntToBool;

AIUnitBase::AIUnitBase() = default;
AIUnitBase::~AIUnitBase() = default;

void AIUnitBase::OnCreate() {
    UnitBase::OnCreate();
    BulletLaunchTransform = _launchPoint;
}

/// A task may keep the unit's memory for a while, and with it the attacks, which cannot go on without the unit.
void AIUnitBase::OnDestroy() {
    ReleaseAttackHandlers();
}

void AIUnitBase::Initialize(int) {
    ReadCharacter();
    ReadModelConfiguration();
    ResetState();
    Animator = GetComponentInChildren<Quor::Animator>(Inactive::Include);
    // A unit without a model gets no handlers here, and CanUpdate keeps it idle as long as
    // _stateHandler is empty.
    if (!_characterModel) {
        return;
    }
    SetUpBody();
    SetUpShield();
    CollectTargets();

    SetMoveHandler();
    SetStatusHandler();
    SetInterval();
    SetAttackHandler();
    HpGauge = HpGaugeManager::Instance()->SetupHpGauge(this, HpGaugeManager::GaugeType::Enemy, UnitStatus.Hp,
                                                       IntToBool(Character.IsElite()));
    // Relies on ResetState having cleared the previous state, since ChangeState ignores every
    // request while the unit is still Dead.
    ChangeState(State::InitialWait);
    GetNode()->SetActive(false);
    SetPopupHeading();
}

void AIUnitBase::ReadCharacter() {
    // A forced type up to and including Path counts as not forced, and the character's own type is
    // used.
    const bool isForced = _forcedMoveType > AIUnitConst::MoveType::Path;
    MoveType = isForced ? _forcedMoveType : Character.MoveType();
    MovePattern = Character.MovePattern();
    MoveSpeed = ThousandthRateToFloat(Character.MoveSpeed());
    MoveDistanceMin = ThousandthRateToFloat(Character.MoveDistanceMin());
    MoveDistanceMax = ThousandthRateToFloat(Character.MoveDistanceMax());
    AbsoluteDistance = MasterUtility::GetConstRate("absolute_distance");
    IsFly = Character.IsFly() != 0;
    IsHasShield = IntToBool(Character.IsShield());
    if (Type == UnitType::Familiar) {
        _turnAroundSpeed = MasterUtility::GetConstRate("familiar_turn_around_speed");
    }
}

void AIUnitBase::ReadModelConfiguration() {
    const MasterData::PrefabConfiguration model = MasterUtility::GetPrefabConfiguration(Character.Model());
    const auto delays = model.AttackToDelayTimeList();
    // The loop runs over the unit's own array, so the model has to list at least that many delays.
    for (std::size_t i = 0; i < _attackToDelayTimes.size(); ++i) {
        _attackToDelayTimes.at(i) = ThousandthRateToFloat(delays.at(i));
    }
    // MoveType must already be read: a model marked as fixed counts as such only when the unit
    // also has the Stay type.
    IsPhysicalFix = IntToBool(model.IsPhysicalFix()) && MoveType == AIUnitConst::MoveType::Stay;
}

void AIUnitBase::ResetState() {
    _state = State::Defautl;
    _isDead = false;
    _isHide = false;
    _isPause = false;
    IsFrozen = false;
    IsElectrify = false;
    IsHideAnimPlay = false;
    IsShowAnimPlay = false;
    KnockBackInfo = {};
    RandomSustainDistance = 0;
    _fireIntervalTimer = 0;
    _deleteTimer = 0;
    _killedByUnit = nullptr;
}

void AIUnitBase::SetUpBody() {
    const Ref<Node> node = GetNode();
    _characterModel->SetLocalPosition(Vector3::Zero);
    // The scale is taken from the node itself, so OnDispose has to undo the shrinking of
    // UpdateDead first. Otherwise a reused unit would adopt the shrunken size as its default.
    _defaultScale = node->LocalScale();
    Animator->SetEnabled(true);

    if (HitCollider) {
        const auto physicalType = Character.PhysicalType();
        // Wider than IsPhysicalFix, since the character's physical type can fix the body too. The
        // layer and the rigid body follow this value, while the capsule info below gets
        // IsPhysicalFix alone.
        const bool isFixed = IsPhysicalFix || physicalType == CharacterPhysicalType::PhysicalFix;
        HitRadius = HitCollider->Radius();
        HitCollider->IsTrigger = physicalType == CharacterPhysicalType::Trigger;
        HitCollider->SetEnabled(true);
        if (Type == UnitType::Enemy) {
            const std::string_view layer = isFixed ? BattleLayers::EnemyPhysicalFix : BattleLayers::Enemy;
            HitCollider->GetNode()->SetLayer(BattleManager::GetLayer(layer));
        }
        if (const auto body = HitCollider->GetComponent<RigidBody>()) {
            body->IsImmovable = isFixed;
        }
    }
    InitCapsuleColliderInfo(HitCollider, _defaultScale.x, Type, IsFly, IsPhysicalFix);
    // The radius comes from the capsule info, so the position can be moved inside the map only
    // after that is filled.
    node->SetPosition(MapManager::Instance()->ConvertInsideMap(node->Position(), CapsuleColliderInfo.Radius));
}

void AIUnitBase::SetUpShield() {
    ShieldInfo = {};
    if (IsHasShield) {
        SetShield(true, true);
        ShieldInfo.Initialize(this);
        // ReadCharacter assigns the speed afresh on each Initialize, so the rate does not pile up:
        // a speed of 2 with a rate of 0.5 gives 1 every time.
        MoveSpeed *= ShieldInfo.MoveSpeedRate;
    }
    if (_shieldObject) {
        _shieldObject->SetActive(IsHasShield);
    }
    if (_crashShieldEffect) {
        _crashShieldEffect->GetNode()->SetActive(false);
    }
}

void AIUnitBase::SetMoveHandler() {
    // Create may give nothing for a type; EnterMove then settles on Stay, and the other users test
    // the handler before calling it.
    _moveHandler = IAIUnitMove::Create(MoveType);
    if (_moveHandler) {
        _moveHandler->Initialize(this);
    }
}

void AIUnitBase::SetStatusHandler() {
    _stateHandler = New<AIUnitAiStatus>();
    _stateHandler->Initialize(this);
    // The status handler decides and ChangeState carries out. The state actually reached goes back
    // into CurrentState, as it can differ from the one requested.
    _stateHandler->ChangeStateObserble().Subscribe(this, [this](State state) { ChangeState(state); });
}

void AIUnitBase::SetInterval() {
    _intervalHandler = New<BattleAiInterval>();
    _intervalHandler->Initialize(this);
    SetMotion(Motion::MoveEnd);
}

void AIUnitBase::SetFamiliarMoveSpeed(bool isTarget) {
    MoveSpeed =
        isTarget ? ThousandthRateToFloat(Character.MoveSpeed()) : MasterUtility::GetConstRate("familiar_normal_speed");
}

int AIUnitBase::GetMaxHp() const {
    return BuffManager->GetBuffedHpValue(CharacterUtility::GetCharacterHp(Character, UnitStatus.Grade));
}

// The take type is ignored here, so the value depends on the character, the weapon and the grade.
int AIUnitBase::GetAtk(WeaponTakeType) const {
    return CharacterUtility::GetCharacterWeaponAttack(Character, Weapon, UnitStatus.Grade);
}

// Both attack values start out equal and include the addition: 100 with 20 added gives 120 for Atk
// and for BuffedAtk.
void AIUnitBase::InitAttackStatus(Status& status, int addedAtk) const {
    status.Atk = GetAtk(WeaponTakeType::Higher) + addedAtk;
    status.BuffedAtk = status.Atk;
    status.DefaultBulletFireInterval = GetDefaultBulletFireInterval();
    status.BulletFireInterval = status.DefaultBulletFireInterval;
}

void AIUnitBase::OnDispose() {
    ReleaseAttackHandlers();
    _intervalDisposables.Clear();
    _crashShieldDisposables.Clear();
    GetNode()->SetLocalScale(_defaultScale);
    _isDead = false;
}

} // namespace Quor
