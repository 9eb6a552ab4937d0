/*
 * Turns gained experience into levels, and levels into skill choices and stronger stats. AddExp
 * raises the level and counts a pending skill; the gauge's level-up event leads to OnLevelUp,
 * which queues the level, waits until the battle can be interrupted and lets LevelUpProc open the
 * dialog and refresh health and attack. The initial choice and the resume from saved data reach
 * the agents through the same buff managers. CurrentExp is a running total over all levels, not
 * the progress within one.
 */
#include "app/dialogs/custom_dialog.h"
#include "app/fade/fade_manager.h"
#include "base/scope_guard.h"
#include "battle/ai/familiar.h"
#include "battle/ai/familiar_unit.h"
#include "battle/buffs/buff_manager.h"
#include "battle/buffs/skills/skill_select_dialog.h"
#include "battle/bullets/damage/damage_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/gauges/level_gauge.h"
#include "battle/units/player.h"
#include "battle/units/player/skill_offer.h"
#include "battle/units/player_unit.h"
#include "battle/units/player_unit_info.h"
#include "engine/async/wait.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "persistence/records/local_battle_save_data.h"
#include "rules/buff_utility.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>

namespace Quor {
namespace {

/// How many skills a level-up offers.
constexpr int LevelUpAddSkillSelect = 3;

} // namespace

int Player::GetBuffedExp(int exp) const {
    return BuffUtility::GetBuffedValue(exp, CurrentBuffManager()->GetExpBuffRate(), false);
}

// Both values are totals counted from the start, so their difference is the experience that the
// current level takes.
std::pair<int, int> Player::GetLevelUpExp() const {
    return {MasterUtility::GetCharacterLevelExp(PlayerLevel), MasterUtility::GetCharacterLevelExp(PlayerLevel + 1)};
}

float Player::GetExpGaugeRate(int exp, int levelTotal, int nextTotal) const {
    // At the cap the gauge stays full, whatever surplus CurrentExp holds.
    if (PlayerLevel >= PlayerMaxLevel) {
        return 1;
    }
    // With totals of 100 and 250, an exp of 175 gives 75 / 150 = 0.5. A span below 1 yields 0 and
    // so avoids a division by zero.
    const int span = nextTotal - levelTotal;
    return span < 1 ? 0 : static_cast<float>(exp - levelTotal) / static_cast<float>(span);
}

// One level at a time, so that the gauge fills once for each.
Task<> Player::AddExp(int exp) {
    IsInAddExp = true;
    const ScopeGuard finish([this] { IsInAddExp = false; });
    while (exp > 0 && PlayerLevel < PlayerMaxLevel) {
        const auto [levelTotal, nextTotal] = GetLevelUpExp();
        if (nextTotal <= levelTotal) {
            break; // The cap was raised past the last level of the table.
        }
        // Takes no more than the current level still needs. With totals 0, 100 and 250, 80 held
        // and 100 gained, the first pass takes 20 and levels up; the second takes the other 80 and
        // ends at 180.
        const int taken = std::min(exp, nextTotal - CurrentExp);
        CurrentExp += taken;
        exp -= taken;
        if (CurrentExp >= nextTotal) {
            SetUnitLevel(++PlayerLevel);
            ++RemainGetSkillCount;
            BattleManager::Instance()->VibrationCamera();
        }
        // The totals were read before the level rose, so a level just completed gives a rate of 1
        // here.
        co_await _lvGaugePresenter->StartGaugeReduction(GetExpGaugeRate(CurrentExp, levelTotal, nextTotal),
                                                        PlayerLevel);
    }
    // What is left at the cap is still stored, without a level for it. AddPlayerMaxLevel pays it
    // out once the cap rises.
    CurrentExp += exp;
}

Task<> Player::AddPlayerMaxLevel() {
    // Compares with the old cap, then raises it. At level 20 of 20, two calls in a row move the
    // cap to 22, but only the first sees the player at the cap, so the surplus is paid out once.
    const bool wasAtCap = PlayerLevel == PlayerMaxLevel++;
    if (!wasAtCap || !IsInitialized) {
        co_return;
    }
    // A skill goes to both agents, and each raises the cap before the first level is gained.
    co_await NextFrame();
    // A running AddExp may still be about to store its leftover in CurrentExp, which the surplus
    // is computed from.
    co_await WaitWhile([this] { return IsInAddExp; });
    _lvGaugePresenter->SetGauge(0, PlayerLevel);
    const int surplus = CurrentExp - MasterUtility::GetCharacterLevelExp(PlayerLevel);
    if (surplus > 0) {
        // The surplus comes off the total first because AddExp adds it again while it plays the
        // levels.
        CurrentExp -= surplus;
        AddExp(surplus);
    }
}

void Player::SetUnitLevel(int level) {
    for (const auto& agent : VeyraInfoList) {
        agent->Unit->UnitStatus.Level = level;
    }
}

Task<> Player::OnLevelUp(int newLevel) {
    _levelUpSkillQueue.push_back(newLevel);
    // Runs on every way out, including the early return for a dead player. Otherwise the level
    // would stay at the front and block those behind it, and the count raised in AddExp would
    // never drop.
    const ScopeGuard finish([this, newLevel] {
        std::erase(_levelUpSkillQueue, newLevel);
        --RemainGetSkillCount;
    });
    const Ref<BattleManager> battle = BattleManager::Instance();

    // Several levels can be gained in quick succession; each waits here until the earlier ones
    // have left the queue.
    co_await WaitUntil([&] { return _levelUpSkillQueue.front() == newLevel; });
    co_await DelayUnscaled(_levelUpEffectWaitTime);
    co_await WaitWhile([&] { return battle->IninitializingStage || _lvGaugePresenter->IsLevelUpEffectActive(); });
    // A dead player holds the choice back until a revival or the end of the battle. Only in the
    // second case is IsDead still set below, and the choice is dropped.
    co_await WaitWhile([&] { return IsSpecialAttackProcess || (IsDead && !battle->IsFinishBattle); });
    if (IsDead) {
        co_return;
    }
    co_await WaitWhile([&] { return battle->IsNPCEvent; });
    co_await LevelUpProc(newLevel);
}

Task<> Player::LevelUpProc(int newLevel) {
    IsAddSkillDirection = true;
    const ScopeGuard finish([this] { IsAddSkillDirection = false; });

    // The skill is chosen before the stats are refreshed, so that its effect is included in them,
    // and the heal follows the new maximum.
    co_await SkillSelect(SkillSelectDialogType::AddSkill, SkillOffer::Draw(*this, newLevel, LevelUpAddSkillSelect));
    BattleManager::Instance()->VibrationCamera();
    ResetMaxHp(true);
    RefreshAtk();
    RecoveryByMaxHpRate(MasterUtility::GetConstInt("level_up_heal"), true);
}

void Player::RefreshAtk() {
    for (const auto& agent : VeyraInfoList) {
        agent->Unit->RefreshAtk();
    }
}

Task<> Player::CheckInitSkillSelect() {
    // The screen is also uncovered for a story scene, which is part of the stage's set-up.
    const Ref<BattleManager> battle = BattleManager::Instance();
    // Until the party exists, CurrentBuffManager returns an empty reference.
    co_await WaitUntil([this] { return IsInitialized; });
    co_await WaitWhile([&] { return battle->IninitializingStage || FadeManager::Instance()->IsFade(); });
    if (const int count = CurrentBuffManager()->GetInitSkillSelectCount(); count > 0) {
        co_await SkillSelect(SkillSelectDialogType::InitSkill, SkillOffer::Draw(*this, PlayerLevel, count));
    }
}

Task<> Player::SkillSelect(SkillSelectDialogType dialogType, SkillOffer offer) {
    if (offer.Selectable.empty()) {
        co_return;
    }
    const auto parameter = MakeShared<SkillSelectDialogParameter>();
    parameter->DialogType = dialogType;
    parameter->SelectableSkillIdList = offer.Selectable;
    parameter->ReelSkillIdList = offer.Reel;

    // Another dialog may be open, so this one waits its turn.
    co_await WaitWhile(QuorDialogUtility::IsOpen);
    const auto dialog = co_await CustomDialog<SkillSelectDialogView>::Open(parameter);
    // An id of 0 or less adds no skill, but the dialog is closed all the same.
    if (const int skillId = co_await dialog->OnChoice(); skillId > 0) {
        AddSkillInfoToVeyras(skillId);
    }
    co_await dialog->Close();
}

void Player::AddSkillInfoToVeyras(int skillId) {
    // Brings the maximum up to date first, so that the difference shown below comes from this
    // skill alone: 1000 before and 1100 after shows 100.
    ResetMaxHp(true);
    const int before = MaxHitPoint;
    for (const auto& agent : VeyraInfoList) {
        agent->Unit->BuffManager->AddSkillInfo(skillId);
        FamiliarAddBuffInfo(agent);
    }
    ResetMaxHp(true);
    if (MaxHitPoint > before) {
        DamageManager::Instance()->ViewMaxHpUp(GetNode()->Position(), MaxHitPoint - before);
    }
}

// Familiars work from a list built by their agent's buff manager, so this must follow each change
// to the agent's skills.
void Player::FamiliarAddBuffInfo(Ref<PlayerUnitInfo> agent) {
    for (const Ref<FamiliarUnit>& familiar : agent->Familiar->Units()) {
        familiar->RemakeBuffList(agent->Unit->BuffManager->GetFamilairBuffList());
        familiar->BuffManager->RecalcBuff();
        familiar->FamiliarRecalcBuff();
    }
}

void Player::SetResumePlayerData(const LocalBattleSaveData& record) {
    // Skills come first, since one of them may raise the cap that the level is at.
    for (std::size_t index = 0; index < VeyraInfoList.size(); ++index) {
        const Ref<PlayerUnitInfo> agent = VeyraInfoList[index];
        for (const int skillId : index == 0 ? record.Player1stSkillList : record.Player2ndSkillList) {
            agent->Unit->BuffManager->AddSkillInfo(skillId);
        }
        FamiliarAddBuffInfo(agent);
        // The saved list may be shorter than the party; agents beyond its end keep their count.
        if (index < record.UsedExtraLifeCount.size()) {
            agent->Unit->BuffManager->SetUsedExtraLifeCount(record.UsedExtraLifeCount[index]);
        }
    }

    PlayerLevel = record.PlayerLevel;
    CurrentExp = record.PlayerExp;
    // The units get their level before attack is refreshed, and GetLevelUpExp below depends on
    // PlayerLevel being restored.
    SetUnitLevel(PlayerLevel);
    RefreshAtk();
    const auto [levelTotal, nextTotal] = GetLevelUpExp();
    _lvGaugePresenter->SetGauge(GetExpGaugeRate(CurrentExp, levelTotal, nextTotal), PlayerLevel);

    DecreasedHitPoint = record.PlayerDecreasedHp;
    // The maximum is computed after skills and level are back, and the saved hit points are
    // applied last.
    MaxHitPoint = GetMaxHp();
    SetHitPoint(record.PlayerHp);
    RemainSpecialSkillCount = record.PlayerSpecial;
    CurrentLimit = record.LimitGaugeValue;
    CurrentRage = record.RageGaugeValue;
}

// Reaches only the agent in play, whereas SetResumePlayerData restores the count for each agent.
void Player::SetUsedExtraLifeCount(int count) {
    CurrentBuffManager()->SetUsedExtraLifeCount(count);
}

int Player::GetUsedExtraLifeCount() const {
    return CurrentBuffManager()->GetUsedExtraLifeCount();
}

} // namespace Quor
