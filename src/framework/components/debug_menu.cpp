/*
 * Passes the framework's current frame rate to the view at each update of the presenter; a
 * reference left unassigned is skipped.
 */
#include "framework/components/debug_menu.h"

#include "base/format.h"
#include "engine/ui/graphics/text.h"
#include "framework/kestrel_framework.h"

namespace Quor::Kestrel {

REGISTER_COMPONENT(DebugMenuView);
REGISTER_COMPONENT(DebugMenuPresenter);

void DebugMenuView::SetFrameRate(float value) {
    if (_fpsValue) {
        _fpsValue->SetText(ToText(value, "0.00"));
    }
}

void DebugMenuView::SetFrameRateEnable(bool isEnabled) {
    if (_fpsRoot) {
        _fpsRoot->SetActive(isEnabled);
    }
}

void DebugMenuPresenter::Update() {
    // The base hook raises the update event that all framework components share.
    PresenterBase::Update();
    if (_view) {
        _view->SetFrameRate(KestrelFramework::Instance()->GetCurrentFps());
    }
}

} // namespace Quor::Kestrel
