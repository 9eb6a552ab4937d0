#pragma once

#include "app/scenes/quor_scene_base.h"

namespace Quor {

class BaseHomePresenter;

/// The out-game: fetches the start data, waits for the home tab, and reveals the screen.
class HomeScene final : public QuorSceneBase {
public:
    static constexpr const char* LoadSoundTag = "Home";

    Task<> AndroidBackKeyAction();

private:
    Routine OnStart() override;
    void OnApplicationPause(bool isPaused) override;

    Routine WaitForHomeTab();
    void Reveal();
    /// Tells the outcome of the tutorial's battle first, if the player has not heard it.
    Task<> OpenTutorial();

    Ref<BaseHomePresenter> _presenter;
};

} // namespace Quor
