#pragma once

#include "app/scenes/quor_scene_base.h"

namespace Quor {

class BattleManager;
class Pause;

/// The way into every battle, and the way out.
class BattleScene final : public QuorSceneBase {
public:
    /// Keeps the battle to be resumed only when the game goes back to the title.
    Task<> Exit(SceneName nextSceneName) override;

    /// The sub-scene that plays story scenes.
    Task<> AddAdvDialog();
    Task<> UnloadAdvDialog();

private:
    Routine OnStart() override;
    void OnApplicationPause(bool isPaused) override;
    Task<> InitialGraphicSelect();
    void AndroidBackKeyAction();

    Ref<BattleManager> _manager;
    Ref<Pause> _pause;
    /// Hides the battle, which is not set up yet, behind the graphics dialog.
    Ref<Node> _backdrop;
    FIELDS(_manager, _pause, _backdrop)
};

} // namespace Quor
