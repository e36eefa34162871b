// Every shot at one rack of a battle's stage.
#pragma once
#include <optional>
#include <vector>

#include "engine/types/Described.h"
#include "game/table/rules/scoring/PotCounts.h"

class BattleChallengeContext {
public:
    static void describe(TypeDescription<BattleChallengeContext>& type);

    struct ShotStats : PotCounts {
        static void describe(TypeDescription<ShotStats>& type);
        int targetBallsPocketed = 0, nothingBallsPocketed = 0;
        int targetHitCount = 0, bullsEyeCount = 0;  // balls at rest on a target, and in its middle
        float elapsedTimeAtShotStart = 0;
        bool fouled = false;  // the cue ball was pocketed
        int points = 0;
        bool krellShot = false;

        int numValidBallsPocketed() const { return targetBallsPocketed + nothingBallsPocketed; }
        bool isASuccessfulShot() const { return numValidBallsPocketed() > 0; }
        UserShotTakenAction::ShotStats getShotTakenActionShotStats() const;
    };

    float elapsedTimeTaken = 0;  // in seconds
    int numTargetBalls = 0;
    std::vector<ShotStats> shotStats;

    ShotStats& currentShot() { return shotStats.back(); }
    void startShot() { shotStats.emplace_back().elapsedTimeAtShotStart = elapsedTimeTaken; }
    int numShots() const { return static_cast<int>(shotStats.size()); }
    int targetBallsRemaining() const;

private:
    std::optional<ShotStats> lastShot() const;
};
