/*
 * Simulates the shot being aimed and draws the paths of the cue ball, the target ball and a
 * further ball as lines. simulatePreviewLine fills one of two result buffers and returns null when
 * there is nothing new to draw; otherwise the caller can hand the result to drawStandardLine. A
 * new simulation cancels the one before. Calling hide cancels it too and forgets the last impulse,
 * so that the same shot can be simulated again. Frames move the lines' texture at a speed that
 * follows the power slider.
 */
#include "game/table/shot/SimBasedPreviewLine.h"

#include <cmath>

#include "engine/async/Clock.h"
#include "engine/base/Cancellation.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Resources.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/render/parts/BallSetData.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"

namespace {

constexpr float slowestLine = 0.7f, fastestLine = 5;  // how fast their texture runs
constexpr float steepStep = 0.01f;                    // metres between two points of a path

std::optional<Vec3> lastOf(const std::vector<Vec3>& path, bool isWanted) {
    return isWanted && !path.empty() ? std::optional(path.back()) : std::nullopt;
}

}  // namespace

void SimBasedPreviewLine::describe(TypeDescription<SimBasedPreviewLine>& type) {
    type.name("SimBasedPreviewLine")
        .base<Component>()
        .field("settings", &SimBasedPreviewLine::settings)
        .field("aimLine", &SimBasedPreviewLine::aimLine)
        .field("targetLine", &SimBasedPreviewLine::targetLine)
        .field("comboLine", &SimBasedPreviewLine::comboLine)
        .field("cueStickController", &SimBasedPreviewLine::cueStickController);
}

void SimBasedPreviewLine::onWake() {
    for (PreviewLine* const line : lines()) line->init(settings);
    ballLooks = resources().load<BallSetData>("looks/balls");
    for (auto& result : results) result = std::make_shared<PartialPoolPhysicsSimulationData>();
    PoolCameraManager::onSwitchingView().add(*this, [this] { onSwitchingView(); });
    // Called once by hand, because is3DCamera must be right before the view switches for the first
    // time.
    onSwitchingView();
}

// ---- simulation ----

Task<SimBasedPreviewLine::Result> SimBasedPreviewLine::simulatePreviewLine(FImpulse impulse, PreviewLineConfig config) {
    // Repeating the last finished shot with an equal config starts nothing and leaves a running
    // simulation alone.
    if (impulse == simImpulse && config.Equals(simConfig)) co_return nullptr;
    running.cancel();
    running = {};
    // A copy is kept because a later call replaces `running`; through it this call still learns
    // that it was cancelled.
    const CancellationSource own = running;
    const auto result = co_await cueStickController->poolEngineManager->physicsManager->getPreviewSimResult(
        {.poolBalls = cueStickController->allPoolBalls(),
         .fImpulse = impulse,
         .previewLineConfig = config.lengths(),
         .token = own.token(),
         .result = results[shown == results[0] ? 1 : 0]});
    // Must come before any member is read, since the component may be gone after the wait.
    if (!isAlive()) throw CancelledException();  // the table was left meanwhile
    const bool isMatchOver = !cueStickController->poolEngineManager;
    if (own.isCancelled() || !result || isMatchOver) co_return nullptr;
    // Remembered only on success, so a failed or cancelled run can be repeated with the same
    // impulse.
    simImpulse = impulse;
    simConfig = config;
    shown = result;
    co_return result;
}

void SimBasedPreviewLine::hide() {
    running.cancel();
    shown = nullptr;
    simImpulse = {};
    lineSpeedTarget = slowestLine;
    setFadeOverride(false);
}

void SimBasedPreviewLine::setFadeOverride(bool fadeOn) {
    isShown = fadeOn;
    for (PreviewLine* const line : lines()) line->setFadeOverride(fadeOn);
}

// ---- drawing ----

void SimBasedPreviewLine::drawStandardLine(const Result& result) {
    if (result->cueballPositions.empty()) return;
    const bool isFoul = isInvalidShot(*result);
    setFadeOverride(true);
    drawAimLine(*result, isFoul);
    drawTargetLines(*result, isFoul);
    setColor(*result);
    for (PreviewLine* const line : lines()) line->setInvalidTarget(isFoul);
    if (is3DCamera) aimLine.setShadow(hasCurvature(result->cueballPositions), false);
    updateLines(0);
}

// Off the table, or at a ball that the player may not hit first.
bool SimBasedPreviewLine::isInvalidShot(const PartialPoolPhysicsSimulationData& result) const {
    const auto& table = *cueStickController->poolEngineManager->physicsManager;
    const BallListener* const target = result.targetPoolBallListener();
    return !table.tableOuterBounds().contains(result.cueballPositions.back()) ||
           (target && !cueStickController->player->isHittingCorrectBall(*target));
}

