#pragma once

#include "base/scope_guard.h"

namespace Quor {

/// Keeps an indicator on screen for as long as a guard lives.
class LoadingManager {
public:
    // TODO(app): count on the fade layer's connecting indicator.
    static auto CreateConnectingTypeView() {
        return ScopeGuard([] {});
    }
};

} // namespace Quor
