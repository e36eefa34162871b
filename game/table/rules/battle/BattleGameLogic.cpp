/*
 * Scores a battle rack shot by shot, turning contacts, pots and balls at rest into points and
 * counts. A rack begins with start; onStartShot then opens an entry for the shot, the contact
 * handlers fill it, and onEndShot adds the balls lying on target rings. A simulated shot goes
 * through the same judging functions with a state and stats of its own, so forecast and live play
 * follow one set of rules. The live game state sits outside the object and is shared through
 * gameState until start or Deactivate drops it.
 */
#include "game/table/rules/battle/BattleGameLogic.h"

#include "engine/base/PerRun.h"
#include "engine/scene/Object.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/ShotStats.h"
#include "game/table/rules/scoring/BallRoles.h"
#include "game/table/rules/scoring/ShotEvents.h"

using BallType = ChallengeBall::BallType;
using Recorder = BallCollisionEventRecorder;

namespace {
PerRun<std::shared_ptr<BattleGameLogic::BattleGameState>> state;

bool isKrellShot(const ShotSimResults& results) {
    // Results without an aim state count as no krell shot, and so does a force of exactly the
    // limit.
    return results.preShotAimState &&
           results.preShotAimState->forceApplied > ShotStats::MIN_FORCE_TO_BE_CONSIDERED_A_KRELL_SHOT;
}

}  // namespace

bool BattlePoolPlayer::isHittingCorrectBall(const BallListener& ball) const {
    return ball.poolBall && !ball.poolBall->isDeadBall();
}

std::shared_ptr<BattleGameLogic::BattleGameState> BattleGameLogic::gameState() {
    // After a reset the next caller gets a new state, while a pointer kept from before still leads
    // to the old one.
    if (!*state) *state = std::make_shared<BattleGameState>();
    return *state;
}
void BattleGameLogic::Deactivate() {
    RuzuDuzuGameLogic::Deactivate();
    state->reset();
}
void BattleGameLogic::BattleGameState::resetState() {
    // The recorder is replaced and not emptied, so a holder of the last shot's recorder keeps its
    // events. The break flag is left alone, since it has to outlive a single shot.
    setBallCollisionEventRecorder(std::make_shared<Recorder>());
    cueBallHasHitSomeBall = false;
    setCueBallInPocket(false);
}

// ---- a rack ----

void BattleGameLogic::start(Object& ballGroup, const std::vector<Ref<PoolBall>>& balls,
                            const PoolBattleClientProgress::ProgressData* existingProgress, bool isRackedGroup) {
    // Dropped first, so that no flag of the previous rack carries over into this one.
    state->reset();
    challengeContext = existingProgress ? existingProgress->context : BattleChallengeContext();
    gameState()->resetState();
    // A resumed rack is never taken for a break, whatever its layout.
    gameState()->setInBreak(!existingProgress && isRackedGroup);
    if (existingProgress) {
        restoreBalls(balls, existingProgress->ballMechStates);
        // Has to follow resetState, which would clear the flag again. The first ball is taken for
        // the cue ball, so the list must start with it and can't be empty.
        gameState()->setCueBallInPocket(balls.front()->inPocket());
    }
    orderedTargetBalls = ballsInOrder(balls, BallType::TargetBall);
    // Overwrites the count that came with restored progress, so the number follows from the balls
    // actually given.
    challengeContext.numTargetBalls = static_cast<int>(orderedTargetBalls.size());

    targetRings.clear();
    std::vector<PoolBall*> tracked;
    for (const Ref<PoolBall>& ball : orderedTargetBalls) tracked.push_back(ball.get());
    const auto* const targets = stageConfig->targetRingConfig();
    for (TargetRingController* const ring : ballGroup.getComponentsInChildren<TargetRingController>()) {
        ring->setBallsToTrack(tracked);
        if (targets) ring->setNumRings(static_cast<int>(targets->ringPoints.size()));
        // The list is empty only while the first ring is handled, so just that one gets true.
        ring->animateOn(targetRings.empty());  // one sound is enough
        targetRings.emplace_back(ring);
    }
}
PoolBall* BattleGameLogic::getNextTargetBall() const { return firstOnTable(orderedTargetBalls); }

