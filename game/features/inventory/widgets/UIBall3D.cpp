/*
 * Moves a ball in at most one of three ways each frame: by itself, by what is left of a flick, or
 * back to the pose it woke with. A press on the ball ends the first two and begins a touch, drags
 * turn the ball directly, and the release may start a spin. While a touch or a spin lasts, the
 * wait before the return is kept at its full length. Reaching the first pose switches the turning
 * by itself on again.
 */
#include "game/features/inventory/widgets/UIBall3D.h"

#include "engine/async/Clock.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Rects.h"
#include "engine/graphics/Screen.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

namespace {

constexpr float autoDegreesPerSecond = 25, flickFactor = 5, secondsUntilReturn = 5;

Vec2 shareOfScreen(Vec2 pixel) {
    return {pixel.x / static_cast<float>(Screen::width()), pixel.y / static_cast<float>(Screen::height())};
}

}  // namespace

void UIBall3D::describe(TypeDescription<UIBall3D>& type) {
    type.name("UIBall3D")
        .base<Component>()
        .field("ball", &UIBall3D::ball, required)
        .field("radius", &UIBall3D::radius)
        .field("autoRotate", &UIBall3D::autoRotate)
        .field("allowManualRotation", &UIBall3D::allowManualRotation)
        .field("applyTorque", &UIBall3D::applyTorque);
}

void UIBall3D::onWake() { originalRotation = ball->localRotation(); }

void UIBall3D::turn(Quat by) { ball->setLocalRotation(by * ball->localRotation()); }

void UIBall3D::onFrame() {
    const float seconds = gameClock().unscaledDeltaTime();
    if (touch || torqueSpeed > 0) untilReturn = secondsUntilReturn;
    if (autoRotate) {
        constexpr float step = 0.8f;  // degrees: finer ones can't be seen, and each is a new picture
        degreesDue += seconds * autoDegreesPerSecond;
        // At 60 frames a second each frame adds about 0.42 degrees, so the ball turns in every
        // second frame, by about 0.83.
        if (degreesDue >= step)
            ball->setLocalRotation(ball->localRotation() * angleAxis(std::exchange(degreesDue, 0.f), Vec3::up()));
    } else if (torqueSpeed > 0) {
        turn(angleAxis(torqueSpeed * seconds * 60, torqueAxis));
        torqueSpeed -= seconds;
    } else if ((untilReturn -= seconds) < 0) {
        returnToFirstPose(seconds);
    }
}

void UIBall3D::returnToFirstPose(float seconds) {
    // The share is taken of the way still left, so the ball slows as it arrives. At 60 frames a
    // second it is about 0.08, or 0.42 when quick, and the clamp keeps a long frame from
    // overshooting.
    ball->setLocalRotation(lerp(ball->localRotation(), originalRotation, clamp01(seconds * (returnsQuickly ? 25 : 5))));
    if (angle(ball->localRotation(), originalRotation) > 0.01f) return;
    returnsQuickly = false;
    autoRotate = true;
}

void UIBall3D::resetAutoRotationNow() {
    clearTorque();
    returnsQuickly = true;
    autoRotate = false;
    // With no wait left, the next frame without a touch begins the return.
    untilReturn = 0;
}

void UIBall3D::clearTorque() { torqueSpeed = 0; }

std::optional<Vec3> UIBall3D::getCorrespondingMousePositionOnBall(const PointerEvent& event) const {
    const RectTransform& window = rectOf(*this);
    const std::optional<Vec2> local = screenToLocal(window, event.position, event.pressCamera.get());
    if (!local) return {};
    const Vec2 point = (*local - window.rect().center()) / radius;
    // On a ball of radius 1, a point at 0.6 to the right has a depth of 0.8 and gives (0.6, 0,
    // -0.8). Below zero the pointer is beside the ball.
    const float depthSquared = 1 - dot(point, point);
    if (depthSquared < 0) return {};
    return Vec3{point.x, point.y, -std::sqrt(depthSquared)};
}

void UIBall3D::onPointerDown(PointerEvent& event) {
    const std::optional<Vec3> hit = getCorrespondingMousePositionOnBall(event);
    if (!allowManualRotation || !hit) return;
    clearTorque();
    autoRotate = false;
    touch = Touch{shareOfScreen(event.position), gameClock().unscaledTime(), hit};
}

void UIBall3D::onDrag(PointerEvent& event) {
    if (!touch) return;
    const std::optional<Vec3> hit = getCorrespondingMousePositionOnBall(event);
    if (hit && touch->pointOnBall) turn(fromToRotation(*touch->pointOnBall, *hit));
    // Beside the ball this is empty, so a finger that comes back starts from its new point and the
    // ball doesn't jump.
    touch->pointOnBall = hit;
}

void UIBall3D::onPointerUp(PointerEvent& event) {
    // The end of a drag also calls this, so the touch is taken out at once and one release can't
    // start two spins.
    const std::optional<Touch> ended = std::exchange(touch, std::nullopt);
    if (ended && applyTorque && !event.canceled) setTorque(*ended, shareOfScreen(event.position));
}

void UIBall3D::setTorque(const Touch& flick, Vec2 end) {
    const Vec2 way = end - flick.start;
    const auto seconds = static_cast<float>(gameClock().unscaledTime() - flick.time);
    if (seconds <= 0 || length(way) < 1e-5f) return;
    torqueAxis = normalize(cross(Vec3{way.x, way.y, 0}, Vec3::forward()));
    // A tenth of the screen in 0.2 seconds gives 0.1 / 0.2 * 5 = 2.5: at first 150 degrees a
    // second, used up after about 2.5 seconds.
    torqueSpeed = length(way) / seconds * flickFactor;
}
