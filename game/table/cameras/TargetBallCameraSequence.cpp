/*
 * Holds a close camera on the ball that the shot preview says will be hit, on the combo ball
 * behind it or on the start of the bank line, as the pivot says. onEnter keeps a copy of the
 * preview line and puts the camera in place at once; when the aim changes, follow compares the
 * live preview with that copy and glides to the new place as long as the shot still meets the same
 * ball. setPivot takes a fresh copy while the view is live, and onExit drops it. canEnter has to
 * be true before onEnter, which reads the target ball without a check.
 */
#include "game/table/cameras/TargetBallCameraSequence.h"

#include "engine/math/Numbers.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PartialPoolPhysicsSimulationData.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/render/cue/Cue3DController.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotPreview.h"

namespace {

// Serves both as the length of the position tween and as the divisor of the turn in follow. The
// two must agree, or the camera would finish turning before or after it arrives.
constexpr float TWEEN_DURATION = 0.5f;
// In degrees and inclusive: a cue at exactly 20 is hidden, one at 19 stays in view. It is compared
// on entering, not while the view is live.
constexpr float RAISED_CUE_ANGLE = 20;

}  // namespace

void TargetBallCameraSequence::describe(TypeDescription<TargetBallCameraSequence>& type) {
    type.name("TargetBallCameraSequence")
        .base<AimCameraSequence>()
        .field("targetCamAngle", &TargetBallCameraSequence::targetCamAngle)
        .field("targetCamDistance", &TargetBallCameraSequence::targetCamDistance);
}

// A reference to the live line, which changes with the aim. Whoever needs the line as it was has
// to copy it, as originalPreviewLine does.
const PreviewLineInfo& TargetBallCameraSequence::preview() const {
    return cueStickController()->shotPreviewer->previewLineInfo();
}

bool TargetBallCameraSequence::canEnter() const {
    ITavrixDriver* const driver = PoolEngineManager::tavrixDriver();
    // A null driver counts as no popover open.
    return preview().targetBall() && !(driver && driver->isSpinOrAnglePopOverOn());
}

void TargetBallCameraSequence::setPivot(Pivot pivot) {
    turnsAround = pivot;
    // Before the view is entered only the pivot is stored, and onEnter then starts from it.
    if (!isLive) return;
    // Must come before follow, which gives up when the live line does not match this copy.
    originalPreviewLine = preview();
    follow(pivot == Pivot::ComboBall);
}

void TargetBallCameraSequence::onEnter() {
    AimCameraSequence::onEnter();
    originalPreviewLine = preview();
    // A glide still running from follow would pull the camera away from the place set next.
    tweener.kill();
    transform().setPosition(
        getCamPosition(getTargetPosition(), getTargetDirection(), targetCamAngle, targetCamDistance));
    // Comes after the move, since the direction depends on where the camera stands.
    transform().lookAt(getTargetPosition());
    hideCue(cueStickController()->cueAngle() >= RAISED_CUE_ANGLE);
    if (ITavrixDriver* const driver = PoolEngineManager::tavrixDriver(); driver && LocManager::instanceValid())
        driver->setHint(true, LocManager::instance()->translate("common", "tap-to-zoom-out"));
}

void TargetBallCameraSequence::onExit() {
    AimCameraSequence::onExit();
    // The next visit starts at the target ball again unless setPivot is called before it.
    turnsAround = Pivot::TargetBall;
    originalPreviewLine = {};
    hideHints();
    hideCue(false);
}

// A steep one would stand before the target ball.
void TargetBallCameraSequence::hideCue(bool hide) {
    // The cue is remembered so that the very one that was hidden is shown again. Showing without a
    // hidden cue does nothing, so onExit may ask for it every time.
    if (hide) hiddenCue = cueStickController()->cue3DController;
    if (hiddenCue) hiddenCue->hideFromCamera(hide);
    if (!hide) hiddenCue = nullptr;
}

// ---- what it looks at ----

