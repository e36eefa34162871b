/*
 * Works out where the camera stands while the player aims, and moves two objects: one it follows
 * and one it looks at. Each change of aim goes through updateCamera, which builds a goal View from
 * the ball, the aim and the preview of the shot, then shows it at once or through the moving
 * tween. Sharp turns are softened separately: the View takes the new direction immediately, and
 * lag, run down to 0 by the swinging tween, holds back what is seen. Every path ends in show(),
 * which records the view so that the next change starts from it.
 */
#include "game/table/cameras/CueBallCameraSequence.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/PartialPoolPhysicsSimulationData.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/PreviewLinesController.h"
#include "game/table/shot/SimBasedPreviewLine.h"

namespace {

constexpr float MIN_ANGLE = 20, MAX_ANGLE = 30;  // of the cue, while the camera goes aside
constexpr float ANGLE_CAM_CHANGE_DURATION = 0.3f, ENTERING_OR_EXITING_ZOOM_MODE_DURATION = 1;
constexpr float AIM_CHANGE_DURATION_IN_ZOOM_CHANGE = 0.2f;
constexpr float SWING_ANGLE = 6, SWING_DURATION = 0.6f;

constexpr CueBallCameraSequence::CamProperties raisedCueView{39, 0.8f, 0.45f};
// Before a near cushion the camera looks down more: there is nothing to see beyond it.
constexpr float nearCushion = 0.35f, farCushion = 1.5f, angleAtCushion = 50, lookAtOffsetAtCushion = 0.06f;

}  // namespace

void CueBallCameraSequence::describe(TypeDescription<CueBallCameraSequence>& type) {
    type.name("CueBallCameraSequence")
        .base<AimCameraSequence>()
        .field("cueCamFollowTarget", &CueBallCameraSequence::cueCamFollowTarget)
        .field("cueCamLookAtTarget", &CueBallCameraSequence::cueCamLookAtTarget)
        .field("cueCamAngle", &CueBallCameraSequence::cueCamAngle)
        .field("cueCamDistance", &CueBallCameraSequence::cueCamDistance)
        .field("lookAtOffsetFromCueBall", &CueBallCameraSequence::lookAtOffsetFromCueBall)
        .field("offsetDist", &CueBallCameraSequence::offsetDist);
}

void CueBallCameraSequence::onWake() { initialFov = vCam()->fieldOfView; }

void CueBallCameraSequence::beforeEnter() {
    AimCameraSequence::beforeEnter();
    vCam()->fieldOfView = initialFov;
    onChangingAimDirection();
    moving.complete();  // the blend needs to know where it leads
    swinging.complete();
}

void CueBallCameraSequence::onChangingAimDirection() { updateCamera(cueBallPosition(), getCueAimDirection()); }

void CueBallCameraSequence::setGameControllers(PoolEngineManager& engine) {
    // Must come first: the lines below already use physicsManager.
    AimCameraSequence::setGameControllers(engine);
    const Transform& cloth = physicsManager->clothSpace();
    clothBounds = {cloth.position(), cloth.localScale() * 0.6f};
}

void CueBallCameraSequence::onFrame() {
    float& lens = vCam()->fieldOfView;
    // Eases back by a share of what is left: at 60 frames a second, a thirtieth of the gap per
    // frame.
    if (isLive && !approximately(lens, initialFov)) lens = lerp(lens, initialFov, 2 * gameClock().deltaTime());
}

float CueBallCameraSequence::cueAngle() const { return cueStickController()->cueAngle(); }

Vec3 CueBallCameraSequence::cueBallPosition() const { return cueStickController()->cueball()->position(); }

Vec3 CueBallCameraSequence::getCueAimDirection() const {
    const NewCueStickController* const cue = cueStickController();
    // A hidden stick has no useful direction, so the default aim of the game stands in for it.
    return cue->isCueStickVisible() ? cue->cuePivot->forward()
                                    : RuzuDuzuGameManager::instance()->getDefaultAimDirection();
}

