// The challenge that the player has begun, as the server keeps it.
#pragma once
#include <vector>

#include "game/table/physics/simulation/BallMechanicalData.h"
#include "game/table/rules/challenge/ChallengeContext.h"

struct CampaignActiveChallenge {
    struct ProgressData {
        static void describe(TypeDescription<ProgressData>& type);
        ChallengeContext context;
        std::vector<BallMechanicalData> ballMechStates;  // in the order of the table's balls
    };
};
