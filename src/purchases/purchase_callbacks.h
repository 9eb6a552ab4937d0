#pragma once

#include "platform/services/store.h"

#include <functional>

namespace Quor {

/// A callback and its owner. Calling one that is absent, or whose owner is gone, does nothing.
template <class... Arguments>
class Delegate {
public:
    Delegate() = default;
    Delegate(Owner owner, std::function<void(Arguments...)> function) : _owner(owner), _function(std::move(function)) {}

    explicit operator bool() const { return _owner && _function; }

    void operator()(Arguments... arguments) const {
        if (*this) {
            _function(arguments...);
        }
    }

private:
    Owner _owner = nullptr;
    std::function<void(Arguments...)> _function;
};

/// The server has granted the product.
using OnCallbackSuccessEvent = Delegate<const StoreProduct&>;
using OnCallbackFailureEvent = Delegate<const StoreProduct&, PurchaseFailureReason>;
using OnCallbackRestoreEvent = Delegate<const std::vector<StoreProduct>&>;

} // namespace Quor
