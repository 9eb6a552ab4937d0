/*
 * Starts the home screen and keeps it hidden until it has something to show. OnStart sets up time,
 * graphics and sound, fetches the data, waits for the home tab and then reveals the screen; a
 * failed fetch leads to the title scene instead. The back key gets its action in the reveal, after
 * the loading is over.
 */
#include "outgame/shell/home_scene.h"

#include "app/android_back_key_manager.h"
#include "app/controls/quor_button.h"
#include "app/fade/fade_manager.h"
#include "app/game_manager.h"
#include "app/tutorial_manager.h"
#include "masterdata/queries/constants.h"
#include "outgame/home/home_presenter.h"
#include "outgame/shell/base_home_presenter.h"
#include "outgame/shell/base_home_view.h"
#include "purchases/purchaser_manager.h"
#include "rules/local_push_notification.h"
#include "settings/performance_manager.h"
#include "sound/sound_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

REGISTER_COMPONENT(HomeScene);

Routine HomeScene::OnStart() {
    _presenter = FindComponent<BaseHomePresenter>();
    GameManager::ResetTimeScale();
    PerformanceManager::Instance()->SetGraphicSetting();
    QuorButton::SetMultiTapActive(false);
    SoundManager::Instance()->LoadAudio(false, LoadSoundTag);
    co_await NextFrame();

    SoundManager::Instance()->BGM()->PlayToMasterId(MasterUtility::GetConstInt("bgm_home"));
    if (!co_await _presenter->GetDataAsync()) {
        GameManager::ChangeScene(SceneName::Title);
        co_return;
    }
    _presenter->IsReady = true;
    co_await WaitForHomeTab();
    Reveal();
}

Routine HomeScene::WaitForHomeTab() {
    const Ref<HomePresenter> home = _presenter->View()->HomeUIPresenter;
    // This wait has no frame limit, unlike the two below. The lambda may capture by reference
    // because the coroutine keeps its locals alive while it is suspended.
    co_await WaitUntil([&] { return _presenter->IsInitialized || home->IsInitialized; });

    const int frameLimit = MasterUtility::GetConstInt("failed_showtips_breaktime");
    // The limit counts frames, not seconds, and each loop starts from zero, so the two can take up
    // to twice the limit together. Running out is no failure: the screen is revealed anyway.
    for (int breaktime = 0; !home->IsShowedTips && breaktime < frameLimit; ++breaktime) {
        co_await NextFrame();
    }
    for (int breaktime = 0; !home->IsSetEvent && breaktime < frameLimit; ++breaktime) {
        co_await NextFrame();
    }
}

void HomeScene::Reveal() {
    _presenter->SetActiveForMainCanvas(true);
    FadeManager::Instance()->FadeIn();
    AndroidBackKeyManager::SetSceneAction(this, [this] { AndroidBackKeyAction(); });
    AndroidBackKeyManager::SetIsEnableBackKey(true);
    // Not awaited, so the store's set-up below does not wait for the player to answer a dialog.
    OpenTutorial();
    PurchaserManager::Instance()->Initialize();
}

Task<> HomeScene::OpenTutorial() {
    const Ref<TutorialManager> tutorial = TutorialManager::Instance();
    // The resume dialog is tried only during the tutorial. If it gives true, the home tutorial
    // stays closed; in all other cases it opens.
    if (tutorial->IsPlayTutorial() &&
        co_await _presenter->OpenBattleResumeDialog(BaseHomePresenter::InterruptedChapter())) {
        co_return;
    }
    tutorial->OpenHomeTutorial();
}

Task<> HomeScene::AndroidBackKeyAction() {
    // Ignoring the key while a dialog is open also keeps repeated presses from stacking up
    // confirmations.
    if (TutorialManager::Instance()->IsPlayTutorial() || QuorDialogUtility::IsOpen()) {
        co_return;
    }
    if (co_await BaseHomePresenter::ComfirmBackTitleDialog()) {
        GameManager::ChangeScene(SceneName::Title, LeaveAccount());
    }
}

void HomeScene::OnApplicationPause(bool isPaused) {
    LocalPushNotification::FollowApplicationPause(isPaused);
}

} // namespace Quor
