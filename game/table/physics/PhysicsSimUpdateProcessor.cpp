/*
 * Plays the reports of simulated shots in the scene, with one routine for each shot.
 * `startPlayback` starts the routine, which takes the reports in order: periodic updates move the
 * balls through `showBall`, while collisions, pocketings and jumps reach the `BallListener`s
 * through `showEvent`. The shots share `live`, which a shot enters before its start is announced
 * and leaves in `stopMove`, at its normal end or when it is forced to stop. Listeners are called
 * through `tell`, so an exception from one of them is reported and the playback goes on.
 */
#include "game/table/physics/PhysicsSimUpdateProcessor.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/base/Log.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"

namespace {

// Seconds that one periodic update lasts. A fixed step at least this long takes a whole update;
// shorter steps share one.
constexpr float reportInterval = 1.f / 60;

// None when the ball was taken off the table meanwhile.
BallListener* listenerOf(const SimConfig& simConfig, const BallBody& ball) {
    const auto found = simConfig.physicsBodyListeners().find(ball.get());
    if (found == simConfig.physicsBodyListeners().end() || !found->second || !found->second->poolBall) return nullptr;
    return found->second.get();
}

// Whoever fails when he hears of a ball must not hold up the shot.
template<class F>
void tell(F news) {
    try {
        news();
    } catch (...) {
        reportFailure(FailureKind::callback, std::current_exception(), "playback of a shot");
    }
}

// Compares the ball's state before and after the copy, so that starting and stopping are told once
// for each change. `ahead` moves on the ball's own body and leaves the report as it was, so the
// next call begins from the reported state again.
void showBall(BallListener& ball, const BallMotion& reported, Fix64 ahead) {
    PoolBallPhysicsBody& body = ball.body();
    const bool wasMoving = ball.inMove(), wasInPocket = ball.ballInPocket();
    body.copyState(reported);
    if (ahead > Fix64::zero) body.simpleForward(ahead);
    // A ball in a pocket rolls along the pocket's own path.
    if (!wasInPocket) ball.poolBall->syncBodyProperties();
    if (ball.inMove()) {
        ball.OnMove();
        if (!wasMoving) ball.OnStartMove();
    } else if (wasMoving) {
        ball.OnStopMove();
    }
}

}  // namespace

void PhysicsSimUpdateProcessor::onDestroy() { forceStopMove(nullptr); }

void PhysicsSimUpdateProcessor::startPlayback(const std::shared_ptr<SimConfig>& simConfig) {
    startRoutine(processSimProgress(simConfig));
}

Routine PhysicsSimUpdateProcessor::processSimProgress(std::shared_ptr<SimConfig> simConfig) {
    simConfig->onStartingActualShot();
    // Comes before the announcement, so that whoever hears of the start already finds the shot in
    // progress.
    live.push_back(simConfig);
    tell([&] { onShotStarted(*simConfig); });
    const SimProgressList& reports = simConfig->simProgressResults();
    for (std::size_t next = 0; !simConfig->stopPlayingSim();) {
        // The worker may still be adding reports, so the size is read anew in each pass, and
        // running out of reports means waiting, not the end. The end is a `SimComplete` or a stop.
        if (simConfig->pausePlayingSim() || next == reports.size()) {
            co_yield nextFixedStep();
            continue;
        }
        // The shared copy keeps the report alive over the waits below.
        const std::shared_ptr<const SimProgress> report = reports[next++];
        if (const auto* const update = dynamic_cast<const SimPeriodicUpdate*>(report.get())) {
            updateBalls(update->balls, *simConfig);
            if (gameClock().fixedTimeStep >= reportInterval) {
                co_yield nextFixedStep();
                continue;
            }
            // In slow motion one report lasts several steps.
            for (float ahead = 0; ahead < reportInterval;) {
                co_yield nextFixedStep();
                if (simConfig->stopPlayingSim()) break;
                // With a fixed step of 1/120 s a report is shown at once, then 1/120 s ahead after
                // one step and 1/60 s ahead after the second, which ends the loop. At a playback
                // speed of 0.5 the balls are moved on by half of that.
                ahead += gameClock().fixedTimeStep;
                updateBalls(update->balls, *simConfig, Fix64(ahead * simConfig->playbackSpeed));
            }
        } else if (const auto* const forces = dynamic_cast<const SimExternalForceApplied*>(report.get())) {
            for (const auto& force : forces->externalForces) tell([&] { beforeExternalForce(*force, *simConfig); });
            co_yield seconds(EXTERNAL_FORCE_DELAY);
        } else if (dynamic_cast<const SimComplete*>(report.get())) {
            // The shot leaves `live` first, so that a listener to its end no longer finds it in
            // progress.
            stopMove(simConfig);
            tell([&] { onShotEnded(*simConfig); });
            co_return;
        } else {
            showEvent(*report, *simConfig);
        }
    }
    // After a forced stop the balls may already be part of the next shot.
    if (std::ranges::find(live, simConfig) != live.end()) stopMove(simConfig);
}

