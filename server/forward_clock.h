#pragma once

#include "server/rules/tables/calendar.h"

namespace Quor::LocalServer {

/// The server's time, which never runs backwards, so that no stock shrinks and no day or round comes twice.
///
/// When the machine's clock is set back, time goes on from where it was. It rejoins the clock as that catches up.
struct ForwardClock {
    /// The time, given what the machine's clock reads.
    UnixTime Advance(UnixTime reading);

    UnixTime LastReading = 0;
    UnixTime LastTime = 0;
};

} // namespace Quor::LocalServer
