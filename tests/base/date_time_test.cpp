/*
 * Checks reading, writing and calculating with dates, mostly in a device zone that the fixture
 * sets through the environment. Zones are written as POSIX rules, so the tests need no zone
 * database. Two tests switch to zones with summer time and look at the hours that are skipped or
 * come twice.
 */
#include "base/date_time.h"

#include "base/format.h"

#include <cstdlib>
#include <ctime>
#include <gtest/gtest.h>

namespace Quor {
namespace {

/// Puts the device nine hours ahead of UTC.
class DateTimeTest : public testing::Test {
    void SetUp() override {
        // POSIX counts the offset westwards, so minus nine means nine hours ahead.
        setenv("TZ", "EAST-9", 1);
        tzset();
    }
    void TearDown() override {
        unsetenv("TZ");
        tzset();
        // Drops a clock that a test has put in, so that it cannot reach the next one.
        SetWallClock(nullptr);
    }
};

TEST_F(DateTimeTest, ReadsAndWritesIso8601) {
    // In the second case 23:00 at 1:30 behind UTC is 00:30 UTC on the next day, and so 09:30 here.
    // A time without a zone is written without one.
    const std::vector<std::pair<std::string, std::string>> cases{
        {"2024-02-29T23:59:58Z", "2024-02-29T23:59:58Z"},
        {"2024-02-29T23:00:00-01:30", "2024-03-01T09:30:00+09:00"},
        {"2024-01-02T03:04:05.25", "2024-01-02T03:04:05.2500000"},
        {"2024/1/2 3:04", "2024-01-02T03:04:00"},
        {"0001-01-01", "0001-01-01T00:00:00"},
    };
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(DateTime::Parse(text).ToIso8601(), expected);
    }
    for (const char* bad : {"", "2023-02-29", "2024-01-01T24:00", "2024-01-01T10:60", "2024-01-01x", "0000-01-01"}) {
        EXPECT_FALSE(DateTime::TryParse(bad)) << bad;
    }
}

TEST_F(DateTimeTest, CalculatesWithTheCalendar) {
    const DateTime time(2024, 1, 31, 0, 5);
    // February has no 31st, so the day falls back to the 29th, and hh writes the hour after
    // midnight as 12.
    EXPECT_EQ(Format("{0:yyyy/MM/dd hh:mm}", time.AddMonths(1)), "2024/02/29 12:05");
    EXPECT_EQ(time.Weekday(), DayOfWeek::Wednesday);
    // Minus 49.5 hours is minus two days, one hour and 30 minutes; Hours gives just the hour part.
    EXPECT_EQ((time - time.AddHours(49.5)).Hours(), -1);
    EXPECT_EQ(DateTime::FromUnixSeconds(253'402'300'799).ToString(), "9999/12/31 23:59:59");
    EXPECT_THROW(DateTime::FromUnixSeconds(INT64_MAX), std::out_of_range);
    // A default DateTime is the earliest there is, so nothing can be taken from it.
    EXPECT_THROW(DateTime().AddSeconds(-1), std::out_of_range);
}

TEST_F(DateTimeTest, ReadsATimeThatAClockChangeSkipsAsLater) {
    // In both zones the clock jumps from 0:00 to 1:00 on this day, so this midnight does not exist
    // and is read as 1:00.
    const DateTime midnight(2026, 9, 6, 0, 0, 0, DateTimeKind::Local);
    for (const auto& [zone, expected] : {std::pair("WEST4SUMMER,M9.1.0/0,M4.1.0/0", "2026-09-06T04:00:00Z"),
                                         std::pair("EAST-2SUMMER,M9.1.0/0,M4.1.0/0", "2026-09-05T22:00:00Z")}) {
        setenv("TZ", zone, 1);
        tzset();
        EXPECT_EQ(midnight.ToUniversalTime().ToIso8601(), expected) << zone;
        EXPECT_EQ(midnight.ToUniversalTime().ToLocalTime().Hour(), 1) << zone;
        // Adding an hour to the skipped midnight gives 1:00, which is the same instant.
        EXPECT_EQ((midnight + TimeSpan(1, 0, 0)).ToUniversalTime().ToIso8601(), expected) << zone;
    }
}

TEST_F(DateTimeTest, CountsEveryHourOfAYearOnceWhereClocksChange) {
    for (const char* zone : {"EAST-1SUMMER,M3.5.0,M10.5.0/3", "WEST5SUMMER,M3.2.0,M11.1.0"}) {
        setenv("TZ", zone, 1);
        tzset();
        const DateTime newYear(2026, 1, 1, 0, 0, 0, DateTimeKind::Utc);
        const DateTime start = newYear.ToLocalTime();
        for (int hour = 0; hour < 365 * 24; ++hour) {
            const DateTime instant = newYear.AddHours(hour);
            const DateTime local = instant.ToLocalTime();
            // The offset in the text is what tells the two passes through a repeated hour apart.
            ASSERT_EQ(DateTime::Parse(local.ToIso8601()).ToUniversalTime(), instant) << local.ToIso8601();
            // Adding hours to a local time goes by time elapsed, not by the face of the clock.
            ASSERT_EQ(start.AddHours(hour), local) << local.ToIso8601();
            ASSERT_EQ((local - start).TotalHours(), hour) << local.ToIso8601();
        }
    }
}

TEST_F(DateTimeTest, FollowsAReplacedClock) {
    SetWallClock([] { return DateTime::FromUnixSeconds(60); });
    EXPECT_EQ(DateTime::Now().ToString("HH:mm"), "09:01");
    EXPECT_EQ(DateTime::Now().ToUnixSeconds(), 60);
}

} // namespace
} // namespace Quor
