/*
 * Turns the fingers and mouse of a frame into pointer events for the objects beneath them. For
 * each finger or button `update` makes a sample, and `follow` casts it through canvases and
 * colliders and then runs hover, press, drag and release in that order. Each of these looks
 * upwards from the front hit for the nearest object that handles the event, and `send` delivers to
 * that object's components. What a pointer has pressed, may click, may drag and has entered is
 * kept per pointer id between frames, so `update` has to run once in each frame.
 */
#include "engine/canvas/EventSystem.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Role.h"
#include "engine/canvas/Selectable.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/queries/Queries.h"
#include "engine/types/TypeDescription.h"

// The three drag events are described under other names than their members have, such as
// onBeginDrag for `onDragBegun`. A renamed member leaves the described name as it is.
void EventTrigger::describe(TypeDescription<EventTrigger>& type) {
    type.name("EventTrigger")
        .base<Component>()
        .field("onDown", &EventTrigger::onDown)
        .field("onUp", &EventTrigger::onUp)
        .field("onClick", &EventTrigger::onClick)
        .field("onEnter", &EventTrigger::onEnter)
        .field("onExit", &EventTrigger::onExit)
        .field("onBeginDrag", &EventTrigger::onDragBegun)
        .field("onDrag", &EventTrigger::onDragged)
        .field("onEndDrag", &EventTrigger::onDragEnded);
}

Event<>& EventTrigger::of(PointerEventKind kind) {
    // The kind's number is the index, so this order has to match the order of the values in
    // PointerEventKind.
    Event<>* const events[] = {&onDown, &onUp, &onClick, &onEnter, &onExit, &onDragBegun, &onDragged, &onDragEnded};
    return *events[static_cast<int>(kind)];
}

namespace {

// The general case is Down, and PointerDownHandler relies on it. A new handler type needs a
// specialization of its own, or an EventTrigger would be judged by its `onDown` listeners for it.
template<class Handler>
constexpr PointerEventKind kindOf = PointerEventKind::Down;
template<>
constexpr PointerEventKind kindOf<PointerUpHandler> = PointerEventKind::Up;
template<>
constexpr PointerEventKind kindOf<PointerClickHandler> = PointerEventKind::Click;
template<>
constexpr PointerEventKind kindOf<PointerEnterHandler> = PointerEventKind::Enter;
template<>
constexpr PointerEventKind kindOf<PointerExitHandler> = PointerEventKind::Exit;
template<>
constexpr PointerEventKind kindOf<BeginDragHandler> = PointerEventKind::BeginDrag;
template<>
constexpr PointerEventKind kindOf<DragHandler> = PointerEventKind::Drag;
template<>
constexpr PointerEventKind kindOf<EndDragHandler> = PointerEventKind::EndDrag;

// The component in this role, or null while it is dead, inactive or disabled. An EventTrigger
// counts only for kinds that have listeners: one with nothing but `onClick` is passed over for a
// press or a drag, so the search can go on to an ancestor that wants them.
template<class Handler>
Handler* handlerOf(Component& component) {
    Handler* const handler = roleOf<Handler>(component);
    if (!handler || !component.isAlive() || !component.isActiveAndEnabled()) return nullptr;
    auto* const trigger = roleOf<EventTrigger>(component);
    return trigger && !trigger->of(kindOf<Handler>).hasListeners() ? nullptr : handler;
}

// True when at least one component takes at least one of the kinds, by the same test that `send`
// makes later.
template<class... Handlers>
bool handles(const Object& object) {
    return std::ranges::any_of(object.components(),
                               [](const auto& part) { return (handlerOf<Handlers>(*part) || ...); });
}

// The object itself or its nearest ancestor that takes one of these kinds.
template<class... Handlers>
Object* findHandler(Object* object) {
    while (object && !handles<Handlers...>(*object)) object = object->parent();
    return object;
}

// Calls the handler on each component of the object that takes this kind. A null target is
// allowed, so callers needn't check for one.
template<class Handler>
void send(const Ref<Object>& to, void (Handler::*call)(PointerEvent&), PointerEvent& event) {
    if (!to) return;
    const auto parts = to->components();  // handlers may add and destroy components
    for (const auto& part : parts) {
        // Looked up right before each call rather than once for all, because an earlier handler
        // may have disabled or destroyed this component.
        Handler* const handler = handlerOf<Handler>(*part);
        if (!handler) continue;
        // A handler that throws is reported and the loop goes on, so the other components still
        // hear of the event and the pointer's state is brought to its end.
        try {
            (handler->*call)(event);
        } catch (...) {
            reportFailure(FailureKind::callback, std::current_exception(), part->object().name + ": pointer event");
        }
    }
}

// The nearest one from here up that wants the drag; where none does, this one has it all the same.
Object* takerOfDrag(Object& first, const PointerEvent& event) {
    for (Object* object = &first; object; object = findHandler<BeginDragHandler>(object->parent())) {
        // An object without a BeginDragHandler can't be asked, so it takes the drag at once. That
        // can only be the first one, since the later ones are found by that very handler.
        bool wants = !handles<BeginDragHandler>(*object);
        for (const auto& part : object->components())
            if (const auto* const handler = handlerOf<BeginDragHandler>(*part)) wants |= handler->wantsDrag(event);
        // One willing component is enough, though all of them on the object have been asked by
        // now.
        if (wants) return object;
    }
    return &first;
}

// Goes from the hit up to the root and tells each catcher of the touch. The |= doesn't cut the
// calls short, so those further up hear of it even when one below has caught it already.
bool isTouchCaught(const Object* hit, PointerEvent& event) {
    bool caught = false;
    for (; hit; hit = hit->parent())
        eachRole<PressCatcher>(*hit, [&](PressCatcher& catcher) { caught |= catcher.onTouched(event); });
    return caught;
}

// Each filter on the object and its ancestors can refuse the point. After the first refusal no
// other filter is asked.
bool passesFilters(const Object& object, Vec2 screen, const Camera* camera) {
    bool hit = true;
    for (const Object* above = &object; above && hit; above = above->parent())
        eachRole<HitFilter>(*above, [&](const HitFilter& filter) { hit = hit && filter.isHit(screen, camera); });
    return hit;
}

}  // namespace

