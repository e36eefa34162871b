// The clock that follows the server's.
#include "engine/async/Clock.h"
#include "game/core/time/TimeScale.h"
#include "game/core/time/TimeUtil.h"
#include "tests/game/core/CoreTest.h"

namespace {

class TimeUtilTest : public CoreTest {
protected:
    // The device's zone is shared by the whole process, so a test that sets one would otherwise
    // pass it on to those that follow.
    ~TimeUtilTest() override { TimeZone::setDevice({}); }
};

TEST(ServerTime, TheClockFollowsTheAverageOfTheServersOffsets) {
    struct Case {
        const char* name;
        std::vector<double> offsets;
        int64_t expectedMicroseconds;
    };
    std::vector<double> twenty(20, 1.0), rising;
    // The offsets 1 to 21. With the first dropped, 2 to 21 remain, whose average is 11.5 seconds.
    for (int i = 1; i <= 21; ++i) rising.push_back(i);
    std::vector<double> clockWasSet = twenty;
    // The average so far is 1, so 61.5 is 60.5 seconds away and the earlier offsets are given up.
    // Exactly 60 seconds, as with 1 and 61, still counts as the same clock and gives 31.
    clockWasSet.push_back(61.5);
    const Case cases[] = {
        {"no measurement", {}, 0},
        {"two", {2.5, 3.0}, 2'750'000},
        {"the first of 21 is forgotten", rising, 11'500'000},
        {"more than a minute off: anew", clockWasSet, 61'500'000},
        {"just a minute off", {1, 61}, 31'000'000},
        {"behind", {-0.25}, -250'000},
    };
    const Instant device = Instant::fromUnixTicks(17'000'000'000'000'000 + 1'234'567);
    for (const Case& one : cases) {
        // A new environment for every case, so that the offsets of the one before do not enter the
        // average.
        Headless headless;
        headless.setWallTime(device);
        for (const double offset : one.offsets)
            TimeUtil::setCurrentServerTimeOffsetAndLatency(Duration::fromSeconds(offset), Duration::fromSeconds(0.1));
        // A tick is a tenth of a microsecond. The clock gives whole microseconds, which turns the
        // final 7 of the device's time into a 0. The latency has no part in the result.
        EXPECT_EQ(TimeUtil::now().unixTicks() - 17'000'000'000'000'000, 1'234'560 + one.expectedMicroseconds * 10)
            << one.name;
    }
}

TEST_F(TimeUtilTest, TextsShowTheDevicesTime) {
    TimeZone::setDevice(TimeZone::find("Europe/Vienna"));
    // 13:07:09.045 in UTC. Vienna is one hour ahead in March, before summer time begins.
    const Instant instant = Instant::fromUnixMilliseconds(1709644029045);
    EXPECT_EQ(TimeUtil::instantToSimpleISO8601Format(instant), "2024-03-05T14:07:09");
    EXPECT_EQ(TimeUtil::instantToPreciseFormat(instant), "2024-03-05T14:07:09.045");
    EXPECT_EQ(TimeUtil::instantToSimpleDateTimeString(instant), "20240305T140709");
}

TEST_F(TimeUtilTest, TodayIsADateAndNotADayOfAnyYear) {
    const Instant now = TimeUtil::systemNow();
    LocalDateTime aYearAgo = TimeUtil::instantToSystemDateTime(now);
    // The day with the same number in the year before: its first of January plus the day of the
    // year, less one. A comparison by that number alone would take it for today.
    aYearAgo.date = LocalDate::fromDaysSinceEpoch(LocalDate{aYearAgo.date.year - 1, 1, 1}.daysSinceEpoch() +
                                                  aYearAgo.date.dayOfYear() - 1);
    EXPECT_TRUE(TimeUtil::isToday(now));
    EXPECT_FALSE(TimeUtil::isToday(TimeZone::device().toInstant(aYearAgo)));
}

TEST_F(TimeUtilTest, TimeScalesAreGivenBackInTurn) {
    // Set on the clock directly and not pushed, so the first push has to remember it.
    gameClock().timeScale = 0.75;
    TimeScale::push(0.5);
    TimeScale::push(0.25);
    TimeScale::pop();
    EXPECT_EQ(TimeScale::get(), 0.5);
    TimeScale::pop();
    EXPECT_EQ(TimeScale::get(), 0.75);
    // One pop more than there were pushes. It must not fail, and gives normal speed instead of the
    // 0.75 from the start.
    TimeScale::pop();
    EXPECT_EQ(TimeScale::get(), 1);
}

}  // namespace
