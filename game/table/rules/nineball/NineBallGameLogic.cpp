/*
 * Supplies the shared online game logic with the nine-ball state and processor. The state is
 * created on demand and dropped on Deactivate, while the processor is one constant object for the
 * whole program.
 */
#include "game/table/rules/nineball/NineBallGameLogic.h"

#include "engine/base/PerRun.h"
#include "game/table/rules/nineball/NineBallGameLogicProcessor.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"

namespace {
PerRun<std::shared_ptr<NineRuzuDuzuGameState>> state;
}

std::shared_ptr<NineRuzuDuzuGameState> NineBallGameLogic::gameState() {
    if (!*state) *state = std::make_shared<NineRuzuDuzuGameState>();
    return *state;
}
void NineBallGameLogic::Deactivate() {
    SyncH2HRuzuDuzuGameLogic::Deactivate();
    state->reset();
}

// Works on the state passed in, which hides the shared one of the same name, so a copy can be
// asked as well. The cue ball is ruled out before the state is consulted.
bool NineBallGameLogic::canTarget(int ballId, const NineRuzuDuzuGameState& state) {
    return !isCueBall(ballId) && state.isNextLegalBallToHitFirst(ballId);
}

std::shared_ptr<SyncH2HRuzuDuzuGameState> NineBallGameLogic::syncH2HRuzuDuzuGameState() const { return gameState(); }
const SyncH2HRuzuDuzuGameLogicProcessor& NineBallGameLogic::syncH2HGameLogicProcessor() const {
    static const NineBallGameLogicProcessor processor;
    return processor;
}
