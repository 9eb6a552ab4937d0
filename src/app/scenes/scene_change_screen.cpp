/*
 * Checks for a touch in every `LateUpdate` and, when there is one, loads the scene named in the
 * presenter's field in place of the present ones.
 */
#include "app/scenes/scene_change_screen.h"

#include "engine/scene/scenes.h"

namespace Quor {

REGISTER_COMPONENT(SceneChangeScreenView);
REGISTER_COMPONENT(SceneChangeScreenPresenter);

void SceneChangeScreenView::ChangeScene(std::string nextScene) {
    Scenes::Load(std::move(nextScene));
}

void SceneChangeScreenPresenter::LateUpdate() {
    if (GetComponent<SceneChangeScreenView>()->IsTouch()) {
        SceneChangeScreenView::ChangeScene(_nextScene);
    }
}

} // namespace Quor
