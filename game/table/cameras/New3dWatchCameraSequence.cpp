#include "game/table/cameras/New3dWatchCameraSequence.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/table/cameras/CameraSequence2D.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/PoolCameraUtils.h"
#include "game/table/cameras/UprightLens.h"
#include "game/table/cameras/WatchCameraSequence.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"

namespace {

constexpr float SCREEN_EDGE_GUTTER = 0.2f;
constexpr float LOOKAHEAD_PROJ_TIME = 0.51f;
constexpr float DIST_SQD_SWITCH_THRESHOLD = 0.36f;
constexpr float TIME_NEEDED_FOR_POCKET_VIEW = 1;  // seconds until the ball drops
constexpr float TIME_HOLD_BEFORE_REVERSE_VIEW = 0.4f, WINNING_SHOT_IN_POCKET_HOLD = 2;
constexpr float REVERSE_POCKET_OFFSET = 0.3f, REVERSE_POCKET_FOV = 100;
constexpr float WIN_CAM_OFFSET = 0.4f, WIN_CAM_FOV = 20, WIN_ZOOM_END = 0.05f;
constexpr float POCKET_NEAR_MISS_DIST = 0.21f;

// How much a camera's view resembles the present one.
float likeness(const Transform& camera, const Transform& now) {
    constexpr float DIST_SCALE = 2, DOT_WEIGHT = 0.8f;
    const float direction = clamp01(dot(now.forward(), camera.forward()));
    const float nearness = clamp01(1 - squaredLength(now.position() - camera.position()) / DIST_SCALE);
    return DOT_WEIGHT * direction + (1 - DOT_WEIGHT) * nearness;
}

const SimBallPocketed* findPocketing(const ShotSimResults& results, int ballId) {
    for (const auto& report : results.shotResults)
        if (const auto* const pocketed = dynamic_cast<const SimBallPocketed*>(report.get()))
            if (pocketed->pocketBall.simBall->id == ballId) return pocketed;
    return nullptr;
}

}  // namespace

void New3dWatchCameraSequence::describe(TypeDescription<New3dWatchCameraSequence>& type) {
    type.name("New3dWatchCameraSequence")
        .base<PoolCameraSequence>()
        .field("subCamerasClose", &New3dWatchCameraSequence::subCamerasClose)
        .field("subCamerasFar", &New3dWatchCameraSequence::subCamerasFar)
        .field("closeCamera", &New3dWatchCameraSequence::closeCamera)
        .field("scratchCamera", &New3dWatchCameraSequence::scratchCamera)
        .field("winCamera", &New3dWatchCameraSequence::winCamera)
        .field("dummyCamera", &New3dWatchCameraSequence::dummyCamera);
}

void New3dWatchCameraSequence::onWake() {
    if (EventBusRef::instanceValid())
        EventBusRef::instance()->eventBus().subscribe<ShotSimulationCompleteEvent>(
            *this, [this](const ShotSimulationCompleteEvent& event) { onSimulationFinished(event); });
    bestCam = subCamerasClose.at(0);
}

RigCamera* New3dWatchCameraSequence::rigCamera() const { return bestCam.get(); }

void New3dWatchCameraSequence::setGameControllers(PoolEngineManager& engine) {
    PoolCameraSequence::setGameControllers(engine);
    const Bounds cloth = physicsManager->clothBounds();
    playableBounds = {Plane::through(cloth.min(), {1, 0, 0}), Plane::through(cloth.max(), {-1, 0, 0}),
                      Plane::through(cloth.min(), {0, 0, 1}), Plane::through(cloth.max(), {0, 0, -1})};
}

// ---- entering and leaving ----

