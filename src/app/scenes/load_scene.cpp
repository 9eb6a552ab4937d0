/*
 * Loads sub-scenes additively and at once, and waits for them all. Callers that arrive during a
 * load await the same task.
 */
#include "app/scenes/load_scene.h"

#include "engine/scene/scenes.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(LoadScene);

Task<> LoadScene::AddScenes() {
    if (!_isLoadScene && _loading.IsDone()) {
        _loading = AddScene(PreloadScenes);
    }
    co_await _loading;
    // Reached only if the load did not throw, so a failed one can be started again.
    _isLoadScene = true;
}

Task<> LoadScene::AddScene(std::vector<std::string> scenes) {
    std::vector<Task<>> loads;
    for (auto name = scenes.begin(); name != scenes.end(); ++name) {
        // Finds an earlier equal name: in A, B, A the third is skipped.
        const bool isRepeat = std::find(scenes.begin(), name, *name) != name;
        if (!name->empty() && !isRepeat && !Scenes::Find(*name)) {
            loads.push_back(Scenes::Load(*name, LoadMode::Additive)->Done());
        }
    }
    return WhenAll(std::move(loads));
}

} // namespace Quor
