/*
 * Judges a challenge shot from its events, working on the State that is passed in, so the same
 * code serves the live table and simulated shots. onStartShot() opens the shot, the hit and pocket
 * handlers add to its ShotStats and may end the challenge with a reason, and onEndShot() weighs
 * stars, shots and time. Once the state is over, events are still recorded but no longer judged.
 * processSimResults() runs the whole sequence in that order from recorded results.
 */
#include "game/table/rules/challenge/ChallengeGameLogicProcessor.h"

#include <algorithm>

#include "game/features/campaign/api/ChallengeExpressionEvaluator.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/challenge/CampaignChallengeGameState.h"
#include "game/table/rules/scoring/ShotEvents.h"

using BallType = ChallengeBall::BallType;
using Judge = ChallengeGameLogicProcessor;
using Recorder = BallCollisionEventRecorder;
using enum ChallengeOverReason;

namespace {

// Whether all balls that come before this one are down.
bool isPocketedInCorrectorder(int targetOrder, const Judge::State& state) {
    // A copy, so that ids can be crossed off. The ball being judged isn't in it yet, because
    // judgeTargetBall() adds it after this check.
    std::vector<int> pocketed = state.challengeContext.pocketedTargetBallIds();
    for (const auto& [order, ballIds] : state.targetBallsShotOrderMap) {
        // A negative order means that the ball holds no other back. With orders 1: {3, 5} and 2:
        // {7}, ball 7 is refused while just 3 is down; 3 and 5 themselves may drop in either
        // sequence. The break below relies on the map being walked in ascending order.
        if (order < 0) continue;
        if (order >= targetOrder) break;
        for (const int id : ballIds) {
            const auto found = std::ranges::find(pocketed, id);
            if (found == pocketed.end()) return false;
            pocketed.erase(found);  // two balls may have the same id
        }
    }
    return true;
}

// The second star counts only with the first, the third only with both.
int countStars(const ChallengeContext& context) {
    const CampaignChallengeConfig::Rules& rules = context.challengeRules;
    int stars = 0;
    for (const std::string* const rule : {&rules.star1Rule, &rules.star2Rule, &rules.star3Rule}) {
        if (!ChallengeExpressionEvaluator::didMeetRequirement(*rule, context)) break;
        ++stars;
    }
    return stars;
}

// With the table cleared, only exploding balls can still change the first star.
bool canStillEarnStar(const ChallengeContext& context) {
    ChallengeContext best = context;
    // On the copy the total shrinks to what was hit: with 3 exploding balls and 1 hit it becomes
    // 1, as if none were left over. If even that earns no star, none can be had.
    best.numExplodingBalls = best.explodingBallsHit();
    return countStars(best) > 0;
}

}  // namespace

void ChallengeGameLogicProcessor::onStartShot(State& state) const {
    state.resetState();
    state.challengeContext.startShot();
}

void ChallengeGameLogicProcessor::onBallHitBall(State& state, const PlayedBall& ball, const PlayedBall& hitBall) const {
    // Recorded ahead of the check for the end, so the recorder also gets the hits that follow a
    // verdict, while the statistics stand still.
    state.ballCollisionEventRecorder()->addEvent<Recorder::BallHitBallEvent>(ball.body, hitBall.body);
    if (state.isOver()) return;
    const auto isEither = [&](BallType type) { return ball.isA(type) || hitBall.isA(type); };
    ShotStats& shot = state.challengeContext.currentShot();
    state.cueBallHasHitSomeBall = true;
    shot.obstacleBallTouched |= isEither(BallType::ObstacleBall);
    shot.explodingBallsHit += ball.isA(BallType::ExplodingBall) + hitBall.isA(BallType::ExplodingBall);
    // Touching a dead ball loses at any moment of the shot. Obstacle and non-target balls lose
    // further down, and just when they are what the cue ball meets first.
    if (isEither(BallType::DeadBall)) state.end(lostDueToFoul);

    // collisions serves as a flag here: it goes from 0 to 1 at the cue ball's first hit and is not
    // raised further. Hits between other balls leave it at 0.
    const bool isCueBallsFirstHit = shot.collisions == 0 && ball.body.isCueBall();
    if (!isCueBallsFirstHit) return;
    shot.collisions = 1;
    if (isEither(BallType::ObstacleBall) || isEither(BallType::NonTargetBall)) state.end(lostDueToFoul);
}

void ChallengeGameLogicProcessor::onBallHitRail(State& state, const PoolBallPhysicsBody& ball, int railId) const {
    state.ballCollisionEventRecorder()->addEvent<Recorder::BallHitRailEvent>(ball, railId);
}

void ChallengeGameLogicProcessor::onBallInPocket(State& state, const PlayedBall& ball, int pocketId,
                                                 const AimState* preShotAimState) const {
    state.ballCollisionEventRecorder()->addEvent<Recorder::BallHitPocketEvent>(ball.body, pocketId);
    if (state.isOver()) return;
    if (ball.body.isCueBall()) {
        state.setCueBallInPocket(true);
        state.end(lostDueToScratch);
    } else if (ball.isTargetBall()) {
        // A black ball that is itself a target comes this way too, which is why judgeTargetBall()
        // has its own check for it. The branch below gets the black ball when it is no target.
        judgeTargetBall(state, ball, pocketId, preShotAimState);
    } else if (RuzuDuzuGameLogic::isBlackBall(ball.id())) {
        state.blackBallInPocket = true;
        state.end(lostDueToScratch);
    } else if (ball.isA(BallType::ObstacleBall)) {
        state.challengeContext.currentShot().obstacleBallTouched = true;
    }
    // Asked after the verdict, because it needs the flags and the reason that the branches above
    // have just set.
    if (isValidShotCallOut(state))
        state.challengeContext.currentShot().add(
            kindOfPot(state.ballCollisionEventRecorder()->getFilteredEvents(), {ball.id(), pocketId}));
}

