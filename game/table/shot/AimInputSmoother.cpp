#include "game/table/shot/AimInputSmoother.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/async/Clock.h"
#include "engine/graphics/Camera.h"
#include "engine/math/Numbers.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/TargetBallCameraSequence.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/shot/InputOutput.h"
#include "game/table/shot/PreviewLineInfo.h"

namespace {

// Taken above the ball, so that a finger close to it doesn't whirl the cue around.
constexpr float pivotHeight = 0.2f;
constexpr float speed = 10;             // the share of the open turn that is handed out in a second
constexpr float momentumBreak = 0.12f;  // in each frame, while a ball is in the line
constexpr float smallestStep = 0.01f;   // degrees
constexpr float anotherRail = 0.99999845f, anotherRailDampener = 0.7f;

const TargetBallCameraSequence* targetCam() {
    const auto* const cameras = PoolCameraManager::instance();
    if (!cameras || !cameras->isInTargetCam()) return nullptr;
    return static_cast<const TargetBallCameraSequence*>(cameras->CurrentCameraSequence());
}
bool isTurningAroundComboBall() { return targetCam() && targetCam()->pivot() == Pivot::ComboBall; }

// Above the horizon the pointer aims as its mirror image in the table would.
Vec3 directionAboveHorizon(const Ray& ray, Vec3 pivot) {
    const Plane& table = PhysicsManager::tablePlane;
    const Vec3 mirrored = reflect(ray.direction, table.normal);
    if (squaredLength(ray.direction - mirrored) < equalSquaredDistance) return pivot + ray.direction;
    const RayHit hit = table.rayCast({ray.origin, mirrored});
    return hit ? reflect(ray.origin + mirrored * hit.distance - pivot, table.normal) : Vec3();
}

Vec3 pivotToPointer(Vec3 pivot, Vec2 pointer) {
    const Ray ray = InputOutput::usedCamera()->screenRay(pointer);
    const Vec3 raised{pivot.x, pivotHeight, pivot.z};
    if (const RayHit hit = PhysicsManager::tablePlane.rayCast(ray)) return ray.at(hit.distance) - raised;
    return directionAboveHorizon(ray, raised);
}

// In degrees. A move towards the pivot or away from it turns nothing.
float turnAroundPivot(Vec3 from, Vec3 to) {
    const float around = std::atan2(cross(from, to).y, dot(flatten(from), flatten(to))) * radiansToDegrees;
    const float reach = (length(flatten(from)) + length(flatten(to))) / 2;
    return around * reach / std::hypot(reach, pivotHeight);
}

// The view of the target ball looks along the line, so there a finger moves what lies ahead, not the cue.
float signOfTurn(const PreviewLineInfo& info) {
    return !targetCam() || info.hasKickLine() || isTurningAroundComboBall() ? 1 : -1;
}

}  // namespace

void AimInputSmoother::setSpeedScaleFactor(float scaleFactor) { userSpeedFactor = clamp01(scaleFactor) * 3 - 0.9f + 1; }

void AimInputSmoother::init(const PoolBall& cueBall, const PreviewLineInfo& info) {
    inZoomView = targetCam();
    targetBall = info.targetBall();
    totalRotAngle = rotatedAngle = 0;
    if (inZoomView && targetBall) initZoomViewDampeners(cueBall, targetBall->position(), info);
    previousMousePos = InputOutput::mouseScreenPosition();
    if (info.kickLineData) previousKickLineCollisionNormal = info.kickLineData->collisionNormalXZ();
}

// The narrower the window in which the target can be hit, the finer the aim.
void AimInputSmoother::initZoomViewDampeners(const PoolBall& cueBall, Vec3 targetBallPosition,
                                             const PreviewLineInfo& info) {
    const Vec3 lineStart = info.kickLineData ? info.kickLineData->startingPoint() : cueBall.position();
    const Vec3 line = info.kickLineData ? info.kickLineData->directionXZ()
                                        : info.getCueballDisplacementDirectionBeforeHittingTargetBall(lineStart);
    const Vec3 diameter = cross(line, Vec3::up()) * cueBall.radius * 2;
    const auto edge = [&](Vec3 side) {
        return std::abs(signedAngle(line, normalize(targetBallPosition + side - lineStart), Vec3::up()));
    };
    const float window = std::min((edge(diameter) + edge(-diameter)) / 90, 1.f);
    zoomViewDampener = lerp(0.005f, 0.65f, window);
    zoomKickLineDampener = lerp(0.65f, 0.05f, window);
    const PoolBall* const combo = info.hasComboLine ? info.comboBall() : nullptr;
    zoomComboViewDampener = combo ? lerp(0.5f, 0.05f, distance(combo->position(), targetBallPosition)) : 1;
}

Vec3 AimInputSmoother::getPivotPosition(const PoolBall& cueBall, const PreviewLineInfo& info) const {
    if (!inZoomView || !targetBall) return cueBall.position();
    const PoolBall* const combo = isTurningAroundComboBall() ? info.comboBall() : nullptr;
    return combo ? combo->position() : targetBall->position();
}

float AimInputSmoother::getAngleToRotate(const PoolBall& cueBall, const PreviewLineInfo& info) {
    targetBall = info.targetBall();
    inZoomView = targetCam();
    // Both places through the camera as it stands: it turns with the cue, and that is no move of the finger.
    const Vec2 from = std::exchange(previousMousePos, InputOutput::mouseScreenPosition()), to = previousMousePos;
    const Vec3 pivot = getPivotPosition(cueBall, info);
    const float turn =
        equal(from, to) ? 0
                        : dampedAngle(pivotToPointer(pivot, from), pivotToPointer(pivot, to), info) * signOfTurn(info);
    return release(turn, info);
}

float AimInputSmoother::dampedAngle(Vec3 from, Vec3 to, const PreviewLineInfo& info) const {
    float turn = turnAroundPivot(from, to);
    if (!inZoomView) return turn;
    turn *= zoomViewDampener;
    if (info.hasKickLine()) turn *= zoomKickLineDampener;
    if (info.hasComboLine && isTurningAroundComboBall()) turn *= zoomComboViewDampener;
    return turn;
}

// What is left then is no momentum but the beginning of a slow move, and waits for the rest of it. The second step
// keeps the cue calm under a trembling finger.
bool AimInputSmoother::isSettled() const { return std::abs(totalRotAngle - rotatedAngle) < 2 * smallestStep; }

float AimInputSmoother::release(float angleToAdd, const PreviewLineInfo& info) {
    const bool isFree = (!targetBall || inZoomView) && !approximately(angleToAdd, 0);
    if (!isFree && !isSettled()) totalRotAngle += (rotatedAngle - totalRotAngle) * momentumBreak;
    totalRotAngle += angleToAdd;

    if (inZoomView && info.kickLineData &&
        dot(previousKickLineCollisionNormal, info.kickLineData->collisionNormalXZ()) <= anotherRail) {
        totalRotAngle *= anotherRailDampener;
        rotatedAngle *= anotherRailDampener;
    }

    const float share = clamp01(gameClock().deltaTime() * speed * (inZoomView ? 1 : userSpeedFactor));
    const float open = totalRotAngle - rotatedAngle;
    float step = MathUtil::roundToZero(open * share, 2);
    if (step == 0 && !isSettled()) step = std::copysign(smallestStep, open);
    rotatedAngle += step;
    return step;
}
