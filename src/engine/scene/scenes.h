#pragma once

#include "base/shared.h"
#include "engine/async/promise.h"
#include "engine/reactive/stream.h"
#include "engine/scene/node.h"

namespace Quor {

enum class LoadMode { Single, Additive };

/// A scene on its way in. It arrives at the start of a frame.
struct SceneLoad {
    static constexpr float HeldProgress = 0.9f;

    std::string Name;
    LoadMode Mode = LoadMode::Single;
    /// While false, the load is held at `HeldProgress`.
    bool AllowActivation = true;
    float Progress = 0;
    Promise<Ref<Node>> Arrival;

    bool IsDone() const { return Arrival.IsDone(); }
    Task<Ref<Node>> Done() const { return Arrival.GetTask(); }
};

/// The loaded scenes. A scene is the root node of its template: "CommonDialog" is `scenes/common_dialog.xml`, and a
/// name with a slash is a content path.
namespace Scenes {

/// A single load destroys all other scenes first and becomes the active scene.
Shared<SceneLoad> Load(std::string name, LoadMode mode = LoadMode::Single);

/// Adds the scene inside the call. For start-up and tests.
Ref<Node> LoadNow(const std::string& name);

/// Finishes once the scene is gone.
Task<> Unload(Ref<Node> scene);

/// Oldest first, without the persistent scene.
std::vector<Ref<Node>> Loaded();
Ref<Node> Find(std::string_view name);

/// Where nodes without a parent go. When it is unloaded the newest scene takes over.
Ref<Node> Active();
void SetActive(Ref<Node> scene);

/// Never unloaded, and so also the owner for callbacks that last the whole run.
Ref<Node> Persistent();

Stream<std::string> OnUnloaded();

void FinishLoads();
void Reset();

} // namespace Scenes
} // namespace Quor
