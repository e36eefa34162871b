/*
 * Passes pointer events on to a list of other components, each kind of forwarder with its own
 * filter. All go through `PointerForwarder::forward`, which finds the listed components that
 * handle the kind of event and calls them. `ScrollKeeper` fixes a direction for each drag,
 * `PassDrag` offers the drag to two nested scroll views until one claims it, and
 * `GestureProcessor` measures speed as the drag passes through. State set in `onBeginDrag` is used
 * by the `onDrag` calls that follow and is closed by `onEndDrag`.
 */
#include "game/ui/framework/lists/PassThrough.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Rects.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/lists/ScrollParts.h"
#include "game/ui/framework/locks/InputLockManager.h"

// From -180 to 180, with 0 to the right and 90 up.
static float degreesOf(Vec2 way) { return std::atan2(way.y, way.x) * radiansToDegrees; }

void PointerForwarder::describe(TypeDescription<PointerForwarder>& type) {
    type.base<Component>().field("passToBehaviours", &PointerForwarder::passToBehaviours);
}

// Null is ignored, but a component added twice is called twice, and one removal takes out only the
// first entry.
void PointerForwarder::addPassToBehaviour(Component* behaviour) {
    if (behaviour) passToBehaviours.emplace_back(behaviour);
}

void PointerForwarder::removePassToBehaviour(const Component* behaviour) {
    const auto found = std::ranges::find(passToBehaviours, behaviour, &Ref<Component>::get);
    if (found != passToBehaviours.end()) passToBehaviours.erase(found);
}

// An entry is skipped when its reference is empty, when it lacks the handler's role, or when
// `takes` refuses it. Without `takes` all handlers get the event.
template<class Handler>
void PointerForwarder::forward(void (Handler::*call)(PointerEvent&), PointerEvent& event,
                               const std::function<bool(Component&)>& takes) const {
    // Walks a copy, as a handler may add or remove entries while it is called.
    for (const Ref<Component>& behaviour : std::vector(passToBehaviours))
        if (Handler* const handler = behaviour ? roleOf<Handler>(*behaviour) : nullptr;
            handler && (!takes || takes(*behaviour)))
            (handler->*call)(event);
}

// ---- presses ----

static std::function<bool(Component&)> isUnder(const PointerEvent& event) {
    // The hits are gathered once and kept in the function, so a long list costs a single raycast.
    // The component's own object must be among them; a hit on its child doesn't count.
    return [hits = eventSystem().raycastAll(event.position)](const Component& behaviour) {
        return std::ranges::find(hits, &behaviour.object(), &PointerHit::object) != hits.end();
    };
}

void PassPressEvents::describe(TypeDescription<PassPressEvents>& type) {
    type.name("PassPressEvents").base<PointerForwarder>();
}

void PassPressEvents::onPointerDown(PointerEvent& event) {
    forward(&PointerDownHandler::onPointerDown, event, isUnder(event));
}
// Not filtered by position: the pointer may have left a component since its press, and that one
// still has to learn of the release.
void PassPressEvents::onPointerUp(PointerEvent& event) { forward(&PointerUpHandler::onPointerUp, event); }
void PassPressEvents::onPointerClick(PointerEvent& event) {
    // A scroll view on the same object drags without taking the press away.
    if (!event.dragging) forward(&PointerClickHandler::onPointerClick, event, isUnder(event));
}

// ---- drags ----

void DragForwarder::onBeginDrag(PointerEvent& event) { forward(&BeginDragHandler::onBeginDrag, event); }
void DragForwarder::onDrag(PointerEvent& event) { forward(&DragHandler::onDrag, event); }
void DragForwarder::onEndDrag(PointerEvent& event) { forward(&EndDragHandler::onEndDrag, event); }

// In this element's own units, or zero when the screen point can't be mapped onto its plane.
Vec2 DragForwarder::localPoint(Vec2 screen, const PointerEvent& event) const {
    return screenToLocal(rectOf(*this), screen, event.pressCamera.get()).value_or(Vec2());
}

void ScrollKeeper::describe(TypeDescription<ScrollKeeper>& type) {
    // The inherited list is exposed as `passToComponents` here, so the base is given as
    // `Component` and the field isn't listed under its other name too.
    type.name("ScrollKeeper").base<Component>().field("passToComponents", &ScrollKeeper::passToBehaviours);
}

void ScrollKeeper::onBeginDrag(PointerEvent& event) {
    currentScrollDirection = ScrollDirection::NONE;
    // Taken from where the press began, so the way already covered before the drag was recognised
    // counts too.
    startingPosition = localPoint(event.pressPosition, event);
    DragForwarder::onBeginDrag(event);
}

void ScrollKeeper::onDrag(PointerEvent& event) {
    // A drag whose beginning didn't arrive here is begun now; the lines below need the starting
    // point.
    if (!startingPosition) onBeginDrag(event);
    if (currentScrollDirection == ScrollDirection::NONE) {
        // Points from the finger back to the start, so a drag to the right gives 180 degrees and
        // one to the left 0; both are horizontal. At 45 degrees nothing is decided and the next
        // event tries again. Below the threshold nobody gets the event.
        const Vec2 way = *startingPosition - localPoint(event.position, event);
        if (length(way) < eventSystem().dragThreshold) return;
        const float angle = std::abs(degreesOf(way));
        if (angle <= 40 || angle > 140) currentScrollDirection = ScrollDirection::HORIZONTAL;
        if (angle >= 50 && angle <= 140) currentScrollDirection = ScrollDirection::VERTICAL;
    }
    // Components that aren't scroll views get the drag in any direction, also while it is
    // undecided.
    forward(&DragHandler::onDrag, event, [this](Component& behaviour) {
        const auto* const view = roleOf<ScrollView>(behaviour);
        return !view || (view->horizontal && currentScrollDirection == ScrollDirection::HORIZONTAL) ||
               (view->vertical && currentScrollDirection == ScrollDirection::VERTICAL);
    });
}

