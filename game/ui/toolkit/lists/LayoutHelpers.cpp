/*
 * Lays out a grid whose columns stack children of differing sizes, and runs small delayed jobs
 * that adjust layouts. For the grid, calculateInput must see the horizontal axis first: there it
 * gathers the children and may settle the column count, on which the totals of both axes and
 * setLayout build. Children are dealt to columns by index, and measuring and placing share that
 * same split. The helper components hand their delayed work to DelayedActionDispatcher with
 * themselves as owner, and some of them cancel it when they are disabled.
 */
#include "game/ui/toolkit/lists/LayoutHelpers.h"

#include <algorithm>

#include "engine/canvas/Rects.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"

namespace {

// The gap counts towards minimum and preferred but not towards flexible, which is a weight and not
// a length. With a zero second operand, calculateInput uses this to add just the padding.
LayoutSizes sum(LayoutSizes a, LayoutSizes b, float gap) {
    return {a.minimum + b.minimum + gap, a.preferred + b.preferred + gap, a.flexible + b.flexible};
}

LayoutSizes largest(LayoutSizes a, LayoutSizes b) {
    return {std::max(a.minimum, b.minimum), std::max(a.preferred, b.preferred), std::max(a.flexible, b.flexible)};
}

}  // namespace

void ResponsiveGridLayoutGroup::describe(TypeDescription<ResponsiveGridLayoutGroup>& type) {
    type.name("ResponsiveGridLayoutGroup")
        .base<LayoutGroup>()
        .property("childForceExpand", &ResponsiveGridLayoutGroup::childForceExpand,
                  &ResponsiveGridLayoutGroup::setChildForceExpand)
        .property("spacing", &ResponsiveGridLayoutGroup::spacing, &ResponsiveGridLayoutGroup::setSpacing)
        .property("vertical", &ResponsiveGridLayoutGroup::vertical, &ResponsiveGridLayoutGroup::setVertical)
        .property("columns", &ResponsiveGridLayoutGroup::columns, &ResponsiveGridLayoutGroup::setColumns)
        .property("fitColumns", &ResponsiveGridLayoutGroup::fitColumns, &ResponsiveGridLayoutGroup::setFitColumns)
        .field("fitColumnsToRect", &ResponsiveGridLayoutGroup::fitColumnsToRect);
}

// With fewer children than columns, the surplus columns hold nothing. Without children this is 0,
// so the loops over columns don't run.
int ResponsiveGridLayoutGroup::usedColumns() const {
    return std::min(columnCount, static_cast<int>(children().size()));
}

std::vector<RectTransform*> ResponsiveGridLayoutGroup::column(int index) const {
    std::vector<RectTransform*> items;
    // Stepping by columnCount deals the children out: with 5 children and 2 columns, column 0 gets
    // 0, 2 and 4, and column 1 gets 1 and 3. The step must stay above zero or the loop would not
    // end; setColumns and calculateInput both ignore smaller counts.
    for (std::size_t i = index; i < children().size(); i += columnCount) items.push_back(children()[i]);
    return items;
}

int ResponsiveGridLayoutGroup::MaxColumnsUsingMinLayout() const {
    const Axis axis = across(stacking());
    float room = lengthOf(fitColumnsToRect ? *fitColumnsToRect : rectTransform(), axis) - padding().along(axis);
    int count = 0;
    for (const RectTransform* const child : children()) {
        room -= layoutSizesOf(child->object(), axis).minimum;
        // The test comes before the gap is taken off, so the last column needs no gap behind it.
        // With 320 of room, minimums of 100 and a gap of 10, room runs 220, 210, 110, 100, 0, and
        // 3 columns fit. Children are tried in order, so the first ones decide, and the result
        // can't exceed their number.
        if (room < 0) break;
        room -= along(gap, axis);
        ++count;
    }
    return count;
}

LayoutSizes ResponsiveGridLayoutGroup::sizesOfColumn(int index, Axis axis) const {
    const bool stacks = axis == stacking();
    // Across the stacking, an expanding group gives a column a weight of at least 1, whatever its
    // children ask for, because largest can't fall below this starting value.
    LayoutSizes total{0, 0, !stacks && expands ? 1.f : 0.f};
    float before = 0;
    for (const RectTransform* const child : column(index)) {
        const LayoutSizes sizes = layoutSizesOf(child->object(), axis);
        // The exchange yields 0 for the first child and the gap for the later ones, so three
        // children of 20 with a gap of 5 make 70.
        total = stacks ? sum(total, sizes, std::exchange(before, along(gap, axis))) : largest(total, sizes);
    }
    return total;
}