EventSystem& eventSystem() {
    static PerRun<EventSystem> system;
    return *system;
}

// Cuts the ray with the rectangle's plane and gives the point in local coordinates, whether or not
// it lies within the rectangle. With origin z 0, direction (0, 0, 1) and a plane at z 5 the
// distance is 5 / 1 = 5. A normal that points the other way gives -5 / -1, so both faces can be
// hit.
static std::optional<Vec2> pointOn(const RectTransform& place, const Ray& ray) {
    const Vec3 normal = place.forward();
    const float towards = dot(ray.direction, normal);
    // A ray along the plane never meets it, and the division below would blow up.
    if (std::abs(towards) < 1e-6f) return {};
    const float distance = dot(place.position() - ray.origin, normal) / towards;
    // The plane lies behind the start of the ray.
    if (distance < 0) return {};
    return xy(place.toLocalPoint(ray.origin + ray.direction * distance));
}

std::optional<Vec2> screenToLocal(const RectTransform& place, Vec2 screen, const Camera* camera) {
    // An overlay element that isn't turned needs no ray: the point is moved to the element's depth
    // and transformed. A turned one gets a ray that starts at z -10000, so a plane that the ray
    // meets before that depth isn't found.
    if (!camera && place.rotation() == Quat()) return xy(place.toLocalPoint(withZ(screen, place.position().z)));
    return pointOn(place, camera ? camera->screenRay(screen) : Ray{withZ(screen, -1e4f), Vec3::forward()});
}

// Tests the bare rectangle, without the wider touch area that `Graphic::isHit` allows.
bool contains(const RectTransform& place, Vec2 screen, const Camera* camera) {
    const std::optional<Vec2> local = screenToLocal(place, screen, camera);
    return local && place.rect().contains(*local);
}

Camera* canvasCamera(const Object& object) {
    // A nested canvas is seen through the camera of its root, so that one is asked.
    Canvas* const canvas = object.getComponentInParent<Canvas>();
    return canvas ? canvas->rootCanvas().seenBy() : nullptr;
}

Vec2 screenPosition(const RectTransform& place) {
    // The centre of the rectangle, which differs from the transform's position when the pivot
    // isn't in the middle.
    const Vec3 middle = place.toWorldPoint(withZ(place.rect().center(), 0));
    const Camera* const camera = canvasCamera(place.object());
    return xy(camera ? camera->worldToScreen(middle) : middle);
}

