#pragma once

#include "framework/core/component_base.h"

namespace Quor::Kestrel {

/// Holds a screen's state and rules. Its presenter initialises it.
class ModelBase : public ComponentBase {
public:
    bool IsInitialized = false;

    virtual void Initialize() {}
};

} // namespace Quor::Kestrel
