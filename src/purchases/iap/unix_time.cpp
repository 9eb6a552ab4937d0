/*
 * Turns the clock reading of a zone into Unix seconds for UnixTime.
 */
#include "purchases/iap/unix_time.h"

#include "base/enum_names.h"
#include "base/format.h"
#include "purchases/iap/utility.h"

#include <stdexcept>

namespace Quor::QuorIAP {

std::int64_t SecondsOfZoneClock(DateTime dateTime, TimeSpan utcOffset) {
    if (dateTime.Kind() != DateTimeKind::Utc) {
        throw std::invalid_argument(Format("not UTC. dateTime=[{0}] kind={1}", dateTime, EnumName(dateTime.Kind())));
    }
    // With an offset of 540 minutes, a reading of 09:00 means 00:00 UTC.
    return Utility::DateTimeToUnixTime(dateTime - utcOffset);
}

} // namespace Quor::QuorIAP
