#pragma once

#include "framework/core/component_base.h"

namespace Quor::Kestrel {

/// A handler on the event bus that its scene waits for.
class IInitializeNotification {
public:
    bool IsInitialized = false;

    /// Once per scene, in the first frame in which all handlers are initialised.
    virtual void OnInitializedScene() {}

protected:
    ~IInitializeNotification() = default;
};

/// Joins a screen's model to its view. It is on the event bus from its creation to its destruction.
class PresenterBase : public ComponentBase, public IInitializeNotification {
public:
    /// Runs in the first frame, and sets `IsInitialized` then or later.
    virtual void Initialize() = 0;

protected:
    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;

private:
    bool _started = false;
};

} // namespace Quor::Kestrel
