// What the screen of a checkpoint challenge is opened with. Without it, it follows the deep link.
#pragma once
#include <optional>
#include <string>

#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"

struct CheckpointChallengeLoadData {
    UserCheckpointChallenge userCheckpointChallenge;
    std::optional<std::string> matchId = {};  // just played: the screen claims its grant
};
