// What games for one share, and what the campaign and the lucky shot tell the features that count.
#pragma once
#include <optional>
#include <string>

#include "engine/data/Instant.h"

struct GameplayStats;
struct User;

namespace server {

// Nobody aims and no ball rolls in less than half a second. It counts from the table's beginning: what was played
// during a cut comes all at once.
inline bool isTimeFor(int shots, Duration sinceBegin) { return sinceBegin >= Duration::fromSeconds(0.5) * shots; }

// Won or lost, but not given up.
struct ChallengeCompleted {
    User& user;
    std::string challengeId;
    int stars = 0;
    int newStars = 0;  // of those, how many he didn't have before
};

struct ChallengeShotPlayed {
    User& user;
    const GameplayStats& stats;
};

struct LuckyShotTaken {
    User& user;
    std::optional<int> ring;  // none for a miss
    bool isFree = false;
};

}  // namespace server
