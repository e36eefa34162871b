/*
 * Computes recurring events from their number alone: occurrence n starts n periods after the Unix
 * epoch. numbered and at convert between number and time, and the other Schedule methods build on
 * them. seedOf supplies repeatable seeds.
 */
#include "server/core/Calendar.h"

#include <charconv>

#include "engine/base/Exception.h"
#include "engine/base/Random.h"
#include "engine/data/Digest.h"
#include "engine/types/TypeDescription.h"

namespace server {

namespace {
constexpr std::string_view numberMark = "_***_";
}

std::string Occurrence::id(std::string_view name) const {
    return std::string(name).append(numberMark) + std::to_string(number);
}

// Gives three to eight times inside the occurrence, in no sorted order.
std::vector<Instant> Occurrence::scoringTimes(Random& dice) const {
    constexpr int fewest = 3, most = 8;
    std::vector<Instant> times(dice.range(fewest, most + 1));
    for (Instant& time : times) time = start + (end - start) * dice.range(0.001f, 0.999f);
    return times;
}

Occurrence Schedule::numbered(std::int64_t number) const {
    const Instant start = Instant::fromUnixSeconds(number * every.toDuration().wholeSeconds());
    return {number, start, start + (lasts == Period() ? every : lasts).toDuration()};
}

// The latest occurrence to have started; it may be over already if lasts is shorter than every.
Occurrence Schedule::at(Instant time) const { return numbered(time.unixSeconds() / every.toDuration().wholeSeconds()); }

std::optional<Occurrence> Schedule::find(std::string_view name, std::string_view id) const {
    std::int32_t number = -1;
    const std::string_view digits = id.substr(std::min(id.size(), name.size() + numberMark.size()));
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // Without digits, or on overflow, number stays -1. Rebuilding the id rejects other names,
    // leading zeros and trailing text.
    if (number < 0 || number > at(Instant::latest()).number || numbered(number).id(name) != id) return std::nullopt;
    return numbered(number);
}

std::vector<Occurrence> Schedule::shownAt(Instant time, Duration before, Duration after) const {
    std::vector<Occurrence> shown;
    // Walks back from the latest start. With every 10 days, lasts 4, before 0 and after 8, day 21
    // shows occurrences 1 and 2.
    for (Occurrence one = at(time + before); one.end + after > time; one = numbered(one.number - 1)) {
        shown.insert(shown.begin(), one);
    }
    return shown;
}

// Strictly later than time: an edge falling exactly on it gives the next one.
Instant Schedule::nextEdge(Instant time, Duration fromStart) const {
    return numbered(at(time - fromStart).number + 1).start + fromStart;
}

void Schedule::describe(TypeDescription<Schedule>& type) {
    type.field("every", &Schedule::every).field("lasts", &Schedule::lasts).afterRead(&Schedule::afterRead);
}

void Schedule::afterRead() {
    // at divides by this number of seconds.
    if (every.toDuration().wholeSeconds() < 1) throw Exception("a schedule needs a second at least");
}

std::uint64_t seedOf(std::string_view text) {
    std::uint64_t seed = 0;
    const Md5 digest = md5(bytesOf(text));
    // The first eight digest bytes, highest first; changing this changes everything seeded from
    // it.
    for (int i = 0; i < 8; ++i) seed = seed << 8 | digest[i];
    return seed;
}

}  // namespace server
