#pragma once

#include "base/date_time.h"

#include <string_view>

namespace Quor::Json {

/// Reads what `DateTime::ToIso8601` writes, or a bare year, month or day, and is stricter than `DateTime::Parse` about
/// separators. The result is in local time, so that `DateTime` can compare it. Throws `ParseError`.
DateTime ParseWireTime(std::string_view text);

/// What this thread expects between the day and the hour.
extern thread_local char TimeSeparator;

} // namespace Quor::Json