void ScrollKeeper::onEndDrag(PointerEvent& event) {
    startingPosition.reset();
    DragForwarder::onEndDrag(event);
}

void PassDrag::describe(TypeDescription<PassDrag>& type) {
    type.name("PassDrag").base<PointerForwarder>().field("parentScrollRect", &PassDrag::parentScrollRect);
}

// The search for the outer view starts above the inner one's object, or it would find the inner
// one again. An outer view once found is kept, while the inner one is looked up at each drag.
void PassDrag::findViews() {
    scrollRect = getComponentInParent<UIScrollRect>();
    if (parentScrollRect || !scrollRect || !scrollRect->object().parent()) return;
    parentScrollRect = scrollRect->object().parent()->getComponentInParent<UIScrollRect>();
}

void PassDrag::onBeginDrag(PointerEvent& event) {
    findViews();
    activeScrollRect = nullptr;
    // Both views begin the drag, since it isn't known yet which of them can follow it.
    for (const auto& view : {scrollRect, parentScrollRect})
        if (view) view->onBeginDrag(event);
    DragForwarder::onBeginDrag(event);
}

void PassDrag::onDrag(PointerEvent& event) {
    // Once a view has claimed the drag it keeps it to the end, and the other one gets no more
    // moves.
    if (activeScrollRect) {
        if (activeScrollRect != scrollRect) DragForwarder::onDrag(event);
        return activeScrollRect->onDrag(event);
    }
    // The inner view is asked first; if it claims the drag, the outer one is skipped in this same
    // event.
    for (const auto& view : {scrollRect, parentScrollRect}) {
        if (!view || activeScrollRect) continue;
        view->onDrag(event);
        if (view->isDragHandled()) activeScrollRect = view;
    }
    const bool isInner = activeScrollRect && activeScrollRect == scrollRect;
    // The list waits while an outer view might still claim the drag. Without an outer view it
    // follows until the inner one claims it.
    if (!isInner && (activeScrollRect || !parentScrollRect)) DragForwarder::onDrag(event);
}

void PassDrag::onEndDrag(PointerEvent& event) {
    for (const auto& view : {scrollRect, parentScrollRect})
        if (view) view->onEndDrag(event);
    activeScrollRect = nullptr;
    DragForwarder::onEndDrag(event);
}

// ---- swipes ----

void GestureProcessor::describe(TypeDescription<GestureProcessor>& type) {
    type.name("GestureProcessor")
        .base<PointerForwarder>()
        .field("gestureVelocityThreshold", &GestureProcessor::gestureVelocityThreshold);
}

void GestureProcessor::onBeginDrag(PointerEvent& event) {
    dragging = true;
    velocity = {};
    // Both points start equal, so the first speed is measured from here and not from the last
    // drag.
    previousPosition = currentPosition = localPoint(event.position, event);
    DragForwarder::onBeginDrag(event);
}

// Only notes the point: several events may come in one frame, and `onFrame` works out the speed
// from the last of them.
void GestureProcessor::onDrag(PointerEvent& event) {
    currentPosition = localPoint(event.position, event);
    DragForwarder::onDrag(event);
}

void GestureProcessor::onEndDrag(PointerEvent& event) {
    dragging = false;
    DragForwarder::onEndDrag(event);
}

// For example, 85 gives up, -95 gives down, 170 gives left and 45 gives nothing.
static std::optional<GestureProcessor::Gesture> gestureAt(float degrees) {
    using enum GestureProcessor::Gesture;
    if (std::abs(degrees) < 10) return SWIPE_RIGHT;
    if (std::abs(degrees) > 160) return SWIPE_LEFT;
    if (std::abs(std::abs(degrees) - 90) < 10) return degrees > 0 ? SWIPE_UP : SWIPE_DOWN;
    return {};
}

void GestureProcessor::onFrame() {
    const float seconds = gameClock().unscaledDeltaTime();
    if (!dragging || currentPosition == previousPosition || seconds <= 0) return;
    // Smoothed, so one jerky frame isn't a swipe. At 50 frames a second the share is 0.2: a steady
    // 3000 units a second gives 600 after the first frame and 1080 after the second, which passes
    // a threshold of 1000.
    velocity = lerp(velocity, (currentPosition - previousPosition) / seconds, seconds * 10);
    previousPosition = currentPosition;
    const auto gesture = length(velocity) > gestureVelocityThreshold ? gestureAt(degreesOf(velocity)) : std::nullopt;
    if (!gesture) return;
    // Ends the measuring before the event is raised, so a drag gives one swipe at most. A swipe
    // made while input is locked is used up as well.
    dragging = false;
    if (!InputLockManager::isLocked()) onGesture.raise(*gesture);
}
