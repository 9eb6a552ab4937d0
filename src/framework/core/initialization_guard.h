#pragma once

#include <stdexcept>

namespace Quor {

/// Lets a set-up that may take several frames begin only once.
class InitializationGuard {
public:
    void Begin() {
        if (_hasBegun) {
            throw std::logic_error("初期化済みです。");
        }
        _hasBegun = true;
    }

private:
    bool _hasBegun = false;
};

} // namespace Quor
