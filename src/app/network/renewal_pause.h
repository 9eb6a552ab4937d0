#pragma once

#include "engine/loop/time.h"

namespace Quor {

/// Keeps apart the refreshes that a passed time sets off, since a server may name times that have always passed.
class RenewalPause {
public:
    /// Whether one may begin now. If so, the next has to wait.
    bool TryBegin() {
        constexpr double Seconds = 50; // It is over at the next step of a countdown by minutes.
        if (Time::Realtime() < _end) {
            return false;
        }
        _end = Time::Realtime() + Seconds;
        return true;
    }

private:
    double _end = 0;
};

} // namespace Quor
