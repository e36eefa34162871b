/*
 * Holds the live state of a lucky shot and judges simulated shots by the same
 * LuckyShotGameState::onEndShot that the live game uses. A simulation brings its own state in its
 * results, so the shared one here is not touched by the judging.
 */
#include "game/table/rules/luckyshot/LuckyShotGameLogic.h"

#include <algorithm>

#include "engine/base/PerRun.h"
#include "game/table/modes/LuckyShotPoolEngineManagerAdapter.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/RuzuDuzuGameManager.h"

namespace {
PerRun<std::shared_ptr<LuckyShotGameState>> state;
}

std::shared_ptr<LuckyShotGameState> LuckyShotGameLogic::gameState() {
    if (!*state) *state = std::make_shared<LuckyShotGameState>();
    return *state;
}
void LuckyShotGameLogic::Deactivate() {
    RuzuDuzuGameLogic::Deactivate();
    // Lets go of the state, so the next gameState() makes a new one; whoever still holds the old
    // pointer keeps the old state.
    state->reset();
}

LuckyShotSimResults LuckyShotGameLogicProcessor::processSimResults(const ShotSimResults& results,
                                                                   const PoolEngineManager& engine) const {
    // The first ball that isn't the cue ball, id 0, is taken as the target. Without one the result
    // is empty, which counts as a miss.
    const auto target =
        std::ranges::find_if(results.ballsStateAfterShot, [](const auto& ball) { return ball.id != 0; });
    if (target == results.ballsStateAfterShot.end()) return {};
    const auto* const table = dynamic_cast<const LuckyShotPoolEngineManagerAdapter*>(&engine);
    // The cast to a reference throws std::bad_cast if the results carry another kind of state. The
    // call also marks that state as complete.
    return dynamic_cast<LuckyShotGameState&>(*results.gameState)
        .onEndShot(*target, table ? table->targetRingController.get() : nullptr);
}

LuckyShotGameLogicProcessor::Trial LuckyShotGameLogicProcessor::judgeTrial(const ShotInfo& /*shot*/,
                                                                           const ShotSimResults& results) const {
    const PoolEngineManager& table = *RuzuDuzuGameManager::instance()->poolEngineManager;
    // This tests whether a ring was reached, not its number: the innermost ring, index 0, is a Pot
    // as well.
    return processSimResults(results, table).ringIndexReached ? Trial::Pot : Trial::Foul;
}
