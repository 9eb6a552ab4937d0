#include "server/rules/tables/terms.h"

#include <algorithm>

namespace Quor::LocalServer::Terms {
namespace {

/// A term begins with the first second of its first day, and ends with the last second of its last.
UnixTime TimeOf(std::int64_t packedTime, bool isEnd, const DateTime& month) {
    const std::int64_t lastDay = DateTime::DaysInMonth(month.Year(), month.Month());
    const std::int64_t day = packedTime <= LastDay() ? lastDay - (LastDay() - packedTime) : -packedTime;
    const UnixTime start = ToUnix(month.AddDays(static_cast<double>(day - 1)));
    return isEnd ? EndOfDay(start) - 1 : start;
}

/// A season that comes round is numbered on from the game's first month.
int NumberOf(std::int64_t packedNumber, const DateTime& month) {
    constexpr int FirstYear = 2026;
    constexpr int MonthsInYear = 12;
    const int monthsSince = (month.Year() - FirstYear) * MonthsInYear + month.Month() - 1;
    return std::max(1, monthsSince - static_cast<int>(packedNumber));
}

} // namespace

MasterData::TableFiles Place(const MasterData::TableFiles& packed, UnixTime now) {
    const DateTime month = ToDate(StartOfMonth(now));
    return MasterData::RewriteNumbers(packed, [&](std::string_view column, std::int64_t value) -> std::int64_t {
        if (!IsMonthly(value)) {
            return value;
        }
        if (column == "Number") {
            return NumberOf(value, month);
        }
        return column.ends_with("At") ? TimeOf(value, column.ends_with("EndAt"), month) : value;
    });
}

MasterData::TableSet Load(const MasterData::TableFiles& packed, UnixTime now) {
    MasterData::TableSet tables = MasterData::LoadTables(packed);
    tables.Merge(MasterData::LoadTables(Place(packed, now)));
    return tables;
}

} // namespace Quor::LocalServer::Terms
