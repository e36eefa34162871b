// The shots that the player has left in the lucky shot, and the rings that he has won.
#pragma once
#include <optional>
#include <set>
#include <string>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"

struct LuckyShotUserData {
    static void describe(TypeDescription<LuckyShotUserData>& type);
    // Of the note in his messages about the last shot's prize, which goes as soon as he has seen it.
    std::string prizeNoteId() const { return instanceId + "." + std::to_string(shotsTaken); }

    std::string eventId;
    std::string instanceId;  // of this run of the event; it decides how the layout varies
    int freeShotsRemaining = 0, paidShotsRemaining = 0;
    int sequenceNumber = 0;
    std::optional<Instant> eventEndTime, cooldownEndTime;
    int shotsTaken = 0;
    std::set<int> targetIndexesAchieved;  // in this run
    bool isInActiveSession = false;       // he is at its table
};
