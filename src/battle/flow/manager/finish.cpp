/*
 * Takes a battle from the player's fall, a retreat or the final stage to the next scene.
 * PlayerDeadSequence offers a revival and, if none comes about, hands over to FinishProcess, which
 * saves an end log, reports it to the server and passes on to GoToHome. GoToHome shows what fits
 * the state the presenter holds and then changes scene. The outcome is saved locally before the
 * server is asked, so the record exists even if the request is cut short.
 */
#include "battle/flow/battle_manager.h"

#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "app/services/social_leader_board_manager.h"
#include "app/touch/tap_effect_manager.h"
#include "app/tutorial_manager.h"
#include "battle/flow/battle_attribution.h"
#include "battle/flow/battle_presenter.h"
#include "battle/flow/story/battle_notices.h"
#include "battle/flow/story/battle_story.h"
#include "battle/flow/story/event_retry.h"
#include "battle/hud/dialogs/game_revive_dialog.h"
#include "battle/hud/result/game_result_dialog.h"
#include "battle/map/spawn_manager.h"
#include "battle/units/player.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/records/local_user_data.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/models/battle.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

namespace {

using LocalFailureData = LocalUserData::LocalFailureData;

constexpr int MinutesPerHour = 60;

/// How many revivals of a kind have recovered. `key` names the constant of their most.
int RevivalStock(const std::string& key, DateTime fullAt) {
    const int intervalMinutes = MasterUtility::GetConstInt(key + "_interval") * MinutesPerHour;
    return DateTimeUtility::GetCurrentPoint(ServerClock().Now(), fullAt, intervalMinutes,
                                            MasterUtility::GetConstInt(key));
}

Shared<GameReviveDialogParameter> MakeReviveOffer(int revivalsLeft) {
    const auto user = GetDataStore<UserDataStore>();
    // The caller keeps this shared object while the dialog is open and reads CostType from it
    // after the answer.
    return Share(GameReviveDialogParameter{
        .CountDownTime = MasterUtility::GetConstFloat("dead_countdown"),
        .ReviveFreeCount = RevivalStock("free_resurrection", user->FreeResurrectionRecoveredAt.Value()),
        .ReviveAdCount = RevivalStock("ad_resurrection", user->AdResurrectionRecoveredAt.Value()),
        .ResurrectionGemCount = MasterUtility::GetConstInt("resurrection_gem"),
        .CrystalCount = user->AllCrystal.Value(),
        .RemainResurrectionTime = revivalsLeft,
        .IsAdSkip = user->IsSkipAd(),
    });
}

} // namespace

Task<> BattleManager::PlayerDeadSequence(int stageNumber) {
    // A battle that has ended, or whose state has moved beyond Starting, ignores a further fall.
    if (IsFinishBattle || _presenter->GetBattleState() > APIBattleState::Starting) {
        co_return;
    }
    // Saved before any waiting, so an app closed at the revival dialog leaves a record with no hit
    // points and not the last healthy value.
    RecordFall();
    // Lets one sequence run at a time. PlayerRevive clears the flag after a revival, and the end
    // of this method clears it otherwise.
    if (std::exchange(IsInRevive, true)) {
        co_return;
    }
    // The player can fall while a stage is still being set up, and the dialog must not open until
    // that is over.
    co_await WaitWhile([this] { return IninitializingStage; });

    const bool canRevive = _resurrectionEnable && ResurrectionTimes > 0 && !_localUserData->RejectRevive;
    // The dialog opens only if canRevive holds, because && skips the await otherwise.
    if (canRevive && co_await GameReviveDialog()) {
        PlayerRevive();
        co_return;
    }
    IsInRevive = false;
    // Set before FinishProcess starts, so another fall during its waits returns at the first
    // check.
    IsFinishBattle = true;
    FinishProcess(stageNumber);
}

Task<bool> BattleManager::GameReviveDialog() {
    const Shared<GameReviveDialogParameter> offer = MakeReviveOffer(ResurrectionTimes);
    const auto dialog = co_await CustomDialog<GameReviveDialogView>::Open(offer);
    bool isRevive = co_await dialog->OnAnswer();
    if (isRevive) {
        // True only if the player chose to pay by ad and may skip ads; any other cost sends false.
        const bool useSkipAd = offer->CostType == LocalAppConst::RebirthCostType::AD && offer->IsAdSkip;
        // The player's yes is not enough: the presenter's reply replaces it, and a failed request
        // counts as no revival. The dialog stays open during the wait.
        isRevive = co_await _presenter->ReviveBattle(static_cast<int>(offer->CostType), useSkipAd);
    }
    co_await dialog->Close();
    // Without a revival the time scale stays as it is, since the battle is about to end.
    if (isRevive) {
        GameManager::ResetTimeScale();
    }
    co_return isRevive;
}

void BattleManager::PlayerRevive() {
    // Must come before RecordRevival, which saves the hit points and special skill count the
    // player has after reviving.
    PlayerInstance->RevivePlayer();
    CanPause = true;
    IsInRevive = false;
    RecordRevival();
    // The stopwatch takes up the state it should have: it runs only if the clear rank is still
    // being measured.
    SetStopWatch(IsClearRankMeasuring.Value());
    _notices->AnnounceWeakAttributes(Stage, PlayerInstance);
}

