#include "engine/data/TimeZone.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <stdexcept>

// As the system's package of the library was built.
#define HAS_STRING_VIEW 1
#define ONLY_C_LOCALE 1
#define USE_OS_TZDB 1
#include <date/tz.h>

namespace {

const date::time_zone* library(const void* zone) { return static_cast<const date::time_zone*>(zone); }

// The first whose clocks show the same as the system's through a year. It stands for a rule that names no place, such
// as "CET-1CEST,M3.5.0,M10.5.0/3".
const date::time_zone* zoneLikeTheSystems() {
    const std::time_t now = std::time(nullptr);
    const auto isAlike = [now](const date::time_zone& zone) {
        for (std::time_t time = now, month = 30 * 24 * 3600; time < now + 12 * month; time += month) {
            std::tm shown{};
            localtime_r(&time, &shown);
            if (zone.get_info(date::sys_seconds(std::chrono::seconds(time))).offset.count() != shown.tm_gmtoff)
                return false;
        }
        return true;
    };
    const auto& zones = date::get_tzdb().zones;
    const auto found = std::ranges::find_if(zones, isAlike);
    return found == zones.end() ? nullptr : &*found;
}

// The variable holds a name, a rule or a file, perhaps behind a colon.
const void* readDeviceZone() {
    const char* const variable = std::getenv("TZ");
    std::string wanted = variable && *variable ? variable : "/etc/localtime";
    if (wanted.starts_with(':')) wanted.erase(0, 1);
    std::error_code noFile;
    if (wanted.starts_with('/')) wanted = std::filesystem::canonical(wanted, noFile).string();
    constexpr std::string_view folder = "/zoneinfo/";
    if (const std::size_t place = wanted.find(folder); place != wanted.npos) wanted.erase(0, place + folder.size());
    try {
        return date::locate_zone(wanted);
    } catch (const std::runtime_error&) {
        return zoneLikeTheSystems();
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