void New3dWatchCameraSequence::beforeEnter() {
    if (isActive) return;
    isActive = true;
    if (physicsManager) {
        pocketToken = physicsManager->OnBallHitPocket.add(
            *this, [this](BallListener& ball, PocketListener&) { onBallEnterPocket(ball); });
        hitToken = physicsManager->OnBallHitBall.add(
            *this, [this](BallListener& ball, BallListener&, Vec3) { onBallHitBall(ball); });
    }
    movedBalls.clear();
    cueBallInPocket = eightBallInPocket = firstCueBallContact = false;
    closeCamera->setPriority(PoolCameraManager::INACTIVE_SEQUENCE_PRIORITY);
    for (const auto& camera : subCamerasFar)
        frameTable(camera->transform(), camera->transform().forward(), *dummyCamera);
    if (simResults && simResults->simConfig != cueStickController()->currentSimConfig) simResults = nullptr;

    const PoolCameraManager& cameras = *PoolCameraManager::instance();
    if (cameras.isIn2DView()) {
        // From above no camera resembles the view: look for the one behind the lower edge of that picture, so that the
        // table doesn't turn while the balls begin to roll.
        Transform& view = *cameras.getCameraTransform();
        const Vec3 up = Vec3::right();
        view.setPosition(Vec3::up() - up);
        view.setForward(up);
        selectBestCamera(subCamerasFar, false);
        return;
    }
    selectBestCamera(subCamerasClose, false);
    startRoutine(monitorBallCoverage());
    if (simResults) handleSimulationResults();
}

// Already here: during the blend to the next view no watching camera may push itself to the front.
void New3dWatchCameraSequence::beforeExit() { cleanUp(); }

void New3dWatchCameraSequence::onDestroy() { cleanUp(); }

void New3dWatchCameraSequence::cleanUp() {
    isActive = false;
    simResults = nullptr;
    if (scratchCamera) scratchCamera->lookAt = nullptr;
    if (physicsManager) {
        physicsManager->OnBallHitPocket.remove(pocketToken);
        physicsManager->OnBallHitBall.remove(hitToken);
    }
    stopAllRoutines();
}

// ---- which camera ----

void New3dWatchCameraSequence::show(VirtualCamera& camera) {
    bestCam->setPriority(PoolCameraManager::INACTIVE_SEQUENCE_PRIORITY);
    bestCam = &camera;
    bestCam->setPriority(PoolCameraManager::ACTIVE_SEQUENCE_PRIORITY);
}

void New3dWatchCameraSequence::selectBestCamera(const Cameras& cameras, bool forceFromList) {
    const Transform& now = *PoolCameraManager::instance()->getCameraTransform();
    const auto best = std::max_element(cameras.begin(), cameras.end(), [&](const auto& a, const auto& b) {
        return likeness(a->transform(), now) < likeness(b->transform(), now);
    });
    const float gap = squaredLength((*best)->transform().position() - now.position());
    if (forceFromList || gap > DIST_SQD_SWITCH_THRESHOLD) return show(**best);
    setToCurrentView(*closeCamera);
    show(*closeCamera);
}

void New3dWatchCameraSequence::setToCurrentView(VirtualCamera& camera) const {
    PoolCameraExtensions::setFromCamera(camera, *PoolCameraManager::instance()->gameCamera());
}

void New3dWatchCameraSequence::switchToScratchCam(PoolBall& target) {
    setToCurrentView(*scratchCamera);
    scratchCamera->lookAt = &target.transform();
    show(*scratchCamera);
}

// ---- keeping the balls in the picture ----

Routine New3dWatchCameraSequence::monitorBallCoverage() {
    co_yield nextFrame();
    while (poolEngineManager && physicsManager->shotInProgress(RuzuDuzuPlayer::currentPlayer().get())) {
        while (!firstCueBallContact && !simResults && !areAllBallsInView()) {
            co_yield nextFrame();
            if (isComingFromAnotherWatchCamera()) break;
        }
        if (areAllBallsInView()) {
            co_yield nextFrame();
            continue;
        }
        if (bestCam == closeCamera) {
            selectBestCamera(subCamerasClose, true);
            if (areAllBallsInView()) continue;
        }
        selectBestCamera(subCamerasFar, true);
        co_return;
    }
    // It followed one ball into whatever corner: what comes of the shot is seen from further away.
    if (bestCam == scratchCamera) selectBestCamera(subCamerasFar, true);
}

