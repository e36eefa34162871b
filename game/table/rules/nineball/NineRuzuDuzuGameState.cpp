/*
 * Keeps what nine-ball adds to the shared game state: the balls still to be played, those that
 * must return to the table, and the pockets that count. A pot takes its ball out of
 * remainingBalls, the end of the shot lists in spottedBallIds what has to come back, and
 * repositioning a ball undoes both. The ball to hit and the question whether the shooter is on the
 * 9 are worked out from these sets, so they must be kept in step.
 */
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"

#include <algorithm>

#include "engine/base/Exception.h"
#include "engine/types/TypeDescription.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"

void NineRuzuDuzuGameState::describe(TypeDescription<NineRuzuDuzuGameState>& type) {
    type.base<SyncH2HRuzuDuzuGameState>()
        .variantOf<GameState>("NineRuzuDuzuGameState")
        .field("remainingBalls", &NineRuzuDuzuGameState::remainingBalls)
        .field("spottedBallIds", &NineRuzuDuzuGameState::spottedBallIds)
        .field("ballJumpedOutOfTable", &NineRuzuDuzuGameState::ballJumpedOutOfTable)
        .field("nineBallInPocket", &NineRuzuDuzuGameState::nineBallInPocket)
        .field("layoutRules", &NineRuzuDuzuGameState::layoutRules);
}

std::shared_ptr<GameState> NineRuzuDuzuGameState::clone() const {
    auto result = std::make_shared<NineRuzuDuzuGameState>();
    result->copy(*this);
    // copy leaves the seed alone, so a state that takes over another's values keeps its own. A
    // clone has to be given it here.
    result->seed = seed;
    return result;
}
void NineRuzuDuzuGameState::copy(const SyncH2HRuzuDuzuGameState& other) {
    const auto& state = dynamic_cast<const NineRuzuDuzuGameState&>(other);
    SyncH2HRuzuDuzuGameState::copy(other);
    remainingBalls = state.remainingBalls;
    spottedBallIds = state.spottedBallIds;
    ballJumpedOutOfTable = state.ballJumpedOutOfTable;
    nineBallInPocket = state.nineBallInPocket;
    layoutRules = state.layoutRules;
}
void NineRuzuDuzuGameState::adapt(const SyncH2HRuzuDuzuGameState& own, std::set<int> ballsInPockets) {
    SyncH2HRuzuDuzuGameState::adapt(own, ballsInPockets);
    // A fresh state supplies the full set from 1 to 9, from which the potted balls are then taken.
    // With 1 and 4 in pockets, 2, 3 and 5 to 9 remain.
    remainingBalls = NineRuzuDuzuGameState().remainingBalls;
    for (const int id : ballsInPockets) remainingBalls.erase(id);
    // Only the choice of pockets changes during a match, not the layout's other rules.
    const auto openPockets = layoutRules ? layoutRules->validPocketIds : std::nullopt;
    // openPockets had to be saved before this line overwrites it. The received choice is put back
    // only if it has as many pockets as the own one: with own pockets 0 and 3, a received 1 and 4
    // is taken over, a single 1 is not.
    layoutRules = dynamic_cast<const NineRuzuDuzuGameState&>(own).layoutRules;
    if (layoutRules && layoutRules->validPocketIds && openPockets &&
        openPockets->size() == layoutRules->validPocketIds->size())
        layoutRules->validPocketIds = openPockets;
}
void NineRuzuDuzuGameState::goOn() {
    GameState::goOn();
    // spotBalls leaves a winning 9 in its pocket, so it has to be listed here if play continues.
    // The count keeps it from being listed twice.
    if (nineBallInPocket && !std::ranges::count(spottedBallIds, 9)) spottedBallIds.push_back(9);
}
void NineRuzuDuzuGameState::onStartTurn(RuzuDuzuPlayer& player) {
    SyncH2HRuzuDuzuGameState::onStartTurn(player);
    // Whoever has only the 9 left calls its pocket before he shoots, whatever went down in the last shot.
    pocketedBallIdsDuringShot.clear();
}
void NineRuzuDuzuGameState::resetState() {
    SyncH2HRuzuDuzuGameState::resetState();
    spottedBallIds.clear();
    ballJumpedOutOfTable = nineBallInPocket = false;
    firstHitBallId = -1;
}

