#pragma once

#include "engine/scene/component.h"

#include <algorithm>

namespace Quor {

/// Clones of one original that are used again and again. The scene still owns them: returning is not destruction.
template <class T>
class ComponentPool {
public:
    ComponentPool() = default;
    ComponentPool(Ref<T> original, Ref<Node> parent) : _original(original), _parent(parent) {}

    /// An active instance, cloned only if none is idle.
    Ref<T> Rent() {
        std::erase_if(_idle, [](const Ref<T>& instance) { return !instance; });
        const Ref<T> instance = _idle.empty() ? Clone(_original, _parent) : TakeIdle();
        instance->GetNode()->SetActive(true);
        return instance;
    }

    /// Deactivates it. Returning it twice is harmless.
    void Return(Ref<T> instance) {
        if (instance && std::find(_idle.begin(), _idle.end(), instance) == _idle.end()) {
            _idle.push_back(instance);
            instance->GetNode()->SetActive(false);
        }
    }

    void Preload(int count) {
        while (IdleCount() < count) {
            Return(Clone(_original, _parent));
        }
    }

    /// Destroys the idle instances.
    void Clear() {
        for (const Ref<T>& instance : std::exchange(_idle, {})) {
            if (instance) {
                instance->GetNode()->Destroy();
            }
        }
    }

    int IdleCount() const { return static_cast<int>(_idle.size()); }

private:
    Ref<T> TakeIdle() {
        const Ref<T> instance = _idle.front();
        _idle.erase(_idle.begin());
        return instance;
    }

    Ref<T> _original;
    Ref<Node> _parent;
    std::vector<Ref<T>> _idle;
};

} // namespace Quor