// In its own units; 0 on its face.
static float distanceFrom(const RectTransform& place, Vec2 screen, const Camera* camera) {
    const std::optional<Vec2> point = screenToLocal(place, screen, camera);
    const Rect face = place.rect();
    // Clamping to the face gives its nearest point. On a face from 0 to 100 a touch at x 110 is
    // clamped to 100, which leaves 10. Where the plane isn't met at all the largest float makes
    // the element count as the farthest.
    return point ? length(*point - max(face.min(), min(*point, face.max()))) : std::numeric_limits<float>::max();
}

// Controls take touches beyond their faces. Where that of two neighbours meets, the nearer one comes first.
static std::vector<PointerHit>::iterator placeAmong(std::vector<PointerHit>& hits, const Graphic& control,
                                                    Vec2 screen) {
    // The control must have a RectTransform. `raycastAll` has checked that before it comes here.
    const RectTransform& own = *control.rectTransform();
    const auto isFartherNeighbour = [&](const PointerHit& hit) {
        const auto* const other = roleOf<RectTransform>(hit.object->transform());
        // A hit whose middle lies on this control, such as its own label, isn't a neighbour and
        // stays in front. Otherwise the smaller distance wins: a touch 3 units from this control
        // and 8 from the one in front puts this one first. Within both faces both distances are 0
        // and the order stays.
        return other && distanceFrom(*other, screen, hit.camera) > distanceFrom(own, screen, hit.camera) &&
               !contains(own, screenPosition(*other), hit.camera);
    };
    // Moves forward from the back and stops at the first hit that isn't a farther neighbour, so
    // the control never jumps over something that truly covers it.
    auto place = hits.end();
    while (place != hits.begin() && isFartherNeighbour(*std::prev(place))) --place;
    return place;
}

std::vector<PointerHit> EventSystem::raycastAll(Vec2 screen, const Canvas* only) const {
    std::vector<PointerHit> hits;
    std::vector<Canvas*> canvases = rootCanvases();
    // Canvases and their elements are both walked from last to first, since the later ones lie in
    // front.
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        // The list holds root canvases, so a nested `only` is compared by its root and brings in
        // all that this root shows.
        if (only && &const_cast<Canvas*>(only)->rootCanvas() != *canvas) continue;
        Camera* const camera = (*canvas)->seenBy();
        const Ray ray = camera ? camera->screenRay(screen) : Ray();
        const auto elements = (*canvas)->elements();
        for (std::size_t i = elements.size(); i-- > 0;) {
            const Graphic& graphic = *elements[i].graphic;
            const RectTransform* const place = graphic.raycastTarget ? graphic.rectTransform() : nullptr;
            if (!place || !(*canvas)->takesTouches(elements[i])) continue;
            // The ray is the same for the whole canvas and is made once above. An overlay has none
            // and goes through `screenToLocal`.
            const std::optional<Vec2> local = camera ? pointOn(*place, ray) : screenToLocal(*place, screen, camera);
            if (!local || !graphic.isHit(*local)) continue;
            const Vec3 world = place->toWorldPoint(withZ(*local, 0));
            // An element can be hit by its shape and still be clipped away at this point, where
            // nothing of it is seen.
            if (!(*canvas)->isUnclipped(elements[i], world)) continue;
            if (!passesFilters(graphic.object(), screen, camera)) continue;
            const float distance = camera ? std::sqrt(squaredLength(world - camera->transform().position())) : 0;
            // Only an element with a Selectable may move ahead of earlier hits. The others keep
            // the order in which they were walked.
            hits.insert(graphic.getComponent<Selectable>() ? placeAmong(hits, graphic, screen) : hits.end(),
                        {&graphic.object(), world, camera, distance});
        }
    }
    if (only) return hits;
    const std::vector<Camera*> cameras = Camera::all();
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
        // A camera with an empty pick mask or with a target of its own picks no colliders.
        if (!(*camera)->pickMask || (*camera)->target) continue;
        for (const Hit& hit : rayCastAll((*camera)->screenRay(screen), (*camera)->farClip, (*camera)->pickMask))
            hits.push_back({&hit.collider->object(), hit.point, *camera, hit.distance});
    }
    return hits;
}

bool EventSystem::isPointerOverUi(int pointerId) const {
    auto pointer = pointers.find(pointerId);
    // The entry of a lifted finger is erased, so its id also ends up here. -1 is the pointer of
    // the first mouse button, which is followed without a press too.
    if (pointer == pointers.end()) pointer = pointers.find(-1);
    return pointer != pointers.end() && pointer->second.isOverUi;
}

