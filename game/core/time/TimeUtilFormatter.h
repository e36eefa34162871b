// How all screens word a length of time. `clipToZero` shows a negative one as zero.
#pragma once
#include <string>

#include "engine/data/Instant.h"

class TimeUtilFormatter {
public:
    static std::string timeElapsedFormat(Duration duration);         // Just now, 5 min ago, 2 weeks ago
    static std::string timeElapsedFormatFriends(Duration duration);  // Earlier today, Yesterday, A while ago

    static std::string timeRemainingFormat(Duration duration,
                                           bool clipToZero = true);  // 3 days; 1 day, 5 hours; 05:07:09
    static std::string timeRemainingFormatApproximation(Duration duration,
                                                        bool clipToZero = true);  // ...; 5 hours; 1 minute
    static std::string timeRemainingDaysAndHoursFormat(Duration duration, bool clipToZero = true);   // 3 days; 47:07:09
    static std::string timeRemainingFormatDaysWithHours(Duration duration, bool clipToZero = true);  // 3 days 0 hours
    static std::string timeRemainingFormatHMS(Duration duration, bool clipToZero = true);            // 26:03:09
    static std::string timeRemainingFormatMMS(Duration duration, bool clipToZero = true);            // 03:09
    static std::string timeRemainingFormatMSS(Duration duration, bool clipToZero = true);            // 3:09
    static std::string timeRemainingFormatSS(Duration duration, bool clipToZero = true);             // :09

    // For those who look every frame: false, and no text to be used, while `timeRemainingFormat` stays the same.
    static bool tryGetTimeRemainingFormat(Duration current, Duration previous, std::string& formattedText,
                                          bool clipToZero = true);
    static bool getTextWhenClippingTimeToZero(std::string& formattedTime);

    static bool isToday(Instant instant);
    static std::int64_t toUnixTime(Instant instant);  // the nearest second; halves go to the even one
    static Instant fromUnixTime(std::int64_t seconds) { return Instant::fromUnixSeconds(seconds); }
};