void ChallengeGameLogicProcessor::judgeTargetBall(State& state, const PlayedBall& ball, int pocketId,
                                                  const AimState* preShotAimState) const {
    ChallengeContext& context = state.challengeContext;
    const auto& validPockets = context.challengeRules.validPocketIds;
    // Without a list each pocket is allowed. The pocket is checked before the order, so a ball
    // that is wrong in both ways ends as lostDueToWrongPocket.
    if (validPockets && std::ranges::find(*validPockets, pocketId) == validPockets->end())
        return state.end(lostDueToWrongPocket);
    if (!isPocketedInCorrectorder(ball.role->targetOrder, state)) return state.end(lostDueToWrongOrder);

    ShotStats& shot = context.currentShot();
    // Added before targetBallsRemaining() is asked, so the ball itself no longer counts as
    // remaining. A black ball that is the last target then passes as a right pot, but with 2
    // others left it ends the challenge.
    shot.targetBallsPocketedIds.push_back(ball.id());
    if (RuzuDuzuGameLogic::isBlackBall(ball.id()) && context.targetBallsRemaining() > 0) {
        state.blackBallInPocket = true;
        return state.end(lostDueToScratch);
    }
    state.hasRightBallInPocket = true;
    // Without an aim state the pot still stands; just the two marks for the style of the shot are
    // left as they are.
    if (!preShotAimState) return;
    shot.english |= preShotAimState->isUsingEnglish();
    shot.krellShot |= preShotAimState->forceApplied > ShotStats::MIN_FORCE_TO_BE_CONSIDERED_A_KRELL_SHOT;
}

bool ChallengeGameLogicProcessor::isValidShotCallOut(const State& state) {
    return !state.cueBallInPocket() && state.hasRightBallInPocket &&
           (!state.isOver() || isWon(state.challengeOverReason()));
}

void ChallengeGameLogicProcessor::onEndShot(State& state) const {
    // A shot that touched nothing leaves the break still to be played.
    if (state.cueBallHasHitSomeBall) state.setInBreak(false);
    evaluateChallengeOver(state);
}

void ChallengeGameLogicProcessor::evaluateChallengeOver(State& state) const {
    const ChallengeContext& context = state.challengeContext;
    const bool isCleared = context.targetBallsRemaining() == 0, isTimeUp = context.isTimeExpired();
    // Comes first so that a scratch outweighs stars earned in the same shot. It also covers a
    // restored challenge, where start() may set the cue ball as pocketed without ending the state.
    if (state.cueBallInPocket()) return state.end(lostDueToScratch);
    if (state.isOver()) return;

    // Stars for less than a clear table are kept back as long as more can be won.
    if (isCleared || !CampaignChallengeConfig::Rules::isAllTargetBallsClearedRule(context.challengeRules.star1Rule)) {
        // Three stars end it at once. With 2 stars and shots left play goes on; with 2 stars and
        // the last shot used, it ends as wonWith(2).
        const int stars = countStars(context);
        if (stars == 3 || isCleared || context.areShotsUsedUp() || isTimeUp) state.end(wonWith(stars));
    }
    if (context.areShotsUsedUp()) return state.end(lostDueToNoShotsRemaining);
    if (isTimeUp) return state.end(lostDueToTimeExceeded);
    // A shot limit or a clock ends a cleared table sooner or later. Without either, nothing else
    // would, so the challenge is lost here as soon as no star is within reach.
    const bool endsByItself = context.challengeRules.hasShotLimit() || context.challengeRules.isTimedEvent();
    if (isCleared && !endsByItself && !state.isOver() && !canStillEarnStar(context))
        state.end(lostDueToFailedMinimumRequirements);
}

// ---- the records of a simulated shot ----

void ChallengeGameLogicProcessor::processSimResults(const ShotSimResults& results) const {
    struct Events : ShotEvents {
        const Judge& judge;
        State& state;
        const AimState* aim;
        Events(const Judge& judge, State& state, const AimState* aim) : judge(judge), state(state), aim(aim) {}

        void onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall, Vec3) override {
            judge.onBallHitBall(state, ball, hitBall);
        }
        void onBallHitRail(const PoolBallPhysicsBody& ball, int railId) override {
            judge.onBallHitRail(state, ball, railId);
        }
        void onBallInPocket(const PlayedBall& ball, int pocketId) override {
            judge.onBallInPocket(state, ball, pocketId, aim);
        }
    };
    // The cast throws if the results carry the state of another game. The state is changed through
    // the pointer although results is const.
    auto& state = dynamic_cast<State&>(*results.gameState);
    Events events(*this, state, results.preShotAimState.get());
    onStartShot(state);
    readShot(results, events);
    onEndShot(state);
}

ChallengeGameLogicProcessor::Trial ChallengeGameLogicProcessor::judgeTrial(const ShotInfo& /*shot*/,
                                                                           const ShotSimResults& results) const {
    processSimResults(results);
    const auto& state = dynamic_cast<const State&>(*results.gameState);
    // A loss outranks a pot: a shot that sinks a target ball and then the cue ball is a Foul.
    if (state.isOver() && !isWon(state.challengeOverReason())) return Trial::Foul;
    return state.hasRightBallInPocket ? Trial::Pot : Trial::Legal;
}
