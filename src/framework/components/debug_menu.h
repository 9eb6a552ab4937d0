/*
 * Pairs a view that writes a number into a text with a presenter that pushes the frame rate into
 * it at each update.
 */
#pragma once

#include "framework/core/presenter_base.h"
#include "framework/core/view_base.h"

namespace Quor {
class Text;
}

namespace Quor::Kestrel {

/// Shows the frame rate.
class DebugMenuView final : public ViewBase<> {
public:
    void SetFrameRate(float value);
    // False as well when no root is assigned.
    bool FrameRateEnable() const { return _fpsRoot && _fpsRoot->IsActiveSelf(); }
    void SetFrameRateEnable(bool isEnabled);

private:
    OptionalRef<Node> _fpsRoot;
    OptionalRef<Text> _fpsValue;
    FIELDS(_fpsRoot, _fpsValue)
};

/// Feeds the measured frame rate to its view.
class DebugMenuPresenter final : public PresenterBase {
public:
    // There is nothing to wait for, so this never holds up the scene.
    void Initialize() override { IsInitialized = true; }

private:
    void Update() override;

    OptionalRef<DebugMenuView> _view;
    FIELDS(_view)
};

} // namespace Quor::Kestrel
