/*
 * Computes sizes and places of rectangles in trees of objects. Changes are only noted at first;
 * layOutChanges later finds the outermost object that each one can reach and rebuilds from there.
 * A rebuild handles the horizontal axis completely and then the vertical one: requests for size
 * are gathered from the children upwards, then sizes are given out from the parents downwards.
 * Groups collect their children in the horizontal pass and use the same list for the vertical one,
 * so the order of the axes must stay. Fitters set the size of their own rectangle in the same
 * passes.
 */
#include "engine/canvas/Layout.h"

#include <algorithm>
#include <cmath>

#include "engine/base/PerRun.h"
#include "engine/canvas/CanvasChanges.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Rects.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

namespace {

// A smaller span between minimum and preferred size counts as none, which avoids dividing by
// almost nothing.
constexpr float epsilon = 1e-5f;

bool arrangesChildren(const Object& object) {
    bool arranges = false;
    eachRole<LayoutController>(object, [&](const LayoutController& c) { arranges |= c.arrangesChildren(); });
    return arranges;
}

// Unlike arrangesChildren, this also counts controllers that set only the size of their own
// object.
bool hasController(const Object& object) {
    bool has = false;
    eachRole<LayoutController>(object, [&](const LayoutController&) { has = true; });
    return has;
}

// Goes through the children first, because a group adds up what its children ask for. Children
// that are switched off are skipped with everything below them.
void calculateInput(const Object& tree, Axis axis) {
    for (int i = 0; i < tree.childCount(); ++i)
        if (tree.child(i)->isActiveSelf()) calculateInput(*tree.child(i), axis);
    eachRole<LayoutController>(tree, [&](LayoutController& controller) { controller.calculateInput(axis); });
}

void setLayout(const Object& tree, Axis axis) {
    // First its own size, then the children in it.
    for (const bool children : {false, true})
        eachRole<LayoutController>(tree, [&](LayoutController& controller) {
            if (controller.arrangesChildren() == children) controller.setLayout(axis);
        });
    // The children come last: their own controllers need the sizes that this object has just given
    // them.
    for (int i = 0; i < tree.childCount(); ++i)
        if (tree.child(i)->isActiveSelf()) setLayout(*tree.child(i), axis);
}

// Holds references that can notice a destroyed object, since one may go between its change and the
// next layout.
struct DirtyObjects {
    std::vector<Ref<Object>> list;
};

DirtyObjects& dirtyObjects() {
    static PerRun<DirtyObjects> objects;
    return *objects;
}

// The outermost object whose layout the change can reach.
Object* layoutRoot(Object& changed) {
    // Starts with the object itself if it has a controller, then climbs as long as the parent
    // arranges its children. For a text in a row, in a column, on a plain panel, the column is the
    // result. Null means that no controller is concerned and nothing needs to be laid out.
    Object* root = hasController(changed) ? &changed : nullptr;
    for (Object* above = changed.parent(); above && arrangesChildren(*above); above = above->parent()) root = above;
    return root;
}

}  // namespace

// Merges the requests of all layout items on one object. Minimum, preferred and flexible size are
// decided separately, so they may come from different items.
LayoutSizes layoutSizesOf(const Object& object, Axis axis) {
    LayoutSizes sizes;
    int priorities[3] = {};
    const auto take = [](float& value, int& known, float asked, int priority) {
        // A negative request is no answer and leaves the value to others. The higher priority wins
        // whatever the order: 50 at priority 0 and 30 at priority 1 give 30. At equal priority the
        // larger one counts, here 50.
        if (asked < 0 || (value >= 0 && priority < known)) return;
        value = value >= 0 && priority == known ? std::max(value, asked) : asked;
        known = priority;
    };
    eachRole<LayoutItem>(object, [&](const LayoutItem& item) {
        const LayoutSizes asked = item.layoutSizes(axis);
        const int priority = item.layoutPriority();
        sizes.isKept |= asked.isKept;
        take(sizes.minimum, priorities[0], asked.minimum, priority);
        take(sizes.preferred, priorities[1], asked.preferred, priority);
        take(sizes.flexible, priorities[2], asked.flexible, priority);
    });
    // What nobody has answered becomes 0, and the preferred size is raised to the minimum, so
    // callers can rely on the preferred size not being the smaller one.
    sizes.minimum = std::max(sizes.minimum, 0.f);
    return {sizes.minimum, std::max(sizes.preferred, sizes.minimum), std::max(sizes.flexible, 0.f), sizes.isKept};
}

