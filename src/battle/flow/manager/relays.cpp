/*
 * Passes calls from other parts of the battle on to the presenter, the battle view, the player and
 * the sound manager, so callers need only the battle manager. Shop calls return the presenter's
 * task unchanged. Other methods keep two sides in step, as when rage mode starts or ends for both
 * the player and the view. The gold shown is worked out anew from saved drops and roulette
 * winnings, not counted up on screen.
 */
#include "battle/flow/battle_manager.h"

#include "app/tutorial_manager.h"
#include "battle/flow/battle_presenter.h"
#include "battle/hud/battle_ui_view.h"
#include "battle/units/player.h"
#include "engine/render/world/sun.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/battle_rewards.h"
#include "protocol/local_app_const.h"
#include "rules/growth_utility.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

namespace Quor {

namespace {

constexpr int GoldItemId = LocalAppConst::ItemId::FreeGold;
constexpr float HanabiVolume = 10;
constexpr double HanabiDelay = 0.3;

void PlayFireworks() {
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatPlayerHanabi, HanabiVolume);
}

} // namespace

Task<bool> BattleManager::GetShopPackList() {
    return _presenter->GetShopPackList();
}

Task<bool> BattleManager::PurchaseNpcItem(int shopPackId) {
    return _presenter->PurchaseNpcItem(CurrentStage, shopPackId);
}

Task<bool> BattleManager::BuyCrystalShop(Shared<Server::Models::ShopPack> shopPack) {
    return _presenter->BuyCrystalShop(std::move(shopPack));
}

Task<bool> BattleManager::BuyGoldShop(Shared<Server::Models::ShopPack> shopPack) {
    return _presenter->BuyGoldShop(std::move(shopPack));
}

Task<bool> BattleManager::PurchaseGold(Shared<Server::Models::ShopPack> shopPack) {
    // The last argument is fixed here, so callers of the manager can't choose it.
    return _presenter->PurchaseGold(std::move(shopPack), false);
}

// The value counts only when it comes from the roulette; gold from stages is summed again from the
// drop list. With 100 saved from roulettes and 300 from stages, a roulette value of 50 shows 450,
// while any other value shows 400.
void BattleManager::SetAcquiredGold(int value, bool isRoulette) {
    const int rouletteGold = _localData->RouletteGoldValue + (isRoulette ? value : 0);
    _battleUIView->SetAcquiredGold(rouletteGold + GetTotalGoldToCurrentStage(ClearedStages()));
}

int BattleManager::GetTotalGoldToCurrentStage(int currentStage) const {
    const int sum = BattleRewards::DropsOfStages(_stageDropItemsDataStore->List, currentStage)[GoldItemId];
    // Growth is applied once to the whole sum and not stage by stage, so any rounding in it
    // happens a single time.
    return ChapterMaster.IsQuantityGrowth() == LocalAppConst::On ? GrowthUtility::GetItemValue(GoldItemId, sum) : sum;
}

int BattleManager::GetAcquiredGoldValue() const {
    return _battleUIView->GetAcquiredGoldValue();
}

int BattleManager::GetAcquiredCrystalValue() const {
    return _localData->CrystalValue;
}

int BattleManager::GetAcquiredRouletteCoinValue() const {
    return _localData->RouletteCoinValue;
}

void BattleManager::EnemyDamage(int decreasedHp) {
    // One pool stands for all the stage's enemies. It must be lowered before the gauge is drawn
    // from it.
    _totalStageEnemyCurrentHp -= decreasedHp;
    _battleUIView->SetBossGauge(Stage, _totalStageEnemyMaxHp, _totalStageEnemyCurrentHp);
}

void BattleManager::ChangeCharacter(bool isFirst) {
    _battleUIView->SetChangeChara(isFirst);
    _battleUIView->SetSpecialAttackButton(isFirst);
}

void BattleManager::LimitGaugeMax() {
    _battleUIView->LimitGaugeMax();
}

void BattleManager::TutorialSetLimitGaugeMax() {
    _battleUIView->MaxLimitGauge(false);
}

// Both sides must change together, or the gauge would no longer match the player's state.
// FinishRageMode is the counterpart.
void BattleManager::StartRageMode() {
    PlayerInstance->StartRageMode();
    _battleUIView->StartRageMode();
}

void BattleManager::FinishRageMode() {
    PlayerInstance->FinishRageMode();
    _battleUIView->InvisibleRageGauge();
    const Ref<TutorialManager> tutorial = TutorialManager::Instance();
    // The arrow is closed only if this tutorial step has been reached, so arrows of other steps
    // stay.
    if (tutorial->CheckReachedTutorial(TutorialManager::TutorialType::BattleRageMode_3)) {
        tutorial->CloseCurrentTutorialArrow();
    }
}

// Brings the light back, lets go of the timeline and then takes up the measuring of the clear
// time.
void BattleManager::EndSpecialAttackTimeline() {
    _directionalLight->SetEnabled(true);
    PlayerInstance->DisableTimeline();
    MeasureClearTime();
}

// Sound sources under both parent objects need the current volume setting, so each is handed over
// in turn.
void BattleManager::ChangeOugiSEVolume() {
    SoundManager::Instance()->ChangeSEVolume(_ougiParentObject1);
    SoundManager::Instance()->ChangeSEVolume(_ougiParentObject2);
}

Task<> BattleManager::SetHanabiSE() {
    PlayFireworks();
    // The wait is tied to this object's life, so a manager destroyed in between cancels it and the
    // second sound does not play.
    co_await Delay(HanabiDelay, CancellationToken::WhenDestroyed(this));
    PlayFireworks();
}

void BattleManager::SetInputGuard(bool isActive) {
    _battleUIView->InputGuardMask->SetActive(isActive);
}

bool BattleManager::IsActiveInputGuard() const {
    // The mask's own active flag is the only record of the guard, so this and SetInputGuard can't
    // disagree.
    return _battleUIView->InputGuardMask->IsActiveSelf();
}

bool BattleManager::CanShowPauseDialog() const {
    // These checks come first, so the player is not looked at while a stage is still being set up.
    if (!CanPause || IninitializingStage || IsWormholeEvent || TutorialManager::Instance()->IsPlayTutorial()) {
        return false;
    }
    return !PlayerInstance->IsDead && !PlayerInstance->IsSpecialAttackProcess;
}

} // namespace Quor
