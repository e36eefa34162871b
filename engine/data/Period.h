// A span of the calendar. How long a month or a year lasts depends on where it starts.
#pragma once
#include "engine/data/LocalDateTime.h"

struct Period {
    int years = 0, months = 0, weeks = 0, days = 0;
    int64_t hours = 0, minutes = 0, seconds = 0, nanoseconds = 0;

    // Throws when it has months or years.
    Duration toDuration() const;
    bool operator==(const Period&) const = default;
};

LocalDateTime operator+(const LocalDateTime& start, const Period& period);
