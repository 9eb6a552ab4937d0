/*
 * Sets up the singleton that the run hangs on: it builds the picture loaders, starts the managers,
 * loads the master data and moves the game from scene to scene. A scene change goes from
 * ChangeScene through the fade-out into ChangeSceneAsync, and _leavingScene is the lock that keeps
 * a second change out meanwhile. The scene names and the arguments live in the instance, so the
 * next scene can read them after the old one is gone.
 */
#include "app/game_manager.h"

#include "app/android_back_key_manager.h"
#include "app/assets/background_sprite_loader.h"
#include "app/assets/image_loader.h"
#include "app/controls/quor_button.h"
#include "app/fade/fade_manager.h"
#include "app/scenes/quor_scene_base.h"
#include "base/log.h"
#include "engine/loop/loop.h"
#include "engine/scene/scenes.h"
#include "framework/tasks/task_queue.h"
#include "masterdata/master_data_manager.h"
#include "network/endpoints/app.h"
#include "protocol/wire/result_code.h"
#include "rules/text/text_manager.h"

namespace Quor {

namespace {

constexpr int LoaderTaskMax = 5;

// These flags are static and outlive the GameManager instance, so creating a new instance would
// not put them back.
void ForgetRun() {
    GameManager::IsInitialized = false;
    GameManager::IsLoadedMaster = false;
    GameManager::IsTapBlock = false;
    GameManager::IsDisplayDeleteAccountDialog = false;
}

const Loop::System Run(Loop::Phase::Late, nullptr, ForgetRun);

Ref<QuorSceneBase> FindScene(SceneName name) {
    return Kestrel::SceneBase::GetSceneBaseByName(EnumName(name)).As<QuorSceneBase>();
}

} // namespace

// The order counts: the queue goes into the image loader, and the other two loaders are built on
// that. Members are initialised in the order in which the header declares them, so the
// declarations must keep this order too.
GameManager::GameManager()
    : _loaderTaskQueue(New<TaskQueue>(LoaderTaskMax)), _imageLoader(New<ImageLoader>(_loaderTaskQueue)),
      _iconLoader(std::make_unique<Quor::IconLoader>(_imageLoader)),
      _bgLoader(std::make_unique<BackgroundSpriteLoader>(_imageLoader)) {}

// Defined here because the header only forward declares the loaders, and a unique_ptr cannot
// delete an incomplete type.
GameManager::~GameManager() = default;

void GameManager::Initialize() {
    ResetTimeScale();
    TextManager::InstallTranslator();
    QuorButton::SetMultiTapActive(false);
    Kestrel::SceneBase::OnUnloadUnusedScene().Subscribe(this, [this] { _imageLoader->ClearUnusedCaches(); });
    CreateManagers();
    // Comes last, so the flag is not true before the managers exist.
    IsInitialized = true;
}

Task<> GameManager::LoadAsync() {
    // Starts a load only when none has succeeded and none is running. Callers that arrive during a
    // load share its task. After a load that threw, the task is done but the subject has no value,
    // so the next call starts afresh.
    if (!_loadedSubject.HasValue() && _commonLoad.IsDone()) {
        _commonLoad = LoadCommon();
    }
    return _commonLoad;
}

Stream<bool> GameManager::IsLoaded() {
    return Instance()->_loadedSubject;
}

bool GameManager::IsLoadedValue() {
    return Instance()->_loadedSubject.HasValue();
}

Task<int> GameManager::SetupMasterData(std::string masterCryptoKey) {
    const Ref<Kestrel::MasterDataManager> masterData = Kestrel::MasterDataManager::Instance();
    Kestrel::MasterDataManager::Release();
    masterData->DownloadDelegate = [](std::string savePath) { return Server::App::AppGetMasterDataPost(savePath); };
    try {
        co_await masterData->LoadLocalAsync();
        co_await masterData->LoadAsync(std::move(masterCryptoKey));
        TextManager::LoadRemote();
        TextManager::LoadUiTextRemote();
    } catch (const std::exception& error) {
        // A failure in either load or in the texts ends here, so the caller gets a result code
        // instead of an exception, and IsLoadedMaster is not set.
        Log::Warning(std::string("The master data could not be set up: ") + error.what());
        co_return Server::AppResultCode::MasterDataNotFound;
    }
    IsLoadedMaster = true;
    co_return 0;
}

void GameManager::ChangeScene(SceneName nextSceneName, std::any arguments) {
    // A second request is dropped, not queued, and its arguments go with it.
    if (IsChangingScene()) {
        return;
    }
    AndroidBackKeyManager::SetIsEnableBackKey(false);
    const Ref<GameManager> manager = Instance();
    manager->_leavingScene = Kestrel::SceneBase::ActiveScene();
    if (manager->_leavingScene) {
        manager->_leavingScene->GetNode()->IsBeingLeft = true;
    }
    // The lambda holds copies of the name and the arguments, because the fade outlasts this call.
    FadeManager::Instance()->FadeOut(manager, [=] { manager->ChangeSceneAsync(nextSceneName, arguments); });
}

void GameManager::ChangeScene(MasterConst::SceneNumber sceneNumber, std::any arguments) {
    ChangeScene(SceneNumberExtensions::ToSceneName(sceneNumber), std::move(arguments));
}

bool GameManager::IsChangingScene() {
    return static_cast<bool>(Instance()->_leavingScene);
}

Task<> GameManager::ChangeSceneAsync(SceneName nextSceneName, std::any arguments) {
    co_await WaitWhile(Kestrel::SceneBase::IsChanging); // The scene to leave may still be arriving.
    // Has to come before the exchange below, which overwrites the current name. That name starts
    // as Title, so a run that began in another scene finds nothing here and falls back to the
    // active scene.
    Ref<QuorSceneBase> leaving = FindScene(_currentSceneName);
    if (!leaving) {
        leaving = Kestrel::SceneBase::ActiveScene().As<QuorSceneBase>();
    }
    _arguments = std::move(arguments);
    // On the first change, to some scene X, previous becomes Title and current X; entering X anew
    // then makes both X. While Exit runs, the getters already give the new names and arguments.
    _previousSceneName = std::exchange(_currentSceneName, nextSceneName);
    if (leaving) {
        co_await leaving->Exit(nextSceneName);
    }
    FadeManager::Instance()->ResetConnectingCount(); // The next scene need not wait for what this one asked.
    Kestrel::SceneBase::ChangeScene(std::string(EnumName(nextSceneName)), Kestrel::ChangeSceneOption::Unload);
}

bool GameManager::IsLoadedScene(std::string_view sceneName) {
    return static_cast<bool>(Scenes::Find(sceneName));
}

IconLoader& GameManager::IconLoader() {
    return *Instance()->_iconLoader;
}

BackgroundSpriteLoader& GameManager::BgLoader() {
    return *Instance()->_bgLoader;
}

void GameManager::ImageLoaderCacheClear() {
    Instance()->_imageLoader->ClearCacheDict();
}

// A plain switch without a count: the last call wins, whoever blocked before. Flows that may
// overlap can use InputGuard, which counts its holders.
void GameManager::SetTapBlock(bool isBlock) {
    IsTapBlock = isBlock;
    AndroidBackKeyManager::SetIsEnableBackKey(!isBlock);
}

void GameManager::SetChapterIdClearedInLatest(int chapterId, bool isClear) {
    Instance()->ChapterIdClearedInLatest = {chapterId, isClear};
}

void GameManager::ResetTimeScale() {
    Time::SetScale(1);
}

void GameManager::StopTimeScale() {
    Time::SetScale(0);
}

} // namespace Quor
