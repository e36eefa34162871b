/*
 * Keeps the lesson's score. start() takes the balls of a fresh layout and counts how many target
 * balls share each order number, and every shot then gets its own ShotStats, into which contacts
 * and pots are written. onStartShot() has to come before the other shot events, because
 * currentShot() takes the back of a list that start() leaves empty.
 */
#include "game/features/tutorial/lesson/TutorialGameLogic.h"

#include "game/table/physics/PoolBall.h"
#include "game/table/rules/scoring/BallRoles.h"

std::vector<int> TutorialContext::pocketedTargetBallIds() const {
    std::vector<int> ids;
    for (const ShotStats& shot : shotStats)
        ids.insert(ids.end(), shot.targetBallsPocketedIds.begin(), shot.targetBallsPocketedIds.end());
    return ids;
}

void TutorialGameLogic::start(const std::vector<Ref<PoolBall>>& balls) {
    gameState = std::make_shared<TutorialGameState>();
    orderedTargetBalls = ballsInOrder(balls, ChallengeBall::BallType::TargetBall);
    tutorialContext = {{}, static_cast<int>(orderedTargetBalls.size())};
    ballsLeftOfOrder.clear();
    for (const Ref<PoolBall>& ball : orderedTargetBalls) ++ballsLeftOfOrder[ball->challengeBall()->targetOrder];
    targetBall = {};
    // The loop doesn't stop at a match, so with several balls in a role the last in the list
    // becomes targetBall.
    for (const Ref<PoolBall>& ball : balls)
        if (ball->challengeBall()) targetBall = ball;
}

PoolBall* TutorialGameLogic::getNextTargetBall() const { return firstOnTable(orderedTargetBalls); }

void TutorialGameLogic::onStartShot() {
    gameState->setCueBallInPocket(false);
    tutorialContext.startShot();
}

void TutorialGameLogic::onBallHitBall(const PoolBall& poolBall, const PoolBall& hitBall) {
    ShotStats& shot = tutorialContext.currentShot();
    if (hitBall.challengeBall() && hitBall.challengeBall()->isObstacleBall()) shot.obstacleBallTouched = true;
    if (poolBall.isCueBall()) shot.collisions = 1;
}

void TutorialGameLogic::onBallInPocket(const PoolBall& poolBall) {
    if (poolBall.isCueBall()) return gameState->setCueBallInPocket(true);
    const ChallengeBall* const role = poolBall.challengeBall();
    if (!role || !role->isTargetBall()) return;
    std::vector<int>& pocketed = tutorialContext.currentShot().targetBallsPocketedIds;
    // The order check stands first because it also counts the ball down. A ball out of turn is
    // recorded only if another was already recorded in this shot.
    if (checkAndUpdateShotOrder(role->targetOrder) || !pocketed.empty()) pocketed.push_back(poolBall.id);
}

bool TutorialGameLogic::checkAndUpdateShotOrder(int ballOrder) {
    if (ballsLeftOfOrder.empty()) return true;
    const auto lowest = ballsLeftOfOrder.begin();
    // With orders 1, 1 and 2 on the table, a 2 is refused until both 1s have fallen and their
    // entry is erased.
    if (lowest->first < ballOrder) return false;
    if (lowest->first == ballOrder && --lowest->second == 0) ballsLeftOfOrder.erase(lowest);
    return true;
}