void ResponsiveGridLayoutGroup::calculateInput(Axis axis) {
    if (axis == Axis::horizontal) {
        collectChildren();
        // Writes the count directly, without the change call of setColumns. If not even the first
        // child fits, or there is none, the former count stays, which keeps it above zero.
        if (const int fitting = fits ? MaxColumnsUsingMinLayout() : 0; fitting > 0) columnCount = fitting;
    }
    LayoutSizes total{0, 0, 0};
    // Along the stacking the longest column decides; across it the columns add up, with a gap
    // before each one but the first.
    for (int i = 0; i < usedColumns(); ++i)
        total = axis == stacking() ? largest(total, sizesOfColumn(i, axis))
                                   : sum(total, sizesOfColumn(i, axis), i > 0 ? along(gap, axis) : 0);
    if (axis != stacking() && expands && usedColumns() > 0) {  // empty columns count as average ones
        // With 4 columns of which 2 are used, the factor is 2. This goes with setLayout, which
        // shares the length among columnCount columns and not just the used ones.
        const float factor = static_cast<float>(columnCount) / static_cast<float>(usedColumns());
        total = {total.minimum * factor, total.preferred * factor, total.flexible * factor};
    }
    setTotals(axis, sum(total, {0, 0, 0}, padding().along(axis)));
}

void ResponsiveGridLayoutGroup::setLayout(Axis axis) {
    const LayoutSizes total = layoutSizes(axis);
    const float length = lengthOf(rectTransform(), axis), space = along(gap, axis), spare = length - total.preferred;
    // Tells where the length lies between the two totals, so that children shrink by the same
    // share: at 250 between 200 and 300 this is 0.5, and a child of 40 to 60 gets 50.
    const float between = inverseLerp(total.minimum, total.preferred, length);
    // Spare length is shared by weight: 60 spare with a total weight of 3 gives 20 per unit. The
    // test of flexible also keeps the division from being one by zero.
    const float extra = spare > 0 && total.flexible > 0 ? spare / total.flexible : 0;
    const float count = static_cast<float>(columnCount);
    const auto sizeOf = [&](const RectTransform& child) {
        // Equal shares of what padding and gaps leave: a length of 340 with 20 of padding, a gap
        // of 10 and 3 columns gives 300 / 3 = 100. The children's own sizes play no part here.
        if (axis != stacking() && expands) return (length - padding().along(axis) - space * (count - 1)) / count;
        const LayoutSizes sizes = layoutSizesOf(child.object(), axis);
        return lerp(sizes.minimum, sizes.preferred, between) + extra * sizes.flexible;
    };
    // Spare length that no weight takes up lets the content be aligned as a block. The padding is
    // taken off first because the totals include it.
    const float start =
        spare > 0 && extra == 0 ? startOffset(axis, total.preferred - padding().along(axis)) : padding().start(axis);
    float nextColumn = start;
    for (int i = 0; i < usedColumns(); ++i) {
        float position = axis == stacking() ? start : nextColumn;
        for (RectTransform* const child : column(i)) {
            const float size = sizeOf(*child);
            placeChild(*child, axis, position, size);
            // Ends up behind the widest item of the column, so the next column starts clear of it.
            // Along the stacking the value goes unread, as each column begins at start.
            nextColumn = std::max(nextColumn, position + size + space);
            if (axis == stacking()) position += size + space;
        }
    }
}

void ResponsiveGridPaddingAdjuster::describe(TypeDescription<ResponsiveGridPaddingAdjuster>& type) {
    type.name("ResponsiveGridPaddingAdjuster")
        .base<Component>()
        .field("responsiveGridLayoutGroup", &ResponsiveGridPaddingAdjuster::responsiveGridLayoutGroup)
        .field("responsiveGridRect", &ResponsiveGridPaddingAdjuster::responsiveGridRect)
        .field("itemWidth", &ResponsiveGridPaddingAdjuster::itemWidth)
        .operation("AdjustPadding", &ResponsiveGridPaddingAdjuster::AdjustPadding);
}

void ResponsiveGridPaddingAdjuster::onEnabled() {
    DelayedActionDispatcher::startFrames(*this, [this] { AdjustPadding(); }, 1);
}

void ResponsiveGridPaddingAdjuster::AdjustPadding() {
    if (!responsiveGridLayoutGroup || !responsiveGridRect) return;
    ResponsiveGridLayoutGroup& grid = *responsiveGridLayoutGroup;
    // One spacing comes off because none follows the last column: 3 columns of 100 with a spacing
    // of 10 use 330 - 10 = 320.
    const float used =
        (grid.spacing().x + static_cast<float>(itemWidth)) * static_cast<float>(grid.columns()) - grid.spacing().x;
    Padding padding = grid.padding();
    // Half of the unused width goes to the left: a rect of 400 with 320 used gives 40. The other
    // sides keep the values copied from the grid.
    padding.left = roundToEven((responsiveGridRect->rect().width - used) / 2);
    grid.setPadding(padding);
}

void describe(EnumDescription<LayoutDimension>& type) {
    type.value("width", LayoutDimension::width).value("height", LayoutDimension::height);
}

