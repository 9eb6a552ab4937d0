/*
 * Leads into a battle and out of it. OnStart settles the graphics, loads the sound and asks the
 * manager to start the battle; only after a successful start is the manager initialized and the
 * back key enabled. Exit disposes of the manager and decides whether the resume data outlives the
 * scene.
 */
#include "battle/flow/battle_scene.h"

#include "app/android_back_key_manager.h"
#include "app/controls/quor_button.h"
#include "app/dialogs/custom_dialog.h"
#include "app/fade/fade_manager.h"
#include "app/game_manager.h"
#include "app/touch/tap_effect_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/pause.h"
#include "engine/scene/scenes.h"
#include "persistence/stores/local_user_data_store.h"
#include "rules/local_push_notification.h"
#include "settings/performance_manager.h"
#include "settings/setting_graphic_dialog.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

namespace Quor {

namespace {

constexpr const char* AdvDialogScene = "AdvDialog";
constexpr const char* LoadSoundTag = "Battle";

} // namespace

REGISTER_COMPONENT(BattleScene);

Routine BattleScene::OnStart() {
    // Must finish before the next line, which applies the graphics settings that this dialog may
    // just have saved.
    co_await InitialGraphicSelect();
    PerformanceManager::Instance()->SetGraphicSetting();
    QuorButton::SetMultiTapActive(true);
    co_await SoundManager::Instance()->LoadAudio(false, LoadSoundTag);

    // After a failed start nothing below may run: the manager stays uninitialized and the back key
    // gets no action from this scene.
    if (!co_await _manager->StartBattle()) {
        GameManager::ChangeScene(SceneName::Title);
        co_return;
    }
    LocalPushNotification::RecoveryActionPoint();
    _manager->Initialize(this);
    AndroidBackKeyManager::SetIsEnableBackKey(true);
    AndroidBackKeyManager::SetSceneAction(this, [this] { AndroidBackKeyAction(); });
    TapEffectManager::Instance()->EndEvent();
}

Task<> BattleScene::Exit(SceneName nextSceneName) {
    _manager->Dispose();
    // Resume data goes when the player leaves for a scene other than the title and the outcome is
    // not missing. Leaving for the title keeps it, and so does a missing outcome, whatever the
    // next scene. A refused battle loses it in each case.
    const bool isGivenUp = nextSceneName != SceneName::Title && !_manager->IsOutcomeMissing();
    if (isGivenUp || _manager->IsRefused()) {
        _manager->DeleteResumeData();
    }
    QuorButton::SetMultiTapActive(false);
    return {};
}

Task<> BattleScene::InitialGraphicSelect() {
    const auto store = GetDataStore<LocalUserDataStore>();
    const Shared<LocalUserData> before = store->LocalUserData.Value();
    // Both choices must have been made before. If one is missing, the dialog opens with the stored
    // quality and frame rate preselected.
    if (before->isGrapheicQualitySelected() && before->IsCameraPositionSelected()) {
        co_return;
    }
    const auto choice = Share(SettingGraphicDialogParameter{
        .SelectResolution = before->GraphicQuality(),
        .SelectFps = before->MaxFps(),
    });
    // The screen is still covered from the scene change, and the cover would hide the dialog.
    _backdrop->SetActive(true);
    FadeManager::Instance()->FadeIn();
    const auto dialog = co_await CustomDialog<SettingGraphicDialogView>::Open(choice);
    co_await dialog->OnClickClose();

    // Read anew, since the dialog saves the camera position by itself.
    LocalUserData::Values options = store->Newest()->ToValues();
    options.GraphicQuality = choice->SelectResolution;
    options.MaxFps = choice->SelectFps;
    // A camera position that is still Default after the dialog is stored as TypeA, while one
    // chosen in the dialog is kept.
    if (options.CameraPosition == LocalUserData::CameraPositionType::Default) {
        options.CameraPosition = LocalUserData::CameraPositionType::TypeA;
    }
    co_await store->Save(options);
    co_await dialog->Close();
    // The fade must have covered the screen before the backdrop goes, or the battle behind it
    // would show before it is set up.
    co_await FadeManager::Instance()->FadeOut();
    _backdrop->SetActive(false);
}

// While pausing is not allowed, the key does nothing and makes no sound.
void BattleScene::AndroidBackKeyAction() {
    if (_pause->IsAllowed()) {
        SoundManager::Instance()->SE()->Play(SoundDefine::SEType::Ok);
        _pause->ChangePause();
    }
}

Task<> BattleScene::AddAdvDialog() {
    return AddScenes({AdvDialogScene});
}

Task<> BattleScene::UnloadAdvDialog() {
    const Ref<Node> scene = Scenes::Find(AdvDialogScene);
    // Without the sub-scene there is nothing to unload, so calling this twice does no harm.
    return scene ? Scenes::Unload(scene) : Task<>();
}

void BattleScene::OnApplicationPause(bool isPaused) {
    LocalPushNotification::FollowApplicationPause(isPaused);
}

} // namespace Quor