bool New3dWatchCameraSequence::isComingFromAnotherWatchCamera() const {
    return dynamic_cast<const WatchCameraSequence*>(PoolCameraManager::instance()->PreviousCameraSequence());
}

void New3dWatchCameraSequence::determineMovedBalls() {
    movedBalls.clear();
    const auto &before = simResults->ballsStateBeforeShot, &after = simResults->ballsStateAfterShot;
    for (std::size_t i = 0; i < std::min(before.size(), after.size()); ++i)
        if (before[i].position != after[i].position) movedBalls.push_back(i);
}

void New3dWatchCameraSequence::determineCurrentMovingBalls() {
    movedBalls.clear();
    const auto& balls = poolEngineManager->poolBalls;
    for (std::size_t i = 0; i < balls.size(); ++i)
        if (!balls[i]->inPocket() && balls[i]->listener->inMove() && isMyBall(*balls[i])) movedBalls.push_back(i);
}

bool New3dWatchCameraSequence::areAllBallsInView() {
    if (!simResults) determineCurrentMovingBalls();
    return std::all_of(movedBalls.begin(), movedBalls.end(), [this](std::size_t i) {
        const PoolBall& ball = *poolEngineManager->poolBalls.at(i);
        const bool drops = simResults && !simResults->ballsStateBeforeShot[i].isInPocket() &&
                           simResults->ballsStateAfterShot[i].isInPocket();
        if (simResults && !drops && !isMyBall(ball)) return true;
        const PocketListener* const pocket = ball.inPocket() ? ball.getPocket() : nullptr;
        const Vec3 position = pocket ? pocket->pocketCenter() : ball.position();
        return getPositionViewStatus(position) == BallViewStatus::InView ||
               getPositionViewStatus(projectPosition(ball)) == BallViewStatus::InView;
    });
}

// Through the chosen camera, even while the picture is still on its way there.
New3dWatchCameraSequence::BallViewStatus New3dWatchCameraSequence::getPositionViewStatus(Vec3 position) const {
    const Vec3 seen = bestCam->transform().toLocalPoint(position);
    const float halfHeight = std::tan(bestCam->fieldOfView / 2 * degreesToRadians) * std::fabs(seen.z);
    const float halfWidth = halfHeight * UprightLens::aspect;
    constexpr float edge = 1 - 2 * SCREEN_EDGE_GUTTER;
    const bool isBehind = seen.z < 0;
    if (seen.x < -edge * halfWidth) return BallViewStatus::OutOfFrameLeft;
    if (seen.x > edge * halfWidth) return BallViewStatus::OutOfFrameRight;
    if (seen.y < -edge * halfHeight) return BallViewStatus::OutOfFrameBottom;
    if (seen.y > edge * halfHeight || isBehind) return BallViewStatus::OutOfFrameTop;
    return BallViewStatus::InView;
}

Vec3 New3dWatchCameraSequence::projectPosition(const PoolBall& ball) const {
    const Vec3 now = ball.position(), later = now + ball.listener->ballPhysics->velocity() * LOOKAHEAD_PROJ_TIME;
    return isInTableBounds(later) ? later : reflectPosition(now, later);
}

Vec3 New3dWatchCameraSequence::reflectPosition(Vec3 current, Vec3 projected) const {
    const float way = distance(current, projected);
    const Vec3 direction = normalize(projected - current);
    for (const Plane& cushion : playableBounds) {
        const float toCushion = cushion.rayCast({current, direction}).distance;
        const Vec3 bounce = current + direction * (toCushion * 0.99f);
        if (toCushion <= 0 || !isInTableBounds(bounce)) continue;
        return bounce + normalize(reflect(direction, cushion.normal)) * (way - toCushion);
    }
    return projected;
}

