// Statistics of one shot of the campaign, the tutorial and tournaments.
#pragma once
#include <vector>

#include "engine/types/Described.h"
#include "game/table/rules/scoring/PotCounts.h"

struct ShotStats : PotCounts {
    static void describe(TypeDescription<ShotStats>& type);
    // A share of the full power: above it a shot that touches something is a krell shot.
    static constexpr float MIN_FORCE_TO_BE_CONSIDERED_A_KRELL_SHOT = 0.95f;

    int collisions = 0;                // of two balls
    bool masse = false, jump = false;  // not recognised yet
    bool english = false;
    bool obstacleBallTouched = false;
    int explodingBallsHit = 0;
    std::vector<int> targetBallsPocketedIds;
    float elapsedTimeAtShotStart = 0;  // restored when the shot is taken back
    bool krellShot = false;
};
