/*
 * Keeps what a match in turns remembers, both over the whole match and for the shot being played.
 * resetState clears the shot's part before each shot, pots are then entered in a list for the
 * match and one for the shot, and the bonuses are settled at its end. A state can also be copied
 * from another or, when it was reported by another machine, fitted to this match with adapt.
 */
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"

void SyncH2HRuzuDuzuGameState::describe(TypeDescription<SyncH2HRuzuDuzuGameState>& type) {
    using S = SyncH2HRuzuDuzuGameState;
    type.base<GameState>()
        .field("resetTable", &S::resetTable)
        .field("cueBallInHand", &S::cueBallInHand)
        .field("bonusState", &S::bonusState)
        .field("isInTutorial", &S::isInTutorial)
        .field("pocketedBallIds", &S::pocketedBallIds)
        .field("cueBallJumpedOutOfTable", &S::cueBallJumpedOutOfTable)
        .field("rules", &S::rules)
        .field("blackBallInPocket", &S::blackBallInPocket)
        .field("cueBallHasHitRightBall", &S::cueBallHasHitRightBall)
        .field("cueBallHasHitSomeBall", &S::cueBallHasHitSomeBall)
        .field("hasRightBallInPocket", &S::hasRightBallInPocket);
}

void SyncH2HRuzuDuzuGameState::copy(const SyncH2HRuzuDuzuGameState& other) {
    GameState::copy(other);
    rules = other.rules;
    bonusState = other.bonusState;
    isInTutorial = other.isInTutorial;
    pocketedBallIds = other.pocketedBallIds;
    cueBallInHand = other.cueBallInHand;
    resetTable = other.resetTable;
    cueBallHasHitSomeBall = other.cueBallHasHitSomeBall;
    cueBallHasHitRightBall = other.cueBallHasHitRightBall;
    cueBallJumpedOutOfTable = other.cueBallJumpedOutOfTable;
    blackBallInPocket = other.blackBallInPocket;
    hasRightBallInPocket = other.hasRightBallInPocket;
}

// ballsInPockets is taken by value because it is used up below, which is also why its size is
// tested first.
void SyncH2HRuzuDuzuGameState::adapt(const SyncH2HRuzuDuzuGameState& own, std::set<int> ballsInPockets) {
    gameIsComplete = false;
    rules = own.rules;
    isInTutorial = own.isInTutorial;
    if (ballsInPockets.size() > 1) setInBreak(false);  // a break that is played again has potted the black at most
    // The own bonus state is put back, and the reported one serves only as the source for
    // takeLights.
    const auto reported = std::exchange(bonusState, own.bonusState);
    bonusState.takeLights(reported);
    // Their order is the other machine's.
    std::erase_if(pocketedBallIds, [&](int id) { return !ballsInPockets.erase(id); });
    // By now the set holds just the balls that the report lacked. With 3, 5 and 9 in the pockets
    // and a reported order of 5, 2, 3, the 2 is dropped and 9 is added, giving 5, 3, 9. A number
    // reported twice is kept once, as its first match removes it from the set.
    pocketedBallIds.insert(pocketedBallIds.end(), ballsInPockets.begin(), ballsInPockets.end());
}

// With an H2HTimer the number is set and not counted up: shotIndex 0 gives shot 1, however often
// this runs. Any other timer, or none, leaves it to the base.
void SyncH2HRuzuDuzuGameState::onStartTurn(RuzuDuzuPlayer& player) {
    if (const auto* timer = dynamic_cast<const H2HTimer*>(player.timer.get())) {
        player.shotNumber = timer->shotIndex + 1;  // as the server counts
    } else {
        GameState::onStartTurn(player);
    }
}

// pocketedBallIds, rules and the break are left alone, as they outlast the shot. The recorder is
// replaced by a new one, so whoever still holds the old one keeps the events of the earlier shot.
void SyncH2HRuzuDuzuGameState::resetState() {
    gameIsComplete = needToChangeTurn = false;
    setCueBallInPocket(false);
    cueBallInHand = resetTable = false;
    cueBallHasHitSomeBall = cueBallHasHitRightBall = cueBallJumpedOutOfTable = false;
    blackBallInPocket = hasRightBallInPocket = false;
    pocketedBallIdsDuringShot.clear();
    ballsThatHitRailDuringShot.clear();
    setBallCollisionEventRecorder(std::make_shared<BallCollisionEventRecorder>());
    bonusState.reset();
}

void SyncH2HRuzuDuzuGameState::updatePocketedBalls(int pocketedBallId, int pocketId) {
    pocketedBallIds.push_back(pocketedBallId);
    pocketedBallIdsDuringShot.push_back({pocketedBallId, pocketId});
}
void SyncH2HRuzuDuzuGameState::onEndShot(SyncH2HPoolPlayer& player, SyncH2HPoolPlayer& opponent, Vec3 cueballPosition) {
    TableBonusesManager::onEndShot(bonusState, cueBallInHand, cueballPosition, TableBonusesManager::feltBonusOf(player),
                                   player, opponent);
}
// Takes the ball off the match's list only; the shot's own list still shows that it was potted. A
// ball that isn't listed changes nothing.
void SyncH2HRuzuDuzuGameState::onRepositioningPocketedBall(int pocketedBallId) {
    const auto found = std::ranges::find(pocketedBallIds, pocketedBallId);
    if (found != pocketedBallIds.end()) pocketedBallIds.erase(found);
}
