// A grid whose columns stack children of any size, and small helpers of layouts.
#pragma once
#include "engine/base/Event.h"
#include "engine/canvas/Layout.h"

// Children are dealt out to the columns in turn. Not vertical, the columns are rows.
class ResponsiveGridLayoutGroup : public LayoutGroup {
public:
    static void describe(TypeDescription<ResponsiveGridLayoutGroup>& type);
    Ref<RectTransform> fitColumnsToRect;  // its own unless set

    bool childForceExpand() const { return expands; }  // all columns are equally wide and fill the group
    void setChildForceExpand(bool expand) { change(expands, expand); }
    Vec2 spacing() const { return gap; }
    void setSpacing(Vec2 spacing) { change(gap, spacing); }
    bool vertical() const { return isVertical; }
    void setVertical(bool vertical) { change(isVertical, vertical); }
    int columns() const { return columnCount; }
    void setColumns(int count) { change(columnCount, count > 0 ? count : columnCount); }
    bool fitColumns() const { return fits; }  // as many as have room, by the children's minimum sizes
    void setFitColumns(bool fit) { change(fits, fit); }
    int MaxColumnsUsingMinLayout() const;

    void calculateInput(Axis axis) override;
    void setLayout(Axis axis) override;

private:
    Axis stacking() const { return isVertical ? Axis::vertical : Axis::horizontal; }
    int usedColumns() const;
    std::vector<RectTransform*> column(int index) const;
    LayoutSizes sizesOfColumn(int index, Axis axis) const;

    bool expands = true, isVertical = true, fits = false;
    Vec2 gap;
    int columnCount = 2;
};

// Centres a grid of items of one width, a frame after it is enabled.
class ResponsiveGridPaddingAdjuster : public Component {
public:
    static void describe(TypeDescription<ResponsiveGridPaddingAdjuster>& type);
    Ref<ResponsiveGridLayoutGroup> responsiveGridLayoutGroup;
    Ref<RectTransform> responsiveGridRect;
    int itemWidth = 0;
    void AdjustPadding();

protected:
    void onEnabled() override;
};

enum class LayoutDimension { width, height };

// Two frames after it is enabled, an element asks for one length in proportion to its other.
class LayoutElementAspectRatio : public Component {
public:
    static void describe(TypeDescription<LayoutElementAspectRatio>& type);
    Ref<LayoutElement> layoutElement;  // those of its object unless set
    Ref<RectTransform> rectTransform;
    float aspectRatio = 1;
    LayoutDimension maintainDimension = LayoutDimension::height;
    void SetLayoutElement();

protected:
    void onEnabled() override;
    void onDisabled() override;
};

class LayoutItemEvent : public Component {
public:
    static void describe(TypeDescription<LayoutItemEvent>& type);
    Event<> OnEnter, OnExit;
    void SendEnterMessage(float incomingDelayTime);
    void SendExitMessage(float incomingDelayTime);
};

// Lets the items below it enter or exit one after the other.
class LayoutItemEventManager : public Component {
public:
    static void describe(TypeDescription<LayoutItemEventManager>& type);
    float enterDelayIncrement = 0.1f, exitDelayIncrement = 0;
    void TriggerMessages(bool enter);
};

// Switches itself off some frames after it is enabled. The layouts below it stay on: at rest they cost nothing.
class LayoutDisabler : public Component {
public:
    static void describe(TypeDescription<LayoutDisabler>& type);
    std::vector<Ref<Transform>> ignoreObjectsAndChildren;
    int waitFrames = 60;
    void AllowLayout();

protected:
    void onEnabled() override { AllowLayout(); }
    void onDisabled() override;
};

class LayoutDisablerIgnore : public Component {
public:
    static void describe(TypeDescription<LayoutDisablerIgnore>& type);
    bool includeChildren = false;
};
