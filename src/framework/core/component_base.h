#pragma once

#include "engine/scene/component.h"

#include <functional>

namespace Quor::Kestrel {

/// The base of presenters, views, models and scene roots. An override of a hook calls the hook of its base class.
class ComponentBase : public Component {
public:
    /// These let an application watch the hooks of all framework components.
    using Callback = std::function<void(ComponentBase&)>;
    static inline Callback CommonAwakeEvent;
    static inline Callback CommonStartEvent;
    static inline Callback CommonUpdateEvent;
    static inline Callback CommonOnDestroyEvent;

protected:
    void OnCreate() override { Raise(CommonAwakeEvent); }
    void Start() override { Raise(CommonStartEvent); }
    void Update() override { Raise(CommonUpdateEvent); }
    void OnDestroy() override { Raise(CommonOnDestroyEvent); }

private:
    void Raise(const Callback& callback) {
        if (callback) {
            callback(*this);
        }
    }
};

} // namespace Quor::Kestrel