const PartialPoolPhysicsSimulationData* CueBallCameraSequence::currentLineSimData() const {
    // A borrowed pointer that may be null: both callers check it and neither keeps it.
    return cueStickController()->previewLinesController->simBasedPreviewLine().getCurrentLineSimData().get();
}

// ---- where the camera stands ----

float CueBallCameraSequence::getPercentageBetweenRange(float min, float max, float value) {
    // Capped above but not below: for 20 to 30, 25 gives 0.5 and 40 gives 1, but 15 gives -0.5.
    // Callers therefore rule out values under the minimum first.
    return std::min((value - min) / (max - min), 1.f);
}

Vec3 CueBallCameraSequence::getAdjustedPosition(Vec3 position, Vec3 aimDirection) const {
    if (cueAngle() < MIN_ANGLE) return position;
    const float aside = getPercentageBetweenRange(MIN_ANGLE, MAX_ANGLE, cueAngle()) * offsetDist;
    // At a cue angle of 25 the step is half of offsetDist, 0.04 by default. It starts from 0 at 20
    // degrees, so the camera does not jump there.
    return position + normalize(cross(aimDirection, Vec3::up())) * aside;
}

CueBallCameraSequence::CamProperties CueBallCameraSequence::getCamProperties() const {
    const float room = getBoundaryPointDistance(cueBallPosition(), getCueAimDirection());
    // A returning ball outranks a raised cue and a near cushion. With the line ending 0.5 away and
    // 1 of room, the distance is min(1.1, 1.4) * 1.25 = 1.375, enough to take in the ground behind
    // the ball.
    if (isProjectedCueBallSimLineBehindCueBall())
        return {23, std::min(projectedSimLineDistance() + 0.6f, room + 0.4f) * 1.25f, 0.75f};
    // Halfway, at 0.925 of room, open is 0.5: by default the angle becomes 44.5 and the look-at
    // offset 0.405.
    const float open = smoothStep(0, 1, (roomAhead() - nearCushion) / (farCushion - nearCushion));
    const CamProperties usual{lerp(angleAtCushion, cueCamAngle, open), cueCamDistance,
                              lerp(lookAtOffsetAtCushion, lookAtOffsetFromCueBall, open)};
    if (cueAngle() < MIN_ANGLE) return usual;
    const float share = getPercentageBetweenRange(MIN_ANGLE, MAX_ANGLE, cueAngle());
    return {lerp(usual.angle, raisedCueView.angle, share), lerp(usual.distance, raisedCueView.distance, share),
            lerp(usual.lookAtOffset, raisedCueView.lookAtOffset, share)};
}

// To the farthest corner, along the aim: unlike the way to the cushion, this changes gently while the cue turns.
float CueBallCameraSequence::roomAhead() const {
    // Only the extents enter, not the centre, so this holds for a cloth centred on the origin.
    // With a half length of 1, an aim along x and the ball at x = 0.7, the room is 0.3.
    const Vec3 aim = getCueAimDirection(), half = physicsManager->clothBounds().extents;
    return std::fabs(aim.x) * half.x + std::fabs(aim.z) * half.z - dot(aim, cueBallPosition());
}

bool CueBallCameraSequence::isProjectedCueBallSimLineBehindCueBall() const {
    const auto* const preview = currentLineSimData();
    if (!preview || preview->cueballPositions.empty()) return false;
    // Only the end of the path counts: a ball that comes back but stops ahead of its start gives a
    // positive product, and so false.
    return dot(preview->cueballPositions.back() - cueBallPosition(), getCueAimDirection()) < 0;
}

float CueBallCameraSequence::projectedSimLineDistance() const {
    const auto* const preview = currentLineSimData();
    if (!preview) return 0;
    // Prefers the path of the ball that is hit. The result is the straight distance to the end of
    // the line, not the length of the path.
    const auto& line = preview->targetBallPositions.empty() ? preview->cueballPositions : preview->targetBallPositions;
    return line.empty() ? 0 : distance(cueBallPosition(), line.back());
}

