/*
 * Declares the presenter that ties the ability model to its view: it starts both, binds them once
 * they are ready, and redraws when the level-up count changes.
 */
#pragma once

#include "framework/core/initialization_guard.h"
#include "outgame/shell/home_ui_presenter_base.h"

namespace Quor {

class AbilityModel;
class AbilityView;

/// The ability tab.
class AbilityPresenter final : public HomeUIPresenterBase {
public:
    void Initialize() override;
    void UpdateUI() override;
    void StartMoveScroll() override { CheckUpdateUI(); }

private:
    Task<> BindWhenReady();

    Ref<AbilityView> _view;
    Ref<AbilityModel> _model;
    FIELDS(_view, _model)

    InitializationGuard _initializing;
};

} // namespace Quor