// ---- a shot ----

void BattleGameLogic::onStartShot() {
    // The new recorder and the new stats entry belong together. liveShot refers to the last entry,
    // so contacts may be judged only after the rack's first shot has been opened.
    gameState()->resetState();
    challengeContext.startShot();
}

int BattleGameLogic::onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall) {
    return judgeContact(liveShot(), ball, hitBall);
}
void BattleGameLogic::onBallHitRail(const PoolBallPhysicsBody& ball, int railId) {
    gameState()->ballCollisionEventRecorder()->addEvent<Recorder::BallHitRailEvent>(ball, railId);
}
int BattleGameLogic::onBallInPocket(const PlayedBall& ball, int pocketId, int& consecutiveShotsMade) {
    return judgePot(liveShot(), ball, pocketId, consecutiveShotsMade);
}

int BattleGameLogic::judgeContact(const Shot& shot, const PlayedBall& ball, const PlayedBall& hitBall) const {
    shot.state.ballCollisionEventRecorder()->addEvent<Recorder::BallHitBallEvent>(ball.body, hitBall.body);
    // The cue ball may be reported as either ball of the pair, so both are checked.
    shot.state.cueBallHasHitSomeBall |= ball.body.isCueBall() || hitBall.body.isCueBall();
    const bool isExplosion = ball.isA(BallType::ExplodingBall) || hitBall.isA(BallType::ExplodingBall);
    // Two exploding balls that touch each other cost the loss once, not twice.
    const int points = isExplosion ? -stageConfig->pointsLostForExplosion : 0;
    shot.stats.points += points;
    return points;
}

int BattleGameLogic::judgePot(const Shot& shot, const PlayedBall& ball, int pocketId, int& consecutiveShotsMade) const {
    const auto log = shot.state.ballCollisionEventRecorder();
    // Recorded before the kind is asked for, because kindOfPot looks at the events including this
    // one.
    log->addEvent<Recorder::BallHitPocketEvent>(ball.body, pocketId);
    shot.stats.add(RuzuDuzuGameLogicProcessor::kindOfPot(log->getFilteredEvents(), {ball.id(), pocketId}));
    int points = 0;
    if (ball.body.isCueBall()) {
        shot.state.setCueBallInPocket(true);
        shot.stats.fouled = true;
        consecutiveShotsMade = 0;
        // What the shot had earned before stays: with 8 points so far and a loss of 5 it ends at
        // 3.
        points = -stageConfig->pointsLostForScratch;
    } else if (ball.isTargetBall()) {
        // The worth is read before the run grows, so the first target ball of a run is priced with
        // a streak of 0.
        points = pointsForTargetBall(pocketId, consecutiveShotsMade);
        ++shot.stats.targetBallsPocketed;
        ++consecutiveShotsMade;
    } else if (ball.isA(BallType::NothingBall)) {
        ++shot.stats.nothingBallsPocketed;
    }
    shot.stats.points += points;
    return points;
}

int BattleGameLogic::pointsForTargetBall(int pocketId, int streak) const {
    // In a six-ball stage each target ball is worth one point. A stage with neither six-ball nor
    // mania settings gets 0 from the other branch: the ball is counted but earns nothing.
    return stageConfig->isSixBallConfig() ? 1 : getSixBallManiaPocketPoints(pocketId, streak);
}
int BattleGameLogic::getSixBallManiaPocketPoints(int pocketId, int streak) const {
    // If pointsAt gives 20 and the pocket's step is 5, the ball is worth 15.
    const SixBallManiaStageConfig* const mania = stageConfig->sixBallManiaConfig();
    // The base is what the second ball of a run is worth; the first one lies a step below.
    return mania ? mania->pointsAt(pocketId, streak) - mania->pocketPointsIncr.of(pocketId) : 0;
}

