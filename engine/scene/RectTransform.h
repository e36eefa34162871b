// The transform of everything on a canvas: a rectangle that is anchored in that of its parent.
#pragma once
#include <array>

#include "engine/math/Rect.h"
#include "engine/scene/Transform.h"

// Where a rectangle holds on to its parent. A strip is as long as the parent's side.
enum class Anchor {
    center,
    left,
    right,
    top,
    bottom,
    topLeft,
    topRight,
    bottomLeft,
    bottomRight,
    leftStrip,
    rightStrip,
    topStrip,
    bottomStrip,
    fill,
    other
};
void describe(EnumDescription<Anchor>& type);
enum class Axis { horizontal, vertical };
enum class Edge { left, right, top, bottom };

// The size is `sizeDelta` and the anchors' share of the parent's size. The origin is the pivot. `anchoredPosition` is
// the pivot as seen from the point between the anchors at the pivot's share. All values are right at any time.
class RectTransform : public Transform {
public:
    static void describe(TypeDescription<RectTransform>& type);

    Rect rect() const { return {-ownPivot.x * size.x, -ownPivot.y * size.y, size.x, size.y}; }
    Anchor anchor() const;
    Vec2 anchorMin() const { return anchorLow; }
    Vec2 anchorMax() const { return anchorHigh; }
    Vec2 pivot() const { return ownPivot; }
    Vec2 anchoredPosition() const { return anchored; }
    Vec2 sizeDelta() const { return delta; }
    Vec2 offsetMin() const { return anchored - scale(delta, ownPivot); }
    Vec2 offsetMax() const { return anchored + scale(delta, Vec2{1, 1} - ownPivot); }

    // Sets anchors and pivot, and puts the element there. Where it is as long as its parent, sizes count from that.
    void setAnchor(Anchor anchor);
    // Pivot and anchors keep `anchoredPosition` and `sizeDelta`, so the element moves.
    void setAnchorMin(Vec2 anchor);
    void setAnchorMax(Vec2 anchor);
    void setPivot(Vec2 pivot);
    void setAnchoredPosition(Vec2 position);
    void setSizeDelta(Vec2 size);
    // One offset keeps the other.
    void setOffsetMin(Vec2 offset);
    void setOffsetMax(Vec2 offset);

    void setSize(Axis axis, float size);                       // keeps the anchors
    void setInsetAndSize(Edge edge, float inset, float size);  // moves both anchors of that axis to the edge

    // Bottom left, top left, top right, bottom right.
    std::array<Vec3, 4> worldCorners() const;

    void setLocalPosition(Vec3 position) override;

protected:
    void parentChanged() override;
    void copyPlace(const Transform& other) override;
    void replace(const Transform& plain) override;

private:
    Vec2 parentSize() const;
    Vec2 anchorPoint() const;  // from which `anchoredPosition` counts, as the parent sees it
    void rectChanged();
    void place();  // derives size and local position, and those of the children that depend on them

    Vec2 anchorLow{0.5f, 0.5f}, anchorHigh{0.5f, 0.5f}, ownPivot{0.5f, 0.5f};
    Vec2 anchored, delta{100, 100};
    Vec2 size{100, 100};
};
