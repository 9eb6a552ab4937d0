#pragma once

#include "app/scenes/scene_name.h"
#include "framework/core/scene_base.h"

namespace Quor {

/// The root of a main scene. It sees to the game manager and the common load before the scene's own start.
class QuorSceneBase : public Kestrel::SceneBase {
public:
    /// Runs under the fade, before the next scene is loaded.
    virtual Task<> Exit(SceneName nextSceneName) { return {}; }

protected:
    void OnCreate() override;
    void Start() override;

    virtual void OnAwake() {}
    /// After the sub-scenes and the common load. It fades the screen in and sets up the back key.
    virtual Routine OnStart() { co_return; }

private:
    Routine StartWhenLoaded();
};

} // namespace Quor
