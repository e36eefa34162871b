// The options of a tour, in which two players meet.
#pragma once
#include "engine/types/Described.h"

struct Rules {
    static void describe(TypeDescription<Rules>& type);

    bool call8Ball = false, call9Ball = false, callAllShots = false;
    bool cushionShot8Ball = false, cushionShot9Ball = false, cushionShotAll = false;
    // The game goes on after the black went down with a foul.
    bool continueOnPocket8BallAndScratch = false, continueOnPocket8BallAndFoul = false;

    bool operator==(const Rules&) const = default;
};
