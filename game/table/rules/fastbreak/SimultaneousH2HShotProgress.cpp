/*
 * Keeps the record of one shot: each penalty goes through addPenalty, which updates the point
 * total, the count of sunk balls and the shot time together with the list. The later questions,
 * find and isPlayed, are answered from that list alone.
 */
#include "game/table/rules/fastbreak/SimultaneousH2HShotProgress.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/core/time/TimeUtil.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

void SimultaneousH2HShotProgress::describe(TypeDescription<SimultaneousH2HShotProgress>& type) {
    type.field("shotIndex", &SimultaneousH2HShotProgress::shotIndex)
        .field("totalPenaltyThisShot", &SimultaneousH2HShotProgress::totalPenaltyThisShot)
        .field("targetBallSunkCount", &SimultaneousH2HShotProgress::targetBallSunkCount)
        .field("penalties", &SimultaneousH2HShotProgress::penalties)
        .field("timeTakenToPlayShot", &SimultaneousH2HShotProgress::timeTakenToPlayShot);
}

using Type = SimultaneousH2HPenalty::Type;

// Shot numbers count from 1 and indexes from 0, so shot 3 gets shotIndex 2. The clock for
// timeTakenToPlayShot starts here, so build the record when the turn begins.
SimultaneousH2HShotProgress::SimultaneousH2HShotProgress(int playerId, int shotNumber)
    : shotIndex(shotNumber - 1), playerId(playerId), startTime(TimeUtil::now()) {}

std::shared_ptr<SimultaneousH2HPoolPlayer> SimultaneousH2HShotProgress::player() const {
    return playerId ? SimultaneousH2HPoolPlayer::otherPlayer() : SimultaneousH2HPoolPlayer::mainPlayer();
}

// Returns the stored copy, not the argument. The reference points into the vector, so the next
// addPenalty may leave it dangling.
const SimultaneousH2HPenalty& SimultaneousH2HShotProgress::addPenalty(const SimultaneousH2HPenalty& penalty) {
    totalPenaltyThisShot += penalty.penaltyPoints;
    // A ball in an illegal pocket is down too: one SunkTargetBall and one IllegalPocket give a
    // count of 2.
    if (penalty.type == Type::SunkTargetBall || penalty.type == Type::IllegalPocket) ++targetBallSunkCount;
    if (penalty.type == Type::TakeShot || penalty.type == Type::NoShot)
        timeTakenToPlayShot = (TimeUtil::now() - startTime).totalSeconds();
    return penalties.emplace_back(penalty);
}

const SimultaneousH2HPenalty* SimultaneousH2HShotProgress::find(Type type) const {
    const auto found = std::ranges::find(penalties, type, &SimultaneousH2HPenalty::type);
    return found == penalties.end() ? nullptr : &*found;
}

bool SimultaneousH2HShotProgress::isPlayed() const { return find(Type::TakeShot) || find(Type::NoShot); }
