#pragma once

#include "app/scenes/scene_name.h"
#include "engine/engine.h"
#include "framework/core/singleton.h"

#include <any>
#include <memory>
#include <optional>
#include <string>

namespace Quor {

class BackgroundSpriteLoader;
class IconLoader;
class ImageLoader;
class TaskQueue;

/// Passed along when the player asks for the title, which then drops the data stores. The old scene still reads them.
struct LeaveAccount {};

/// Sets up the run, loads what every scene needs, and changes scenes. The first scene to wake initialises it.
class GameManager final : public Singleton<GameManager> {
public:
    /// The chapter of the latest battle, and how that ended.
    struct LatestChapter {
        int ChapterId = 0;
        bool IsClear = false;
    };

    /// The event quest that the player started last, and its level.
    struct EventChoice {
        int EventQuestId = 0;
        int Level = 0;
    };

    GameManager();
    ~GameManager() override;

    // Start-up

    void Initialize();
    /// Loads the shipped tables, texts and sounds, once. After a failure the next call tries again.
    Task<> LoadAsync();
    /// Sends when that load has ended; at once to whoever subscribes later.
    static Stream<bool> IsLoaded();
    static bool IsLoadedValue();
    /// Loads the downloaded tables and their texts. 0, or `AppResultCode::MasterDataNotFound`.
    static Task<int> SetupMasterData(std::string masterCryptoKey);

    static inline bool IsInitialized = false;
    static inline bool IsLoadedMaster = false;

    // Scenes

    /// Switches the back key off and fades out. The next scene, which may be the same one anew, fades in and switches
    /// the key on again. Does nothing while a change is under way.
    static void ChangeScene(SceneName nextSceneName, std::any arguments = {});
    static void ChangeScene(MasterConst::SceneNumber sceneNumber, std::any arguments = {});
    /// From the call of `ChangeScene`, as by the reaction to a server error, until the old scene is gone.
    static bool IsChangingScene();
    static SceneName GetCurrentSceneName() { return Instance()->_currentSceneName; }
    static SceneName GetPreviousSceneName() { return Instance()->_previousSceneName; }
    static bool IsLoadedScene(std::string_view sceneName);

    /// What the last scene change was given, if that is a `T`.
    template <class T>
    static std::optional<T> GetArguments() {
        const T* arguments = std::any_cast<T>(&Instance()->_arguments);
        return arguments ? std::optional<T>(*arguments) : std::nullopt;
    }

    // Pictures. Include "app/assets/icon_loader.h" or "app/assets/background_sprite_loader.h".

    static Quor::IconLoader& IconLoader();
    static BackgroundSpriteLoader& BgLoader();
    static void ImageLoaderCacheClear();

    // Notices after a grant

    /// Announces the equipment slots that the player's level has opened since the last call.
    static Task<> ShowUnlockEquipDialog();
    static void SetCacheLevel(int level) { Instance()->_cacheLevel = level; }
    static Task<> CheckItemStackLimitOverDialog();

    // What screens hand to one another

    /// Also switches the back key off while taps are blocked.
    static void SetTapBlock(bool isBlock);
    static void SetDisplayDeleteAccountDialog(bool isDue) { IsDisplayDeleteAccountDialog = isDue; }
    static void SetChapterIdClearedInLatest(int chapterId, bool isClear);
    static void SetEventContent(EventChoice choice) { Instance()->EventContent = choice; }
    static void ResetTimeScale();
    static void StopTimeScale();

    static inline bool IsTapBlock = false;
    static inline bool IsDisplayDeleteAccountDialog = false;
    bool IsFinishLoadDislayComic = false;
    LatestChapter ChapterIdClearedInLatest;
    EventChoice EventContent;

private:
    void CreateManagers();
    Task<> LoadCommon();
    Task<> ChangeSceneAsync(SceneName nextSceneName, std::any arguments);

    Owned<TaskQueue> _loaderTaskQueue;
    Owned<ImageLoader> _imageLoader;
    std::unique_ptr<Quor::IconLoader> _iconLoader;
    std::unique_ptr<BackgroundSpriteLoader> _bgLoader;

    Task<> _commonLoad;
    OnceSubject<bool> _loadedSubject;
    SceneName _currentSceneName = SceneName::Title;
    SceneName _previousSceneName = SceneName::Title;
    Ref<Component> _leavingScene;
    std::any _arguments;
    int _cacheLevel = 0;
};

} // namespace Quor
