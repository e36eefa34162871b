/*
 * Sets up the campaign challenge on the table and owns its one shared state. start() drops the old
 * state, builds a fresh or restored context, then sorts the balls into target and exploding lists
 * that getNextBallToAimAt() consults later. Everybody reaches the state through gameState(), which
 * makes a new one whenever it has been reset.
 */
#include "game/table/rules/challenge/ChallengeGameLogic.h"

#include "engine/base/PerRun.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/scoring/BallRoles.h"

using BallType = ChallengeBall::BallType;

namespace {
PerRun<std::shared_ptr<CampaignChallengeGameState>> state;
}

bool CampaignPoolPlayer::isHittingCorrectBall(const BallListener& ball) const {
    const ChallengeBall* const role = ball.poolBall->challengeBall();
    return role && (role->isTargetBall() || role->isExplodingBall());
}

std::shared_ptr<CampaignChallengeGameState> ChallengeGameLogic::gameState() {
    if (!*state) *state = std::make_shared<CampaignChallengeGameState>();
    return *state;
}
void ChallengeGameLogic::Deactivate() {
    RuzuDuzuGameLogic::Deactivate();
    state->reset();
}

void ChallengeGameLogic::start(const std::vector<Ref<PoolBall>>& balls, const ChallengeContext* savedContext,
                               const std::vector<BallMechanicalData>& savedBalls, bool containsGroupedBalls) {
    // The reset makes gameState() build a new object, so whoever still holds the old pointer keeps
    // the old challenge.
    state->reset();
    CampaignChallengeGameState& challenge = *gameState();
    challenge.resetState();
    challenge.setInBreak(!savedContext && containsGroupedBalls);
    if (savedContext) {
        challenge.challengeContext = ChallengeContext(challengeRules, *savedContext);
        restoreBalls(balls, savedBalls);
        // The first ball is taken for the cue ball, so a restored challenge needs a non-empty
        // list. Its place is read after restoreBalls() has put it back.
        challenge.setCueBallInPocket(balls.front()->inPocket());
    } else {
        challenge.challengeContext = ChallengeContext(challengeRules);
    }

    orderedTargetBalls = ballsInOrder(balls, BallType::TargetBall);
    orderedExplodingBalls = ballsInOrder(balls, BallType::ExplodingBall);
    challenge.challengeContext.numTargetBalls = static_cast<int>(orderedTargetBalls.size());
    challenge.challengeContext.numExplodingBalls = static_cast<int>(orderedExplodingBalls.size());
    // Balls with the same targetOrder share one entry: orders 1, 1, 2 give two ids under 1 and one
    // under 2.
    for (const Ref<PoolBall>& ball : orderedTargetBalls)
        challenge.targetBallsShotOrderMap[ball->challengeBall()->targetOrder].push_back(ball->id);
}

PoolBall* ChallengeGameLogic::getNextBallToAimAt() const {
    PoolBall* const target = firstOnTable(orderedTargetBalls);
    return target ? target : firstOnTable(orderedExplodingBalls);
}
