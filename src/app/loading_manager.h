#pragma once

#include "base/disposable.h"

namespace Quor {

/// Keeps an indicator on screen for as long as the result is held.
class LoadingManager {
public:
    /// Also blocks touches.
    static Disposable CreateConnectingTypeView();
    /// Also blocks the return buttons.
    static Disposable CreateLoadingTypeView();
};

} // namespace Quor
