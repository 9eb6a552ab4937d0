/*
 * Keeps the one pool of hit points that all the player's agents share: damage, healing, maximum,
 * death and revival. Changes here go through SetHitPoint, which clamps and updates the gauge, so
 * MaxHitPoint must be right before the call. Damage settles avoidance, barrier, critical and
 * reduction in that order, then SufferHit decides between living on, an extra life and DieNow.
 * Death is told twice, at once by _deadSubject and after the motion by
 * _finishDeadAnimationSubject.
 */
#include "base/numeric.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/damage/damage_manager.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/agent_motion.h"
#include "battle/units/gauges/hp_gauge.h"
#include "battle/units/player.h"
#include "battle/units/player_unit.h"
#include "battle/units/player_unit_info.h"
#include "engine/animation/animator.h"
#include "framework/utility/math_utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "protocol/schema/items.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr auto NoWeakness = LocalAppConst::WeakSystemType::None;

int ShareOf(int hitPoints, int thousandths) {
    // The cast avoids a whole-number division, and a fraction counts as a full point: 150
    // thousandths of 1010 is 151.5 and gives 152.
    return CeilToInt(static_cast<double>(thousandths) / LocalAppConst::ThousandthRate * hitPoints);
}

} // namespace

void Player::Replay(Ref<Node> effect) {
    // Switching off first makes an effect that is still active start anew.
    effect->SetActive(false);
    effect->SetActive(true);
}

void Player::SetHitPoint(int hitPoint) {
    HitPoint = Clamp(hitPoint, 0, MaxHitPoint);
    if (_hpGauge) {
        _hpGauge->SetHitPointMax(MaxHitPoint);
        _hpGauge->SetHitPointCurrent(HitPoint);
    }
}

int Player::GetMaxHp() const {
    int base = 0;
    int buffed = 0;
    for (const auto& agent : VeyraInfoList) {
        int agentBase = 0;
        int agentBuffed = 0;
        agent->Unit->GetMaxHp(agentBase, agentBuffed);
        base += agentBase;
        buffed += agentBuffed;
    }
    // Only the gain from buffs is capped: with a base of 3000, a buffed total of 4500, a limit of
    // 1000 and 200 decreased, the maximum is 3800.
    const int bonus = std::min(buffed - base, MasterUtility::GetConstInt("buff_limit_hp"));
    return std::max(base + bonus - DecreasedHitPoint, 1);
}

void Player::ResetMaxHp(bool isHealable) {
    const int before = std::exchange(MaxHitPoint, GetMaxHp());
    // A rise from 1000 to 1200 lifts 400 hit points to 600. A fall adds nothing, and the clamp in
    // SetHitPoint cuts what lies above the new maximum.
    const int gain = isHealable && !IsDead ? std::max(MaxHitPoint - before, 0) : 0;
    SetHitPoint(HitPoint + gain);
}

void Player::DecreaseMaxHp(int value) {
    const int before = MaxHitPoint;
    DecreasedHitPoint += value;
    ResetMaxHp(true);
    if (MaxHitPoint < before) {
        // Shows the real loss, which the floor of 1 in GetMaxHp may make smaller than value.
        DamageManager::Instance()->ViewMaxHpDown(GetNode()->Position(), before - MaxHitPoint);
    }
}

// Works on the caller's parameter: after a hit that lands, DamageValue holds the final damage,
// which may exceed the hit points that were left.
int Player::Damage(UnitDamageParameter& parameter, bool isCollisionDamage) {
    // A special move hides the agent, and would cut the motion off that ends a fall.
    if (IsSpecialAttackProcess || IsDead || BattleManager::Instance()->IsStageCleared() ||
        (isCollisionDamage && _hitGuard.IsRunning())) {
        return 0;
    }
    const Ref<BuffManager> buffs = CurrentBuffManager();
    if (!parameter.IsCrash && !parameter.IsInvalidAvoidance && buffs->JudgeAvoidance()) {
        DamageManager::Instance()->ViewDamage(GetNode()->Position(), 0, false, NoWeakness, true, true);
        return 0;
    }
    if (!parameter.IsInvalidBarrier && buffs->IsBarrierCond()) {
        // A barrier only empties the hit: it is still counted, shown and passed to SufferHit, but
        // starts no _hitGuard.
        parameter.DamageValue = 0;
        parameter.IsJudgeCritical = false;
    }
    if (isCollisionDamage && parameter.DamageValue != 0) {
        _hitGuard.Start();
    }
    const bool isCritical = ApplyCritical(parameter);
    ApplyReduction(parameter);

    if (OnTakeDamage) {
        OnTakeDamage(parameter.DamageValue);
    }
    SetHitPoint(HitPoint - parameter.DamageValue);
    BattleManager::Instance()->IncreaseHitCount();
    ShowHit(parameter, isCritical);
    SufferHit(parameter);
    return parameter.DamageValue;
}

bool Player::ApplyCritical(UnitDamageParameter& parameter) {
    if (!parameter.IsJudgeCritical || !parameter.AttackerUnit || !parameter.Weapon.IsValid()) {
        return false;
    }
    const BuffManager& attackerBuffs = *parameter.AttackerUnit->BuffManager;
    if (!attackerBuffs.JudgeCritical(parameter.Weapon)) {
        return false;
    }
    parameter.DamageValue = attackerBuffs.CalcCriticalDamage(parameter.DamageValue, parameter.Weapon);
    return true;
}

