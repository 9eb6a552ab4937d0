/*
 * Holds what the tabs have in common: showing their content, sizing, scrolling and rebuilding when
 * stale. A tab marked by ShouldUpdateUI is rebuilt when its content is switched on or when
 * CheckUpdateUI is called.
 */
#include "outgame/shell/home_ui_presenter_base.h"

#include "app/dialogs/quor_dialog_view.h"
#include "app/scenes/load_scene.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/layout/rect_transform.h"

namespace Quor {

HomeUIPresenterBase::HomeUIPresenterBase() = default;

void HomeUIPresenterBase::CheckUpdateUI() {
    if (ShouldUpdateUI) {
        UpdateUI();
        ShouldUpdateUI = false;
    }
}

void HomeUIPresenterBase::SetContentActive(bool isActive) {
    // Asking for the present state does nothing, so a stale tab that is already showing is not
    // rebuilt here.
    if (_contentObject->IsActiveSelf() == isActive) {
        return;
    }
    _contentObject->SetActive(isActive);
    if (isActive) {
        CheckUpdateUI();
    }
}

void HomeUIPresenterBase::SetSize(Ref<RectTransform> baseRT) {
    _rt->SetSize(baseRT->Size());
}

void HomeUIPresenterBase::AddScenes() {
    if (_loadScene) {
        _loadScene->AddScenes();
    }
}

void HomeUIPresenterBase::ScrollToTop() {
    // Inactive objects are included so that a tab whose content is switched off can be reset too.
    if (const auto list = _contentObject->GetComponentInChildren<ScrollView>(Inactive::Include)) {
        QuorDialogView::ResetScroll(list);
    }
}

} // namespace Quor
