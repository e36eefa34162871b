// A day of the calendar, without a place on earth.
#pragma once
#include <compare>

struct LocalDate {
    int year = 1970, month = 1, day = 1;

    static LocalDate fromDaysSinceEpoch(int days);
    int daysSinceEpoch() const;

    bool isValid() const;   // false for February 30
    int dayOfWeek() const;  // Monday is 1, Sunday 7
    int dayOfYear() const;  // from 1
    LocalDate plusDays(int days) const { return fromDaysSinceEpoch(daysSinceEpoch() + days); }
    // January 31 and a month is the last day of February.
    LocalDate plusMonths(int months) const;

    auto operator<=>(const LocalDate&) const = default;
};
