/*
 * Runs the special move and rage mode of the agent in play. OnSpecialAttackButton only checks and
 * reserves the move, StartSpecialAttack plays its timeline, and EndSpecialAttack, called back when
 * the move ends, uses up one charge. Two flags cover the time from button to end, and
 * CanChangeCharacter refuses a switch while either is set.
 */
#include "app/tutorial_manager.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_unit_info.h"
#include "battle/units/special_moves/ougi_info.h"
#include "battle/units/special_moves/ougi_timeline_binding.h"
#include "engine/async/wait.h"

#include <algorithm>

namespace Quor {

using TutorialType = TutorialManager::TutorialType;

bool Player::OnSpecialAttackButton() {
    const Ref<BattleManager> battle = BattleManager::Instance();
    if (!IsInitialized || IsDead || battle->IninitializingStage ||
        TutorialManager::Instance()->CheckNotReachedTutorial(TutorialType::BattleUseSpecialAttack)) {
        return false;
    }
    // Enemies must remain, have spawned and be visible, so a move cannot be spent on an empty
    // field.
    const bool hasTargets = battle->IsEnemyRemaining() && battle->IsSpawnEnemy() && battle->IsShowEnemy();
    const bool hasMove = CurrentVeyra()->OugiInfo && RemainSpecialSkillCount > 0;
    if (!hasTargets || !hasMove || IsSpecialAttackProcess) {
        return false;
    }
    // Marks the move as accepted but not yet playing; StartSpecialAttack trades this flag for
    // IsSpecialAttackProcess.
    _isSpecialSkillState = true;
    return true;
}

void Player::StartSpecialAttack() {
    _isSpecialSkillState = false;
    IsSpecialAttackProcess = true;
    BattleManager::Instance()->IsClearRankMeasuring.Set(false);
    SetRunning(false);
    Replay(_ougiReleaseEffectObject);

    const Shared<OugiInfo> ougi = CurrentVeyra()->OugiInfo;
    ougi->OugiObject->SetActive(true);
    ougi->Binding->Play();

    const Ref<TutorialManager> tutorial = TutorialManager::Instance();
    if (tutorial->CheckReachedTutorial(TutorialType::BattleRageMode_3) ||
        tutorial->CheckReachedTutorial(TutorialType::BattleRageMode_1)) {
        tutorial->CloseCurrentTutorial();
    }
}

void Player::EndSpecialAttack() {
    _endOugiAllTimelineSubject.Send();
    IsSpecialAttackProcess = false;
    // The charge is taken at the end, so the count still includes the move while it plays.
    --RemainSpecialSkillCount;
    if (IsRageMode) {
        BattleManager::Instance()->FinishRageMode();
    }
    const Ref<TutorialManager> tutorial = TutorialManager::Instance();
    if (tutorial->CheckReachedTutorial(TutorialType::BattleRageMode_3)) {
        tutorial->OpenBattleTutorial(TutorialType::BattleRageMode_3);
    }
}

Task<> Player::WaitSpecialAttack() {
    co_await WaitUntil([this] { return IsSpecialAttackProcess; });
}

void Player::DisableTimeline() {
    if (const Shared<OugiInfo> ougi = CurrentVeyra()->OugiInfo) {
        ougi->OugiObject->SetActive(false);
    }
}

void Player::DisableOugiStartEffect() {
    _ougiReleaseEffectObject->SetActive(false);
}

void Player::StartRageMode() {
    IsRageMode = true;
    CurrentBuffManager()->StartRAGEBuff();
}

// Works on the buff manager of the agent in play. ChangeCharacter therefore has to end rage mode
// before it moves PlayerIndex, or the buff would stay with the agent who left.
void Player::FinishRageMode() {
    IsRageMode = false;
    CurrentRage = 0;
    CurrentBuffManager()->FinishRAGEBuff();
    _rageModeEffect->SetActive(false);
}

// Kept apart from StartRageMode: ChangeCharacter shows the effect itself, and FinishRageMode hides
// it.
void Player::PlayRageModeEffect() {
    _rageModeEffect->SetActive(true);
}

void Player::AddLimitExp(int value, int max) {
    // Caps the sum from above only: 90 plus 20 with a max of 100 stays at 100.
    CurrentLimit = std::min(CurrentLimit + value, max);
}

} // namespace Quor
