#pragma once

#include "protocol/schema/table_files.h"
#include "server/rules/tables/calendar.h"

/// Terms that come round every month. In the packed tables their ends are negative numbers that stand for days of the
/// month (tools/packer/master/terms.py writes them). Rules and clients see only the times of one month. A negative
/// `Number` goes up with the months: -1 stands for 1 in January 2026.
namespace Quor::LocalServer::Terms {

constexpr std::int64_t Day(int number) {
    return -number;
}

constexpr std::int64_t LastDay(int daysEarlier = 0) {
    return -100 - daysEarlier;
}

constexpr bool IsMonthly(std::int64_t packedTime) {
    return packedTime < 0;
}

/// The files that have monthly terms, with these put in the month of `now`.
MasterData::TableFiles Place(const MasterData::TableFiles& packed, UnixTime now);

/// All tables as they are in the month of `now`.
MasterData::TableSet Load(const MasterData::TableFiles& packed, UnixTime now);

} // namespace Quor::LocalServer::Terms
