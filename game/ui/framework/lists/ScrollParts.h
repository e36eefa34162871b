// Small components on scroll views and their rows: ways of scrolling to an item, and looks that follow the position.
#pragma once
#include "engine/canvas/ScrollView.h"
#include "engine/math/Curve.h"

// A scroll view that tells of its drags, and can leave its movement to somebody else.
class UIScrollRect : public ScrollView {
public:
    static void describe(TypeDescription<UIScrollRect>& type);
    Event<PointerEvent&> onDragStart, onDragEnd;
    bool isDragHandledExternal = false;              // it doesn't move by itself meanwhile
    bool isDragHandled() const { return hasMoved; }  // this drag has moved the content beyond the drag threshold

    void onBeginDrag(PointerEvent& event) override;
    void onEndDrag(PointerEvent& event) override;

protected:
    void setContentPosition(Vec2 anchoredPosition) override;
    void onLate() override;

private:
    Vec2 dragStart;
    bool hasMoved = false;
};

// Beside a vertical scroll view, which takes no drags meanwhile: brings a row's top to the middle.
class ScrollToTransformInList : public Component {
public:
    static void describe(TypeDescription<ScrollToTransformInList>& type);
    float scrollSpeed = 0.5f;             // seconds
    Ref<RectTransform> defaultTransform;  // shown in the first frame
    bool defaultSpeedInstant = true;
    void scrollToItem(const RectTransform& targetTransform, bool instant = false);

protected:
    void onFirstFrame() override;

private:
    Tween scrolling;
};

// Tweens the content of a list to a distance that was set before.
class PooledScrollListScrollToItem : public Component {
public:
    static void describe(TypeDescription<PooledScrollListScrollToItem>& type);
    Ref<RectTransform> content;
    Curve positionCurve = Curve::easeInOut(0, 0, 1, 1);
    float positionDuration = 2;
    bool allowScrollDown = false;  // else it never goes back towards the top

    void setScrollToPosition(float position) { targetPosition = position; }
    // Not for the last item.
    void setScrollToPosition(int index, int countOfItems, int numberOfRowsToCenter, float contentHeight,
                             float scrollRectHeight, float size);
    void allowScrolling(bool value) { canScroll = value; }
    void doScrollTo();

private:
    float targetPosition = 0;
    bool canScroll = true;
};

// Scrolls a child of the content to the near edge of the view, or to the far one. The player's hand wins.
class KeepInView : public Component, public BeginDragHandler {
public:
    static void describe(TypeDescription<KeepInView>& type);
    Ref<ScrollView> scrollRect;  // that of its object unless set
    bool alignToEnd = false;

    void goToItem(const RectTransform& target, bool instant);
    void goToItem(const RectTransform& target, float size, bool instant);  // for one that is growing to that size
    void cancel() { lerpTarget.reset(); }

    bool wantsDrag(const PointerEvent&) const override { return false; }  // the view decides
    void onBeginDrag(PointerEvent&) override { cancel(); }

protected:
    void onFrame() override;

private:
    ScrollView& view() const;
    std::optional<float> lerpTarget;
    float elapsed = 0;
};

// Lets the scroll view on its object ask for the height of its content, up to a limit; only then it scrolls. It fits in
// every frame until its screen has been shown, later when it is told to.
class SizeScrollFromContent : public Component {
public:
    static void describe(TypeDescription<SizeScrollFromContent>& type);
    float maxHeight = 0;
    void setDirty() { isDirty = true; }

protected:
    void onFirstFrame() override;
    void onLate() override;

private:
    bool showComplete = false, isDirty = false;
};

// Shades the ends of the vertical scroll view on its object, where there is more.
class ScrollShadows : public Component {
public:
    static void describe(TypeDescription<ScrollShadows>& type);
    Ref<Graphic> topShadow, bottomShadow;
    float multiplier = 20;

protected:
    void onFrame() override;
};

// The children of a scroll view's content are largest in the middle.
class GrowFromCenterScroll : public Component {
public:
    static void describe(TypeDescription<GrowFromCenterScroll>& type);
    Ref<ScrollView> scrollRect;  // that of its object unless set
    float scaleFactor = 0.8f, maxDistance = 200;

protected:
    void onLate() override;
    LateStage lateStage() const override { return LateStage::followers; }
};

// Odd rows show a second background. Unless told, a row counts the stripes before it under its parent.
class ZebraStripe : public Component {
public:
    static void describe(TypeDescription<ZebraStripe>& type);
    Ref<Object> bgAlternating;
    void setIndex(int index);

protected:
    void onFirstFrame() override;

private:
    bool indexSet = false;
};
