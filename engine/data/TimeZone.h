// What clocks show in a part of the world, by the system's own data.
#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/LocalDateTime.h"

class TimeZone {
public:
    // By a name such as "America/New_York"; none when the system doesn't know it.
    static std::optional<TimeZone> find(std::string_view id);
    // The device's zone; universal time when that is unknown. May be replaced, as somebody does who travels.
    static TimeZone device();
    static void setDevice(std::optional<TimeZone> zone);

    std::string id() const;
    Duration offsetAt(Instant instant) const;
    LocalDateTime toLocal(Instant instant) const { return LocalDateTime::at(instant, offsetAt(instant)); }
    // A time that is shown twice, when clocks go back, is the first of the two; one that is skipped comes as much later
    // as the clocks are put forward.
    Instant toInstant(const LocalDateTime& local) const;

private:
    explicit TimeZone(const void* zone) : zone(zone) {}
    const void* zone;  // the library's own, which stays for the whole run; null is universal time
};
