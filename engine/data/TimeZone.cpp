#include "engine/data/TimeZone.h"

#include <atomic>
#include <cstdlib>
#include <stdexcept>

// As the system's package of the library was built.
#define HAS_STRING_VIEW 1
#define ONLY_C_LOCALE 1
#define USE_OS_TZDB 1
#include <date/tz.h>

namespace {

const date::time_zone* library(const void* zone) { return static_cast<const date::time_zone*>(zone); }

const void* readDeviceZone() {
    const char* wanted = std::getenv("TZ");
    try {
        return wanted && *wanted ? date::locate_zone(wanted) : date::current_zone();
    } catch (const std::runtime_error&) {
        return nullptr;
    }
}

std::atomic<const void*>& deviceZone() {
    static std::atomic<const void*> zone = readDeviceZone();
    return zone;
}

}  // namespace

std::optional<TimeZone> TimeZone::find(std::string_view id) {
    try {
        return TimeZone(date::locate_zone(id));
    } catch (const std::runtime_error&) {
        return std::nullopt;
    }
}

TimeZone TimeZone::device() { return TimeZone(deviceZone()); }
void TimeZone::setDevice(std::optional<TimeZone> zone) { deviceZone() = zone ? zone->zone : readDeviceZone(); }

std::string TimeZone::id() const { return zone ? library(zone)->name() : "UTC"; }

Duration TimeZone::offsetAt(Instant instant) const {
    if (!zone) return {};
    const date::sys_seconds time{std::chrono::seconds(instant.unixSeconds())};
    return Duration::fromSeconds(static_cast<double>(library(zone)->get_info(time).offset.count()));
}

Instant TimeZone::toInstant(const LocalDateTime& local) const {
    if (!zone) return local.toInstant();
    const date::local_seconds time{std::chrono::seconds(local.toInstant().unixSeconds())};
    // For a skipped time this is the offset from before the jump, which leads as far behind it.
    const auto offset = library(zone)->get_info(time).first.offset;
    return local.toInstant(Duration::fromSeconds(static_cast<double>(offset.count())));
}
