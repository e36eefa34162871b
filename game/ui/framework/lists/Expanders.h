// Layouts that answer the player: rows and sections that open, a frame that points at something, pages with slots.
#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/canvas/Layout.h"

class Button;
class KeepInView;

// A row whose masked area grows to its content's height. The arrow turns and changes its colour.
class ExpandableItem : public Component {
public:
    static void describe(TypeDescription<ExpandableItem>& type);
    Ref<KeepInView> keepInView;  // the nearest one above it unless set
    Ref<RectTransform> contentMask, content, arrow;
    Ref<LayoutElement> layoutElement;
    float animationLength = 0.3f;

    bool isExpanded() const { return expanded; }
    void toggle();

private:
    void turnArrow();
    bool expanded = false;
    float arrowAngle = 0;
};

// Folds the layout element on its object to no height, and back.
class CollapsibleLayout : public Component {
public:
    static void describe(TypeDescription<CollapsibleLayout>& type);
    float fullHeight() const { return openHeight; }
    void setFullHeight(float height);
    void setToggleButton(Button* toggleButton);
    void handleToggle();
    void updateToggleButtonUI();

protected:
    void onWake() override;

private:
    float openHeight = 0;
    Ref<Button> button;
    EventToken clicks;
    bool isCollapsed = false;
};

enum class FrameAlignment { TOP, RIGHT, BOTTOM, LEFT };

// Keeps its child `frame` beside a target. Above and below it changes sides where its own rectangle has no room.
class FrameAlignmentController : public Component {
public:
    static void describe(TypeDescription<FrameAlignmentController>& type);
    FrameAlignment targetAlignment = FrameAlignment::BOTTOM;
    Padding padding;  // the gap at that edge of the frame
    Ref<RectTransform> frame, arrow;
    void alignToRect(Ref<RectTransform> rect) { targetRect = rect; }

protected:
    void onFrame() override;

private:
    void place(Vec2 pivot, Vec2 position, float arrowDegrees, Vec2 arrowPosition) const;
    Ref<RectTransform> targetRect;
};

class PageLayoutController : public Component {
public:
    static void describe(TypeDescription<PageLayoutController>& type);
    std::vector<Ref<Object>> pageSections;
    Object* getNextAvailableSlot() const;  // the first without children, or none
    void addItemToPage(Object& item) const { addItemToPage(item, getNextAvailableSlot()); }
    void addItemToPage(Object& item, Object* pageSection) const { item.setParent(pageSection, false); }
};
