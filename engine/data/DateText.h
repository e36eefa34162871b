// Dates and times as texts: the forms that the server speaks, and patterns for people.
#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/Period.h"

std::string toText(Instant instant);             // 2024-03-05T14:07:09.045Z, as many digits as it needs
std::string toText(Duration duration);           // -25:07:09.5, hours first
std::string toText(const LocalDate& date);       // 2024-03-05
std::string toText(const LocalDateTime& time);   // 2024-03-05T14:07:09
std::string toText(const OffsetDateTime& time);  // 2024-03-05T14:07:09+01:00
std::string toText(const Period& period);        // P1Y2M3DT4H5M6.5S

// These read exactly the forms above; anything else gives none. An instant may also have an offset.
std::optional<Instant> parseInstant(std::string_view text);
std::optional<Duration> parseDuration(std::string_view text);
std::optional<LocalDate> parseLocalDate(std::string_view text);
std::optional<LocalDateTime> parseLocalDateTime(std::string_view text);
std::optional<OffsetDateTime> parseOffsetDateTime(std::string_view text);
std::optional<Period> parsePeriod(std::string_view text);

// Reads what people write: "2024-03-05 14:07", "3/5/2024 2:07 PM +01:00", "5 Mar 2024". Without an offset it is the
// device's local time; a date alone is its midnight.
std::optional<Instant> parseAnyDate(std::string_view text);

// yyyy, MM, dd, HH, mm, ss, fff (milliseconds, cut) and single letters without the leading zero; text in 'quotes' and
// everything else stays.
std::string formatTime(const LocalDateTime& time, std::string_view pattern);