bool New3dWatchCameraSequence::isInTableBounds(Vec3 position) const {
    return std::all_of(playableBounds.begin(), playableBounds.end(),
                       [position](const Plane& cushion) { return cushion.signedDistance(position) > 0; });
}

// ---- what the simulation foresees ----

void New3dWatchCameraSequence::onSimulationFinished(const ShotSimulationCompleteEvent& event) {
    const auto player = RuzuDuzuPlayer::currentPlayer();
    const auto& shooter = event.simulationResults->shotPlayer;
    if (!player || !shooter || shooter->playerId != player->playerId) return;
    simResults = event.simulationResults;
    if (isActive) handleSimulationResults();
}

void New3dWatchCameraSequence::handleSimulationResults() {
    const auto& after = simResults->ballsStateAfterShot;
    if (PoolCameraManager::instance()->isIn2DView() || after.empty()) return;
    const auto black = std::find_if(after.begin(), after.end(),
                                    [](const auto& ball) { return ball.id == RuzuDuzuGameLogic::blackBallId; });
    cueBallInPocket = after.front().isInPocket();
    eightBallInPocket = black != after.end() && black->isInPocket();
    if (handledEightBallInPocket()) return;
    determineMovedBalls();
    if (movedBalls.size() == 1 && !cueBallInPocket) switchToScratchCam(*poolEngineManager->cueBall());
}

AightRuzuDuzuPlayer* New3dWatchCameraSequence::eightBallPlayer() const {
    return dynamic_cast<AightRuzuDuzuPlayer*>(RuzuDuzuPlayer::currentPlayer().get());
}

bool New3dWatchCameraSequence::isMyBall(const PoolBall& ball) const {
    const AightRuzuDuzuPlayer* const player = eightBallPlayer();
    if (!player || ball.isCueBall() || RuzuDuzuGameLogic::isBlackBall(ball.id)) return true;
    if (player->isStripes()) return RuzuDuzuGameLogic::isStripesBall(ball.id);
    return !player->isSolids() || RuzuDuzuGameLogic::isSolidsBall(ball.id);
}

bool New3dWatchCameraSequence::isGameWinningShot() const {
    const AightRuzuDuzuPlayer* const player = eightBallPlayer();
    if (!player) return false;
    if (!player->isStripes() && !player->isSolids()) return true;
    const auto& balls = poolEngineManager->poolBalls;
    return std::all_of(balls.begin(), balls.end(), [&](const auto& ball) {
        const bool isOfGroup = player->isStripes() ? RuzuDuzuGameLogic::isStripesBall(ball->id)
                                                   : RuzuDuzuGameLogic::isSolidsBall(ball->id);
        return !isOfGroup || ball->inPocket();
    });
}

bool New3dWatchCameraSequence::cueBallNearMiss() const {
    const auto isNearMiss = [this](const PoolBallPhysicsBody& cueBall) {
        return std::any_of(physicsManager->pocketListeners.begin(), physicsManager->pocketListeners.end(),
                           [&](const auto& pocket) {
                               const Vec3 way = pocket->pocketCenter() - cueBall.position.template to<Vec3>();
                               return length(way) < POCKET_NEAR_MISS_DIST &&
                                      dot(way, cueBall.linearVelocity.template to<Vec3>()) > 0.7f;
                           });
    };
    for (const auto& report : simResults->shotResults)
        if (const auto* const update = dynamic_cast<const SimPeriodicUpdate*>(report.get()))
            for (const auto& ball : update->balls)
                if (ball.simBall->id == RuzuDuzuGameLogic::cueBallId && isNearMiss(*ball.progressReportingSimBall))
                    return true;
    return false;
}

// ---- the black ball ----