// Segment 0 is the way to the first hit. With a kick, segment 1 shows it and segment 2 the
// reflection after the target ball; without one, segment 1 is the reflection. A foul drops the
// reflection but keeps the kick.
void SimBasedPreviewLine::drawAimLine(const PartialPoolPhysicsSimulationData& result, bool isFoul) {
    const auto& kick = result.kickLinePositions;
    const auto& reflection = result.cueballReflectionPositions;
    const auto hitPoint =
        result.targetBallPositions.size() > 1 ? std::optional(result.targetBallPositions.front()) : std::nullopt;
    aimLine.show(0, result.cueballPositions, lastOf(result.cueballPositions, result.cueballHitTargetBallOrRail),
                 hitPoint);
    aimLine.hide(1);
    aimLine.hide(2);
    if (!result.cueballHitTargetBallOrRail) return;
    if (kick.size() > 1) {
        aimLine.setVariableLineLength(1, lengths.kick);
        aimLine.show(1, kick, lastOf(kick, bool(result.targetPoolBall)), hitPoint);
        if (result.targetPoolBall && !isFoul) aimLine.show(2, reflection);
    } else if (!isFoul) {
        aimLine.setVariableLineLength(1, lengths.cueBall);
        aimLine.show(1, reflection);
    }
}

void SimBasedPreviewLine::drawTargetLines(const PartialPoolPhysicsSimulationData& result, bool isFoul) {
    using CollisionType = PartialPoolPhysicsSimulationData::CollisionType;
    // Hidden first, since a foul or a shorter result returns early and would leave the previous
    // segments on screen.
    targetLine.hide(0);
    targetLine.hide(1);
    comboLine.hide(0);
    if (isFoul || !result.cueballHitTargetBallOrRail) return;
    const auto& path = result.targetBallPositions;
    const bool hitsMore = path.size() > 1 && result.targetBallCollisionType != CollisionType::None;
    targetLine.show(0, path, lastOf(path, hitsMore));
    if (!hitsMore) return;
    targetLine.setVariableLineLength(
        1, result.targetBallCollisionType == CollisionType::Rail ? lengths.bank : lengths.carom);
    targetLine.show(1, result.targetBallReflectionPositions);
    comboLine.show(0, result.comboBallPositions);
}

void SimBasedPreviewLine::setColor(const PartialPoolPhysicsSimulationData& result) {
    const auto colorOf = [&](const Ref<PoolBall>& ball) {
        const auto* const look = ball && ballLooks ? ballLooks->lookOf(*ball) : nullptr;
        return look ? look->previewLineColor : settings.defaultColor;
    };
    aimLine.setColor(settings.defaultColor);
    targetLine.setColor(colorOf(result.targetPoolBall));
    comboLine.setColor(colorOf(result.comboPoolBall));
}

bool SimBasedPreviewLine::hasCurvature(std::span<const Vec3> positions) {
    for (std::size_t i = 1; positions.size() > 3 && i + 1 < positions.size(); ++i) {
        const float before = positions[i].y - positions[i - 1].y, after = positions[i + 1].y - positions[i].y;
        if (before * after > 0 && (std::abs(before) > steepStep || std::abs(after) > steepStep)) return true;
    }
    return false;
}

// ---- frames ----

void SimBasedPreviewLine::setCueSliderValue(float value) {
    // Half a pull gives 0.7 + 0.5 * 4.3 = 2.85; values outside 0 to 1 are clamped.
    lineSpeedTarget = slowestLine + clamp01(value) * (fastestLine - slowestLine);
}

void SimBasedPreviewLine::onFrame() {
    const float timestep = gameClock().deltaTime();
    if (timestep == 0) return;
    // A frame of 0.02 seconds closes a tenth of the gap, so 0.7 goes to 1.13 on the way to 5. The
    // offset sums speed times time, so a change of speed doesn't make the texture jump.
    lineSpeed = lerp(lineSpeed, lineSpeedTarget, 5 * timestep);
    lineSpeedOffset += timestep * lineSpeed;
    if (isShown) updateLines(timestep);
}

void SimBasedPreviewLine::updateLines(float timestep) {
    for (PreviewLine* const line : lines()) line->update(lineSpeedOffset, is3DCamera, timestep);
}

void SimBasedPreviewLine::onSwitchingView() {
    const auto* const cameras = PoolCameraManager::instance();
    is3DCamera = cameras && cameras->isIn3DView();
    // `shown` is null before the first result and after hide, and the shadow is then off.
    aimLine.setShadow(is3DCamera && shown && hasCurvature(shown->cueballPositions), true);
}
