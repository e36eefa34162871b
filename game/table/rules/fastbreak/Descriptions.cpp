// The described fields of this folder, under the names that both machines of a match use.
#include "engine/base/TypeDescription.h"
#include "game/table/rules/fastbreak/FastBreakShotInfo.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

// Text and enumerator are paired one by one, so a new penalty type needs its own line here to have
// a name.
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
    // isConsideredAFoul is registered as a property, while the entries around it are fields. The
    // ball, pocket and position tell where the penalty arose, next to its type and points.
    type.field("type", &SimultaneousH2HPenalty::type)
        .field("penaltyPoints", &SimultaneousH2HPenalty::penaltyPoints)
        .property("isConsideredAFoul", &SimultaneousH2HPenalty::isConsideredAFoul)
        .field("ballId", &SimultaneousH2HPenalty::ballId)
        .field("pocketId", &SimultaneousH2HPenalty::pocketId)
        .field("position", &SimultaneousH2HPenalty::position);
}

// The progress of one shot: its index, what it cost, the target balls it sank and the time it
// took. The total is described beside the list of penalties, so a reader needn't add them up.
void SimultaneousH2HShotProgress::describe(TypeDescription<SimultaneousH2HShotProgress>& type) {
    type.field("shotIndex", &SimultaneousH2HShotProgress::shotIndex)
        .field("totalPenaltyThisShot", &SimultaneousH2HShotProgress::totalPenaltyThisShot)
        .field("targetBallSunkCount", &SimultaneousH2HShotProgress::targetBallSunkCount)
        .field("penalties", &SimultaneousH2HShotProgress::penalties)
        .field("timeTakenToPlayShot", &SimultaneousH2HShotProgress::timeTakenToPlayShot);
}

void describe(EnumDescription<TieBreakShotResult::ShotType>& type) {
    using enum TieBreakShotResult::ShotType;
    // IN_VALID keeps its underscore in the text as well; the string has to match on both sides,
    // whatever the C++ name becomes.
    type.value("VALID", VALID).value("IN_VALID", IN_VALID).value("SHOT_NOT_TAKEN", SHOT_NOT_TAKEN);
}

void TieBreakShotResult::describe(TypeDescription<TieBreakShotResult>& type) {
    // isValid is a property here too, beside the type and the distance.
    type.field("type", &TieBreakShotResult::type)
        .field("distanceToTarget", &TieBreakShotResult::distanceToTarget)
        .property("isValid", &TieBreakShotResult::isValid);
}

// shotResult nests the whole SimultaneousH2HShotProgress described above, so a field added there
// is part of this record too. tieBreakerDistance is optional and may be empty.
void FastBreakShotInfo::describe(TypeDescription<FastBreakShotInfo>& type) {
    type.field("shotResult", &FastBreakShotInfo::shotResult)
        .field("tieBreakerDistance", &FastBreakShotInfo::tieBreakerDistance);
}

// Break and cue ball belong to the players here, so the base's fields of these names don't travel.
void SimultaneousH2HGameState::describe(TypeDescription<SimultaneousH2HGameState>& type) {
    // Eight-ball's state uses base<...>() to take over its parent's description; implements<...>()
    // is used here instead, so gameIsComplete and needToChangeTurn have to be listed by hand. The
    // name given to variantOf tells this state from the other kinds of GameState and must stay
    // unique among them.
    type.implements<GameState>()
        .variantOf<GameState>("SimultaneousH2HGameState")
        .field("gameIsComplete", &SimultaneousH2HGameState::gameIsComplete)
        .field("needToChangeTurn", &SimultaneousH2HGameState::needToChangeTurn)
        .field("gameTied", &SimultaneousH2HGameState::gameTied)
        .field("tieBreakNum", &SimultaneousH2HGameState::tieBreakNum)
        .field("gameLayout", &SimultaneousH2HGameState::gameLayout)
        .field("isInTutorial", &SimultaneousH2HGameState::isInTutorial);
}

void SimultaneousH2HPoolPlayer::describe(TypeDescription<SimultaneousH2HPoolPlayer>& type) {
    using P = SimultaneousH2HPoolPlayer;
    // No base is named, so what should travel of a player must be listed here, userId included.
    // The collision events that the game logic reads from ballCollisionEventRecorder are not in
    // the list. The tie-break has its own fields next to resultPerShot, which holds the results of
    // the shots.
    type.variantOf<RuzuDuzuPlayer>("SimultaneousH2HPoolPlayer")
        .field("userId", &P::userId)
        .field("resultPerShot", &P::resultPerShot)
        .field("isFinished", &P::isFinished)
        .field("allBallsMechanicalData", &P::allBallsMechanicalData)
        .field("inTieBreak", &P::inTieBreak)
        .field("tieBreakTargetPosition", &P::tieBreakTargetPosition)
        .field("distToTieBreakTarget", &P::distToTieBreakTarget)
        .field("tieBreakShotResult", &P::tieBreakShotResult)
        .field("gameRules", &P::gameRules)
        .field("traps", &P::traps)
        .field("bonusState", &P::bonusState);
}
