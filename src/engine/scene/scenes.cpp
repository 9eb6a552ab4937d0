/*
 * Loads, tracks and destroys scenes, each the root node of a tree copied from a template or made
 * empty. Load only queues a request, and FinishLoads later completes those allowed to activate,
 * reporting the result or the error through Arrival. Tracking is by weak handle, so Loaded drops
 * destroyed scenes whenever it is asked. The persistent scene is kept apart from that list and
 * survives a single-mode load.
 */
#include "engine/scene/scenes.h"

#include "engine/assets/templates.h"
#include "engine/async/wait.h"
#include "engine/scene/scene_graph.h"

#include <algorithm>
#include <cctype>

namespace Quor::Scenes {
namespace {

struct State {
    std::vector<Ref<Node>> Loaded;
    std::vector<Shared<SceneLoad>> Loads;
    Ref<Node> Active;
    Ref<Node> Persistent;
    Subject<std::string> OnUnloaded;
} state;

std::string TemplatePath(const std::string& name) {
    if (name.find('/') != std::string::npos) {
        return name;
    }
    std::string path = "scenes/";
    // An underscore goes only between a lower-case letter and a capital: "MainMenu" gives
    // scenes/main_menu, but "Level2Boss" gives scenes/level2boss.
    for (char previous = 0; const char letter : name) {
        if (std::isupper(letter) && std::islower(previous)) {
            path += '_';
        }
        path += static_cast<char>(std::tolower(letter));
        previous = letter;
    }
    return path;
}

Ref<Node> NewEmptyScene(std::string name) {
    Node& scene = SceneGraph::NewNode(std::move(name), nullptr);
    SceneGraph::Awaken(scene, nullptr);
    return &scene;
}

void DestroyAllNow() {
    // Names are copied first, since the handles are dead by the time the notices are sent.
    std::vector<std::string> names;
    for (const Ref<Node>& scene : Loaded()) {
        names.push_back(scene->Name);
        scene->Destroy();
    }
    Lifetimes::Collect();
    for (const std::string& name : names) {
        state.OnUnloaded.Send(name);
    }
    // Whatever was made meanwhile got a scene of its own.
    for (const Ref<Node>& leftover : Loaded()) {
        leftover->Destroy();
    }
    // Lets LoadNow make the new scene the active one.
    state.Active = nullptr;
}

void Finish(SceneLoad& load) {
    Ref<Node> scene;
    try {
        Templates::Load(TemplatePath(load.Name)); // A broken scene must not cost the old ones.
        if (load.Mode == LoadMode::Single) {
            DestroyAllNow();
        }
        scene = LoadNow(load.Name);
    } catch (const std::exception&) {
        load.Arrival.SetError(std::current_exception());
        return;
    }
    load.Progress = 1;
    load.Arrival.SetResult(scene);
}

} // namespace

Shared<SceneLoad> Load(std::string name, LoadMode mode) {
    return state.Loads.emplace_back(Share(SceneLoad{.Name = std::move(name), .Mode = mode}));
}

Ref<Node> LoadNow(const std::string& name) {
    Node& scene = SceneGraph::CopyTree(*Templates::Load(TemplatePath(name)));
    scene.Name = name;
    // Listed and, if none is active, made active before Awaken, so create hooks already find the
    // scene.
    state.Loaded.emplace_back(&scene);
    if (!state.Active) {
        state.Active = &scene;
    }
    SceneGraph::Awaken(scene, nullptr);
    return &scene;
}

Task<> Unload(Ref<Node> scene) {
    if (!scene || scene->IsDestroyPending()) {
        co_return;
    }
    const std::string name = scene->Name;
    scene->Destroy();
    // The handle turns false only at Collect, so the notice follows the destroy hooks.
    co_await WaitUntil([&] { return !scene; });
    state.OnUnloaded.Send(name);
}

// Returns a copy, which callers can walk while scenes are destroyed or loaded.
std::vector<Ref<Node>> Loaded() {
    std::erase_if(state.Loaded, [](const Ref<Node>& scene) { return !scene || scene->IsDestroyPending(); });
    return state.Loaded;
}

Ref<Node> Find(std::string_view name) {
    const auto scenes = Loaded();
    const auto found = std::ranges::find_if(scenes, [&](const Ref<Node>& scene) { return scene->Name == name; });
    return found == scenes.end() ? nullptr : *found;
}

Ref<Node> Active() {
    if (!state.Active || state.Active->IsDestroyPending()) {
        if (Loaded().empty()) {
            state.Loaded.push_back(NewEmptyScene("Untitled"));
        }
        // Loaded has just pruned the list, so the last entry is a live scene.
        state.Active = state.Loaded.back();
    }
    return state.Active;
}

void SetActive(Ref<Node> scene) {
    state.Active = scene->Scene();
}

Ref<Node> Persistent() {
    if (!state.Persistent) {
        state.Persistent = NewEmptyScene("Persistent");
    }
    return state.Persistent;
}

Stream<std::string> OnUnloaded() {
    return state.OnUnloaded;
}

void FinishLoads() {
    // A copy, because finishing a load runs hooks that may queue more; those wait for the next
    // call.
    for (const Shared<SceneLoad>& load : std::vector(state.Loads)) {
        load->Progress = SceneLoad::HeldProgress;
        if (load->AllowActivation) {
            std::erase(state.Loads, load);
            Finish(*load);
        }
    }
}

// Only marks the scenes: they go at the next Collect, and no unload notice is sent for them here.
void Reset() {
    state.Loads.clear();
    for (const Ref<Node>& scene : Loaded()) {
        scene->Destroy();
    }
    if (state.Persistent) {
        state.Persistent->Destroy();
    }
}

} // namespace Quor::Scenes
