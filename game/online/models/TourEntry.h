// How a player has done in one tour.
#pragma once
#include "engine/data/Instant.h"
#include "engine/types/Described.h"

struct TourEntry {
    static void describe(TypeDescription<TourEntry>& type);
    int tour = 0;
    int trophies = 0, wins = 0, losses = 0, maxTrophies = 0;
    Instant firstAttemptDate;
    bool unlocked = false;

    int getTotalPlays() const { return wins + losses; }
};
