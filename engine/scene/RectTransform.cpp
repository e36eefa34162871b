/*
 * Derives the size and local position of a rectangle from its anchors, pivot, `anchored` and
 * `delta`, with the parent's rectangle as the base. Setters for these inputs change them and call
 * place, which works out the results and stores them. When the size changes, rectChanged has the
 * child rectangles call place too, so a change runs down the tree as far as sizes depend on it.
 * The getters can therefore return what is stored without updating first.
 */
#include "engine/scene/RectTransform.h"

#include "engine/types/TypeDescription.h"

namespace {
float& along(Axis axis, Vec2& v) { return axis == Axis::horizontal ? v.x : v.y; }

struct Hold {
    Anchor anchor;
    Vec2 low, high;
};
// `low` and `high` are the shares of the parent's size where the anchors lie, with (0, 0) at the
// bottom left. An axis where they differ stretches with the parent.
constexpr Hold holds[] = {
    {Anchor::center, {0.5f, 0.5f}, {0.5f, 0.5f}}, {Anchor::left, {0, 0.5f}, {0, 0.5f}},
    {Anchor::right, {1, 0.5f}, {1, 0.5f}},        {Anchor::top, {0.5f, 1}, {0.5f, 1}},
    {Anchor::bottom, {0.5f, 0}, {0.5f, 0}},       {Anchor::topLeft, {0, 1}, {0, 1}},
    {Anchor::topRight, {1, 1}, {1, 1}},           {Anchor::bottomLeft, {0, 0}, {0, 0}},
    {Anchor::bottomRight, {1, 0}, {1, 0}},        {Anchor::leftStrip, {0, 0}, {0, 1}},
    {Anchor::rightStrip, {1, 0}, {1, 1}},         {Anchor::topStrip, {0, 1}, {1, 1}},
    {Anchor::bottomStrip, {0, 0}, {1, 0}},        {Anchor::fill, {0, 0}, {1, 1}},
};
}  // namespace

void describe(EnumDescription<Anchor>& type) {
    type.value("center", Anchor::center)
        .value("left", Anchor::left)
        .value("right", Anchor::right)
        .value("top", Anchor::top)
        .value("bottom", Anchor::bottom)
        .value("topLeft", Anchor::topLeft)
        .value("topRight", Anchor::topRight)
        .value("bottomLeft", Anchor::bottomLeft)
        .value("bottomRight", Anchor::bottomRight)
        .value("leftStrip", Anchor::leftStrip)
        .value("rightStrip", Anchor::rightStrip)
        .value("topStrip", Anchor::topStrip)
        .value("bottomStrip", Anchor::bottomStrip)
        .value("fill", Anchor::fill)
        .value("other", Anchor::other);
}

void RectTransform::describe(TypeDescription<RectTransform>& type) {
    type.name("RectTransform")
        .base<Transform>()
        .property("anchor", &RectTransform::anchor, &RectTransform::setAnchor)
        .property("at", &RectTransform::anchoredPosition, &RectTransform::setAnchoredPosition)
        .property("anchorMin", &RectTransform::anchorMin, &RectTransform::setAnchorMin)
        .property("anchorMax", &RectTransform::anchorMax, &RectTransform::setAnchorMax)
        .property("pivot", &RectTransform::pivot, &RectTransform::setPivot)
        .property("anchoredPosition", &RectTransform::anchoredPosition, &RectTransform::setAnchoredPosition)
        .property("size", &RectTransform::sizeDelta, &RectTransform::setSizeDelta)
        .property("offsetMin", &RectTransform::offsetMin, &RectTransform::setOffsetMin)
        .property("offsetMax", &RectTransform::offsetMax, &RectTransform::setOffsetMax);
}

Vec2 RectTransform::parentSize() const {
    const auto* const parent = dynamic_cast<const RectTransform*>(parentTransform());
    return parent ? parent->size : Vec2();
}

// For a 200 by 100 parent with its pivot in the middle, the anchor topLeft gives (-100, -50) + (0,
// 1) * (200, 100) = (-100, 50).
Vec2 RectTransform::anchorPoint() const {
    const auto* const parent = dynamic_cast<const RectTransform*>(parentTransform());
    if (!parent) return {};
    // the parent's origin is its pivot
    return parent->rect().min() + scale(anchorLow + scale(anchorHigh - anchorLow, ownPivot), parent->size);
}

void RectTransform::place() {
    const Vec2 before = size;
    size = delta + scale(anchorHigh - anchorLow, parentSize());
    const Vec2 position = anchorPoint() + anchored;
    // The base version is called on purpose: the override would add the move to `anchored` again.
    if (position != xy(localPosition())) Transform::setLocalPosition(withZ(position, localPosition().z));
    if (size != before) rectChanged();
}