void LayoutElementAspectRatio::describe(TypeDescription<LayoutElementAspectRatio>& type) {
    type.name("LayoutElementAspectRatio")
        .base<Component>()
        .field("layoutElement", &LayoutElementAspectRatio::layoutElement)
        .field("rectTransform", &LayoutElementAspectRatio::rectTransform)
        .field("aspectRatio", &LayoutElementAspectRatio::aspectRatio)
        .field("maintainDimension", &LayoutElementAspectRatio::maintainDimension)
        .operation("SetLayoutElement", &LayoutElementAspectRatio::SetLayoutElement);
}

void LayoutElementAspectRatio::onEnabled() {
    if (!rectTransform) rectTransform = rectOf(object());
    if (!layoutElement) layoutElement = getComponent<LayoutElement>();
    DelayedActionDispatcher::startFrames(*this, [this] { SetLayoutElement(); }, 2);
}

// Drops a pending SetLayoutElement, so an element disabled before the two frames are over keeps
// its lengths.
void LayoutElementAspectRatio::onDisabled() { DelayedActionDispatcher::cancel(*this); }

void LayoutElementAspectRatio::SetLayoutElement() {
    if (!rectTransform || !layoutElement) return;
    // Both lengths are scaled, then each is used for the opposite axis: when the height is
    // maintained, a width of 200 and a ratio of 0.5 ask for a height of 100. Minimum and preferred
    // get the same value, which leaves no range between them to shrink in.
    const Vec2 size = rectTransform->rect().size() * aspectRatio;
    if (maintainDimension == LayoutDimension::height) {
        layoutElement->setMinHeight(size.x);
        layoutElement->setPreferredHeight(size.x);
    } else {
        layoutElement->setMinWidth(size.y);
        layoutElement->setPreferredWidth(size.y);
    }
}

void LayoutItemEvent::describe(TypeDescription<LayoutItemEvent>& type) {
    type.name("LayoutItemEvent")
        .base<Component>()
        .field("OnEnter", &LayoutItemEvent::OnEnter)
        .field("OnExit", &LayoutItemEvent::OnExit)
        .operation("SendEnterMessage", &LayoutItemEvent::SendEnterMessage)
        .operation("SendExitMessage", &LayoutItemEvent::SendExitMessage);
}

void LayoutItemEvent::SendEnterMessage(float incomingDelayTime) {
    DelayedActionDispatcher::start(*this, [this] { OnEnter.raise(); }, incomingDelayTime);
}

void LayoutItemEvent::SendExitMessage(float incomingDelayTime) {
    DelayedActionDispatcher::start(*this, [this] { OnExit.raise(); }, incomingDelayTime);
}

void LayoutItemEventManager::describe(TypeDescription<LayoutItemEventManager>& type) {
    type.name("LayoutItemEventManager")
        .base<Component>()
        .field("enterDelayIncrement", &LayoutItemEventManager::enterDelayIncrement)
        .field("exitDelayIncrement", &LayoutItemEventManager::exitDelayIncrement)
        .operation("TriggerMessages", &LayoutItemEventManager::TriggerMessages);
}

void LayoutItemEventManager::TriggerMessages(bool enter) {
    float delay = 0;
    // The delay grows before it is used, so the first item already waits one increment: 0.1, 0.2,
    // 0.3 with the default for entering. The default of 0 for exiting gives the items no delay
    // between them.
    for (LayoutItemEvent* const item : object().getComponentsInChildren<LayoutItemEvent>(true))
        enter ? item->SendEnterMessage(delay += enterDelayIncrement)
              : item->SendExitMessage(delay += exitDelayIncrement);
}

void LayoutDisabler::describe(TypeDescription<LayoutDisabler>& type) {
    type.name("LayoutDisabler")
        .base<Component>()
        .field("ignoreObjectsAndChildren", &LayoutDisabler::ignoreObjectsAndChildren)
        .field("waitFrames", &LayoutDisabler::waitFrames)
        .operation("AllowLayout", &LayoutDisabler::AllowLayout);
}

void LayoutDisabler::AllowLayout() {
    // A repeated call starts the count again, so the frames run from the latest call and an
    // earlier countdown can't end it sooner.
    DelayedActionDispatcher::cancel(*this);
    DelayedActionDispatcher::startFrames(*this, [this] { setEnabled(false); }, waitFrames);
}

// Keeps a countdown from outliving the enabled state when something else switches the component
// off first.
void LayoutDisabler::onDisabled() { DelayedActionDispatcher::cancel(*this); }

void LayoutDisablerIgnore::describe(TypeDescription<LayoutDisablerIgnore>& type) {
    type.name("LayoutDisablerIgnore")
        .base<Component>()
        .field("includeChildren", &LayoutDisablerIgnore::includeChildren);
}