void EventSystem::update(const Input& input) {
    for (const Touch& touch : input.touches()) {
        // Fingers use their own ids, and the mouse buttons 0, 1 and 2 use -1, -2 and -3. `follow`
        // tells the two apart by the sign.
        Sample sample{touch.fingerId, touch.position};
        sample.down = touch.phase == TouchPhase::Began;
        sample.up = touch.isOver();
        sample.held = !touch.isOver();
        sample.canceled = touch.phase == TouchPhase::Canceled;
        sample.pressure = touch.pressure;
        sample.radius = touch.radius;
        sample.radiusVariance = touch.radiusVariance;
        follow(sample);
    }
    // The first finger drives the mouse too, which then rests where the finger left it: that is no mouse.
    if (!input.touches().empty())
        fingerPlace = input.mousePosition();
    else if (fingerPlace && !(*fingerPlace == input.mousePosition()))
        fingerPlace.reset();
    const bool isRealMouse = !fingerPlace;
    for (int button = 0; button < 3; ++button) {
        // `contains` comes first because the index operator would add an entry for a button that
        // was never pressed.
        const bool known = pointers.contains(-1 - button) && pointers[-1 - button].isDown;
        // While a finger moves the mouse no new press is taken from it, but a button that was
        // already down is followed until its release.
        if (!isRealMouse && !known) continue;
        Sample sample{-1 - button, input.mousePosition()};
        sample.button = static_cast<PointerButton>(button);
        sample.down = isRealMouse && input.mouseDown(button);
        // Comes from the remembered press and not from an event. When press and release fall into
        // one frame, `known` is still false, and the release follows in the next frame.
        sample.up = known && !input.mouseHeld(button);
        sample.held = input.mouseHeld(button);
        sample.canceled = input.mouseLost();
        // The first button is followed in each frame of a real mouse, as hovering depends on it.
        // The others matter only from press to release.
        if (button == 0 || sample.down || known) follow(sample);
    }
    if (input.scrollWheel() == 0) return;
    clickedAt.reset();
    turnWheel(input.mousePosition(), input.scrollWheel());
}

// Offers the wheel to the front object and then to its ancestors until a handler takes it. Unlike
// a touch catcher, no further handler is asked after that. What lies behind the front hit gets
// nothing.
void EventSystem::turnWheel(Vec2 position, float notches) const {
    const std::vector<PointerHit> hits = raycastAll(position);
    bool taken = false;
    for (const Object* object = hits.empty() ? nullptr : hits.front().object; object && !taken;
         object = object->parent())
        eachRole<WheelHandler>(*object, [&](WheelHandler& handler) { taken = taken || handler.onWheel(notches); });
}

// The event is filled in before any handler sees it. A press comes before the drag and the drag
// before the release, so one sample can carry several steps.
void EventSystem::follow(const Sample& sample) {
    const bool isMouse = sample.id < 0;
    Pointer& pointer = pointers[sample.id];
    PointerEvent& event = pointer.event;
    event.pointerId = sample.id;
    event.button = sample.button;
    // A finger that has just come down has no earlier place. Without this its first position would
    // count as a movement.
    event.delta = sample.down && !isMouse ? Vec2() : sample.position - event.position;
    event.position = sample.position;
    event.pressure = sample.pressure;
    event.radius = sample.radius;
    event.radiusVariance = sample.radiusVariance;
    event.canceled = sample.canceled;

    const std::vector<PointerHit> hits = raycastAll(sample.position);
    Object* const hit = hits.empty() ? nullptr : hits.front().object;
    // A hit on a collider has no canvas above it and doesn't count as UI.
    pointer.isOverUi = hit && hit->getComponentInParent<Canvas>();
    // With nothing beneath the pointer the last world position stays.
    if (hit) event.worldPosition = hits.front().worldPosition;

    // The press data is set before `hover` and `press` send anything. A second down while the
    // pointer is down doesn't start anew.
    if (sample.down && !pointer.isDown) {
        event.pressPosition = sample.position;
        event.pressCamera = hit ? hits.front().camera : nullptr;
        event.dragging = false;
    }
    if (!sample.up || isMouse) hover(pointer, hit);
    if (sample.down && !pointer.isDown) press(pointer, hit);
    // Movement in the frame of the release still counts: a finger that lifts 15 pixels from its
    // press with a threshold of 10 begins its drag here and ends it in the next step. A canceled
    // sample moves nothing.
    if (pointer.isDown && !(event.delta == Vec2()) && !sample.canceled) drag(pointer);
    if (sample.up && pointer.isDown) release(pointer, hit);
    // A lifted finger is gone without an exit, which would cut the effect of its release short.
    if (sample.up && !isMouse) pointers.erase(sample.id);
}