void RectTransform::rectChanged() {
    changed();
    for (int i = 0; i < object().childCount(); ++i)
        if (auto* const child = dynamic_cast<RectTransform*>(&object().child(i)->transform())) child->place();
}

void RectTransform::parentChanged() { place(); }

void RectTransform::copyPlace(const Transform& other) {
    Transform::copyPlace(other);
    const auto& rect = static_cast<const RectTransform&>(other);
    anchorLow = rect.anchorLow;
    anchorHigh = rect.anchorHigh;
    ownPivot = rect.ownPivot;
    anchored = rect.anchored;
    delta = rect.delta;
    // Copied, not derived: a copy has no parent yet when TreeCopy calls this, so place would take
    // the parent's size as zero.
    size = rect.size;
}

void RectTransform::replace(const Transform& plain) {
    Transform::replace(plain);
    anchored = xy(localPosition()) - anchorPoint();
}

void RectTransform::setLocalPosition(Vec3 position) {
    // Before the base call, as the old position is needed for the difference.
    anchored += xy(position) - xy(localPosition());
    Transform::setLocalPosition(position);
}

Anchor RectTransform::anchor() const {
    for (const Hold& hold : holds)
        if (hold.low == anchorLow && hold.high == anchorHigh) return hold.anchor;
    return Anchor::other;
}

void RectTransform::setAnchor(Anchor anchor) {
    for (const Hold& hold : holds) {
        if (hold.anchor != anchor) continue;
        anchorLow = hold.low;
        anchorHigh = hold.high;
        anchored = {};
        if (anchorLow.x != anchorHigh.x) delta.x = 0;
        if (anchorLow.y != anchorHigh.y) delta.y = 0;
        // topStrip, for one, gets the pivot (0.5, 1). setPivot does nothing if the pivot is the
        // same already, so place must still follow.
        setPivot((anchorLow + anchorHigh) * 0.5f);
        place();
    }
}

void RectTransform::setAnchorMin(Vec2 anchor) {
    anchorLow = anchor;
    place();
}
void RectTransform::setAnchorMax(Vec2 anchor) {
    anchorHigh = anchor;
    place();
}
void RectTransform::setPivot(Vec2 pivot) {
    if (ownPivot == pivot) return;
    ownPivot = pivot;
    place();
    // place passes a change on only if the size differs, but a new pivot shifts the rectangle
    // about its origin and with it the children's anchor points.
    rectChanged();
}
void RectTransform::setAnchoredPosition(Vec2 position) {
    anchored = position;
    place();
}
void RectTransform::setSizeDelta(Vec2 size) {
    delta = size;
    place();
}

void RectTransform::setOffsetMin(Vec2 offset) {
    const Vec2 change = offset - offsetMin();
    delta -= change;
    // The upper offset stays: with size 100, pivot 0.5 and position 0, moving the lower offset
    // from -50 to -30 gives size 80 and position 10, so the upper one is still 50.
    anchored += scale(change, Vec2{1, 1} - ownPivot);
    place();
}
void RectTransform::setOffsetMax(Vec2 offset) {
    const Vec2 change = offset - offsetMax();
    delta += change;
    anchored += scale(change, ownPivot);
    place();
}

void RectTransform::setSize(Axis axis, float size) {
    Vec2 share = anchorHigh - anchorLow, room = parentSize();
    // A width of 150 for a rectangle that fills a 200 wide parent gives a delta of -50.
    along(axis, delta) = size - along(axis, share) * along(axis, room);
    place();
}

void RectTransform::setInsetAndSize(Edge edge, float inset, float size) {
    const Axis axis = edge == Edge::left || edge == Edge::right ? Axis::horizontal : Axis::vertical;
    const bool atFarEnd = edge == Edge::right || edge == Edge::top;
    along(axis, anchorLow) = along(axis, anchorHigh) = atFarEnd ? 1 : 0;
    along(axis, delta) = size;
    const float share = along(axis, ownPivot);
    // Inset 10 from the right with size 40 and pivot 0.5 gives -30, so the right side lies at -30
    // + 20 = -10.
    along(axis, anchored) = atFarEnd ? -inset - size * (1 - share) : inset + size * share;
    place();
}

std::array<Vec3, 4> RectTransform::worldCorners() const {
    const Vec2 low = rect().min(), high = rect().max();
    return {toWorldPoint({low.x, low.y, 0}), toWorldPoint({low.x, high.y, 0}), toWorldPoint({high.x, high.y, 0}),
            toWorldPoint({high.x, low.y, 0})};
}
