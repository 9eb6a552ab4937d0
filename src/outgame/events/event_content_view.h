#pragma once

#include "engine/engine.h"

namespace Quor {

/// The event tab's panel of one event.
// TODO(outgame/events): the panel.
class EventContentView final : public Component {
public:
    bool IsEventLocked() const { return true; }
};

} // namespace Quor
