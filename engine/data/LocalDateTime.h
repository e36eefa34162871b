// What a calendar and a clock on the wall show, and the same with the distance to universal time.
#pragma once
#include "engine/data/Instant.h"
#include "engine/data/LocalDate.h"

struct LocalDateTime {
    LocalDate date;
    int hour = 0, minute = 0, second = 0, nanosecond = 0;

    // What clocks show that are ahead of universal time by `offset`, and back.
    static LocalDateTime at(Instant instant, Duration offset = {});
    Instant toInstant(Duration offset = {}) const;

    auto operator<=>(const LocalDateTime&) const = default;
};

struct OffsetDateTime {
    LocalDateTime local;
    Duration offset;

    Instant toInstant() const { return local.toInstant(offset); }
    bool operator==(const OffsetDateTime&) const = default;
};