// Reports the present length as both minimum and preferred size, with no wish to grow, so a group
// has nothing to stretch or squeeze. Without a rectangle the length is 0.
LayoutSizes keptSize(const Object& object, Axis axis) {
    const RectTransform* const place = rectOf(object);
    const float length = place ? lengthOf(*place, axis) : 0;
    return {length, length, 0, true};
}

// Widths are final before any height is asked for, as the height of a wrapped text or of a fixed
// ratio follows from the width.
void rebuildLayout(RectTransform& tree) {
    for (const Axis axis : {Axis::horizontal, Axis::vertical}) {
        calculateInput(tree.object(), axis);
        setLayout(tree.object(), axis);
    }
}

// Cheap enough to call for each change: an object may be listed several times, as layOutChanges
// drops repeated roots. A call during a layout lands in the list for the next round.
void markLayoutDirty(Object& object) {
    dirtyObjects().list.emplace_back(&object);
    canvasChanges().layout = true;
}

void layOutChanges() {
    // A layout may ask for the next one, as a text does whose height follows from its width; not for ever.
    for (int round = 0; round < 4 && !dirtyObjects().list.empty(); ++round) {
        std::vector<Object*> roots;
        for (const Ref<Object>& changed : std::exchange(dirtyObjects().list, {}))
            if (changed && changed->isActive())  // the others are looked at when they wake; templates never are
                if (Object* const root = layoutRoot(*changed)) roots.push_back(root);
        // The order by address has no meaning of its own; std::unique needs equal entries side by
        // side, and the binary search below needs them sorted.
        std::ranges::sort(roots);
        roots.erase(std::unique(roots.begin(), roots.end()), roots.end());
        // A rebuild walks down through the whole active tree, so a root below another root would
        // be laid out twice. If both a column and a row inside it are listed, only the column is
        // rebuilt.
        const auto isCovered = [&](Object* root) {
            for (const Object* above = root->parent(); above; above = above->parent())
                if (std::ranges::binary_search(roots, above)) return true;
            return false;
        };
        for (Object* const root : roots)
            if (RectTransform* const place = rectOf(*root); place && root->isAlive() && !isCovered(root))
                rebuildLayout(*place);
    }
    // If the fourth round still leaves changes, they stay in the list and the flag stays set for a
    // later call.
    canvasChanges().layout = !dirtyObjects().list.empty();
}

// ---- elements ----

void LayoutElement::describe(TypeDescription<LayoutElement>& type) {
    type.name("LayoutElement")
        .base<Component>()
        .property("grow", &LayoutElement::grow, &LayoutElement::setGrow)  // before the fields that it sets
        .property("keepWidth", &LayoutElement::keepWidth, &LayoutElement::setKeepWidth)
        .property("keepHeight", &LayoutElement::keepHeight, &LayoutElement::setKeepHeight)
        .property("collapses", &LayoutElement::collapses, &LayoutElement::setCollapses)
        .property("minWidth", &LayoutElement::minWidth, &LayoutElement::setMinWidth)
        .property("minHeight", &LayoutElement::minHeight, &LayoutElement::setMinHeight)
        .property("preferredWidth", &LayoutElement::preferredWidth, &LayoutElement::setPreferredWidth)
        .property("preferredHeight", &LayoutElement::preferredHeight, &LayoutElement::setPreferredHeight)
        .property("flexibleWidth", &LayoutElement::flexibleWidth, &LayoutElement::setFlexibleWidth)
        .property("flexibleHeight", &LayoutElement::flexibleHeight, &LayoutElement::setFlexibleHeight)
        .property("ignoreLayout", &LayoutElement::ignoreLayout, &LayoutElement::setIgnoreLayout)
        .property("priority", &LayoutElement::priority, &LayoutElement::setPriority);
}

