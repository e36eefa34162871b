/*
 * Checks durations, instants, calendar dates, time zones and their text forms, largely by reading
 * a text, converting it and comparing the text written back. Instants and durations count
 * nanoseconds and stop at their limits instead of overflowing. The device's zone and the TZ
 * variable belong to the whole process, so the tests that change them put them back at their end.
 */
#include <gtest/gtest.h>

#include "engine/base/Exception.h"
#include "engine/data/DateText.h"
#include "engine/data/TimeZone.h"

namespace {

TEST(Duration, PartsAndTotals) {
    // Together -(2 days, 1 hour, 1 minute, 1.25 seconds). Each part is cut towards zero and
    // carries the minus sign, which gives -2, -1, -1, -1 and -250.
    const Duration d = Duration::fromHours(-49) - Duration::fromMilliseconds(61250);
    EXPECT_EQ(d.days(), -2);
    EXPECT_EQ(d.hours(), -1);
    EXPECT_EQ(d.minutes(), -1);
    EXPECT_EQ(d.seconds(), -1);
    EXPECT_EQ(d.milliseconds(), -250);
    // Counts the whole span, not the hours left over after the days.
    EXPECT_EQ(d.wholeHours(), -49);
    EXPECT_DOUBLE_EQ(Duration::fromMinutes(90).totalHours(), 1.5);
    // A tick is 100 nanoseconds, so 1.5 seconds are 15,000,000 ticks.
    EXPECT_EQ(Duration::fromSeconds(1.5).ticks(), 15'000'000);
    EXPECT_EQ(Duration::fromSeconds(1e300), Duration::longest());
}

TEST(Instant, NeverStaysNever) {
    // The latest instant serves as "never": arithmetic must not move it, not even a subtraction,
    // and sums that would pass it end there.
    const Instant never = Instant::latest(), now = Instant::fromUnixSeconds(1709647629);
    EXPECT_EQ(never + Duration::fromDays(1), never);
    EXPECT_EQ(never - Duration::fromDays(1), never);
    EXPECT_EQ(now + Duration::longest(), never);
    EXPECT_EQ(never - now, Duration::longest());
    EXPECT_EQ(Instant::fromUnixMilliseconds(INT64_MAX), never);
    EXPECT_FALSE(now < now);
    EXPECT_FALSE(Instant().isSet());
}

TEST(DateText, InstantsAsTheServerWritesThem) {
    struct Case {
        const char* text;
        int64_t nanoseconds;
    };
    // One nanosecond before the epoch must still fall in 1969, so the division into days has to
    // round down. An int64_t of nanoseconds reaches about 292 years to either side of 1970; years
    // 9999 and 1 therefore stand for its two ends and are written back as such.
    const Case cases[] = {
        {"2024-03-05T14:07:09.045Z", 1709647629045000000},
        {"2024-03-05T14:07:09Z", 1709647629000000000},
        {"1969-12-31T23:59:59.999999999Z", -1},
        {"2024-02-29T00:00:00.1Z", 1709164800100000000},
        {"9999-12-31T23:59:59.999999999Z", INT64_MAX},
        {"0001-01-01T00:00:00Z", INT64_MIN},
    };
    for (const Case& c : cases) {
        const std::optional<Instant> instant = parseInstant(c.text);
        ASSERT_TRUE(instant) << c.text;
        EXPECT_EQ(instant->sinceEpoch().nanoseconds(), c.nanoseconds) << c.text;
        EXPECT_EQ(toText(*instant), c.text);
    }
    EXPECT_EQ(toText(*parseInstant("2024-03-05T14:07:09+02:00")), "2024-03-05T12:07:09Z");
    // Refused are a missing time or offset, a day or month that the calendar lacks, hour 24, a
    // point without digits, and anything after the Z.
    for (const char* wrong : {"", "2024-03-05", "2023-02-29T00:00:00Z", "2024-03-05T24:00:00Z", "2024-03-05T14:07:09",
                              "2024-03-05T14:07:09.Z", "2024-13-05T14:07:09Z", "2024-03-05T14:07:09Zzz"})
        EXPECT_FALSE(parseInstant(wrong)) << wrong;
}

TEST(DateText, DurationsPeriodsAndOffsets) {
    // Hours aren't carried into days, and a minus sign survives even when the hours are 0. The
    // last text is INT64_MAX nanoseconds, the longest duration.
    for (const char* text : {"25:07:09.5", "-0:00:00.000000001", "0:00:00", "2562047:47:16.854775807"})
        EXPECT_EQ(toText(parseDuration(text).value()), text);
    for (const char* wrong : {"1:60:00", "1:00", "", "1:00:00x"}) EXPECT_FALSE(parseDuration(wrong)) << wrong;

    for (const char* text : {"P1Y2M3W4DT5H6M7.25S", "P0D", "PT-0.5S", "P-1D"})
        EXPECT_EQ(toText(parsePeriod(text).value()), text);
    // The small s stands for milliseconds: 1 second and 500 milliseconds make 1.5 seconds.
    EXPECT_EQ(parsePeriod("PT1S500s")->toDuration(), Duration::fromSeconds(1.5));
    // A month has no fixed length, so there is no duration to give.
    EXPECT_THROW(parsePeriod("P1M")->toDuration(), Exception);
    for (const char* wrong : {"", "P", "1D", "P1H", "P1.5D", "PT1"}) EXPECT_FALSE(parsePeriod(wrong)) << wrong;

    // The clock is four and a half hours behind UTC, so 14:07 there is 18:37. The offset is kept
    // for writing back.
    const OffsetDateTime sale = parseOffsetDateTime("2024-03-05T14:07:09-04:30").value();
    EXPECT_EQ(sale.toInstant(), parseInstant("2024-03-05T18:37:09Z"));
    EXPECT_EQ(toText(sale), "2024-03-05T14:07:09-04:30");
}

TEST(LocalDate, Calendar) {
    const LocalDate leapDay = {2024, 2, 29};
    // A Thursday, which is 4 when Sunday is 0.
    EXPECT_EQ(leapDay.dayOfWeek(), 4);
    EXPECT_EQ(leapDay.dayOfYear(), 60);
    EXPECT_EQ(leapDay.plusDays(1), (LocalDate{2024, 3, 1}));
    // February 2025 has no 29th, so the day falls back to the month's last. The next case does the
    // same across a new year.
    EXPECT_EQ(leapDay.plusMonths(12), (LocalDate{2025, 2, 28}));
    EXPECT_EQ((LocalDate{2024, 1, 31}).plusMonths(-2), (LocalDate{2023, 11, 30}));
    // With the month first, January 31 becomes February 29, and two hours after 23:00 it is March
    // 1. With the hours first, February 1 at 01:00 leads to the same time.
    EXPECT_EQ(toText(LocalDateTime{{2024, 1, 31}, 23} + Period{.months = 1, .hours = 2}), "2024-03-01T01:00:00");
}

TEST(TimeZone, ClocksGoForwardAndBack) {
    const TimeZone newYork = TimeZone::find("America/New_York").value();
    struct Case {
        const char *local, *universal, *back;
    };
    // A skipped time is read with the offset from before the change: 02:30 at -5 hours is 07:30Z,
    // which the clock then shows as 03:30. A time shown twice means its first occurrence, at -4
    // hours; the second would be 06:30Z.
    const Case cases[] = {
        {"2024-01-15T12:00:00", "2024-01-15T17:00:00Z", "2024-01-15T12:00:00"},
        {"2024-07-15T12:00:00", "2024-07-15T16:00:00Z", "2024-07-15T12:00:00"},
        {"2024-03-10T02:30:00", "2024-03-10T07:30:00Z", "2024-03-10T03:30:00"},  // skipped
        {"2024-11-03T01:30:00", "2024-11-03T05:30:00Z", "2024-11-03T01:30:00"},  // shown twice
    };
    for (const Case& c : cases) {
        const Instant instant = newYork.toInstant(parseLocalDateTime(c.local).value());
        EXPECT_EQ(toText(instant), c.universal);
        EXPECT_EQ(toText(newYork.toLocal(instant)), c.back);
    }
    EXPECT_FALSE(TimeZone::find("America/Nowhere"));
}

TEST(TimeZone, TheDevicesIsFoundInEveryFormThatTheSystemTakes) {
    // getenv may return null, from which a string can't be made, so an unset TZ is remembered as
    // empty.
    const std::string before = getenv("TZ") ? getenv("TZ") : "";
    // In the last form the sign is the reverse of the usual one: CET-1 lies one hour east of UTC.
    // Its rules put July in summer time, so noon UTC is 14:00 as with the named zone.
    for (const char* const form :
         {"Europe/Berlin", ":Europe/Berlin", "/usr/share/zoneinfo/Europe/Berlin", "CET-1CEST,M3.5.0,M10.5.0/3"}) {
        setenv("TZ", form, true);
        tzset();
        // Without a zone set by hand, device() has to find it from TZ again, in each round.
        TimeZone::setDevice(std::nullopt);
        EXPECT_EQ(toText(TimeZone::device().toLocal(*parseInstant("2026-07-01T12:00:00Z"))), "2026-07-01T14:00:00")
            << form;
    }
    // Later tests in this process would otherwise run on Berlin time.
    before.empty() ? unsetenv("TZ") : setenv("TZ", before.c_str(), true);
    tzset();
    TimeZone::setDevice(std::nullopt);
}

TEST(DateText, ReadsWhatPeopleWriteInTheDevicesZone) {
    // Tokyo is nine hours ahead all year, so a date without an offset begins at 15:00Z the day
    // before.
    TimeZone::setDevice(TimeZone::find("Asia/Tokyo"));
    struct Case {
        const char *text, *universal;
    };
    // Slashes put the month first and dots the day. 12:30 AM is half past midnight. An offset or
    // GMT in the text wins over the device's zone.
    const Case cases[] = {
        {"2024-03-05", "2024-03-04T15:00:00Z"},
        {"2024-03-05 14:07", "2024-03-05T05:07:00Z"},
        {"2024-03-05T14:07:09.5+01:00", "2024-03-05T13:07:09.5Z"},
        {"3/5/2024 2:07 PM +00:00", "2024-03-05T14:07:00Z"},
        {"5.3.2024 12:30 AM Z", "2024-03-05T00:30:00Z"},
        {"Tue, 05 Mar 2024 14:07:09 GMT", "2024-03-05T14:07:09Z"},
        {" March 5, 2024 ", "2024-03-04T15:00:00Z"},
    };
    for (const Case& c : cases) {
        const std::optional<Instant> instant = parseAnyDate(c.text);
        ASSERT_TRUE(instant) << c.text;
        EXPECT_EQ(toText(*instant), c.universal) << c.text;
    }
    for (const char* wrong : {"", "soon", "2024-02-30", "13/13/2024", "2024-03-05 25:00", "2024-03-05 14:07 CET", "12"})
        EXPECT_FALSE(parseAnyDate(wrong)) << wrong;
    TimeZone::setDevice(std::nullopt);
}

TEST(DateText, Patterns) {
    const LocalDateTime time = parseLocalDateTime("2024-03-05T14:07:09.0459").value();
    // The fraction is cut, not rounded: 45.9 milliseconds are written as 045.
    EXPECT_EQ(formatTime(time, "yyyy-MM-dd'T'HH:mm:ss.fff"), "2024-03-05T14:07:09.045");
    // A T without quotes stands for itself.
    EXPECT_EQ(formatTime(time, "yyyyMMddTHHmmss"), "20240305T140709");
    EXPECT_EQ(formatTime(time, "M/d/yy h:mm"), "3/5/24 2:07");
}

}  // namespace
