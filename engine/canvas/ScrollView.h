// Content that is larger than its window, moved by finger, mouse and wheel. It runs on real time. A drag across its
// direction goes to the next view outside that scrolls that way.
#pragma once
#include <functional>
#include <optional>

#include "engine/canvas/Selectable.h"
#include "engine/scene/RectTransform.h"

enum class ScrollMovement {
    Elastic,  // can be pulled beyond its ends, and springs back
    Clamped,
    Unrestricted
};

class ScrollView : public Component,
                   public PressCatcher,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public WheelHandler {
public:
    static void describe(TypeDescription<ScrollView>& type);

    Ref<RectTransform> content;
    Ref<RectTransform> viewport;  // clips the content; its own rectangle unless set
    bool horizontal = false, vertical = true;
    ScrollMovement movement = ScrollMovement::Elastic;
    bool inertia = true;
    float decelerationRate = 0.135f;  // the share of the speed that is left after a second
    float wheelStep = 220;            // units a notch
    float fadingEdge = 0;             // how far the content fades at an edge beyond which there is more
    Event<Vec2> onPositionChanged;    // with the normalised position; also when the content's size has changed

    Axis axis() const { return vertical ? Axis::vertical : Axis::horizontal; }
    RectTransform& view() const;

    // How far the view is from the content's left and top edges, and how far it can get.
    Vec2 scrolled() const;
    Vec2 range() const;
    void setScrolled(Vec2 distance);
    // From 0 to 1, with 1 at the right and at the top. Content that fits reads (0, 1).
    Vec2 normalizedPosition() const;
    void setNormalizedPosition(Vec2 position);
    float horizontalNormalizedPosition() const { return normalizedPosition().x; }
    float verticalNormalizedPosition() const { return normalizedPosition().y; }
    void setHorizontalNormalizedPosition(float x) { setNormalizedAlong(Axis::horizontal, x); }
    void setVerticalNormalizedPosition(float y) { setNormalizedAlong(Axis::vertical, y); }

    // Along `axis()`, to a distance that is asked anew in each frame. `onDone` comes once: at the end, or when a drag,
    // the wheel, another glide or `stopMovement` ends it. Only a destroyed view stays silent.
    void glideTo(std::function<float()> distance, float seconds, std::function<void()> onDone = {});
    bool isGliding() const { return glide.has_value(); }
    bool isDragged() const { return dragPoint.has_value(); }
    Vec2 velocity() const { return speed; }  // of `scrolled`, a second
    void stopMovement();

    bool onTouched(PointerEvent& event) override;
    bool wantsDrag(const PointerEvent& event) const override;
    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onEndDrag(PointerEvent& event) override;
    bool onWheel(float notches) override;

protected:
    // The view moves its content through this alone.
    virtual void setContentPosition(Vec2 anchoredPosition) { content->setAnchoredPosition(anchoredPosition); }
    // Once a frame, when the content has been moved and before anybody is told.
    virtual void onSettled() {}
    void announcePosition();
    void endGlide();

    void onWake() override;
    void onLate() override;
    void onDisabled() override;

private:
    struct Glide {
        std::function<float()> target;
        float left, seconds, time = 0;  // `left`: the way at the start
        std::function<void()> onDone;
    };
    bool scrollsAlong(Axis axis) const { return axis == Axis::horizontal ? horizontal : vertical; }
    bool movesAlong(Axis axis) const;
    void setNormalizedAlong(Axis axis, float share);
    float pulled(Axis axis, float distance, float by) const;
    void stepGlide(float seconds);
    void stepWheel(float seconds);
    void coast(Axis axis, float seconds);
    void fadeEdges();

    Vec2 speed, draggedInFrame;
    std::optional<Vec2> dragPoint;
    int dragPointer = 0;  // the last finger that has begun to drag
    std::optional<Glide> glide;
    float wheelLeft = 0;
    Vec2 knownScrolled, knownRange;
};

// Beside a scroll view: makes it stop at items or pages. The wheel then goes from one to the next.
class ScrollSnapper : public Component {
public:
    virtual void step(int by) = 0;
};

// Shows which part of a view's content is seen, and drags it. The handle is hidden while all of it is.
class Scrollbar : public Selectable, public BeginDragHandler, public DragHandler, public EndDragHandler {
public:
    static void describe(TypeDescription<Scrollbar>& type);
    Ref<ScrollView> scrollView;
    Ref<RectTransform> handleRect;  // moved by its anchors
    bool isDragged() const { return dragged; }

    void onBeginDrag(PointerEvent&) override { dragged = true; }
    void onDrag(PointerEvent& event) override;
    void onEndDrag(PointerEvent&) override { dragged = false; }

protected:
    void onLate() override;
    void onDisabled() override;
    LateStage lateStage() const override { return LateStage::followers; }

private:
    float handleShare() const;
    bool dragged = false;
};

// Takes touches all over its rectangle and draws nothing.
class TouchSurface : public Graphic {
public:
    static void describe(TypeDescription<TouchSurface>& type);
    void buildMesh(UiMesh&) override {}
};