Task<> BattleManager::FinishProcess(int stageNumber) {
    IsClearRankMeasuring.Set(false);
    if (_isCallNpcApi) {
        co_await ReportNpcResult(); // Who falls keeps what the stage's visitors gave.
    }
    if (GameManager::IsChangingScene()) {
        co_return; // A failed revival is already taking the player away, and the battle stays open to be resumed.
    }
    // Builds and saves the log before the request below, which sends the same object.
    const Shared<Models::BattleLog> log = RecordEnd(/*isRetreat=*/false);
    if (TutorialManager::Instance()->IsPlayTutorial()) {
        TutorialManager::Instance()->SaveTutorialType(TutorialManager::TutorialType::GoToEquip);
        QuorSaveUtility::Save(SaveKeys::ChapterId, 0);
    }
    // On failure the battle's outcome screens are skipped and the player goes to the title.
    if (!co_await _presenter->FinishBattle(stageNumber, log)) {
        // Nothing is left to do here. Unless it was refused for good, the home screen asks for the outcome again.
        GameManager::ChangeScene(SceneName::Title);
        co_return;
    }
    GameManager::SetChapterIdClearedInLatest(ChapterId, true);
    GoToHome();
}

// A resumed battle reports the fixed ResumeTime, because the measured time would not cover what
// was played before the resume.
Shared<Models::BattleLog> BattleManager::CreateBattleLog() const {
    return Share(Models::BattleLog{
        .Hp = PlayerInstance->HitPoint,
        .DefeatEnemyCount = _defeatEnemyCount,
        .AliveEnemyCount = SpawnManager->CurrentEnemyCount(),
        .ClearTime = IsResume ? LocalAppConst::ResumeTime : static_cast<int>(GetClearTimeMilliSecond()),
        .EnemyHitCount = HitCount,
        .IsKillHiddenBoss = _localData->IsKillHiddenBoss,
    });
}

Task<bool> BattleManager::RetreatBattle() {
    // The visitors' results must reach the server first. If that fails, the method leaves before
    // RecordEnd, so no end log is saved.
    if (_isCallNpcApi && !co_await ReportNpcResult()) {
        co_return false;
    }
    const bool hasRetreated = co_await _presenter->RetreatBattle(CurrentStage, RecordEnd(/*isRetreat=*/true));
    if (!hasRetreated && !GameManager::IsChangingScene()) { // The server refused, and the battle goes on.
        // RecordEnd has already saved the log, so it has to be taken out and the record saved
        // again.
        _localData->EndLog = nullptr;
        _localData->SaveResumeData();
    }
    co_return hasRetreated;
}

// The state is read from the presenter anew, after the server has had its say. Win and Lose show
// their dialogs before the scene changes; the other states only tidy up saved records or do
// nothing.
Task<> BattleManager::GoToHome() {
    TutorialManager::Instance()->CloseCurrentTutorial();
    BattleState = _presenter->GetBattleState();
    switch (BattleState) {
    case APIBattleState::Any:
        LocalFailureData::DeleteResumeData();
        LocalRetryChapterData::DeleteResumeData();
        break;
    case APIBattleState::Win:
        co_await ShowVictory();
        break;
    case APIBattleState::Lose:
        co_await ShowDefeat();
        break;
    case APIBattleState::Retreat:
        LocalRetryChapterData::DeleteResumeData();
        break;
    default:
        break;
    }
    co_await GameManager::CheckItemStackLimitOverDialog();
    // Loaded after the switch, because several of its branches delete this record. A chapter above
    // zero leads to the retry scene.
    const bool isRetry = LocalRetryChapterData::LoadResumeData()->EventChapter > 0;
    GameManager::ChangeScene(isRetry ? SceneName::Retry : SceneName::Home);
}

// The order is what the player sees: the story first, then the result, the unlocked chapters and
// last the event offer. Each step is awaited, so no two dialogs overlap.
Task<> BattleManager::ShowVictory() {
    co_await _notices->SaveUnLockChapter();
    co_await _story->PlayAdvAfterBattle(Stage);

    BattleAttribution::TrackWin(ChapterMaster);
    if (_story->CurrentChapter && !TutorialManager::Instance()->IsPlayTutorial()) {
        SocialLeaderBoardManager::ReportAchievement(ChapterId);
    }
    co_await GameResultDialog();
    co_await QuorDialogUtility::ShowUnLockChapterDialog();
    LocalFailureData::DeleteResumeData();

    const auto eventRetry = New<EventRetry>(_presenter, ChapterId);
    co_await eventRetry->ShowEventDialog(_localData->IsKillHiddenBoss);
}

Task<> BattleManager::ShowDefeat() {
    LocalRetryChapterData::DeleteResumeData();
    // Stopped before the result dialog, so the field stands still behind it.
    GameManager::StopTimeScale();
    co_await GameResultDialog();
    // The failure is noted only if the story has a current chapter.
    if (_story->CurrentChapter) {
        const Shared<LocalFailureData> failures = LocalFailureData::LoadResumeData();
        failures->SetFailureData(ChapterId, false);
        failures->SaveResumeData();
    }
}

Task<> BattleManager::GameResultDialog() {
    TapEffectManager::Instance()->EndEvent();
    // Shared with the dialog. GetComicList is not filled here, and is read once the dialog has
    // closed to decide whether to show the comics.
    const auto result = MakeShared<GameResultDialogParameter>();
    result->ClearRankTime = GetClearTimeString();
    result->ClearRank = ReceiveClearRank;
    result->ClearRankHitCount = HitCount;
    {
        const auto dialog = co_await CustomDialog<GameResultDialogView>::Open(result);
        co_await dialog->GameResultFinish();
        co_await GameManager::ShowUnlockEquipDialog();
        co_await dialog->Close();
    }
    if (!result->GetComicList.empty()) {
        co_await BattleNotices::ShowGetComicDialog(result->GetComicList);
    }
}

void BattleManager::Dispose() {
    TutorialManager::Instance()->CloseCurrentTutorial();
    // Disposal can come before a player exists.
    if (PlayerInstance) {
        PlayerInstance->ResetAnimationCallBack();
    }
}

} // namespace Quor