// The set is ordered, so its first element is the lowest ball: with 3, 5 and 9 left, it is 3.
int NineRuzuDuzuGameState::nextLegalBallToHit() const { return remainingBalls.empty() ? 0 : *remainingBalls.begin(); }
// May only be asked while a ball is left; on an empty set it throws rather than compare with 0.
bool NineRuzuDuzuGameState::isNextLegalBallToHitFirst(int ballId) const {
    if (remainingBalls.empty()) throw Exception("No balls to hit but the game is still running?");
    return ballId == nextLegalBallToHit();
}
// Works both before and after a shot. Before it, with no pots listed, the 9 must be the lowest
// ball left. After it, if 8 and 9 were left and both dropped, two pots are listed and the answer
// is false; if only the 9 was left and dropped, it is true.
bool NineRuzuDuzuGameState::isOn9Ball() const {
    if (pocketedBallIdsDuringShot.empty()) return nextLegalBallToHit() == 9;
    // The shot that has just pocketed the 9 alone was played on it.
    return remainingBalls.empty() && pocketedBallIdsDuringShot.size() == 1 && nineBallInPocket;
}
bool NineRuzuDuzuGameState::isPlayerHittingRightBallFirst(int hitBallId, const SyncH2HPoolPlayer& /*player*/) const {
    return isNextLegalBallToHitFirst(hitBallId);
}
bool NineRuzuDuzuGameState::hasToPlayACushionShot(const SyncH2HPoolPlayer& /*player*/) const {
    return !inBreak() && (rules.cushionShotAll || (rules.cushionShot9Ball && isOn9Ball()));
}

void NineRuzuDuzuGameState::updatePocketedBalls(int ballId, int pocketId) {
    SyncH2HRuzuDuzuGameState::updatePocketedBalls(ballId, pocketId);
    remainingBalls.erase(ballId);
    if (ballId == 9) nineBallInPocket = true;
}
void NineRuzuDuzuGameState::onRepositioningPocketedBall(int ballId) {
    SyncH2HRuzuDuzuGameState::onRepositioningPocketedBall(ballId);
    // Cleared so that a 9 back on the table can't count as potted in a later shot.
    if (ballId == 9) nineBallInPocket = false;
    remainingBalls.insert(ballId);
    std::erase(spottedBallIds, ballId);  // a turn may end without a shot, and the ball lies where it should
}

void NineRuzuDuzuGameState::onEndShot(SyncH2HPoolPlayer& player, SyncH2HPoolPlayer& opponent, Vec3 cueballPosition) {
    SyncH2HRuzuDuzuGameState::onEndShot(player, opponent, cueballPosition);
    // Must come before the pocket variation is applied, because the pots are judged by the pockets
    // that were open during this shot, not by those for the next.
    spotBalls();
    // Both machines count the same turns, so they open the same pockets.
    if (layoutRules) PoolUtils::applyPocketVariation(*layoutRules, seed, player.shotNumber + opponent.shotNumber);
}
// A 9 that didn't win returns to the table, and so does any ball that went into a pocket that doesn't count.
void NineRuzuDuzuGameState::spotBalls() {
    const bool hasPocketRule = layoutRules && layoutRules->usePocketRule;
    // On a table without a pocket rule, the 9 that ended the game stays down.
    if (!hasPocketRule && gameIsComplete && nineBallInPocket) return;
    for (const auto& [ballId, pocketId] : pocketedBallIdsDuringShot) {
        // With a pocket rule but no list of valid pockets, each pocket is wrong and each potted
        // ball comes back.
        const bool isWrongPocket =
            hasPocketRule &&
            std::ranges::count(layoutRules->validPocketIds.value_or(std::vector<int>()), pocketId) == 0;
        if ((ballId == 9 && !gameIsComplete) || isWrongPocket) spottedBallIds.push_back(ballId);
    }
}
