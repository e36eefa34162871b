/*
 * Keeps what both players of a fast break share: the layout, the tie and the number of the
 * tie-break. What concerns a single shot is read from the main player instead, so the base's
 * getters work without a copy here, and the setters throw. The judge writes the outcome into it,
 * and the manager moves it on into the tie-break.
 */
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"

#include "engine/base/Exception.h"
#include "engine/types/TypeDescription.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

// Break and cue ball belong to the players here, so the base's fields of these names don't travel.
void SimultaneousH2HGameState::describe(TypeDescription<SimultaneousH2HGameState>& type) {
    type.implements<GameState>()
        .variantOf<GameState>("SimultaneousH2HGameState")
        .field("gameIsComplete", &SimultaneousH2HGameState::gameIsComplete)
        .field("needToChangeTurn", &SimultaneousH2HGameState::needToChangeTurn)
        .field("gameTied", &SimultaneousH2HGameState::gameTied)
        .field("tieBreakNum", &SimultaneousH2HGameState::tieBreakNum)
        .field("gameLayout", &SimultaneousH2HGameState::gameLayout)
        .field("isInTutorial", &SimultaneousH2HGameState::isInTutorial);
}

using State = SimultaneousH2HGameState;
using FastBreakPlayer = SimultaneousH2HPoolPlayer;

// A new field has to be added here or in copy, or clones silently get its default. The layout is
// shared, not duplicated.
std::shared_ptr<GameState> SimultaneousH2HGameState::clone() const {
    const auto clone = std::make_shared<State>();
    clone->gameIsComplete = gameIsComplete;
    clone->needToChangeTurn = needToChangeTurn;
    clone->copy(*this);
    return clone;
}
void SimultaneousH2HGameState::copy(const State& other) {
    gameTied = other.gameTied;
    tieBreakNum = other.tieBreakNum;
    gameLayout = other.gameLayout;
    isInTutorial = other.isInTutorial;
}
void SimultaneousH2HGameState::updateState(std::shared_ptr<GameLayout> newLayout, int newTieBreakNum) {
    tieBreakNum = newTieBreakNum;
    // Must follow the new number: 0 gives true, -1 gives false.
    gameTied = inTieBreak();
    if (newLayout) gameLayout = std::move(newLayout);
}

void SimultaneousH2HGameState::onStartTurn(RuzuDuzuPlayer& player) {
    const auto* const timer = dynamic_cast<const H2HTimer*>(player.timer.get());
    const auto* const here = dynamic_cast<const FastBreakPlayer*>(&player);
    if (timer && !timer->isTieBreakTimer() && here && !here->inTieBreak) {
        // A timer with shotIndex 3 makes this shot 4, whatever was counted here before, so a
        // missed turn can't shift the numbers. Tie-breaks and other timers leave the counting to
        // the base.
        player.shotNumber = timer->shotIndex + 1;  // as the server counts
    } else {
        GameState::onStartTurn(player);
    }
}
void SimultaneousH2HGameState::onEnteringTieBreak() {
    gameTied = false;
    // The first one goes from -1 to 0, which is what makes inTieBreak true.
    ++tieBreakNum;
}

// Without a main player there is no break; the getters below fall back in the same way.
bool SimultaneousH2HGameState::inBreak() const {
    const auto player = FastBreakPlayer::mainPlayer();
    return player && player->inBreak();
}
bool SimultaneousH2HGameState::cueBallInPocket() const {
    const auto player = FastBreakPlayer::mainPlayer();
    return player && player->cueBallInPocket;
}
std::shared_ptr<BallCollisionEventRecorder> SimultaneousH2HGameState::ballCollisionEventRecorder() const {
    const auto player = FastBreakPlayer::mainPlayer();
    return player ? player->ballCollisionEventRecorder : nullptr;
}
// Throws so that code written for the shared state of other modes fails loudly instead of losing
// the value.
void SimultaneousH2HGameState::setInBreak(bool) {
    throw Exception("Not allowed to set inBreak property in SimultaneousH2H Game Mode;");
}
void SimultaneousH2HGameState::setCueBallInPocket(bool) {
    throw Exception("Not allowed to set cueBallInPocket property in SimultaneousH2H Game Mode;");
}
