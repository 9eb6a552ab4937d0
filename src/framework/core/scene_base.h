#pragma once

#include "engine/reactive/stream.h"
#include "framework/core/component_base.h"
#include "framework/core/events.h"

namespace Quor::Kestrel {

enum class ChangeSceneOption { Unload, Reuse };

/// The root of a scene, and the changes from one main scene to the next.
///
/// The old main scene stays until the new one has started, so that there is no frame without a scene. The new one
/// then unloads what it does not need and loads its sub-scenes, which ends the change.
class SceneBase : public ComponentBase {
public:
    /// The main scene (during a change, the incoming one) and its predecessor.
    static inline std::string CurrentSceneName;
    static inline std::string PrevSceneName;

    static Stream<> OnLoadScene();
    static Stream<> OnUnloadScene();
    /// After a new main scene has unloaded the others, before unused assets are released.
    static Stream<> OnUnloadUnusedScene();

    static Ref<SceneBase> ActiveScene();
    static Ref<SceneBase> GetSceneBaseByName(std::string_view sceneName);

    /// Whether no change is in progress and every presenter is initialised.
    static bool IsInitialized();

    /// Until the new main scene has its sub-scenes.
    static bool IsChanging();
    /// Dropped while another change is in progress. `Reuse` does not unload the sub-scenes beforehand.
    static void ChangeScene(std::string toScene, ChangeSceneOption option);
    virtual void ChangeScene(std::string toScene);

    /// The event bus, for code that thinks in scenes.
    template <class T, class Action>
    static void ExecuteEvents(Action action) {
        Events::Execute<T>(std::move(action));
    }
    template <class T>
    static Ref<T> GetReference() {
        return Events::GetReference<T>();
    }
    /// These do nothing: presenters and views join and leave the bus by themselves.
    static void AddEventHandler(const Component&) {}
    static void RemoveEventHandler(const Component&) {}

    /// Adds those of the scenes that are not loaded, all in one frame, and waits until their roots have preloaded.
    Task<> AddScenes(std::vector<std::string> sceneNames);

    /// The sub-scenes that are added when this scene starts.
    std::vector<std::string> PreloadScenes;

    /// Set and sent when the sub-scenes are in.
    bool IsLoaded = false;
    Subject<> OnPreload;

protected:
    void Start() override;
    void OnDestroy() override;

private:
    static Task<> RunChange(std::string toScene, ChangeSceneOption option);
    static Task<> LoadScene(std::string toScene);
    static Task<> UnloadOtherScenes(std::vector<std::string> keptNames);

    Task<> StartScene();
    Task<> UnloadUnusedScenes();
    void FinishPreloading();
    void NotifyWhenInitialized();
    bool IsMainScene() const { return _sceneName == CurrentSceneName; }

    /// Keeps the scene loaded across changes of the main scene.
    bool _dontDestroy = false;
    std::string _sceneName;
    bool _isAwaitingPresenters = false;
    FIELDS(PreloadScenes, _dontDestroy)
};

} // namespace Quor::Kestrel
