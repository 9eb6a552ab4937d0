/*
 * Times a press on the unscaled clock: pressing sets a due time, Update sends once when it has
 * passed, and leaving, releasing or disabling clears it.
 */
#include "app/controls/long_press.h"

#include "engine/engine.h"
#include "engine/ui/canvas.h"

namespace Quor {

REGISTER_COMPONENT(LongPress);

Stream<> LongPress::Of(Ref<Component> button, int milliseconds) {
    const Ref<LongPress> press = button->GetNode()->GetOrAddComponent<LongPress>();
    press->_seconds = milliseconds / 1000.0;
    return press->_onLongPress;
}

void LongPress::OnPointerDown(PointerEvent& event) {
    _wasLong = false;
    // Without a subscriber no time is set, so even a long hold still ends in an ordinary click.
    if (_onLongPress.HasSubscribers() && CanvasGroup::AllowsInteraction(*GetNode())) {
        _dueAt = Time::UnscaledNow() + _seconds;
    }
}

void LongPress::OnPointerUp(PointerEvent& event) {
    _dueAt.reset();
    if (std::exchange(_wasLong, false)) {
        event.ClickTarget = nullptr;
    }
}

void LongPress::Update() {
    if (_dueAt && Time::UnscaledNow() >= *_dueAt) {
        _dueAt.reset();
        _wasLong = true;
        _onLongPress.Send();
    }
}

} // namespace Quor
