/*
 * Does calendar arithmetic by turning the fields into chrono dates and day counts, and back.
 */
#include "engine/data/LocalDate.h"

#include <algorithm>
#include <chrono>

namespace {

using namespace std::chrono;

year_month_day calendarDay(const LocalDate& date) {
    return {year(date.year), month(static_cast<unsigned>(date.month)), day(static_cast<unsigned>(date.day))};
}

LocalDate fromCalendarDay(const year_month_day& date) {
    return {static_cast<int>(date.year()), static_cast<int>(static_cast<unsigned>(date.month())),
            static_cast<int>(static_cast<unsigned>(date.day()))};
}

}  // namespace

LocalDate LocalDate::fromDaysSinceEpoch(int count) { return fromCalendarDay(sys_days(std::chrono::days(count))); }

int LocalDate::daysSinceEpoch() const {
    return static_cast<int>(sys_days(calendarDay(*this)).time_since_epoch().count());
}

// The bounds of the day are checked before the conversion, as chrono::day is only sure to hold
// values up to 255 and a larger one might come out as a real day.
bool LocalDate::isValid() const { return month >= 1 && day >= 1 && day <= 31 && calendarDay(*this).ok(); }

int LocalDate::dayOfWeek() const { return static_cast<int>(weekday(sys_days(calendarDay(*this))).iso_encoding()); }

// March 1, 2024 lies 60 days behind January 1, and the 1 added makes it day 61.
int LocalDate::dayOfYear() const { return daysSinceEpoch() - LocalDate{year, 1, 1}.daysSinceEpoch() + 1; }

LocalDate LocalDate::plusMonths(int months) const {
    const year_month target = year_month(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month))) +
                              std::chrono::months(months);
    const year_month_day last = target / std::chrono::last;
    LocalDate result = fromCalendarDay(last);
    // The result starts as the last day of the target month: January 31, 2024 and one month gives
    // 29, while January 15 keeps its 15.
    result.day = std::min(result.day, day);
    return result;
}
