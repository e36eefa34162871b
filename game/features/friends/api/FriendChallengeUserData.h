// How the player has done against each friend.
#pragma once
#include <cstdint>
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"

struct FriendChallengeUserData {
    static void describe(TypeDescription<FriendChallengeUserData>& type);
    struct Stats {
        static void describe(TypeDescription<Stats>& type);
        std::int64_t wins = 0, losses = 0, ties = 0, coinsWon = 0;
    };
    OrderedMap<std::string, Stats> stats;  // by the friend's user id
};

// One friend's new figures.
struct UpdatedFriendChallengeStats {
    static void describe(TypeDescription<UpdatedFriendChallengeStats>& type);
    std::string first;  // the friend's user id
    FriendChallengeUserData::Stats second;
};
