/*
 * Resets the game to its starting state each time the title loads. OnAwake releases sounds, assets
 * and images of the scene before, and OnStart then brings up the sound, lifts the fade and hands
 * the back key to this scene. The sound has to be ready before the title music plays, so OnStart
 * does not get past a failure there.
 */
#include "app/android_back_key_manager.h"
#include "app/fade/fade_manager.h"
#include "app/game_manager.h"
#include "app/scenes/quor_scene_base.h"
#include "app/tutorial_manager.h"
#include "engine/loop/loop.h"
#include "framework/assets/remote_asset_utility.h"
#include "masterdata/queries/constants.h"
#include "persistence/stores/data_store.h"
#include "rules/local_push_notification.h"
#include "settings/performance_manager.h"
#include "sound/sound_manager.h"
#include "title/storage_error.h"
#include "title/yes_no_question.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

/// Where the game starts, and where every failure that cannot be mended leads back to.
class TitleScene final : public QuorSceneBase {
    void OnAwake() override {
        // Only a scene change that passes LeaveAccount empties the stores; any other return to the
        // title keeps the player's data in memory.
        if (GameManager::GetArguments<LeaveAccount>()) {
            DataStoreManager::Instance().DeleteAllDataStore();
        }
        SoundManager::Instance()->ReleaseAllHandle();
        Kestrel::RemoteAssetUtility::ReleaseAll();
        GameManager::ImageLoaderCacheClear();
    }

    Routine OnStart() override {
        Log::SetEnabled(false);
        PerformanceManager::Instance()->ReSetGraphicSetting();
        // As when the game starts, the title needs nothing that would have to be downloaded first.
        Kestrel::AssetCatalog::RemoveAdded();
        // Tries again after each message, so the player can mend the cause without a restart. The
        // fade is lifted first, or it would cover the message.
        while (!co_await InitializeSounds()) {
            co_await FadeManager::Instance()->FadeIn();
            co_await StorageError::ShowUnreadableSounds();
        }
        FadeManager::Instance()->Reset();
        GameManager::ResetTimeScale();
        SoundManager::Instance()->BGM()->Play(MasterUtility::GetLocalConstString("bgm_title"));
        // Not awaited, unlike in the loop above, so the back key is set up while the fade still
        // runs.
        FadeManager::Instance()->FadeIn();

        AndroidBackKeyManager::SetSceneAction(this, AndroidBackKeyAction);
        AndroidBackKeyManager::SetIsEnableBackKey(true);
        // The tutorial is initialized on the way into the game, so on a first start there is
        // nothing to reset.
        if (TutorialManager::Instance()->IsInitialize) {
            TutorialManager::Instance()->TutorialReset();
        }
    }

    void OnApplicationPause(bool isPaused) override { LocalPushNotification::FollowApplicationPause(isPaused); }

    // Turns an exception into false, which OnStart can loop on.
    static Task<bool> InitializeSounds() {
        try {
            co_await SoundManager::Instance()->Initialize();
            co_return true;
        } catch (const std::exception& error) {
            Log::Error(error.what());
            co_return false;
        }
    }

    static Task<> AndroidBackKeyAction() {
        // An open dialog takes precedence, so the question about quitting does not come up on top
        // of it.
        if (QuorDialogUtility::IsOpen()) {
            co_return;
        }
        SoundManager::Instance()->SE()->Play(SoundDefine::SEType::Ok);
        if (co_await AskYesOrNo(TextManager::Get("game_quit_dialog_title_text"),
                                TextManager::Get("game_quit_dialog_message_text"))) {
            Loop::RequestQuit();
        }
    }
};

REGISTER_COMPONENT(TitleScene);

} // namespace Quor
