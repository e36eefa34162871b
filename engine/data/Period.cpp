/*
 * Adds calendar spans to local times, and gives those of fixed length as a duration.
 */
#include "engine/data/Period.h"

#include "engine/base/Exception.h"

namespace {

Duration clockPart(const Period& p) {
    return Duration::fromHours(static_cast<double>(p.hours)) + Duration::fromMinutes(static_cast<double>(p.minutes)) +
           Duration::fromSeconds(static_cast<double>(p.seconds)) + Duration::fromNanoseconds(p.nanoseconds);
}

}  // namespace

Duration Period::toDuration() const {
    if (years != 0 || months != 0) throw Exception("A period with months or years has no fixed length");
    return Duration::fromDays(weeks * 7.0 + days) + clockPart(*this);
}

LocalDateTime operator+(const LocalDateTime& start, const Period& period) {
    LocalDateTime end = start;
    // Months go before days: January 30, 2023 with a month and a day is February 28, then March 1.
    // The other order would end on February 28.
    end.date = start.date.plusMonths(period.years * 12 + period.months).plusDays(period.weeks * 7 + period.days);
    // Passing through an instant carries hours over midnight.
    return LocalDateTime::at(end.toInstant() + clockPart(period));
}
