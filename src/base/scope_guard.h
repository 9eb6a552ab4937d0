#pragma once

#include <utility>

namespace Quor {

/// Runs an action on every way out of a scope, a cancelled task included. The action must not throw.
template <class Action>
class [[nodiscard]] ScopeGuard {
public:
    explicit ScopeGuard(Action action) : _action(std::move(action)) {}
    ScopeGuard(const ScopeGuard&) = delete;
    ScopeGuard& operator=(const ScopeGuard&) = delete;
    ~ScopeGuard() {
        if (_armed) {
            _action();
        }
    }

    void Dismiss() { _armed = false; }

private:
    Action _action;
    bool _armed = true;
};

} // namespace Quor
