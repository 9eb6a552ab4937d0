#pragma once

#include "engine/engine.h"
#include "framework/core/component_base.h"

namespace Quor {

class Button;

/// Opens the pause dialog: for the pause button, the back key, and when the game goes to the background.
class Pause final : public Kestrel::ComponentBase {
public:
    Pause();

    bool IsAllowed() const;

    /// Does nothing unless pausing is allowed. Finishes when the dialog has closed.
    Task<> ChangePause();

private:
    void Start() override;
    void OnApplicationPause(bool isPaused) override;

    Ref<Button> _pauseButton;
    FIELDS(_pauseButton)

    bool _isClose = true;
};

} // namespace Quor
