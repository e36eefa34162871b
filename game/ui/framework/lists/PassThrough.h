// Hands presses and drags that land on one element on to other components: to buttons under a scroll view, to nested
// scroll views, and past a detector of swipes.
#pragma once
#include <optional>
#include <vector>

#include "engine/canvas/PointerEvents.h"

class UIScrollRect;

// The base of them all. Those in the list that don't handle a kind of event are skipped.
class PointerForwarder : public Component {
public:
    static void describe(TypeDescription<PointerForwarder>& type);
    std::vector<Ref<Component>> passToBehaviours;
    void addPassToBehaviour(Component* behaviour);
    void removePassToBehaviour(const Component* behaviour);
    void reset() { passToBehaviours.clear(); }

protected:
    template<class Handler>
    void forward(void (Handler::*call)(PointerEvent&), PointerEvent& event,
                 const std::function<bool(Component&)>& takes = {}) const;
};

// Presses and clicks go to those that lie under the pointer, releases to all.
class PassPressEvents : public PointerForwarder,
                        public PointerDownHandler,
                        public PointerUpHandler,
                        public PointerClickHandler {
public:
    static void describe(TypeDescription<PassPressEvents>& type);
    void onPointerDown(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;
    void onPointerClick(PointerEvent& event) override;
};

class DragForwarder : public PointerForwarder, public BeginDragHandler, public DragHandler, public EndDragHandler {
public:
    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onEndDrag(PointerEvent& event) override;

protected:
    Vec2 localPoint(Vec2 screen, const PointerEvent& event) const;
};

// A scroll view gets a drag only along its own direction; one that runs diagonally decides nothing yet.
class ScrollKeeper : public DragForwarder {
public:
    static void describe(TypeDescription<ScrollKeeper>& type);
    enum class ScrollDirection { NONE, VERTICAL, HORIZONTAL };
    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onEndDrag(PointerEvent& event) override;

private:
    ScrollDirection currentScrollDirection = ScrollDirection::NONE;
    std::optional<Vec2> startingPosition;
};

// The inner scroll view keeps a drag that it can follow, else the outer one takes it. The list follows every drag that
// the inner one doesn't own.
class PassDrag : public DragForwarder {
public:
    static void describe(TypeDescription<PassDrag>& type);
    Ref<UIScrollRect> parentScrollRect;  // the second one above it unless set
    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onEndDrag(PointerEvent& event) override;

private:
    void findViews();
    Ref<UIScrollRect> scrollRect, activeScrollRect;
};

// Tells of one quick, straight swipe a drag, unless input is locked.
class GestureProcessor : public DragForwarder {
public:
    static void describe(TypeDescription<GestureProcessor>& type);
    enum class Gesture { SWIPE_UP, SWIPE_RIGHT, SWIPE_DOWN, SWIPE_LEFT };
    Event<Gesture> onGesture;
    float gestureVelocityThreshold = 1000;  // units a second

    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onEndDrag(PointerEvent& event) override;

protected:
    void onFrame() override;

private:
    Vec2 previousPosition, currentPosition, velocity;
    bool dragging = false;
};
