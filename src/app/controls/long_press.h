#pragma once

#include "engine/reactive/stream.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer.h"

#include <optional>

namespace Quor {

/// Notices a finger that rests on a button. The release that ends a long press is no click.
class LongPress final : public Component,
                        public IPointerDownHandler,
                        public IPointerUpHandler,
                        public IPointerExitHandler {
public:
    /// Sends once for each press that lasts so long without leaving the button or dragging a list. A button has one
    /// such time, the last that was given.
    static Stream<> Of(Ref<Component> button, int milliseconds);

private:
    void Update() override;
    void OnDisable() override { _dueAt.reset(); }
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override { _dueAt.reset(); }

    double _seconds = 0;
    /// On the unscaled clock.
    std::optional<double> _dueAt;
    bool _wasLong = false;
    Subject<> _onLongPress;
};

} // namespace Quor
