/*
 * Owns the one shared state of an eight-ball match, makes it on demand and drops it in
 * Deactivate(). Two overrides hand that state and the processor to the common head-to-head logic,
 * and canTarget() tells which balls a player may aim at.
 */
#include "game/table/rules/eightball/AightRuzuDuzuGameLogic.h"

#include "engine/base/PerRun.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogicProcessor.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"

namespace {
PerRun<std::shared_ptr<AightRuzuDuzuGameState>> state;
}

std::shared_ptr<AightRuzuDuzuGameState> AightRuzuDuzuGameLogic::gameState() {
    if (!*state) *state = std::make_shared<AightRuzuDuzuGameState>();
    return *state;
}
void AightRuzuDuzuGameLogic::Deactivate() {
    SyncH2HRuzuDuzuGameLogic::Deactivate();
    state->reset();
}

bool AightRuzuDuzuGameLogic::canTarget(int ballId, const AightRuzuDuzuPlayer& player,
                                       const AightRuzuDuzuGameState& state) {
    if (isCueBall(ballId)) return false;
    // Before the groups are settled each ball but the black and the cue ball is fair; afterwards
    // the player's own type decides.
    return state.playersHasBallType ? player.hasSameBallType(ballId) : !isBlackBall(ballId);
}

std::shared_ptr<SyncH2HRuzuDuzuGameState> AightRuzuDuzuGameLogic::syncH2HRuzuDuzuGameState() const {
    return gameState();
}
const SyncH2HRuzuDuzuGameLogicProcessor& AightRuzuDuzuGameLogic::syncH2HGameLogicProcessor() const {
    // One processor serves all matches, as what changes during play is kept in the state and the
    // players.
    static const AightRuzuDuzuGameLogicProcessor processor;
    return processor;
}
