// Sizes and places that follow from the elements themselves: rows, columns, grids, and rectangles that fit their
// content. They are applied once a frame, before drawing, to what has changed.
#pragma once
#include <optional>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/RectTransform.h"

// What an element asks for along an axis. Below 0: nothing is asked.
struct LayoutSizes {
    float minimum = -1, preferred = -1, flexible = -1;
    bool isKept = false;  // no group stretches it
};

// A component that asks for a size. Of several on one object the one of highest priority decides, for each value alone.
class LayoutItem {
public:
    virtual ~LayoutItem() = default;
    virtual LayoutSizes layoutSizes(Axis axis) const = 0;
    virtual int layoutPriority() const { return 0; }
    virtual bool ignoresLayout() const { return false; }
};

// A component that sets sizes and places of its own object or its children. A pass calls horizontal input, horizontal
// set, vertical input, vertical set; children before parents for input and after them for set.
class LayoutController {
public:
    virtual ~LayoutController() = default;
    virtual void calculateInput(Axis) {}
    virtual void setLayout(Axis axis) = 0;
    virtual bool arrangesChildren() const { return true; }  // false: only its own rectangle
};

// All that the components of the object ask for together; 0 where none asks.
LayoutSizes layoutSizesOf(const Object& object, Axis axis);
// Asks for the size that the object has, no more and no less.
LayoutSizes keptSize(const Object& object, Axis axis);
// Lays out everything that has changed, inside the call. Works on objects made in this frame.
void forceLayout();
// The same for one tree, whether it has changed or not, also on inactive objects and without a canvas.
void rebuildLayout(RectTransform& tree);
// The size that this element asks for has changed.
void markLayoutDirty(Object& object);

// Overrides what the other components of its object ask for.
class LayoutElement : public Component, public LayoutItem {
public:
    static void describe(TypeDescription<LayoutElement>& type);

    // Below 0: not set.
    float minWidth() const { return sizes[0].minimum; }
    void setMinWidth(float width) { change(sizes[0].minimum, width); }
    float minHeight() const { return sizes[1].minimum; }
    void setMinHeight(float height) { change(sizes[1].minimum, height); }
    float preferredWidth() const { return sizes[0].preferred; }
    void setPreferredWidth(float width) { change(sizes[0].preferred, width); }
    float preferredHeight() const { return sizes[1].preferred; }
    void setPreferredHeight(float height) { change(sizes[1].preferred, height); }
    float flexibleWidth() const { return sizes[0].flexible; }
    void setFlexibleWidth(float share) { change(sizes[0].flexible, share); }
    float flexibleHeight() const { return sizes[1].flexible; }
    void setFlexibleHeight(float share) { change(sizes[1].flexible, share); }
    bool ignoreLayout() const { return ignored; }
    void setIgnoreLayout(bool ignore) { change(ignored, ignore); }
    int priority() const { return ownPriority; }
    void setPriority(int priority) { change(ownPriority, priority); }
    // Groups leave it the width or the height of its rectangle.
    bool keepWidth() const { return sizes[0].isKept; }
    void setKeepWidth(bool keep) { change(sizes[0].isKept, keep); }
    bool keepHeight() const { return sizes[1].isKept; }
    void setKeepHeight(bool keep) { change(sizes[1].isKept, keep); }
    // It takes the width that its neighbours leave, whatever its content asks for.
    bool grow() const { return sizes[0].preferred == 0 && sizes[0].flexible > 0; }
    void setGrow(bool grow);
    bool collapses() const { return collapsing; }  // it takes no room while it has no words, picture or child
    void setCollapses(bool collapses) { change(collapsing, collapses); }

    LayoutSizes layoutSizes(Axis axis) const override;
    int layoutPriority() const override { return ownPriority; }
    bool ignoresLayout() const override;

private:
    template<class V>
    void change(V& value, V to) {
        if (value == to) return;
        value = to;
        markLayoutDirty(object());
    }
    LayoutSizes sizes[2];
    int ownPriority = 1;
    bool ignored = false, collapsing = false;
};

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
    bool operator==(const Padding&) const = default;
    static void describe(TypeDescription<Padding>& type);

    float along(Axis axis) const { return axis == Axis::horizontal ? left + right : top + bottom; }
    float start(Axis axis) const { return axis == Axis::horizontal ? left : top; }
};

enum class ChildAlignment {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};

// The base of everything that arranges its children. Disabled it leaves them where they are.
class LayoutGroup : public Component, public LayoutItem, public LayoutController {
public:
    static void describe(TypeDescription<LayoutGroup>& type);

    const Padding& padding() const { return ownPadding; }
    void setPadding(Padding padding) { change(ownPadding, padding); }
    Vec2 inset() const { return {ownPadding.left, ownPadding.top}; }  // the same padding on opposite sides
    void setInset(Vec2 inset) { setPadding({inset.x, inset.x, inset.y, inset.y}); }
    ChildAlignment childAlignment() const { return alignment; }
    void setChildAlignment(ChildAlignment now) { change(alignment, now); }

