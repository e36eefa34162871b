/*
 * Turns durations into localized words or clock digits. Elapsed times pick one unit by their size;
 * remaining times come as words, as digits, or as words from a day or two up and digits below. The
 * small helpers build localization keys from a unit's name, so a new unit needs its texts under
 * the same pattern of keys. Negative remaining times are raised to zero by clipped() unless the
 * caller turns that off.
 */
#include "game/core/time/TimeUtilFormatter.h"

#include <cmath>

#include "engine/data/NumberText.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"

namespace {

Duration clipped(Duration duration, bool clipToZero) {
    return clipToZero ? std::max(duration, Duration::zero()) : duration;
}

std::string counted(const std::string& key, std::int64_t value) {
    return localized(key, {{"value", std::to_string(value)}});
}

// A unit of "min" and a value of 5 look up "common.time.min-ago-plural"; a value of 1 takes
// "common.time.min-ago".
std::string ago(const std::string& unit, std::int64_t value) {
    return counted("common.time." + unit + (value == 1 ? "-ago" : "-ago-plural"), value);
}

// One has a text of its own, into which no number is put; other values, 0 too, take the key with
// an "s": 5 of "hour" use "common.time.hours".
std::string amountOf(const std::string& unit, int value) {
    return value == 1 ? localized("common.time." + unit) : counted("common.time." + unit + 's', value);
}

// For a day or more.
std::string daysText(Duration duration) {
    // Hours appear just beside a single day: 29 hours give 1 day and 5 hours, 24 hours give 1 day,
    // and 53 hours give 2 days.
    const std::string days = amountOf("day", duration.days());
    return duration.days() > 1 || duration.hours() == 0 ? days : days + ", " + amountOf("hour", duration.hours());
}

}  // namespace

std::string TimeUtilFormatter::timeElapsedFormat(Duration duration) {
    // Negative durations end here too.
    if (duration.wholeMinutes() < 2) return localized("common.time.now");
    if (duration.wholeHours() < 1) return ago("min", duration.wholeMinutes());
    if (duration.days() < 1) return ago("hr", duration.wholeHours());
    // Weeks are whole ones: 13 days give 1 week, 14 days give 2.
    return duration.days() < 7 ? ago("day", duration.days()) : ago("week", duration.days() / 7);
}

std::string TimeUtilFormatter::timeElapsedFormatFriends(Duration duration) {
    const std::int64_t hours = duration.wholeHours();
    if (hours < 2) return localized("friends.less-than", {{"value", amountOf("hour", 1)}});
    if (hours < 12) return ago("hr", hours);
    if (hours < 24) return counted("friends.earlier-today", hours);
    // Goes by the time elapsed, not by the calendar: 24 to 47 whole hours.
    if (duration.days() < 2) return localized("friends.yesterday");
    if (duration.days() < 7) return ago("day", duration.days());
    return localized(duration.days() < 14 ? "friends.last-week" : "friends.a-while-ago");
}

std::string TimeUtilFormatter::timeRemainingFormat(Duration duration, bool clipToZero) {
    // The clipping matters just for the digits, since a duration of a day or more isn't negative.
    return duration.days() >= 1 ? daysText(duration) : timeRemainingFormatHMS(duration, clipToZero);
}

std::string TimeUtilFormatter::timeRemainingFormatApproximation(Duration duration, bool clipToZero) {
    const Duration left = clipped(duration, clipToZero);
    if (left.days() >= 1) return daysText(left);
    // The largest unit is cut, not rounded: 5 hours and 59 minutes are 5 hours.
    if (left.hours() >= 1) return amountOf("hour", left.hours());
    if (left.minutes() >= 1) return amountOf("minute", left.minutes());
    return counted("common.time.seconds", left.seconds());
}

std::string TimeUtilFormatter::timeRemainingDaysAndHoursFormat(Duration duration, bool clipToZero) {
    // A single day stays in digits, unlike in timeRemainingFormat: 30 hours are 30:00:00 here, but
    // 1 day, 6 hours there.
    return duration.days() >= 2 ? daysText(duration) : timeRemainingFormatHMS(duration, clipToZero);
}

std::string TimeUtilFormatter::timeRemainingFormatDaysWithHours(Duration duration, bool clipToZero) {
    const Duration left = clipped(duration, clipToZero);
    return counted("common.time.days", left.days()) + ' ' + counted("common.time.hours", left.hours());
}

std::string TimeUtilFormatter::timeRemainingFormatHMS(Duration duration, bool clipToZero) {
    const Duration left = clipped(duration, clipToZero);
    return formatText("{0:00}:{1:00}:{2:00}", left.wholeHours(), left.minutes(), left.seconds());
}

std::string TimeUtilFormatter::timeRemainingFormatMMS(Duration duration, bool clipToZero) {
    const Duration left = clipped(duration, clipToZero);
    // Hours run on into the minutes: 1 hour, 3 minutes and 9 seconds are 63:09.
    return formatText("{0:00}:{1:00}", left.wholeMinutes(), left.seconds());
}

std::string TimeUtilFormatter::timeRemainingFormatMSS(Duration duration, bool clipToZero) {
    const Duration left = clipped(duration, clipToZero);
    return formatText("{0:0}:{1:00}", left.wholeMinutes(), left.seconds());
}

std::string TimeUtilFormatter::timeRemainingFormatSS(Duration duration, bool clipToZero) {
    // Just the seconds' place, without the minutes: 75 seconds show as :15.
    return formatText(":{0:00}", clipped(duration, clipToZero).seconds());
}

bool TimeUtilFormatter::tryGetTimeRemainingFormat(Duration current, Duration previous, std::string& formattedText,
                                                  bool clipToZero) {
    // The text for zero is put in first, so that the early return below already has it.
    getTextWhenClippingTimeToZero(formattedText);
    if (clipToZero && current <= Duration::zero()) return true;
    // Compares in the steps in which timeRemainingFormat changes: days from 2 days up, hours
    // within the single day, otherwise seconds. Going from 1 day 5:11:00 to 1 day 5:10:00 leaves
    // 29 whole hours, so the result is false.
    const bool isSame = current.days() >= 2   ? current.days() == previous.days()
                        : current.days() == 1 ? current.wholeHours() == previous.wholeHours()
                                              : current.wholeSeconds() == previous.wholeSeconds();
    // Needs no clipping: with clipToZero, zero and less have returned above; without it, the sign
    // is to stay.
    if (!isSame) formattedText = timeRemainingFormat(current, false);
    return !isSame;
}

bool TimeUtilFormatter::getTextWhenClippingTimeToZero(std::string& formattedTime) {
    formattedTime = "00:00:00";
    return true;
}

bool TimeUtilFormatter::isToday(Instant instant) { return TimeUtil::isToday(instant); }

std::int64_t TimeUtilFormatter::toUnixTime(Instant instant) { return std::llrint(instant.sinceEpoch().totalSeconds()); }
