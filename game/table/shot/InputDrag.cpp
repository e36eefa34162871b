/*
 * Follows a single touch, or else the left mouse button, and raises begin, update and end events
 * from one flag. onFrame() takes one branch at most, so a drag begins in one frame and has its
 * first update in a later one. reset() drops the drag without an end event, as happens when the
 * focus changes.
 */
#include "game/table/shot/InputDrag.h"

#include <algorithm>

#include "engine/canvas/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/types/TypeDescription.h"

namespace {

// Several fingers drag nothing: the mouse, which the first one moves, decides then.
const Touch* onlyTouch() { return gameInput().touches().size() == 1 ? &gameInput().touches().front() : nullptr; }

}  // namespace

void InputDrag::describe(TypeDescription<InputDrag>& type) {
    type.name("InputDrag")
        .base<Component>()
        .field("blockingUI", &InputDrag::blockingUI)
        .field("onDragBeginEvent", &InputDrag::onDragBeginEvent)
        .field("onDragUpdatedEvent", &InputDrag::onDragUpdatedEvent)
        .field("onDragEndEvent", &InputDrag::onDragEndEvent);
}

std::optional<Vec2> InputDrag::getMousePosition() {
    if (const Touch* const touch = onlyTouch()) return touch->position;
    return gameInput().mouseHeld(0) ? std::optional(gameInput().mousePosition()) : std::nullopt;
}

bool InputDrag::isOverSceneObject(const Object& object) {
    const auto place = getMousePosition();
    return place && std::ranges::any_of(eventSystem().raycastAll(*place),
                                        [&](const PointerHit& hit) { return hit.object == &object; });
}

bool InputDrag::canBegin() const {
    const Touch* const touch = onlyTouch();
    // The id -1 stands for the mouse. This is asked at the start alone, so a drag that has begun
    // may pass over the interface.
    return (!conditionsDelegate || conditionsDelegate()) &&
           !(blockingUI && eventSystem().isPointerOverUi(touch ? touch->fingerId : -1));
}

void InputDrag::onFrame() {
    const Touch* const touch = onlyTouch();
    const bool isDown = touch ? touch->phase == TouchPhase::Began : gameInput().mouseDown(0);
    const bool isUp = touch ? touch->isOver() : gameInput().mouseUp(0);
    if (!dragging && isDown && canBegin()) {
        dragging = true;
        onDragBeginEvent.raise();
    } else if (dragging && isUp) {
        dragging = false;
        onDragEndEvent.raise();
    } else if (dragging) {
        onDragUpdatedEvent.raise();
    }
    // Stored after the events, so that a handler still gets last frame's place from
    // previousMousePosition() and can compare it with getMousePosition().
    previous = getMousePosition();
}
