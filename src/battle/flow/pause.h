#pragma once

#include "framework/core/component_base.h"

namespace Quor {

/// Opens the pause dialog: for the pause button, the back key, and when the game goes to the background.
class Pause final : public Kestrel::ComponentBase {
public:
    bool IsAllowed() const;

    /// Does nothing unless pausing is allowed. Finishes when the dialog has closed.
    Task<> ChangePause();

private:
    void OnApplicationPause(bool isPaused) override;

    bool _isClose = true;
};

} // namespace Quor
