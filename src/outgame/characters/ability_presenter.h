#pragma once

#include "outgame/shell/home_ui_presenter_base.h"

namespace Quor {

/// The ability tab.
// TODO(outgame/characters): the abilities and their reinforcement.
class AbilityPresenter final : public HomeUIPresenterBase {
public:
    void Initialize() override { IsInitialized = true; }
    void UpdateUI() override {}
};

} // namespace Quor
