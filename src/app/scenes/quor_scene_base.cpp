/*
 * Starts a main scene in a fixed order: game manager, `OnAwake`, sub-scenes, common load, then
 * `OnStart`.
 */
#include "app/scenes/quor_scene_base.h"

#include "app/android_back_key_manager.h"
#include "app/game_manager.h"

namespace Quor {

REGISTER_COMPONENT(QuorSceneBase);

void QuorSceneBase::OnCreate() {
    SceneBase::OnCreate();
    if (!GameManager::IsInitialized) {
        GameManager::Instance()->Initialize();
    }
    OnAwake();
}

void QuorSceneBase::Start() {
    SceneBase::Start();
    StartRoutine(StartWhenLoaded());
}

Routine QuorSceneBase::StartWhenLoaded() {
    co_await WaitUntil([this] { return IsLoaded; });
    co_await GameManager::Instance()->LoadAsync();
    // Has to precede `OnStart`, which sets up this scene's own back key action; afterwards it
    // would remove that one.
    AndroidBackKeyManager::DisposeSceneAction();
    co_await OnStart();
}

} // namespace Quor
