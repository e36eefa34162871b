// What the campaign and the lucky shot tell the features that count.
#pragma once
#include <optional>
#include <string>

struct GameplayStats;
struct User;

namespace server {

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
