/*
 * Holds what eight-ball adds to the shared match state and answers rule questions from it. Much
 * depends on playersHasBallType: while it is false the table is open, and afterwards the player's
 * own group decides. A field added to the class also has to be added to copy(), or clones will
 * carry its default value.
 */
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"

using Logic = RuzuDuzuGameLogic;

void AightRuzuDuzuGameState::describe(TypeDescription<AightRuzuDuzuGameState>& type) {
    type.base<SyncH2HRuzuDuzuGameState>()
        .variantOf<GameState>("AightRuzuDuzuGameState")
        .field("playersHasBallType", &AightRuzuDuzuGameState::playersHasBallType)
        .field("blackBallJumpedOutOfTable", &AightRuzuDuzuGameState::blackBallJumpedOutOfTable)
        .field("playerTypeMessageDisplayed", &AightRuzuDuzuGameState::playerTypeMessageDisplayed);
}

std::shared_ptr<GameState> AightRuzuDuzuGameState::clone() const {
    auto result = std::make_shared<AightRuzuDuzuGameState>();
    result->copy(*this);
    return result;
}
// The cast comes before any assignment, so a state of another type throws and leaves this one
// unchanged.
void AightRuzuDuzuGameState::copy(const SyncH2HRuzuDuzuGameState& other) {
    const auto& state = dynamic_cast<const AightRuzuDuzuGameState&>(other);
    SyncH2HRuzuDuzuGameState::copy(other);
    playersHasBallType = state.playersHasBallType;
    blackBallJumpedOutOfTable = state.blackBallJumpedOutOfTable;
    playerTypeMessageDisplayed = state.playerTypeMessageDisplayed;
}
// The assigned groups and the shown message are not touched here; only the black's jump is
// forgotten.
void AightRuzuDuzuGameState::resetState() {
    SyncH2HRuzuDuzuGameState::resetState();
    blackBallJumpedOutOfTable = false;
}

// Three stages: on the break any ball will do, on an open table any but the black, and then only
// the player's own. A player on solids who hits the black first is wrong until isBlack is set.
bool AightRuzuDuzuGameState::isPlayerHittingRightBallFirst(int hitBallId, const SyncH2HPoolPlayer& player) const {
    if (inBreak()) return true;
    if (!playersHasBallType) return !Logic::isBlackBall(hitBallId);
    return dynamic_cast<const AightRuzuDuzuPlayer&>(player).hasSameBallType(hitBallId);
}
bool AightRuzuDuzuGameState::hasToPlayACushionShot(const SyncH2HPoolPlayer& player) const {
    // An open table asks for no cushion, even under cushionShotAll.
    if (!playersHasBallType) return false;
    return rules.cushionShotAll || (rules.cushionShot8Ball && dynamic_cast<const AightRuzuDuzuPlayer&>(player).isBlack);
}
void AightRuzuDuzuGameState::onRepositioningPocketedBall(int ballId) {
    SyncH2HRuzuDuzuGameState::onRepositioningPocketedBall(ballId);
    // Without this the game manager would go on reporting the black as a ball to put back.
    if (Logic::isBlackBall(ballId)) blackBallInPocket = false;
}

AightRuzuDuzuGameState::Counts AightRuzuDuzuGameState::getPocketedBallsInfo() const {
    // The black counts in neither group. The casts are needed because braces don't allow the
    // narrowing from the count's type to int.
    return {static_cast<int>(std::ranges::count_if(pocketedBallIds, Logic::isSolidsBall)),
            static_cast<int>(std::ranges::count_if(pocketedBallIds, Logic::isStripesBall))};
}