Vec3 TargetBallCameraSequence::getTargetPosition() const {
    const PreviewLineInfo& line = preview();
    switch (turnsAround) {
        case Pivot::TargetBall:
            // Not checked for null: onEnter relies on canEnter, and follow on
            // isPreviewLineTouchingCorrectBall.
            return line.targetBall()->position();
        case Pivot::ComboBall:
            // Without a combo ball the camera's own position stands in, as it does below without a
            // bank line.
            return line.comboBall() ? line.comboBall()->position() : transform().position();
        case Pivot::Rail:
            break;
    }
    return line.bankLineData ? line.bankLineData->lineSegment.startingPoint : transform().position();
}

Vec3 TargetBallCameraSequence::getTargetDirection() const {
    const PreviewLineInfo& line = preview();
    Vec3 direction;
    if (turnsAround == Pivot::TargetBall)
        direction = line.targetBallDirection;
    else if (turnsAround == Pivot::ComboBall)
        direction = line.comboBallDirection;
    else if (line.bankLineData)
        direction = line.bankLineData->lineSegment.directionXZ();
    // A direction still at its default means that the line gave none. The camera then keeps its
    // present heading, with the height dropped so that its downward tilt does not count.
    if (direction != Vec3()) return direction;
    const Vec3 ahead = transform().forward();
    return {ahead.x, 0, ahead.z};
}

bool TargetBallCameraSequence::isValidTarget(const PartialPoolPhysicsSimulationData& newSimData) const {
    return isValidTarget(PreviewLineInfo({}, newSimData));
}

bool TargetBallCameraSequence::isValidTarget(const PreviewLineInfo& line) const {
    if (line.targetBall() != originalPreviewLine.targetBall()) return false;
    // Gaining or losing the kick line makes it another shot, even when the same ball is hit.
    if (line.hasKickLine() != originalPreviewLine.hasKickLine()) return false;
    if (turnsAround == Pivot::ComboBall) return line.comboBall() == originalPreviewLine.comboBall();
    return turnsAround == Pivot::TargetBall || line.bankLineData;
}

// Stricter than isValidTarget: a missing ball never counts as a match, because follow goes on to
// read its position. For the same reason the combo ball must exist, and the bank line must be
// there both now and in the copy.
bool TargetBallCameraSequence::isPreviewLineTouchingCorrectBall() const {
    const PreviewLineInfo& line = preview();
    if (!line.targetBall() || line.targetBall() != originalPreviewLine.targetBall()) return false;
    if (turnsAround == Pivot::ComboBall)
        return originalPreviewLine.comboBall() && line.comboBall() == originalPreviewLine.comboBall();
    return turnsAround == Pivot::TargetBall || (line.bankLineData && originalPreviewLine.bankLineData);
}

// ---- how it moves ----

void TargetBallCameraSequence::onChangingAimDirection() { follow(false); }

void TargetBallCameraSequence::follow(bool turnEvenly) {
    // When the aim slips off the ball the camera does not chase it; a glide already under way runs
    // to its end, since it is killed only after this check.
    if (!isPreviewLineTouchingCorrectBall()) return;
    const Vec3 target = getTargetPosition();
    const Vec3 goal = getCamPosition(target, getTargetDirection(), targetCamAngle, targetCamDistance);
    // Both directions are taken before the tween starts to move the transform, so the turn runs
    // between two fixed ends.
    const Vec3 ahead = transform().forward(), finallyAhead = normalize(target - goal);
    tweener.kill();
    TweenOptions options;
    if (turnEvenly)  // to another ball
        options.onUpdate = [this, ahead, finallyAhead, elapsed = 0.f]() mutable {
            // After 0.125 seconds the fraction is 0.125 / 0.5 = 0.25, a quarter of the turn.
            elapsed += gameClock().unscaledDeltaTime();
            transform().setForward(slerp(ahead, finallyAhead, elapsed / TWEEN_DURATION));
        };
    else
        options.onUpdate = [this, target] { transform().lookAt(target); };
    // Ends exactly on the target, whatever the last update left over.
    options.onComplete = [this, target] { transform().lookAt(target); };
    tweener = tweenPosition(transform(), goal, TWEEN_DURATION, std::move(options));
}