int BattleGameLogic::onEndShot(std::vector<RingHit>& hits) {
    // A shot in which the cue ball touched no ball leaves the break still to be made.
    if (gameState()->cueBallHasHitSomeBall) gameState()->setInBreak(false);
    bool anyBallsOnTarget = false;
    // All rings finish before the sound is triggered, so that one sound from the first ring can
    // speak for all of them.
    for (const Ref<TargetRingController>& ring : targetRings) ring->onEnd([&](int) { anyBallsOnTarget = true; });
    if (!targetRings.empty()) targetRings.front()->triggerBallsStoppedSFX(anyBallsOnTarget);

    // The points returned are those of this last step alone. What the contacts earned was returned
    // when they happened, and adding it again would count it twice.
    int points = 0;
    for (const Ref<PoolBall>& ball : orderedTargetBalls)
        if (!ball->inPocket()) points += judgeRest(challengeContext.currentShot(), ball->id, ball->position(), hits);
    return points;
}

int BattleGameLogic::judgeRest(ShotStats& shot, int ballId, Vec3 position, std::vector<RingHit>& hits) const {
    const TargetChallengeStageConfig* const targets = stageConfig->targetRingConfig();
    if (!targets) return 0;
    int points = 0;
    // Each ring is asked separately, so a ball that lies on two of them counts as two hits and
    // earns both.
    for (const Ref<TargetRingController>& ring : targetRings) {
        const std::optional<int> index = ring->getRingIndex(position);
        if (!index) continue;
        shot.bullsEyeCount += *index == 0;
        ++shot.targetHitCount;
        // A ring index without an entry in the table still counts as a hit but brings no points.
        if (const int* const worth = targets->ringPoints.find(*index)) points += *worth;
        hits.push_back({ballId, *index, ring->numRings()});
    }
    shot.points += points;
    return points;
}

void BattleGameLogic::onShotSimResultsEvent(const ShotSimResults& results) {
    // Results may arrive before the rack has a shot, when there is no entry to mark. A flag once
    // set stays set.
    if (!challengeContext.shotStats.empty()) challengeContext.currentShot().krellShot |= isKrellShot(results);
}

BattleGameLogic::ShotStats BattleGameLogic::foresee(const ShotSimResults& results, int& consecutiveShotsMade) const {
    // Feeds the simulated events to the judges that live play uses. The points they return can be
    // ignored, as the stats add them up.
    struct Events : ShotEvents {
        const BattleGameLogic& rules;
        const Shot& shot;
        int& run;
        Events(const BattleGameLogic& rules, const Shot& shot, int& run) : rules(rules), shot(shot), run(run) {}

        void onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall, Vec3) override {
            rules.judgeContact(shot, ball, hitBall);
        }
        void onBallHitRail(const PoolBallPhysicsBody& ball, int railId) override {
            shot.state.ballCollisionEventRecorder()->addEvent<Recorder::BallHitRailEvent>(ball, railId);
        }
        void onBallInPocket(const PlayedBall& ball, int pocketId) override {
            rules.judgePot(shot, ball, pocketId, run);
        }
    };
    // This local state hides the shared one of the same name, which keeps the live recorder and
    // flags untouched.
    BattleGameState state;
    state.resetState();
    ShotStats stats;
    stats.krellShot = isKrellShot(results);
    const Shot shot{state, stats};
    Events events(*this, shot, consecutiveShotsMade);
    readShot(results, events);

    std::vector<RingHit> hits;
    for (std::size_t i = 0; i < results.ballsStateAfterShot.size(); ++i) {
        const BallMechanicalData& ball = results.ballsStateAfterShot[i];
        // Balls and their final states are matched by index, so both lists must have the same
        // order.
        if (PoolBall::isTargetBall(results.simConfig->poolBalls[i].get()) && !ball.isInPocket())
            judgeRest(stats, ball.id, ball.position.to<Vec3>(), hits);
    }
    // From a run of 3, a shot without any pot gives 0, a nothing ball alone leaves 3, and a target
    // ball followed by the cue ball goes to 4 and then to 0.
    if (!stats.isASuccessfulShot()) consecutiveShotsMade = 0;
    return stats;
}
