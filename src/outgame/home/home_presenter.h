#pragma once

#include "outgame/shell/home_ui_presenter_base.h"

namespace Quor {

/// The home tab.
// TODO(outgame/home): everything.
class HomePresenter final : public HomeUIPresenterBase {
public:
    void Initialize() override { IsInitialized = true; }
    void UpdateUI() override {}

    void SetModeSelectButtonLock(bool isLock) {}

    /// An event that the tab shows has ended.
    Subject<> EventSubject;
    bool IsShowedTips = true;
    bool IsSetEvent = true;
};

} // namespace Quor
