#include "server/forward_clock.h"

#include <algorithm>

namespace Quor::LocalServer {

UnixTime ForwardClock::Advance(UnixTime reading) {
    const UnixTime step = reading - LastReading;
    const UnixTime lead = LastTime - LastReading;
    // A step over much of the lead is the clock being put right, and must not count as time that has passed.
    const UnixTime passed = step > 0 && step < lead / 2 ? step : 0;
    LastReading = reading;
    return LastTime = std::max(reading, LastTime + passed);
}

} // namespace Quor::LocalServer
