// Counts of a player's shots.
#pragma once
#include "engine/types/Described.h"

// Holds a player's shot tallies as plain integers that all start at zero, so a record with nothing
// read into it counts nothing.
struct GameplayStats {
    static void describe(TypeDescription<GameplayStats>& type);
    int ballsPocketed = 0, ballsPocketedOnBreak = 0, ballsPocketedMaxStreak = 0, ballsPocketedStreak = 0;
    int ballsPocketedMaxOnSameShot = 0;
    int bankShots = 0, scratches = 0, fouls = 0, kickShots = 0, comboShots = 0, caromShots = 0;
    int eightBallsSunk = 0, krellShots = 0;
};