// Compares handlers and not hits, so moving from a button's label to its icon sends nothing. With
// no hit the former object gets its exit and nothing is entered.
void EventSystem::hover(Pointer& pointer, Object* hit) {
    Object* const now = findHandler<PointerEnterHandler, PointerExitHandler>(hit);
    if (pointer.entered == now) return;
    // The new object is stored before the exit is sent, and the exit goes out before the enter.
    const Ref<Object> before = std::exchange(pointer.entered, now);
    send(before, &PointerExitHandler::onPointerExit, pointer.event);
    send(pointer.entered, &PointerEnterHandler::onPointerEnter, pointer.event);
}

// Fixes the targets for the whole gesture. Later steps use them even when the pointer has left
// these objects.
void EventSystem::press(Pointer& pointer, Object* hit) {
    pointer.isDown = true;
    pointer.pressed = findHandler<PointerDownHandler>(hit);
    pointer.clicked = findHandler<PointerClickHandler>(hit);
    // An object that takes only clicks or only releases counts as pressed as well, so that it is
    // selected and gets its up event.
    if (!pointer.pressed) pointer.pressed = pointer.clicked ? pointer.clicked : findHandler<PointerUpHandler>(hit);
    pointer.dragged = findHandler<BeginDragHandler, DragHandler, EndDragHandler>(hit);
    // A caught touch presses and clicks nothing, but `dragged` stays, so it can still become a
    // drag.
    if (isTouchCaught(hit, pointer.event)) pointer.pressed = pointer.clicked = nullptr;
    // A press on nothing, or a caught one, clears the selection.
    selected = pointer.pressed;
    send(pointer.pressed, &PointerDownHandler::onPointerDown, pointer.event);
}

void EventSystem::drag(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    if (!event.dragging) {
        const float way = squaredLength(event.position - event.pressPosition);
        // Compares squares, which saves the root. With a threshold of 10 a way of 6 and 8 gives
        // 100 and isn't enough, while 7 and 8 give 113 and begin the drag.
        if (!pointer.dragged || way <= dragThreshold * dragThreshold) return;
        event.dragging = true;
        clickedAt.reset();
        // Settled once, at the beginning. The drag stays with this object until the release.
        pointer.dragged = takerOfDrag(*pointer.dragged, event);
        // When another object takes the drag, the pressed one gets its up event now and can't be
        // clicked any more. An object that has both press and drag keeps them, and is still
        // clicked if the pointer lifts over it.
        if (!(pointer.dragged == pointer.pressed)) {
            const Ref<Object> loser = std::exchange(pointer.pressed, nullptr);
            pointer.clicked = nullptr;
            send(loser, &PointerUpHandler::onPointerUp, event);
        }
        send(pointer.dragged, &BeginDragHandler::onBeginDrag, event);
    }
    // The frame that begins a drag sends its first movement too.
    send(pointer.dragged, &DragHandler::onDrag, event);
}

void EventSystem::release(Pointer& pointer, Object* hit) {
    // The state is moved out of the pointer before the first handler runs, so the handlers find it
    // free of this press.
    pointer.isDown = false;
    const Ref<Object> pressed = std::exchange(pointer.pressed, nullptr);
    const Ref<Object> clicked = std::exchange(pointer.clicked, nullptr);
    const Ref<Object> dragged = std::exchange(pointer.dragged, nullptr);
    // A click needs the same click handler beneath the pointer at press and release. It is looked
    // up before the up event is sent, whose handlers may change what lies there.
    const bool isOver = clicked && clicked == findHandler<PointerClickHandler>(hit);
    send(pressed, &PointerUpHandler::onPointerUp, pointer.event);
    // A canceled pointer still sends its up event and the end of its drag, but no click.
    if (isOver && !pointer.event.canceled) {
        clickedAt = pointer.event.position;
        ++clicks;
        send(clicked, &PointerClickHandler::onPointerClick, pointer.event);
    }
    if (pointer.event.dragging) send(dragged, &EndDragHandler::onEndDrag, pointer.event);
    // Cleared last, so that the handlers of up, click and drag end can still see that it was a
    // drag.
    pointer.event.dragging = false;
}