// With a preferred width of 0 and a flexible one of 1, the width comes from the room left over
// rather than from a wish of its own. Switching it off writes -1, no answer, and doesn't bring
// earlier values back.
void LayoutElement::setGrow(bool grow) {
    setPreferredWidth(grow ? 0 : -1);
    setFlexibleWidth(grow ? 1 : -1);
    // A kept width would make layoutSizes pass over the two values set above.
    if (grow) setKeepWidth(false);
}

// For a kept axis the present length replaces whatever sizes have been set on the element.
LayoutSizes LayoutElement::layoutSizes(Axis axis) const {
    const LayoutSizes& own = sizes[static_cast<int>(axis)];
    return own.isKept ? keptSize(object(), axis) : own;
}

// An explicit ignore wins. Otherwise a collapsing element gives up its place while it has neither
// an active child nor a graphic that shows something; an Image without a sprite counts as blank
// here.
bool LayoutElement::ignoresLayout() const {
    if (ignored || !collapsing) return ignored;
    bool showsSomething = false;
    eachRole<Graphic>(object(), [&](const Graphic& graphic) { showsSomething |= !graphic.isBlank(); });
    for (int i = 0; i < object().childCount(); ++i) showsSomething |= object().child(i)->isActiveSelf();
    return !showsSomething;
}

void Padding::describe(TypeDescription<Padding>& type) {
    type.field("left", &Padding::left)
        .field("right", &Padding::right)
        .field("top", &Padding::top)
        .field("bottom", &Padding::bottom);
}

void describe(EnumDescription<ChildAlignment>& type) {
    type.value("UpperLeft", ChildAlignment::UpperLeft)
        .value("UpperCenter", ChildAlignment::UpperCenter)
        .value("UpperRight", ChildAlignment::UpperRight)
        .value("MiddleLeft", ChildAlignment::MiddleLeft)
        .value("MiddleCenter", ChildAlignment::MiddleCenter)
        .value("MiddleRight", ChildAlignment::MiddleRight)
        .value("LowerLeft", ChildAlignment::LowerLeft)
        .value("LowerCenter", ChildAlignment::LowerCenter)
        .value("LowerRight", ChildAlignment::LowerRight);
}

// ---- groups ----

void LayoutGroup::describe(TypeDescription<LayoutGroup>& type) {
    type.name("LayoutGroup")
        .base<Component>()
        .property("inset", &LayoutGroup::inset, &LayoutGroup::setInset)  // before the field that it sets
        .property("padding", &LayoutGroup::padding, &LayoutGroup::setPadding)
        .property("childAlignment", &LayoutGroup::childAlignment, &LayoutGroup::setChildAlignment);
}

// Starts the list afresh, so that children switched on, off or moved since the last layout are
// noticed. One item that wants to be ignored is enough to leave a child out.
void LayoutGroup::collectChildren() {
    arranged.clear();
    for (int i = 0; i < object().childCount(); ++i) {
        const Object& child = *object().child(i);
        RectTransform* const place = rectOf(child);
        if (!place || !child.isActiveSelf()) continue;
        bool ignored = false;
        eachRole<LayoutItem>(child, [&](const LayoutItem& item) { ignored |= item.ignoresLayout(); });
        if (!ignored) arranged.push_back(place);
    }
}

// Reads the alignment as three rows of three and returns 0, 0.5 or 1. Place 5 gives 1 horizontally
// (5 % 3 = 2, halved) and 0.5 vertically (5 / 3 = 1, halved).
float LayoutGroup::alignmentShare(Axis axis) const {
    const int place = static_cast<int>(alignment);
    return static_cast<float>(axis == Axis::horizontal ? place % 3 : place / 3) / 2;
}

