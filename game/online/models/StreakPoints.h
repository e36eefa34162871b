// Points for a pocketed ball that grow with the run in which it falls, and faster once the run has reached beast mode.
#pragma once
#include "engine/types/Described.h"

struct PocketPoints {
    static void describe(TypeDescription<PocketPoints>& type);
    int side = 0, corner = 0;
    int of(int pocketId) const;
};

// A second base of the configurations that score so.
struct StreakPoints {
    template<class T>
    static void describeFields(TypeDescription<T>& type) {
        type.field("pocketPoints", &StreakPoints::pocketPoints)
            .field("pocketPointsIncr", &StreakPoints::pocketPointsIncr)
            .field("beastModePocketPointsIncr", &StreakPoints::beastModePocketPointsIncr)
            .field("beastModeStreak", &StreakPoints::beastModeStreak);
    }

    PocketPoints pocketPoints, pocketPointsIncr, beastModePocketPointsIncr;
    int beastModeStreak = 0;
    // `streak` counts the balls before this one.
    int pointsAt(int pocketId, int streak) const;
};
