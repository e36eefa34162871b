/*
 * Holds together what the simulation and the playback of one shot share. The constructor copies
 * the balls' bodies, so that the simulation moves its own set, and maps each copy back to the
 * listener of its scene ball. Reports arrive through a sink and gather in one list. The status
 * steers the playback, and a change of it also ends a running slow motion and restores the time
 * scale.
 */
#include "game/table/physics/SimConfig.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "game/core/time/TimeUtil.h"
#include "game/table/cameras/WatchCameraSequence.h"
#include "game/table/modes/GameTimeManager.h"
#include "game/table/modes/PoolGameSettings.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/physics/PoolBall.h"

namespace {

constexpr float slowMotionScale = 0.1f, slowMotionSeconds = 1;

class ReportsToMain final : public SimProgressSink {
public:
    using Report = std::shared_ptr<const SimProgress>;
    ReportsToMain(const Owner& owner, std::function<void(Report)> listener) : progress(owner, std::move(listener)) {}
    void report(const Report& report) override { progress.report(report); }

private:
    const Progress<Report> progress;
};

}  // namespace

SimConfig::SimConfig(std::shared_ptr<RuzuDuzuPlayer> shotPlayer, std::vector<Ref<PoolBall>> poolBalls,
                     const FImpulse& fImpulse, std::shared_ptr<const AimState> shotAimState, bool recordSimUpdates)
    : fImpulse(fImpulse),
      shotAimState(std::move(shotAimState)),
      shotPlayer(std::move(shotPlayer)),
      poolBalls(std::move(poolBalls)),
      simulateAndForget(!recordSimUpdates),
      canPlaySpecialEffects(WatchCameraSequence::canUseSpecialEffectCamera(fImpulse.impulse.to<Vec3>())),
      playbackSpeed(currentPlaybackSpeed()) {
    // The parameter of the same name has been moved from by now, so the loop has to go through the
    // member.
    for (const Ref<PoolBall>& ball : this->poolBalls) {
        // Must come before the copy, or the simulation would start from an older pose of the body.
        ball->syncSceneTransform();
        bodies.push_back(std::make_shared<PoolBallPhysicsBody>(ball->listener->body()));
        listeners[bodies.back().get()] = ball->listener;
    }
}

float SimConfig::currentPlaybackSpeed() {
    const PoolGameSettings* const settings = PoolGameSettings::instance();
    return settings ? settings->simPlaybackSpeedScale() : 1;
}

MiscForces SimConfig::convertToSimMiscForce(const std::vector<NoStopForce>& forces) {
    MiscForces converted;
    for (const NoStopForce& force : forces)
        converted.push_back(std::make_shared<FNoStopForce>(FVector3::from(force.pointOfOrigin), Fix64(force.radius)));
    return converted;
}

std::shared_ptr<SimProgressSink> SimConfig::simProgressUpdates() {
    if (simulateAndForget) return nullptr;
    return std::make_shared<ReportsToMain>(
        *this, [this](std::shared_ptr<const SimProgress> report) { reports.push_back(std::move(report)); });
}

void SimConfig::onStartingActualShot() { shotStartTime = TimeUtil::gameTimeNow(); }

// The token reaches the simulation and the flag the playback. The time scale is restored too, or a
// shot cancelled in slow motion would leave the game slow.
void SimConfig::cancelSim() {
    cancellation.cancel();
    stopped = true;
    endSlowMotion();
}

// Setting the current status again does nothing, so an easing under way isn't restarted.
void SimConfig::setSimStatus(SimStatus next) {
    if (next == status) return;
    status = next;
    endSlowMotion();
    if (next == SimStatus::EASE_FROM_SLOW_TO_NORMAL_MOTION) easeSpeedToNormalMotion().forget();
}

void SimConfig::endSlowMotion() {
    if (slowMotion) slowMotion->cancel();
    slowMotion.reset();
    GameTimeManager::setTimeScale(1, true);
}

Task<> SimConfig::easeSpeedToNormalMotion() {
    const CancellationToken token = slowMotion.emplace().token();
    GameTimeManager::setTimeScale(slowMotionScale, true);
    // Counts unscaled time, since the slowed clock would stretch the very second it measures.
    // Halfway, at 0.5, the scale is 0.1 + 0.9 * 0.5 = 0.55.
    for (float elapsed = 0; elapsed < slowMotionSeconds; elapsed += gameClock().unscaledDeltaTime()) {
        GameTimeManager::setTimeScale(slowMotionScale + (1 - slowMotionScale) * elapsed / slowMotionSeconds, false);
        co_await nextFrame(token);
    }
    status = SimStatus::NORMAL;
    endSlowMotion();
}