// Expects a content length without the padding. In a length of 200 with a padding of 10 on both
// sides, a content of 120 leaves 60, so centred it starts at 10 + 30 = 40. If the content is 200,
// the room is -20 and it starts at 0, sticking out equally on both sides.
float LayoutGroup::startOffset(Axis axis, float contentLength) const {
    const float room = lengthOf(rectTransform(), axis) - ownPadding.along(axis) - contentLength;
    return ownPadding.start(axis) + room * alignmentShare(axis);
}

// Positions count from the left or from the top, so vertical ones grow downwards. Without a size
// the child keeps its present length.
void LayoutGroup::placeChild(RectTransform& child, Axis axis, float position, std::optional<float> size) const {
    const Edge edge = axis == Axis::horizontal ? Edge::left : Edge::top;
    child.setInsetAndSize(edge, position, size.value_or(lengthOf(child, axis)));
}

void LinearLayoutGroup::describe(TypeDescription<LinearLayoutGroup>& type) {
    type.base<LayoutGroup>()
        .property("spacing", &LinearLayoutGroup::spacing, &LinearLayoutGroup::setSpacing)
        .property("controlWidth", &LinearLayoutGroup::controlWidth, &LinearLayoutGroup::setControlWidth)
        .property("controlHeight", &LinearLayoutGroup::controlHeight, &LinearLayoutGroup::setControlHeight)
        .property("expandWidth", &LinearLayoutGroup::expandWidth, &LinearLayoutGroup::setExpandWidth)
        .property("expandHeight", &LinearLayoutGroup::expandHeight, &LinearLayoutGroup::setExpandHeight)
        .property("reversed", &LinearLayoutGroup::reversed, &LinearLayoutGroup::setReversed)
        .property("even", &LinearLayoutGroup::even, &LinearLayoutGroup::setEven);
}
void HorizontalLayoutGroup::describe(TypeDescription<HorizontalLayoutGroup>& type) {
    type.name("HorizontalLayoutGroup").base<LinearLayoutGroup>();
}
void VerticalLayoutGroup::describe(TypeDescription<VerticalLayoutGroup>& type) {
    type.name("VerticalLayoutGroup").base<LinearLayoutGroup>();
}

LayoutSizes LinearLayoutGroup::sizesOf(const RectTransform& child, Axis axis) const {
    LayoutSizes sizes;
    if (controls[static_cast<int>(axis)]) {
        sizes = layoutSizesOf(child.object(), axis);
    } else {
        // An axis that the group doesn't control still counts with the child's present length, so
        // that the totals and the places of the other children leave room for it.
        sizes.minimum = sizes.preferred = lengthOf(child, axis);
        sizes.flexible = 0;
    }
    return sizes;
}

// Its part of the room that is left. A group that lets its children grow doesn't ask for more room itself.
float LinearLayoutGroup::growthOf(const LayoutSizes& sizes, Axis axis) const {
    // Expanding raises a growth of 0 to 1 and leaves 3 as it is; children with a kept size are
    // exempt from the raise.
    return expands[static_cast<int>(axis)] && !sizes.isKept ? std::max(sizes.flexible, 1.f) : sizes.flexible;
}

void LinearLayoutGroup::calculateInput(Axis axis) {
    // Collected once for each rebuild. The vertical pass and both calls of setLayout depend on
    // this list.
    if (axis == Axis::horizontal) collectChildren();
    LayoutSizes total{0, 0, 0};
    for (const RectTransform* const child : children()) {
        const LayoutSizes sizes = sizesOf(*child, axis);
        // Along the group's direction the children stand one after another and their sizes add up;
        // across it they lie side by side, so the largest one decides.
        if (axis == direction) {
            total.minimum += sizes.minimum + gap;
            total.preferred += sizes.preferred + gap;
            total.flexible += sizes.flexible;
        } else {
            total.minimum = std::max(total.minimum, sizes.minimum);
            total.preferred = std::max(total.preferred, sizes.preferred);
            total.flexible = std::max(total.flexible, sizes.flexible);
        }
    }
    // Each child has brought a gap with it, one too many: three children with a gap of 5 have
    // added 15, but only 10 lie between them. An empty group has added none, so none is taken
    // back.
    const float around = padding().along(axis) - (axis == direction && !children().empty() ? gap : 0);
    total.minimum += around;
    total.preferred = std::max(total.preferred + around, total.minimum);
    setTotals(axis, total);
}