float CueBallCameraSequence::getBoundaryPointDistance(Vec3 origin, Vec3 direction) const {
    return std::fabs(clothBounds.rayCast({origin, normalize(direction)}).distance);
}

void CueBallCameraSequence::updateCamera(Vec3 cueBallPosition, Vec3 aimDirection) {
    const View goal{getAdjustedPosition(cueBallPosition, aimDirection), aimDirection, getCamProperties()};
    const bool isZoomMode = isProjectedCueBallSimLineBehindCueBall();
    if (isZoomMode != previousUpdatedZoomMode) {
        exitingOrEnteringZoomMode = true;
        delayedCall(*this, ENTERING_OR_EXITING_ZOOM_MODE_DURATION, [this] { exitingOrEnteringZoomMode = false; });
    }
    // Has to run before show(), which applies lag, and before the previous aim is overwritten
    // below. If shown is set, so is the previous aim, since the first call stores both.
    if (shown && angle(*previousUpdatedAimDirection, aimDirection) > SWING_ANGLE) swingTo(aimDirection);
    moving.kill();
    const float duration = durationOfChange(aimDirection);
    // A share of 0 keeps the old place and properties but already takes the new direction, so the
    // view follows the finger while the rest glides.
    show(duration > 0 ? shown->mixedWith(goal, 0) : goal);
    if (duration > 0)
        moving = tweenFrom(*this, 0.f, 1.f, duration,
                           [this, from = *shown, goal](float share) { show(from.mixedWith(goal, share)); });
    previousUpdatedAimDirection = aimDirection;
    previousUpdatedZoomMode = isZoomMode;
}

float CueBallCameraSequence::durationOfChange(Vec3 aimDirection) const {
    if (!shown) return 0;
    // With the aim unchanged, only the shot or the cue has altered, and there is time to glide.
    // While the aim moves, the change is immediate, or 0.2 seconds during a zoom change, so the
    // camera does not trail the finger.
    if (previousUpdatedAimDirection == aimDirection)
        return exitingOrEnteringZoomMode ? ENTERING_OR_EXITING_ZOOM_MODE_DURATION : ANGLE_CAM_CHANGE_DURATION;
    return exitingOrEnteringZoomMode ? AIM_CHANGE_DURATION_IN_ZOOM_CHANGE : 0;
}

// A finger turns the view with it. Towards a tapped ball the view swings, whatever the finger does meanwhile.
void CueBallCameraSequence::swingTo(Vec3 aimDirection) {
    swinging.kill();
    // Adds what is left of an earlier swing, so the visible direction stays put at the start. If
    // the aim jumps by 30 degrees with 10 still to go the same way, the view starts 40 behind.
    const float behind = lag + signedAngle(aimDirection, *previousUpdatedAimDirection, Vec3::up());
    swinging = tweenFrom(*this, behind, 0.f, SWING_DURATION, [this](float degrees) { lag = degrees, show(*shown); },
                         {.ease = Ease::InOutSine});
    // updateCamera calls show() right after this; with the old lag the view would jump to the new
    // aim first.
    lag = behind;
}

void CueBallCameraSequence::show(const View& view) {
    shown = view;
    const auto& [angle, distance, lookAtOffset] = view.properties;
    // view.direction stays the true aim; only the two objects are placed by the delayed one.
    const Vec3 ahead = angleAxis(lag, Vec3::up()) * view.direction;
    cueCamFollowTarget->transform().setPosition(getRotatedCamPosition(view.target, ahead, angle, distance));
    cueCamLookAtTarget->transform().setPosition(getRotatedCamLookAt(view.target, ahead, lookAtOffset));
}

// The direction changes at once: `lag` is its delay.
CueBallCameraSequence::View CueBallCameraSequence::View::mixedWith(const View& other, float share) const {
    const CamProperties &a = properties, &b = other.properties;
    return {lerp(target, other.target, share),
            other.direction,
            {lerp(a.angle, b.angle, share), lerp(a.distance, b.distance, share),
             lerp(a.lookAtOffset, b.lookAtOffset, share)}};
}