void PhysicsSimUpdateProcessor::updateBalls(const std::vector<SimPoolPhysicsBodyWrapper>& balls,
                                            const SimConfig& simConfig, Fix64 ahead) {
    for (const auto& [simBall, reported] : balls)
        if (BallListener* const ball = listenerOf(simConfig, simBall)) tell([&] { showBall(*ball, *reported, ahead); });
}

void PhysicsSimUpdateProcessor::showEvent(const SimProgress& report, const SimConfig& simConfig) {
    if (const auto* const collision = dynamic_cast<const SimCollision*>(&report)) {
        for (const auto& [contact, copy] : collision->ballBallCollisionResults) {
            BallListener* const ball = listenerOf(simConfig, contact.ball1);
            BallListener* const other = listenerOf(simConfig, contact.ball2);
            if (ball && other)
                tell([&] { ball->OnHitBall(*other, contact.contactPoint.to<Vec3>(), report.timeElapsed); });
        }
        for (const auto& [contact, copy] : collision->ballTableCollisionResults) {
            BallListener* const ball = listenerOf(simConfig, contact.ball);
            if (!ball || contact.type != BallTableCollisionType::BallTableBoundary) continue;
            ball->body().position = copy.ball->position;  // the rules ask how near a pocket it touched the cushion
            // Two separate calls, so that a failure in the first doesn't keep the rail's id from
            // being told.
            tell([&] { ball->OnHitBoard(); });
            tell([&] { ball->OnHitRail(contact.railId); });
        }
    } else if (const auto* const pocketed = dynamic_cast<const SimBallPocketed*>(&report)) {
        BallListener* const ball = listenerOf(simConfig, pocketed->pocketBall.simBall);
        if (!ball) return;
        // Puts the ball where it fell in before telling it. While it is in the pocket `showBall`
        // leaves its place in the scene alone, and `Pocket` begins the path from there.
        ball->body().copyState(*pocketed->pocketBall.progressReportingSimBall);
        ball->poolBall->syncBodyProperties();
        tell([&] { ball->OnEnterPocket(*pocketListeners.at(pocketed->pocketInd)); });
    } else if (const auto* const jumped = dynamic_cast<const SimBallJumpedOutOfTable*>(&report)) {
        if (BallListener* const ball = listenerOf(simConfig, jumped->jumpedBall.simBall))
            tell([&] { ball->OnBallOutofTable(); });
    }
}

// Balls at rest are passed over, so they don't hear of a second stop. For a shot that has already
// left `live` the erasing does nothing.
void PhysicsSimUpdateProcessor::stopMove(const std::shared_ptr<SimConfig>& simConfig) {
    for (const Ref<PoolBall>& ball : simConfig->poolBalls) {
        if (!ball || !ball->listener || !ball->listener->inMove()) continue;
        ball->listener->body().forceStop();
        tell([&] { ball->listener->OnStopMove(); });
    }
    std::erase(live, simConfig);
}

void PhysicsSimUpdateProcessor::forceStopMove(const std::shared_ptr<RuzuDuzuPlayer>& player) {
    // Walks a copy, because `stopMove` erases from `live`.
    for (const std::shared_ptr<SimConfig>& simConfig : std::vector(live)) {
        if (player && simConfig->actualShotPlayer != player) continue;
        simConfig->cancelSim();
        stopMove(simConfig);
    }
}