void LinearLayoutGroup::setLayout(Axis axis) {
    const float length = lengthOf(rectTransform(), axis), share = alignmentShare(axis);
    const bool control = controls[static_cast<int>(axis)];
    if (axis != direction) {
        const float room = length - padding().along(axis);
        for (RectTransform* const child : children()) {
            const LayoutSizes sizes = sizesOf(*child, axis);
            // Across the direction a growing child may fill the room, another one stops at its
            // preferred size, and neither goes below its minimum. In a room of 100 a preferred 60
            // gives 60, or 100 if it grows; a minimum of 120 gives 120 and sticks out.
            const float most = growthOf(sizes, axis) > 0 ? room : sizes.preferred;
            const float size = control ? std::max(std::min(room, most), sizes.minimum) : lengthOf(*child, axis);
            placeChild(*child, axis, startOffset(axis, size), size);
        }
        return;
    }
    if (isEven) return placeEvenly(axis);
    const LayoutSizes total = layoutSizes(axis);
    const float room = length - total.preferred;
    const float span = total.preferred - total.minimum;
    // How far the children get from minimum to preferred size: with 100 and 200 as totals, a
    // length of 150 gives 0.5. Below the minimum it stays 0, so children overflow rather than
    // shrink further. Without a span there is nothing to share out and 1 is as good.
    const float between = span > epsilon ? clamp01((length - total.minimum) / span) : 1;
    float growth = 0;
    for (const RectTransform* const child : children()) growth += growthOf(sizesOf(*child, axis), axis);
    // The surplus for one unit of growth: a room of 60 and growths of 1 and 2 give 20, so the
    // children get 20 and 40 more. It stays 0 if nothing is left or nobody grows.
    const float extra = room > 0 && growth > 0 ? room / growth : 0;
    // The alignment matters only if room is left that nobody takes; then the row moves as a block.
    // The preferred total includes the padding, which startOffset subtracts itself, so it's taken
    // out here first.
    float position =
        room > 0 && extra == 0 ? startOffset(axis, total.preferred - padding().along(axis)) : padding().start(axis);
    const auto place = [&](RectTransform& child) {
        const LayoutSizes sizes = sizesOf(child, axis);
        const float slot = sizes.minimum + (sizes.preferred - sizes.minimum) * between + growthOf(sizes, axis) * extra;
        const float size = control ? slot : lengthOf(child, axis);
        // A controlled child fills its slot. Another one keeps its length and is aligned within
        // the slot, which can be larger when the child is given growth.
        placeChild(child, axis, position + (slot - size) * share, size);
        position += slot + gap;
    };
    // Only the order changes; the positions still run from the start of the group.
    if (isReversed)
        for (std::size_t i = children().size(); i-- > 0;) place(*children()[i]);
    else
        for (RectTransform* const child : children()) place(*child);
}

// Children that keep their size stand in the middle of their part.
void LinearLayoutGroup::placeEvenly(Axis axis) const {
    const auto count = static_cast<float>(children().size());
    // The gap added to the length makes up for the last part, which has none behind it. A length
    // of 320 without padding, a gap of 10 and three children give a step of 110, so parts of 100
    // start at 0, 110 and 220. The max avoids a division by zero in an empty group.
    const float step = (lengthOf(rectTransform(), axis) - padding().along(axis) + gap) / std::max(count, 1.f);
    float index = 0;
    for (RectTransform* const child : children()) {
        const float start = padding().start(axis) + step * (isReversed ? count - 1 - index : index);
        const float room = step - gap, size = sizesOf(*child, axis).isKept ? lengthOf(*child, axis) : room;
        placeChild(*child, axis, start + (room - size) / 2, size);
        ++index;
    }
}

