#pragma once

#include "engine/reactive/stream.h"
#include "engine/ui/controls/selectable.h"

namespace Quor {

/// Reports clicks.
class Button : public Selectable, public IPointerClickHandler {
public:
    Stream<> OnClick() const { return _clicked; }
    /// Raises the click from code, whatever the button's switches say.
    virtual void Click() { _clicked.Send(); }
    /// Ends every subscription to the click made so far. The stream can be subscribed to again.
    void RemoveAllListeners() { _clicked.ClearSubscribers(); }

    void OnPointerClick(PointerEvent& event) override;

private:
    Subject<> _clicked;
};

} // namespace Quor
