/*
 * Moves the game from scene to scene and tells when the new one is ready. A change sets a shared
 * flag, loads the new scene and leaves the rest to that scene's root. On its start the root
 * registers under its scene's name, unloads what is not kept, preloads its sub-scenes and clears
 * the flag. The handlers on the event bus are notified in the first frame in which all of them are
 * initialised.
 */
#include "framework/core/scene_base.h"

#include "base/log.h"
#include "engine/async/wait.h"
#include "engine/loop/loop.h"
#include "engine/reactive/streams.h"
#include "engine/scene/scenes.h"
#include "framework/core/events.h"
#include "framework/core/presenter_base.h"

#include <algorithm>
#include <map>

namespace Quor::Kestrel {

REGISTER_COMPONENT(SceneBase);

namespace {

/// The pause between releasing the old scene's assets and loading the new one's sub-scenes.
constexpr double SettleSeconds = 0.5;

/// What the scene roots of the process share.
struct SceneState {
    bool IsSceneChange = false;
    std::map<std::string, Ref<SceneBase>, std::less<>> Roots;
    Subject<> Loaded;
    Subject<> Unloaded;
    Subject<> UnusedUnloaded;
};

SceneState& State() {
    static SceneState state;
    return state;
}

void ForgetScenes() {
    State().IsSceneChange = false;
    SceneBase::CurrentSceneName.clear();
    SceneBase::PrevSceneName.clear();
}

const Loop::System SceneChanges(Loop::Phase::Late, [] {}, ForgetScenes);

// Starts the loads but holds each back from activation. Empty names, repeats and scenes that are
// already there are left out: "A", "" and "A" give one load, or none if A is present.
std::vector<Shared<SceneLoad>> StartHeldLoads(const std::vector<std::string>& sceneNames) {
    std::vector<Shared<SceneLoad>> loads;
    for (const std::string& name : sceneNames) {
        const bool isStarted = std::ranges::any_of(loads, [&](const auto& load) { return load->Name == name; });
        if (!name.empty() && !isStarted && !Scenes::Find(name)) {
            loads.push_back(Scenes::Load(name, LoadMode::Additive));
            loads.back()->AllowActivation = false;
        }
    }
    return loads;
}

// A held load does not get done, so reaching the held progress has to count too, or the wait for
// it would not end.
bool IsHeldOrDone(const Shared<SceneLoad>& load) {
    return load->IsDone() || load->Progress >= SceneLoad::HeldProgress;
}

// True for a scene without a registered root as well. A root counts once its own sub-scenes are
// in.
bool HasNothingToPreload(const std::string& sceneName) {
    const Ref<SceneBase> root = SceneBase::GetSceneBaseByName(sceneName);
    return !root || root->IsLoaded;
}

} // namespace

Stream<> SceneBase::OnLoadScene() {
    return State().Loaded;
}

Stream<> SceneBase::OnUnloadScene() {
    return State().Unloaded;
}

Stream<> SceneBase::OnUnloadUnusedScene() {
    return State().UnusedUnloaded;
}

Ref<SceneBase> SceneBase::ActiveScene() {
    return GetSceneBaseByName(CurrentSceneName);
}

Ref<SceneBase> SceneBase::GetSceneBaseByName(std::string_view sceneName) {
    const auto found = State().Roots.find(sceneName);
    return found != State().Roots.end() ? found->second : nullptr;
}

// False throughout a change, however ready the handlers are. Without any handlers it is true.
bool SceneBase::IsInitialized() {
    if (State().IsSceneChange) {
        return false;
    }
    bool areAllInitialized = true;
    Events::Execute<IInitializeNotification>([&](const auto& handler) { areAllInitialized &= handler.IsInitialized; });
    return areAllInitialized;
}

bool SceneBase::IsChanging() {
    return State().IsSceneChange;
}

void SceneBase::ChangeScene(std::string toScene, ChangeSceneOption option) {
    // Tests and takes the flag in one step. A request that comes during a change is dropped, not
    // queued.
    if (!std::exchange(State().IsSceneChange, true)) {
        RunChange(std::move(toScene), option);
    }
}

void SceneBase::ChangeScene(std::string toScene) {
    ChangeScene(std::move(toScene), ChangeSceneOption::Unload);
}

Task<> SceneBase::RunChange(std::string toScene, ChangeSceneOption option) {
    const std::string previous = PrevSceneName;
    const std::string current = CurrentSceneName;
    if (option == ChangeSceneOption::Unload) {
        // Runs before the names move on, so the current scene is still the old one and stays until
        // the new root unloads it.
        co_await UnloadOtherScenes({});
    }
    try {
        co_await LoadScene(toScene);
    } catch (const std::exception&) {
        // No new root will end this change, and every later one would be dropped.
        PrevSceneName = previous;
        CurrentSceneName = current;
        State().IsSceneChange = false;
        throw;
    }
}

Task<> SceneBase::LoadScene(std::string toScene) {
    Log::Info("ChangeScene " + toScene);
    // The name changes before the load, because the new root spares the current scene by this name
    // when it unloads the others.
    PrevSceneName = std::exchange(CurrentSceneName, toScene);
    // A reload replaces the scene. Loaded beside itself, it would leave two scenes under one name,
    // which the lookup by name cannot tell apart.
    if (PrevSceneName == toScene) {
        co_await Scenes::Load(toScene, LoadMode::Single)->Done();
        co_return;
    }
    co_await Scenes::Load(toScene, LoadMode::Additive)->Done();
    State().Loaded.Send();
}

Task<> SceneBase::UnloadOtherScenes(std::vector<std::string> keptNames) {
    keptNames.push_back(CurrentSceneName);
    // Collected first and awaited afterwards, so that the walk over the loaded scenes is not
    // suspended halfway.
    std::vector<Task<>> unloads;
    for (const Ref<Node>& scene : Scenes::Loaded()) {
        const Ref<SceneBase> root = GetSceneBaseByName(scene->Name);
        const bool isKept = std::ranges::count(keptNames, scene->Name) > 0 || (root && root->_dontDestroy);
        if (!isKept) {
            unloads.push_back(Scenes::Unload(scene));
        }
    }
    for (const Task<>& unload : unloads) {
        co_await unload;
        State().Unloaded.Send();
    }
}

Task<> SceneBase::AddScenes(std::vector<std::string> sceneNames) {
    const std::vector<Shared<SceneLoad>> loads = StartHeldLoads(sceneNames);
    // Waits for all before it lets any through, so that no sub-scene becomes active while another
    // is still loading.
    co_await WaitUntil([&] { return std::ranges::all_of(loads, IsHeldOrDone); });
    for (const Shared<SceneLoad>& load : loads) {
        load->AllowActivation = true;
    }
    for (const Shared<SceneLoad>& load : loads) {
        // Polled, so that the scene's root has started and registered by the time this goes on.
        co_await WaitUntil([&] { return load->IsDone(); });
        co_await load->Done();
        State().Loaded.Send();
    }
    // Goes by the names and not by the loads, so it also waits for sub-scenes that were there
    // before. As each root waits for its own list in turn, the lists must not form a circle.
    co_await WaitUntil([&] { return std::ranges::all_of(sceneNames, HasNothingToPreload); });
}

void SceneBase::Start() {
    StartScene();
}

Task<> SceneBase::StartScene() {
    // Without a current scene, no change brought this root in. It takes the name and sets the flag
    // itself, so that the rest runs as after a change.
    if (CurrentSceneName.empty()) {
        State().IsSceneChange = true;
        CurrentSceneName = GetNode()->Scene()->Name;
    }
    _sceneName = GetNode()->Scene()->Name;
    State().Roots[_sceneName] = this;

    if (IsMainScene()) {
        co_await UnloadUnusedScenes();
    }
    co_await AddScenes(PreloadScenes);
    FinishPreloading();
}

Task<> SceneBase::UnloadUnusedScenes() {
    // Sub-scenes that are already loaded are kept, which spares unloading them here and loading
    // them again in the next step.
    co_await UnloadOtherScenes(PreloadScenes);
    State().UnusedUnloaded.Send();
    Resources::ReleaseUnused();
    // Unscaled, so that a stopped or slowed game clock does not stretch the pause.
    co_await DelayUnscaled(SettleSeconds, CancellationToken::WhenDestroyed(this));
}

void SceneBase::FinishPreloading() {
    IsLoaded = true;
    if (IsMainScene()) {
        // Has to come before the wait below, since `IsInitialized` stays false while the flag is
        // set.
        State().IsSceneChange = false;
        Scenes::SetActive(GetNode()->Scene());
        NotifyWhenInitialized();
    }
    OnPreload.Send();
}

void SceneBase::NotifyWhenInitialized() {
    _isAwaitingPresenters = true;
    // Ends after the first success, so a handler that joins later gets no notice for this scene.
    Streams::EveryFrame().Filter(IsInitialized).First().Subscribe(this, [this] {
        _isAwaitingPresenters = false;
        Events::Execute<IInitializeNotification>(&IInitializeNotification::OnInitializedScene);
    });
}

void SceneBase::OnDestroy() {
    ComponentBase::OnDestroy();
    // Goes by the root and not by the name, which after a reload may already belong to the new
    // root.
    std::erase_if(State().Roots, [this](const auto& entry) { return entry.second == this; });
    if (_isAwaitingPresenters && !Loop::IsQuitRequested()) {
        Log::Warning("シーンの初期化完了前にシーンが破棄されました。\n"
                     "PresenterBase継承クラスなどのIsInitializedが設定されていない可能性があります。");
    }
}

} // namespace Quor::Kestrel
