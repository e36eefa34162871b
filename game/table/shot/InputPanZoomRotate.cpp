/*
 * Works out in each frame how a free camera should pan, zoom and turn, and leaves the result in
 * public fields; the camera itself isn't moved here. onFrame() clears the fields, follows either
 * the touches or the mouse, and last updates isBeingUsed. Between frames it remembers the grabbed
 * ground point, the last mouse places, the panning finger and whether two fingers were down.
 */
#include "game/table/shot/InputPanZoomRotate.h"

#include <cmath>

#include "engine/async/Clock.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

namespace {

constexpr float zoomOfPinch = 40, zoomOfWheel = 100, zoomOfTwoFingers = 10;  // a second
constexpr float smallestPinch = 2;                                           // pixels
constexpr float smallestTurn = 0.5f;                                         // degrees
constexpr float farthestPan = 300, lowerGround = 50;

// Turns up to the threshold become 0: 0.5 gives 0, while 2 gives 2 * pi / 6, about 1.05.
float turnOf(float degrees) { return std::abs(degrees) > smallestTurn ? degrees * pi / 6 : 0; }

}  // namespace

void InputPanZoomRotate::describe(TypeDescription<InputPanZoomRotate>& type) {
    type.name("InputPanZoomRotate").base<Component>().field("cameraContext", &InputPanZoomRotate::cameraContext);
}

void InputPanZoomRotate::setOrigin(Vec3 newOrigin) { origin = newOrigin; }

void InputPanZoomRotate::onFrame() {
    if (!cameraContext) return;
    panPosition.reset();
    zoomDelta = twoFingerZoomDelta = twoFingerPinchDelta = rotationDelta = 0;
    const float timestep = gameClock().deltaTime();
    const bool isTouched = !gameInput().touches().empty();
    if (isTouched)
        followTouches(timestep);
    else
        followMouse(timestep);
    const bool isPressed = isTouched || gameInput().mouseHeld(0) || gameInput().mouseHeld(1);
    const bool moves = std::abs(twoFingerPinchDelta) > 1e-5f || std::abs(rotationDelta) > 1e-5f || panPosition;
    // Use begins with a pan, pinch or turn and then lasts as long as something is pressed, even if
    // held still. The wheel alone doesn't start it.
    isBeingUsed = isBeingUsed ? isPressed : moves;
}

// The finger that stays after a pinch doesn't drag the ground along.
void InputPanZoomRotate::followTouches(float timestep) {
    const auto touches = gameInput().touches();
    if (touches.size() == 2) {
        twoFingersWereOnScreen = true;
        grabbed.reset();
        pinch(timestep);
    } else if (touches.size() == 1 && !twoFingersWereOnScreen) {
        const Touch& touch = touches.front();
        if (touch.phase == TouchPhase::Began) panFinger = touch.fingerId;
        if (panFinger == touch.fingerId && !touch.isOver()) pan(touch.position);
        if (touch.isOver()) grabbed.reset();
    }
}

void InputPanZoomRotate::pinch(float timestep) {
    const Touch &a = gameInput().touches()[0], &b = gameInput().touches()[1];
    const bool aMoved = a.phase == TouchPhase::Moved, bMoved = b.phase == TouchPhase::Moved;
    if (!aMoved && !bMoved) return;
    // Taking away this frame's movement gives the line between the fingers one frame ago. If it
    // grew from 90 to 100 pixels, growth is 10, and at 0.02 seconds zoomDelta becomes 10 * 40 *
    // 0.02 = 8.
    const Vec2 now = b.position - a.position, before = now - (b.delta - a.delta);
    const float growth = length(now) - length(before);
    twoFingerPinchDelta = growth * timestep;
    // Fingers that keep their distance but move together zoom by their mean vertical movement: 4
    // and 6 pixels give -5 * 10 * timestep.
    if (std::abs(growth) >= smallestPinch)
        zoomDelta = growth * zoomOfPinch * timestep;
    else if (aMoved && bMoved)
        twoFingerZoomDelta = -(a.delta.y + b.delta.y) / 2 * zoomOfTwoFingers * timestep;
    rotationDelta = turnOf(signedAngle(before, now));
}

void InputPanZoomRotate::followMouse(float timestep) {
    const Input& input = gameInput();
    const Vec2 mouse = input.mousePosition();
    twoFingersWereOnScreen = false;
    if (!input.mouseHeld(0)) {
        grabbed.reset();
    } else if (input.keyHeld(Key::LeftControl) || input.keyHeld(Key::LeftMeta)) {
        if (!input.mouseDown(0)) twoFingerPinchDelta = (lastPinchPosition.y - mouse.y) * timestep;
        lastPinchPosition = mouse;
    } else {
        pan(mouse);
    }
    if (input.mouseHeld(1)) {
        // The first frame of a press just stores the place, otherwise the way since the last press
        // would turn the view. On a screen 1920 wide, 16 pixels are 3 degrees before turnOf().
        if (!input.mouseDown(1)) rotationDelta = turnOf(360 * (mouse.x - lastRotatePosition.x) / Screen::size().x);
        lastRotatePosition = mouse;
    }
    zoomDelta = input.scrollWheel() * zoomOfWheel * timestep;
}

void InputPanZoomRotate::pan(Vec2 screen) {
    const Ray ray = cameraContext->screenRay(screen);
    const auto distance = distanceToGround(ray);
    if (!distance) {
        grabbed.reset();
    } else if (!grabbed) {
        grabbed = ray.at(*distance);
    } else if (squaredLength(ray.at(*distance) - *grabbed) <= farthestPan * farthestPan) {
        // The eye goes where the same ray would meet the grabbed point: if that is at x 2 and the
        // ray now hits x 5, the camera moves by -3. The last term is needed because the ray
        // needn't start at the camera's position.
        const Vec3 eye = *grabbed - ray.direction * *distance;
        panPosition = eye + (cameraContext->transform().position() - ray.origin);
    }
}

// A camera below the ground looks at another one further down.
std::optional<float> InputPanZoomRotate::distanceToGround(const Ray& ray) const {
    RayHit hit = Plane::through(origin, Vec3::up()).rayCast(ray);
    if (!hit && hit.distance < 0) hit = Plane::through(origin - Vec3::up() * lowerGround, Vec3::up()).rayCast(ray);
    return hit ? std::optional(hit.distance) : std::nullopt;
}
