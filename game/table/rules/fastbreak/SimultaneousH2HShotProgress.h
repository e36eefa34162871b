// One shot of a player of fast break, or a turn that he let pass: what happened, and what it costs him.
#pragma once
#include <memory>
#include <vector>

#include "engine/data/Instant.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPenalty.h"

class SimultaneousH2HPoolPlayer;

struct SimultaneousH2HShotProgress {
    static void describe(TypeDescription<SimultaneousH2HShotProgress>& type);

    int shotIndex = 0;  // from 0
    int totalPenaltyThisShot = 0;
    int targetBallSunkCount = 0;  // in whatever pocket
    std::vector<SimultaneousH2HPenalty> penalties;
    double timeTakenToPlayShot = 0;  // seconds from the start of the turn

    // Not in JSON: unknown in records from elsewhere.
    int playerId = 0;
    Instant startTime;

    SimultaneousH2HShotProgress() = default;
    SimultaneousH2HShotProgress(int playerId, int shotNumber);  // starts now

    std::shared_ptr<SimultaneousH2HPoolPlayer> player() const;  // none between matches
    const SimultaneousH2HPenalty& addPenalty(const SimultaneousH2HPenalty& penalty);
    const SimultaneousH2HPenalty* find(SimultaneousH2HPenalty::Type type) const;  // the first one
    bool isPlayed() const;  // the player has struck, or his time ran out
};
