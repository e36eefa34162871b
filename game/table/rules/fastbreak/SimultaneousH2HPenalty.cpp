/*
 * Names the kinds of penalty for saved and sent data and sets what each one costs.
 */
#include "game/table/rules/fastbreak/SimultaneousH2HPenalty.h"

#include "engine/types/TypeDescription.h"

void describe(EnumDescription<SimultaneousH2HPenalty::Type>& type) {
    using enum SimultaneousH2HPenalty::Type;
    type.value("TakeShot", TakeShot)
        .value("NoShot", NoShot)
        .value("ScratchedBall", ScratchedBall)
        .value("InvalidBallSunk", InvalidBallSunk)
        .value("IllegalPocket", IllegalPocket)
        .value("SunkTargetBall", SunkTargetBall)
        .value("HitPenaltyBall", HitPenaltyBall);
}

void SimultaneousH2HPenalty::describe(TypeDescription<SimultaneousH2HPenalty>& type) {
    type.field("type", &SimultaneousH2HPenalty::type)
        .field("penaltyPoints", &SimultaneousH2HPenalty::penaltyPoints)
        .property("isConsideredAFoul", &SimultaneousH2HPenalty::isConsideredAFoul)
        .field("ballId", &SimultaneousH2HPenalty::ballId)
        .field("pocketId", &SimultaneousH2HPenalty::pocketId)
        .field("position", &SimultaneousH2HPenalty::position);
}

// A shot that also scratches costs 1 + 1 = 2, as much as letting the time run out.
int SimultaneousH2HPenalty::pointsFor(Type type) {
    switch (type) {
        case Type::SunkTargetBall:
            return 0;
        case Type::NoShot:
        case Type::IllegalPocket:
            return 2;
        // TakeShot, ScratchedBall, InvalidBallSunk and HitPenaltyBall end up here, and so would a
        // new type that isn't listed above.
        default:
            return 1;
    }
}
