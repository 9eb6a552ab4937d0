#pragma once

#include "engine/reactive/stream.h"

namespace Quor {

/// A control's changes, preceded for each subscriber by the value that `read` gives at that moment.
template <class T, class Control>
Stream<T> WithCurrentValue(const Stream<T>& changes, const Control* control, T (Control::*read)() const) {
    return Stream<T>(Detail::MakeSource([changes, control = Ref<const Control>(control), read](Detail::SinkPtr sink) {
        if (control) {
            const T value = (control.Get()->*read)();
            changes.Source()->Connect(sink);
            Detail::Deliver(*sink, &value);
        }
    }));
}

} // namespace Quor
