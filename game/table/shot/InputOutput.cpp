/*
 * Reads touches or the mouse in each frame and raises Down, Press or Up for the one pointer that
 * has the gesture. onFrame() puts a touch into the shared state; processTouch() asks the static
 * questions about it, stores position and ray, and raises the event. While no touch is set there,
 * the same questions are answered by the mouse. Camera, position, ray and event are shared by all
 * instances, but who holds the gesture is kept in the component.
 */
#include "game/table/shot/InputOutput.h"

#include "engine/base/PerRun.h"
#include "engine/canvas/EventSystem.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/GameLayers.h"

struct InputOutput::Shared {
    Event<MouseState> onMouseState;
    Ref<Camera> camera;
    Vec2 screenPosition;
    std::optional<Ray> worldRay;
    const Touch* touch = nullptr;  // the one that is looked at now
};

InputOutput::Shared& InputOutput::shared() {
    static PerRun<Shared> state;
    return *state;
}

Event<MouseState>& InputOutput::OnMouseState() { return shared().onMouseState; }
Camera* InputOutput::usedCamera() { return shared().camera.get(); }
void InputOutput::setUsedCamera(Camera* camera) {
    shared().camera = camera;
    if (camera) camera->pickMask |= maskOf(GameLayers::Ball_Touch_Layer_Num) | GameLayers::Cloth_Layer_Mask;
}
Vec2 InputOutput::mouseScreenPosition() { return shared().screenPosition; }
std::optional<Ray> InputOutput::mouseWorldRay() { return shared().worldRay; }

Vec3 InputOutput::WorldToScreenPoint(Vec3 position) { return shared().camera->worldToScreen(position); }
Vec3 InputOutput::worldToViewportPoint(Vec3 position) { return shared().camera->worldToViewport(position); }

float InputOutput::WorldToScreenRadius(float radius, const Transform& sphere) {
    // The second point lies straight to the camera's right, at the same depth, so the length is
    // seen at full size. With the middle at x 500 and the side at x 530 the result is 30 pixels.
    const Vec3 middle = sphere.position(), side = middle + shared().camera->transform().right() * radius;
    return distance(WorldToScreenPoint(middle), WorldToScreenPoint(side));
}

bool InputOutput::inUsedCameraScreen() {
    const Camera* const camera = usedCamera();
    if (!camera) return false;
    const Vec3 place = camera->screenToViewport(withZ(getMousePosition(), 0));
    return place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
}

Vec2 InputOutput::getMousePosition() { return shared().touch ? shared().touch->position : gameInput().mousePosition(); }

bool InputOutput::isMouseDown() {
    return shared().touch ? shared().touch->phase == TouchPhase::Began : gameInput().mouseDown(0);
}

// A touch that the system takes over ends nothing: the gesture is simply gone with the fingers.
bool InputOutput::isMouseUp() {
    return shared().touch ? shared().touch->phase == TouchPhase::Ended : gameInput().mouseUp(0);
}

bool InputOutput::isMousePressed() {
    if (!shared().touch) return gameInput().mouseHeld(0);
    return shared().touch->phase == TouchPhase::Moved || shared().touch->phase == TouchPhase::Stationary;
}

bool InputOutput::canProcessTouch() const {
    // Free while no finger owns the gesture, and for the owner itself; a second finger that lands
    // meanwhile is refused.
    return !shared().touch || !activeFingerId || *activeFingerId == shared().touch->fingerId;
}

bool InputOutput::wasInputDown() const {
    return shared().touch ? activeFingerId == shared().touch->fingerId : wasMouseDown;
}

// The mouse counts when no finger is there, also on devices that know touches.
void InputOutput::onFrame() {
    const auto touches = gameInput().touches();
    if (touches.empty()) {
        // A finger that went away without Ended would otherwise stay the owner and keep the next
        // one out.
        activeFingerId.reset();
        const bool isPressOnInterface = isMouseDown() && eventSystem().isPointerOverUi(-1);
        if (!isPressOnInterface) processTouch();
        return;
    }
    // A mouse press from before the touches must not go on as Press when they are gone; it needs a
    // new Down.
    wasMouseDown = false;
    for (const Touch& touch : touches) {
        if (touch.phase == TouchPhase::Began && eventSystem().isPointerOverUi(touch.fingerId)) continue;
        shared().touch = &touch;
        // The first touch that yields an event ends the loop, so a frame raises one event at most.
        // Fingers that don't own the gesture return false, and the search goes on.
        const bool isHandled = processTouch();
        shared().touch = nullptr;
        if (isHandled) break;
    }
}

bool InputOutput::processTouch() {
    if (!canProcessTouch()) return false;
    MouseState state;
    if (isMouseDown())
        state = MouseState::Down;
    else if (wasInputDown() && isMouseUp())
        state = MouseState::Up;
    else if (wasInputDown() && isMousePressed())
        state = MouseState::Press;
    else
        return false;

    Shared& pointer = shared();
    pointer.screenPosition = getMousePosition();
    pointer.worldRay.reset();
    // Position and ray are stored before the event is raised, because listeners read them through
    // the static methods.
    if (state != MouseState::Up && pointer.camera) pointer.worldRay = pointer.camera->screenRay(pointer.screenPosition);
    const bool isHeld = state != MouseState::Up;
    if (!pointer.touch)
        wasMouseDown = isHeld;
    else if (isHeld)
        activeFingerId = pointer.touch->fingerId;
    else
        activeFingerId.reset();
    pointer.onMouseState.raise(state);
    return true;
}

void InputOutput::describe(TypeDescription<InputOutput>& type) { type.name("InputOutput").base<Component>(); }
