#pragma once

#include "engine/scene/object.h"

namespace Quor {

/// Ends a subscription early. Dropping the handle does not.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::weak_ptr<Tether> tether) : _tether(std::move(tether)) {}

    /// Harmless when it has ended.
    void Dispose() const {
        if (const auto tether = _tether.lock()) {
            tether->Cut();
        }
    }

    static int LiveCount();

private:
    std::weak_ptr<Tether> _tether;
};

/// Subscriptions that end together, such as those of one opening of a pooled view.
class SubscriptionGroup {
public:
    void Add(Subscription subscription) { _subscriptions.push_back(std::move(subscription)); }
    void operator+=(Subscription subscription) { Add(std::move(subscription)); }

    /// Ends them all. The group can be filled again.
    void Clear();

private:
    std::vector<Subscription> _subscriptions;
};

} // namespace Quor