void GridLayoutGroup::describe(TypeDescription<GridLayoutGroup>& type) {
    type.name("GridLayoutGroup")
        .base<LayoutGroup>()
        .property("cellSize", &GridLayoutGroup::cellSize, &GridLayoutGroup::setCellSize)
        .property("spacing", &GridLayoutGroup::spacing, &GridLayoutGroup::setSpacing)
        .property("columns", &GridLayoutGroup::columns, &GridLayoutGroup::setColumns);
}

// Uses the present width, so the answer holds for the rows only after the horizontal pass has set
// it.
int GridLayoutGroup::usedColumns() const {
    if (columnCount > 0) return columnCount;
    const float room = lengthOf(rectTransform(), Axis::horizontal) - padding().along(Axis::horizontal);
    // One gap is added to the room since the last column has none behind it: with a room of 320,
    // cells of 100 and a gap of 10, 330 / 110 gives 3. The small addend keeps a rounding error
    // from costing a column, the lower bound of the divisor covers cells without size, and at
    // least one column remains.
    return std::max(1, saturatedInt((room + gap.x + 0.001f) / std::max(cell.x + gap.x, 0.001f)));
}

void GridLayoutGroup::calculateInput(Axis axis) {
    if (axis == Axis::horizontal) collectChildren();
    const int count = static_cast<int>(children().size());
    const bool isRow = axis == Axis::horizontal;
    // The length of that many cells with gaps only between them, plus the padding; no cells leave
    // just the padding.
    const auto lengthFor = [&](int cells) {
        const float one = isRow ? cell.x : cell.y, space = isRow ? gap.x : gap.y;
        return padding().along(axis) + (cells > 0 ? static_cast<float>(cells) * (one + space) - space : 0);
    };
    if (isRow) {
        // Without a fixed number the grid prefers to be about square: ten children ask for
        // ceil(3.16) = 4 columns. Its minimum is then a single column, or none if it is empty.
        const int preferred = columnCount > 0 ? columnCount : ceilToInt(std::sqrt(static_cast<float>(count)));
        setTotals(axis, {lengthFor(columnCount > 0 ? columnCount : std::min(count, 1)), lengthFor(preferred), -1});
    } else {
        const int columns = usedColumns();
        // Rows are rounded up, as a started row needs its full height: ten children in four
        // columns give 13 / 4 = 3. Minimum and preferred height are the same, since the cells
        // don't shrink.
        const float length = lengthFor((count + columns - 1) / columns);
        setTotals(axis, {length, length, -1});
    }
}

void GridLayoutGroup::setLayout(Axis axis) {
    const int count = static_cast<int>(children().size()), columns = usedColumns();
    const bool isRow = axis == Axis::horizontal;
    const float one = isRow ? cell.x : cell.y, step = one + (isRow ? gap.x : gap.y);
    // Fewer children than columns make a narrower block, so three cells in a grid of four columns
    // are aligned as three.
    const int cells = isRow ? std::min(columns, count) : (count + columns - 1) / columns;
    // The last step brings a gap that isn't there; step - one is that gap.
    const float start = startOffset(axis, static_cast<float>(cells) * step - (step - one));
    // Fills row by row: with four columns, child 5 comes into column 1 of row 1, both counted from
    // 0. A last row that isn't full starts at the same edge as the others.
    for (int i = 0; i < count; ++i)
        placeChild(*children()[i], axis, start + static_cast<float>(isRow ? i % columns : i / columns) * step, one);
}

// ---- fitters ----

void describe(EnumDescription<FitMode>& type) {
    type.value("Unconstrained", FitMode::Unconstrained)
        .value("MinSize", FitMode::MinSize)
        .value("PreferredSize", FitMode::PreferredSize);
}