bool New3dWatchCameraSequence::handledEightBallInPocket() {
    if (!eightBallPlayer() || !eightBallInPocket || cueBallInPocket || cueBallNearMiss()) return false;
    const SimBallPocketed* const pocketed = findPocketing(*simResults, RuzuDuzuGameLogic::blackBallId);
    PoolBall* const ball = poolEngineManager->getBallById(RuzuDuzuGameLogic::blackBallId);
    PocketListener* const pocket = pocketed ? poolEngineManager->getPocket(pocketed->pocketInd) : nullptr;
    if (!pocket || !ball) return false;
    const auto pocketedAfter = static_cast<float>(pocketed->timeElapsed);
    if (pocketedAfter < TIME_NEEDED_FOR_POCKET_VIEW) return false;

    stopAllRoutines();
    if (isGameWinningShot())
        switchToWinCam(*pocket, *ball);
    else if (pocketedAfter > TIME_NEEDED_FOR_POCKET_VIEW)
        startRoutine(waitAndSwitchToReversePocketView(pocket, ball));
    else if (!ball->inPocket())
        switchToScratchCam(*ball);
    return true;
}

void New3dWatchCameraSequence::switchToWinCam(const PocketListener& pocket, PoolBall& ball) {
    const Vec3 hole = pocket.transform().position(), start = ball.position();
    const Vec3 eye = start - normalize(hole - start) * WIN_CAM_OFFSET + Vec3::up() * WIN_CAM_OFFSET;
    winCamera->follow = nullptr;
    winCamera->lookAt = &ball.transform();
    winCamera->forcePose(eye, lookRotation(hole - eye));
    winCamera->fieldOfView = bestCam->fieldOfView;
    show(*winCamera);
    startRoutine(zoomInOnEightBall(hole, &ball));
}

Routine New3dWatchCameraSequence::zoomInOnEightBall(Vec3 pocket, Ref<PoolBall> ball) {
    const float wholeWay = distance(ball->position(), pocket), startFov = bestCam->fieldOfView;
    for (float left = wholeWay; left > WIN_ZOOM_END && ball; co_yield nextFrame()) {
        left = distance(ball->position(), pocket);
        bestCam->fieldOfView = lerp(startFov, WIN_CAM_FOV, 1 - clamp01(left / wholeWay));
    }
}

Routine New3dWatchCameraSequence::waitAndSwitchToReversePocketView(Ref<PocketListener> pocket, Ref<PoolBall> ball) {
    co_yield seconds(TIME_HOLD_BEFORE_REVERSE_VIEW);
    if (!ball || ball->inPocket()) co_return;
    switchToScratchCam(*poolEngineManager->cueBall());
    const Vec3 center = pocket->pocketCenter();
    const Vec3 outwards = normalize(Vec3{center.x, 0, center.z});
    bestCam->fieldOfView = REVERSE_POCKET_FOV;
    bestCam->transform().setPosition(center + (outwards + Vec3::up()) * REVERSE_POCKET_OFFSET);
}

// ---- told by the playback ----

void New3dWatchCameraSequence::onBallEnterPocket(const BallListener& ball) {
    const int id = ball.poolBall->id;
    if (id != RuzuDuzuGameLogic::cueBallId && id != RuzuDuzuGameLogic::blackBallId) return;
    bestCam->lookAt = nullptr;
    stopAllRoutines();
    if (id == RuzuDuzuGameLogic::cueBallId) {
        startRoutine(monitorBallCoverage());
        return;
    }
    bestCam->follow = nullptr;
    startRoutine(holdOnWinningShot());
}

Routine New3dWatchCameraSequence::holdOnWinningShot() {
    if (simResults && !cueBallInPocket && !cueBallNearMiss()) co_yield seconds(WINNING_SHOT_IN_POCKET_HOLD);
    co_yield monitorBallCoverage();
}

void New3dWatchCameraSequence::onBallHitBall(const BallListener& ball) {
    firstCueBallContact |= ball.poolBall == cueStickController()->cueball();
}
