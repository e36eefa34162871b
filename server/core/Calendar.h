// Events that come again and again. All about one follows from its number, counted from the start of 1970, so nothing
// has to run while nobody plays.
#pragma once
#include <string>
#include <vector>

#include "engine/data/Period.h"
#include "engine/types/Described.h"

class Random;

namespace server {

struct Occurrence {
    std::int64_t number = 0;
    Instant start, end;

    // "quickCue_***_2950000"
    std::string id(std::string_view name) const;
    // The few moments, in no order, at which a computer player adds to his score in it.
    std::vector<Instant> scoringTimes(Random& dice) const;
};

struct Schedule {
    Period every{.days = 1};
    Period lasts = {};  // empty: until the next one starts

    Occurrence numbered(std::int64_t number) const;
    // The one that started last.
    Occurrence at(Instant time) const;
    // The one of this id, if it is an id of that name.
    std::optional<Occurrence> find(std::string_view name, std::string_view id) const;
    // The events that are shown at this time, oldest first, if each is from `before` its start until `after` its end.
    std::vector<Occurrence> shownAt(Instant time, Duration before = {}, Duration after = {}) const;
    // The first moment after this time at which one lies so far from its start.
    Instant nextEdge(Instant time, Duration fromStart = {}) const;

    static void describe(TypeDescription<Schedule>& type);

private:
    void afterRead();
};

// A seed that is the same at every start and on every machine, for dice that belong to this text.
std::uint64_t seedOf(std::string_view text);

}  // namespace server