    LayoutSizes layoutSizes(Axis axis) const override { return totals[static_cast<int>(axis)]; }
    void markDirty() { markLayoutDirty(object()); }

protected:
    RectTransform& rectTransform() const { return static_cast<RectTransform&>(transform()); }
    // Active ones with a rectangle that no component takes out of the layout.
    const std::vector<RectTransform*>& children() const { return arranged; }
    void collectChildren();
    void setTotals(Axis axis, LayoutSizes sizes) { totals[static_cast<int>(axis)] = sizes; }
    // Where content of this length, without padding, begins: from the left or the top.
    float startOffset(Axis axis, float contentLength) const;
    float alignmentShare(Axis axis) const;  // 0 start, 1/2 middle, 1 end
    // `position` counts from the left or the top. Without a size the child keeps its own.
    void placeChild(RectTransform& child, Axis axis, float position, std::optional<float> size = {}) const;

    template<class V>
    void change(V& value, V to) {
        if (value == to) return;
        value = std::move(to);
        markDirty();
    }

private:
    Padding ownPadding;
    ChildAlignment alignment = ChildAlignment::UpperLeft;
    LayoutSizes totals[2];
    std::vector<RectTransform*> arranged;
};

// A row or a column.
class LinearLayoutGroup : public LayoutGroup {
public:
    static void describe(TypeDescription<LinearLayoutGroup>& type);

    float spacing() const { return gap; }
    void setSpacing(float spacing) { change(gap, spacing); }
    // Whether the group sets the children's sizes, or only their places.
    bool controlWidth() const { return controls[0]; }
    void setControlWidth(bool control) { change(controls[0], control); }
    bool controlHeight() const { return controls[1]; }
    void setControlHeight(bool control) { change(controls[1], control); }
    // Whether children take all room that is left, also those that don't ask for it. Unless set, those of a column fill
    // its width and those of a row its height.
    bool expandWidth() const { return expands[0]; }
    void setExpandWidth(bool expand) { change(expands[0], expand); }
    bool expandHeight() const { return expands[1]; }
    void setExpandHeight(bool expand) { change(expands[1], expand); }
    bool reversed() const { return isReversed; }
    void setReversed(bool reversed) { change(isReversed, reversed); }
    bool even() const { return isEven; }  // all children get the same part of its length
    void setEven(bool even) { change(isEven, even); }

    void calculateInput(Axis axis) override;
    void setLayout(Axis axis) override;

protected:
    explicit LinearLayoutGroup(Axis direction)
        : direction(direction), expands{direction == Axis::vertical, direction == Axis::horizontal} {}

private:
    LayoutSizes sizesOf(const RectTransform& child, Axis axis) const;
    void placeEvenly(Axis axis) const;
    float growthOf(const LayoutSizes& sizes, Axis axis) const;
    const Axis direction;
    float gap = 0;
    bool controls[2] = {true, true}, expands[2];
    bool isReversed = false, isEven = false;
};

class HorizontalLayoutGroup : public LinearLayoutGroup {
public:
    HorizontalLayoutGroup() : LinearLayoutGroup(Axis::horizontal) {}
    static void describe(TypeDescription<HorizontalLayoutGroup>& type);
};

class VerticalLayoutGroup : public LinearLayoutGroup {
public:
    VerticalLayoutGroup() : LinearLayoutGroup(Axis::vertical) {}
    static void describe(TypeDescription<VerticalLayoutGroup>& type);
};

// Cells of one size, row by row.
class GridLayoutGroup : public LayoutGroup {
public:
    static void describe(TypeDescription<GridLayoutGroup>& type);

    Vec2 cellSize() const { return cell; }
    void setCellSize(Vec2 size) { change(cell, size); }
    Vec2 spacing() const { return gap; }
    void setSpacing(Vec2 spacing) { change(gap, spacing); }
    int columns() const { return columnCount; }  // 0: as many as fit
    void setColumns(int count) { change(columnCount, count); }

    void calculateInput(Axis axis) override;
    void setLayout(Axis axis) override;

private:
    int usedColumns() const;
    Vec2 cell{100, 100}, gap;
    int columnCount = 0;
};

enum class FitMode { Unconstrained, MinSize, PreferredSize };

// Gives its own rectangle the size that the content asks for.
class ContentSizeFitter : public Component, public LayoutController {
public:
    static void describe(TypeDescription<ContentSizeFitter>& type);

    FitMode horizontalFit() const { return fits[0]; }
    void setHorizontalFit(FitMode fit);
    FitMode verticalFit() const { return fits[1]; }
    void setVerticalFit(FitMode fit);

    void setLayout(Axis axis) override;
    bool arrangesChildren() const override { return false; }

private:
    FitMode fits[2] = {FitMode::Unconstrained, FitMode::Unconstrained};
};

enum class AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };

// Keeps its own rectangle at a ratio of width to height.
class AspectRatioFitter : public Component, public LayoutController {
public:
    static void describe(TypeDescription<AspectRatioFitter>& type);

    AspectMode aspectMode() const { return mode; }
    void setAspectMode(AspectMode mode);
    float aspectRatio() const { return ratio; }
    void setAspectRatio(float ratio);

    void setLayout(Axis axis) override;
    bool arrangesChildren() const override { return false; }

private:
    AspectMode mode = AspectMode::None;
    float ratio = 1;
};
