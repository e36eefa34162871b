// What fingers and the mouse do to objects. A component takes part by implementing the handler of a kind.
#pragma once
#include "engine/base/Event.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class Camera;

enum class PointerButton { Left, Right, Middle };

struct PointerEvent {
    int pointerId = 0;  // a finger's, or below 0 for the mouse
    PointerButton button = PointerButton::Left;
    Vec2 position, pressPosition, delta;  // pixels of the screen
    bool dragging = false;
    bool canceled = false;    // a release that nobody meant: the system took the pointer
    Ref<Camera> pressCamera;  // sees what was pressed; none for an overlay
    Vec3 worldPosition;       // of what lies under the pointer
    float pressure = 1, radius = 0, radiusVariance = 0;
};

class PointerDownHandler {
public:
    virtual ~PointerDownHandler() = default;
    virtual void onPointerDown(PointerEvent& event) = 0;
};
class PointerUpHandler {
public:
    virtual ~PointerUpHandler() = default;
    virtual void onPointerUp(PointerEvent& event) = 0;
};
class PointerClickHandler {
public:
    virtual ~PointerClickHandler() = default;
    virtual void onPointerClick(PointerEvent& event) = 0;
};
class PointerEnterHandler {
public:
    virtual ~PointerEnterHandler() = default;
    virtual void onPointerEnter(PointerEvent& event) = 0;
};
class PointerExitHandler {
public:
    virtual ~PointerExitHandler() = default;
    virtual void onPointerExit(PointerEvent& event) = 0;
};
// A pointer went down on it or below it. True keeps the press from everything else.
class PressCatcher {
public:
    virtual ~PressCatcher() = default;
    virtual bool onTouched(PointerEvent& event) = 0;
};
class BeginDragHandler {
public:
    virtual ~BeginDragHandler() = default;
    virtual void onBeginDrag(PointerEvent& event) = 0;
    // False offers a drag that begins so to the objects above.
    virtual bool wantsDrag(const PointerEvent&) const { return true; }
};
class DragHandler {
public:
    virtual ~DragHandler() = default;
    virtual void onDrag(PointerEvent& event) = 0;
};
class EndDragHandler {
public:
    virtual ~EndDragHandler() = default;
    virtual void onEndDrag(PointerEvent& event) = 0;
};

class WheelHandler {
public:
    virtual ~WheelHandler() = default;
    // Notches away from the player are positive. False hands them on to the objects above.
    virtual bool onWheel(float notches) = 0;
};

// On a graphic or above it: may let touches through, as the hole of a tutorial overlay does.
class HitFilter {
public:
    virtual ~HitFilter() = default;
    virtual bool isHit(Vec2 screen, const Camera* camera) const = 0;
};

enum class PointerEventKind { Down, Up, Click, Enter, Exit, BeginDrag, Drag, EndDrag };

// Pointer events bound in a template. It handles only the kinds that something listens to.
class EventTrigger : public Component,
                     public PointerDownHandler,
                     public PointerUpHandler,
                     public PointerClickHandler,
                     public PointerEnterHandler,
                     public PointerExitHandler,
                     public BeginDragHandler,
                     public DragHandler,
                     public EndDragHandler {
public:
    static void describe(TypeDescription<EventTrigger>& type);

    Event<> onDown, onUp, onClick, onEnter, onExit, onDragBegun, onDragged, onDragEnded;
    Event<>& of(PointerEventKind kind);
    void send(PointerEventKind kind) { of(kind).raise(); }

    void onPointerDown(PointerEvent&) override { onDown.raise(); }
    void onPointerUp(PointerEvent&) override { onUp.raise(); }
    void onPointerClick(PointerEvent&) override { onClick.raise(); }
    void onPointerEnter(PointerEvent&) override { onEnter.raise(); }
    void onPointerExit(PointerEvent&) override { onExit.raise(); }
    void onBeginDrag(PointerEvent&) override { onDragBegun.raise(); }
    void onDrag(PointerEvent&) override { onDragged.raise(); }
    void onEndDrag(PointerEvent&) override { onDragEnded.raise(); }
};