void Player::ApplyReduction(UnitDamageParameter& parameter) const {
    if (!parameter.IsEnableReduce) {
        return;
    }
    // An agent frozen in mid-run keeps _isStopping false, as Move is skipped, so IsFrozen is asked
    // too.
    const bool isStanding = _isStopping || CurrentUnit()->IsFrozen;
    const Decimal reduced = CurrentBuffManager()->CalcReducedDamageBuff(
        parameter.DamageValue, isStanding, parameter.IsCrash, parameter.Weapon, parameter.Bullet,
        parameter.IsInvalidDamageIncrease, parameter.IsFixedDamage);
    parameter.DamageValue = MathUtility::RoundByAwayFromZero(reduced).ToInt();
}

void Player::ShowHit(const UnitDamageParameter& parameter, bool isCritical) {
    const Vector3 position = GetNode()->Position();
    DamageManager::Instance()->ViewDamage(position, parameter.DamageValue, isCritical, NoWeakness, false, true);
    Replay(_hitEffect);
    if (!parameter.TryPlayHitSE()) {
        SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatPlayerDamage);
    }
}

void Player::SufferHit(const UnitDamageParameter& parameter) {
    if (HitPoint > 0) {
        if (parameter.AttackerUnit) {
            const int attackerAtk = parameter.AttackerUnit->UnitStatus.GetHigherAtk();
            CurrentUnit()->CheckDebuffCond(parameter.DebuffCondBuffList, attackerAtk);
        }
        CurrentVeyra()->PlayVoice(LocalAppConst::IngameVoice::Damaged);
    } else if (CurrentBuffManager()->IsExtraLifeCond()) {
        CurrentBuffManager()->ActiveExtraLife(GetNode());
        // The maximum is worked out anew before the refill, so that the refill goes by the current
        // buffs.
        ResetMaxHp(false);
        SetHitPoint(MaxHitPoint);
    } else {
        DieNow();
    }
}

void Player::Recovery(int value, bool isBuffTarget, bool isLvUp) {
    if (IsDead) {
        return;
    }
    const int healed = isBuffTarget ? CurrentBuffManager()->GetBuffedHealValue(value, isLvUp) : value;
    // Summed in 64 bits, since a huge heal could overflow an int; SetHitPoint then cuts the sum to
    // MaxHitPoint. The number shown is the full heal: 950 of 1000 healed by 100 ends at 1000 and
    // shows 100.
    SetHitPoint(SaturateToInt(std::int64_t{HitPoint} + healed));
    DamageManager::Instance()->ViewRecovery(GetNode()->Position(), healed);
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatPlayerRecover);
    CurrentBuffManager()->AddTempBuffByRecovery();
    Replay(_recoveryEffect);
}

void Player::RecoveryByStartHpRate(int rate, bool isLvUp) {
    Recovery(ShareOf(_startHitPoint, rate), true, isLvUp);
}

void Player::RecoveryByMaxHpRate(int rate, bool isLvUp) {
    Recovery(ShareOf(MaxHitPoint, rate), true, isLvUp);
}

void Player::RecoveryByItem(int itemId) {
    const MasterData::Item heart = MasterUtility::GetItem(itemId);
    // A positive Value1 is a share of MaxHitPoint and wins; otherwise Value2 is taken as plain
    // points.
    if (heart.Value1() > 0) {
        RecoveryByMaxHpRate(heart.Value1());
    } else if (heart.IsValid()) {
        Recovery(heart.Value2(), true);
    }
}

void Player::CheckRecoveryWhenDefeated() {
    const Ref<BuffManager> buffs = CurrentBuffManager();
    const int value = buffs->HasBuffEffect(BuffEffectId::RecoveryOnDefeat) ? buffs->GetRecoveryValueWhenDefeated() : 0;
    // A heal of 0 would still show a number, play the sound and call AddTempBuffByRecovery.
    if (value > 0) {
        Recovery(value, true);
    }
}

void Player::CheckSummonWhenDefeated(Vector3 position, Quaternion rotation) {
    const Ref<BuffManager> buffs = CurrentBuffManager();
    if (buffs->HasBuffEffect(BuffEffectId::SummonOnDefeat) ||
        buffs->HasBuffEffect(BuffEffectId::SecondSummonOnDefeat)) {
        buffs->CheckSummonByVeyra({BuffEffectId::SummonOnDefeat, BuffEffectId::SecondSummonOnDefeat},
                                  CurrentVeyra()->VeyraId, position, rotation, true);
    }
}

void Player::DieNow() {
    BattleManager::Instance()->SetClearStopWatch();
    SetHitPoint(0);
    IsDead = true;
    // Left set, it would start the special move once the agent is revived.
    _isSpecialSkillState = false;
    // Turns the animator back on, without which an agent that dies frozen would not play its fall.
    SetFrozen(false);
    SetRunning(false);
    _playerAnimator->Play(AgentMotion::Dead, 0);
    HideEffectCircle();
    CurrentVeyra()->PlayVoice(LocalAppConst::IngameVoice::Dead);
    // Sent last, so listeners find the dead state complete.
    _deadSubject.Send();
}

void Player::AnimationCallBack(const std::string& clipName) {
    // IsDead is asked too, so an end of the motion reported after a revival is ignored.
    if (IsDead && clipName == AgentMotion::Dead) {
        _finishDeadAnimationSubject.Send();
    }
}

void Player::RevivePlayer() {
    SetHitPoint(MaxHitPoint);
    CurrentBuffManager()->RemoveAllDeBuffInfo();
    CurrentBuffManager()->AddBuffInfo(MasterUtility::GetConstInt("resurrection_buff_id"));
    IsDead = false;
    _playerAnimator->Play(AgentMotion::Idle);
    if (MasterUtility::GetConstBoolOrDefault("resurrection_sp_charge", false)) {
        RemainSpecialSkillCount = SpecialSkillMaxCount;
    }
}

} // namespace Quor
