// When a lost match costs no trophies, by the remote configuration: always, or within a window of time.
#pragma once
#include <optional>

#include "engine/data/Instant.h"

struct VantelUpdatedEvent;

struct ZeroTrophiesLost {
    struct Window {
        Instant start, end;  // both belong to it
    };

    // A schedule that can't be read is none.
    static ZeroTrophiesLost from(const VantelUpdatedEvent& configs);
    bool isInEffect(Instant now) const { return always || (window && window->start <= now && now <= window->end); }

    bool always = false;
    std::optional<Window> window;
};
