#pragma once

namespace Quor {

/// Hands the back key to whoever is on top.
class AndroidBackKeyManager {
public:
    // TODO(app): the stack of back-key actions.
    static void InvokeBackKey() {}
};

} // namespace Quor
