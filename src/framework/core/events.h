#pragma once

#include "engine/scene/component.h"

#include <functional>

namespace Quor::Kestrel {

/// The event bus: the live presenters and views, in the order they joined, reachable by class or interface.
class Events {
public:
    /// A handler that is added twice is called twice.
    static void AddHandler(Component& handler);
    static bool RemoveHandler(const Component& handler);

    /// Calls `action(T&)` for every handler that is a `T`, including those that join meanwhile.
    template <class T, class Action>
    static void Execute(Action action) {
        ForEachHandler([&](Component& handler) {
            if (T* match = dynamic_cast<T*>(&handler)) {
                std::invoke(action, *match);
            }
        });
    }

    /// The first handler that is a `T`. It stays the answer for as long as it lives.
    template <class T>
    static Ref<T> GetReference() {
        static Ref<T> cache;
        if (!cache) {
            cache = Cast<T>(FindHandler(IsA<T>));
        }
        return cache;
    }

    /// Fills the places of destroyed handlers with handlers from the end, and returns how many there were.
    static int RemoveDisableHandlers();

private:
    static void ForEachHandler(const std::function<void(Component&)>& visit);
    static Component* FindHandler(TypeTest test);
};

} // namespace Quor::Kestrel