void ContentSizeFitter::describe(TypeDescription<ContentSizeFitter>& type) {
    type.name("ContentSizeFitter")
        .base<Component>()
        .property("horizontalFit", &ContentSizeFitter::horizontalFit, &ContentSizeFitter::setHorizontalFit)
        .property("verticalFit", &ContentSizeFitter::verticalFit, &ContentSizeFitter::setVerticalFit);
}

void ContentSizeFitter::setHorizontalFit(FitMode fit) {
    fits[0] = fit;
    markLayoutDirty(object());
}
void ContentSizeFitter::setVerticalFit(FitMode fit) {
    fits[1] = fit;
    markLayoutDirty(object());
}

// Takes the size that the items on its own object ask for, such as a group beside it, so
// calculateInput must have run for this axis before.
void ContentSizeFitter::setLayout(Axis axis) {
    const FitMode fit = fits[static_cast<int>(axis)];
    RectTransform* const place = rectOf(object());
    if (fit == FitMode::Unconstrained || !place) return;
    const LayoutSizes sizes = layoutSizesOf(object(), axis);
    place->setSize(axis, fit == FitMode::MinSize ? sizes.minimum : sizes.preferred);
}

void describe(EnumDescription<AspectMode>& type) {
    type.value("None", AspectMode::None)
        .value("WidthControlsHeight", AspectMode::WidthControlsHeight)
        .value("HeightControlsWidth", AspectMode::HeightControlsWidth)
        .value("FitInParent", AspectMode::FitInParent)
        .value("EnvelopeParent", AspectMode::EnvelopeParent);
}

void AspectRatioFitter::describe(TypeDescription<AspectRatioFitter>& type) {
    type.name("AspectRatioFitter")
        .base<Component>()
        .property("aspectMode", &AspectRatioFitter::aspectMode, &AspectRatioFitter::setAspectMode)
        .property("aspectRatio", &AspectRatioFitter::aspectRatio, &AspectRatioFitter::setAspectRatio);
}

void AspectRatioFitter::setAspectMode(AspectMode now) {
    mode = now;
    markLayoutDirty(object());
}
void AspectRatioFitter::setAspectRatio(float now) {
    // The bounds keep the ratio, width by height, above zero, because setLayout divides by it.
    ratio = std::clamp(now, 0.001f, 1000.f);
    markLayoutDirty(object());
}

void AspectRatioFitter::setLayout(Axis axis) {
    RectTransform* const place = rectOf(object());
    if (!place) return;
    const Vec2 size = place->rect().size();
    // Waits for the vertical pass, when the width it is derived from has been settled: a width of
    // 200 at a ratio of 2 gives a height of 100.
    if (mode == AspectMode::WidthControlsHeight && axis == Axis::vertical) place->setSize(axis, size.x / ratio);
    if (mode == AspectMode::HeightControlsWidth && axis == Axis::horizontal) place->setSize(axis, size.y * ratio);
    if (mode != AspectMode::FitInParent && mode != AspectMode::EnvelopeParent) return;
    const RectTransform* const parent = object().parent() ? rectOf(*object().parent()) : nullptr;
    if (!parent) return;
    const Vec2 room = parent->rect().size();
    // The first comparison asks whether the full width fits the parent's height. Fitting in goes
    // by the width if it does, enveloping if it doesn't. In a room of 200 by 100 with a ratio of 1
    // it doesn't: fitting goes by the height and gives 100 by 100, enveloping gives 200 by 200.
    const bool byWidth = (room.x / ratio <= room.y) == (mode == AspectMode::FitInParent);
    const Vec2 fitted = byWidth ? Vec2{room.x, room.x / ratio} : Vec2{room.y * ratio, room.y};
    // Each pass sets its own axis only, though both lengths are worked out every time.
    place->setSize(axis, axis == Axis::horizontal ? fitted.x : fitted.y);
}
