/*
 * Copies, clears and ends the state of a campaign challenge. resetState clears the verdict and
 * flags of a shot but keeps the challenge's history, and end sets a verdict that holds until the
 * next reset.
 */
#include "game/table/rules/challenge/CampaignChallengeGameState.h"

#include "game/table/rules/BallCollisionEventRecorder.h"

std::shared_ptr<GameState> CampaignChallengeGameState::clone() const {
    auto result = std::make_shared<CampaignChallengeGameState>();
    result->copy(*this);
    result->hasRightBallInPocket = hasRightBallInPocket;
    result->blackBallInPocket = blackBallInPocket;
    result->reason = reason;
    result->challengeContext = challengeContext;
    // A copied running clock would let the clone count time as well; the original's keeps running.
    result->challengeContext.pauseElapsedTime();
    result->targetBallsShotOrderMap = targetBallsShotOrderMap;
    return result;
}

void CampaignChallengeGameState::resetState() {
    setBallCollisionEventRecorder(std::make_shared<BallCollisionEventRecorder>());
    hasRightBallInPocket = blackBallInPocket = cueBallHasHitSomeBall = false;
    setCueBallInPocket(false);
    reason = ChallengeOverReason::notOver;
    gameIsComplete = false;
}

void CampaignChallengeGameState::end(ChallengeOverReason why) {
    if (isOver()) return;
    reason = why;
    // Passing notOver leaves the game incomplete.
    gameIsComplete = isOver();
}
