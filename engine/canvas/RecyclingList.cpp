/*
 * Shows a long run of items through a few row objects that pass between two lists: `visible`, in
 * ascending order of items, and `spare`. All places come from `sizes` and the sums in `starts`, so
 * sumSizes has to follow each change of `sizes`. Such a change sets `isStale`, while scrolling
 * alters what itemsInView returns; bindRows answers both by moving rows between the lists.
 * onSettled drives this: first fitView, then bindRows, then measuring, which may call for more
 * rows. Until the first frame a change of the count is merely noted.
 */
#include "engine/canvas/RecyclingList.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rects.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

// CollectViews comes last, so an override finds `root` and `itemIndex` set and the row active.
void ListHolder::init(const Object& templateRoot, Object& parent, int index) {
    Object& row = *instantiate(templateRoot, &parent);
    root = &row.addComponent<RectTransform>();
    itemIndex = index;
    row.setActive(true);
    CollectViews();
}

void RecyclingList::describe(TypeDescription<RecyclingList>& type) {
    type.base<ScrollView>()
        .field("padding", &RecyclingList::padding)
        .field("spacing", &RecyclingList::spacing)
        .field("centersEnds", &RecyclingList::centersEnds)
        .field("Initialized", &RecyclingList::Initialized)
        .field("ItemsRefreshed", &RecyclingList::ItemsRefreshed);
}

// The order matters: itemsInView reads hasCanvas, and `initialized` must be set before
// changeItemCount, which would otherwise only note the count again. Initialized is raised last, so
// that scrolls put off until then find sizes and rows.
void RecyclingList::onFirstFrame() {
    if (!content) content = &createObject("Content", &view().object())->addComponent<RectTransform>();
    content->setAnchor(axis() == Axis::vertical ? Anchor::topStrip : Anchor::leftStrip);
    stretch(*content, across(axis()));
    forceLayout();
    hasCanvas = getComponentInParent<Canvas>();
    initialized = true;
    fitContent();
    if (earlyCount > 0) changeItemCount(CountChange::Reset, earlyCount, 0, false, false);
    Initialized.raise();
}

// Spare rows are told and destroyed like visible ones. onBeforeDestroy runs before the list
// destroys the row's object, and also for a row whose root is already gone.
void RecyclingList::onDestroy() {
    for (const auto* const holders : {&visible, &spare})
        for (const Holder& holder : *holders) {
            holder->onBeforeDestroy();
            if (holder->root) destroy(&holder->root->object());
        }
    visible.clear();
    spare.clear();
}

// ---- places ----

float RecyclingList::distance() const { return along(scrolled(), axis()); }
void RecyclingList::setDistance(float to) {
    setScrolled(withAlong(scrolled(), axis(), std::clamp(to, 0.f, along(range(), axis()))));
}

// With centersEnds this is half of what the first item leaves free: a view of 100 and a first item
// of 40 give 30, and an item longer than the view gives 0. It goes by knownSize, not the view's
// present size, so that fitView can still reckon with the old layout.
float RecyclingList::lead() const {
    if (!centersEnds || sizes.empty()) return padding.start(axis());
    return std::max((along(knownSize, axis()) - sizes.front()) / 2, 0.f);
}

// `starts` has one entry more than `sizes`, and each includes the spacing behind the item before
// it: sizes 40 and 60 with a spacing of 10 give 0, 50, 120.
void RecyclingList::sumSizes() {
    starts.resize(sizes.size() + 1);
    for (std::size_t i = 0; i < sizes.size(); ++i) starts[i + 1] = starts[i] + sizes[i] + spacing;
    fitContent();
}

void RecyclingList::fitContent() {
    knownSize = view().rect().size();
    float length = padding.along(axis());
    // Half of what the last item leaves free goes behind it. With a view of 100, sizes 40 and 60
    // and a spacing of 10 the length is 30 + 20 + (120 - 10) = 160. The furthest distance is then
    // 60, where the middle of the view and that of the last item are both at 110.
    if (centersEnds && !sizes.empty()) length = lead() + std::max((along(knownSize, axis()) - sizes.back()) / 2, 0.f);
    if (!sizes.empty()) length += static_cast<float>(starts.back()) - spacing;
    content->setSize(axis(), length);
    isStale = true;
}

// Items may be as long as the view, and words wrap anew, so all are measured again. What was at the near edge stays
// there, or in the middle where items come to rest in it.
void RecyclingList::fitView() {
    if (view().rect().size() == knownSize) return;
    if (sizes.empty()) return fitContent();
    const float share = centersEnds ? 0.5f : 0;
    // The distance, knownSize and lead() all still belong to the old layout here. sumSizes
    // replaces knownSize, so the point has to be taken before it.
    const float point = distance() + along(knownSize, axis()) * share - lead();
    // The search leaves out the first and the last entry of `starts`, so the index stays within 0
    // and count - 1 even for a point before the first item or behind the last.
    const auto index = std::upper_bound(starts.begin() + 1, starts.end() - 1, point) - 1 - starts.begin();
    // The divisor is at least 1, for items without length. With items of 50, no spacing and a
    // point at 75, the index is 1 and the part 0.5; if the items become 80 long, the point moves
    // to 80 + 40 = 120.
    const float part = (point - static_cast<float>(starts[index])) / std::max(sizes[index], 1.f);
    for (int i = 0; i < itemCount(); ++i) sizes[i] = defaultSize(i);
    sumSizes();
    setDistance(startOf(static_cast<int>(index)) + sizes[index] * part - along(knownSize, axis()) * share);
    scheduleMeasuring(false);
}

float RecyclingList::distanceOf(int index, float viewportShare, float itemShare) const {
    if (sizes.empty()) return 0;
    index = std::clamp(index, 0, itemCount() - 1);
    // An item that starts at 300 and is 40 long, with both shares 0.5 in a view of 200, gives 300
    // + 20 - 100 = 220: middle on middle.
    const float wanted = startOf(index) + sizes[index] * itemShare - lengthOf(view(), axis()) * viewportShare;
    return std::clamp(wanted, 0.f, along(range(), axis()));
}

int RecyclingList::nearestItem(float viewportShare, float itemShare) const {
    if (visible.empty()) return -1;
    const float point = distance() + lengthOf(view(), axis()) * viewportShare;
    const auto gap = [&](const Holder& holder) {
        return std::abs(startOf(holder->itemIndex) + sizes[holder->itemIndex] * itemShare - point);
    };
    return (*std::ranges::min_element(visible, {}, gap))->itemIndex;
}

void RecyclingList::scrollTo(int index, float viewportShare, float itemShare) {
    if (!initialized) {
        Initialized.addOnce(*this, [=, this] { scrollTo(index, viewportShare, itemShare); });
        return;
    }
    stopMovement();
    // Rows that are measured on arrival move the target.
    for (int round = 0; round < 2; ++round) {
        setDistance(distanceOf(index, viewportShare, itemShare));
        onSettled();
    }
    announcePosition();
}

void RecyclingList::smoothScrollTo(int index, float seconds, float viewportShare, float itemShare,
                                   std::function<void()> onDone, bool overrideRunning) {
    if (!initialized) {
        // The waiting call overrides, so it isn't refused because of another glide that has begun
        // by then.
        Initialized.addOnce(*this,
                            [=, this] { smoothScrollTo(index, seconds, viewportShare, itemShare, onDone, true); });
    } else if (overrideRunning || !isGliding()) {
        // The target is handed over as a function, so it follows from the sizes at the time it is
        // called, not from those of now.
        glideTo([=, this] { return distanceOf(index, viewportShare, itemShare); }, seconds, std::move(onDone));
    } else if (onDone) {
        delayedCall(*this, 0, std::move(onDone));
    }
}

// ---- changes ----

void RecyclingList::changeItemCount(CountChange change, int count, int index, bool keepEndEdge, bool keepVelocity) {
    onCountChanging();
    if (!initialized) {
        earlyCount =
            change == CountChange::Reset ? count : earlyCount + (change == CountChange::Insert ? count : -count);
        return;
    }
    const float before = distance(), lengthBefore = lengthOf(*content, axis());
    bound.first = std::min(bound.first, itemCount());  // a row that is being bound may have shortened the list
    const bool isBeforeView = change != CountChange::Reset && index < bound.first;
    // The first item from the view on that survives is held still. With rows from item 5 on,
    // inserting 3 at 2 makes it item 8; with rows from 4 on, removing 3 at 2 leaves item 5, which
    // becomes item 2. The shift is its new start less its old one, which must be read before
    // changeSizes.
    const int firstKept = change == CountChange::Remove ? std::max(bound.first, index + count) : bound.first;
    const float keptStart = isBeforeView ? startOf(firstKept) : 0;
    changeSizes(change, count, index);
    shiftRows(change, count, index);

    float shift = 0;
    if (keepEndEdge)
        shift = lengthOf(*content, axis()) - lengthBefore;
    else if (isBeforeView)
        shift = startOf(firstKept + (change == CountChange::Insert ? count : -count)) - keptStart;
    setDistance(before + shift);
    onSettled();
    announcePosition();
    keepVelocity ? endGlide() : stopMovement();
    ItemsRefreshed.raise();  // last, so that a scroll which a listener begins goes on
}

void RecyclingList::changeSizes(CountChange change, int count, int index) {
    if (change == CountChange::Remove) {
        sizes.erase(sizes.begin() + index, sizes.begin() + index + count);
    } else {
        const std::vector<float> before = change == CountChange::Reset ? std::exchange(sizes, {}) : std::vector<float>();
        // All entries exist before defaultSize is called, so an override that asks for itemCount
        // gets the new count.
        sizes.insert(sizes.begin() + index, count, 0);
        for (int i = index; i < index + count; ++i) {
            sizes[i] = defaultSize(i);
            // A refreshed list stays where it is: mostly its rows are as high as they were.
            if (i < std::ssize(before) && isMeasured(i)) sizes[i] = before[i];
        }
    }
    sumSizes();
}

void RecyclingList::shiftRows(CountChange change, int count, int index) {
    if (change == CountChange::Reset) {
        // The last spare row is taken first: so each keeps its place, and its pictures if its item is the same.
        spare.insert(spare.end(), visible.rbegin(), visible.rend());
        return visible.clear();
    }
    // Only indices behind the change move, all by the same amount, so `visible` stays in ascending
    // order, which the searches in visibleHolder and bindRows need.
    std::erase_if(visible, [&](const Holder& holder) {
        const int at = holder->itemIndex;
        if (change == CountChange::Remove && at >= index && at < index + count) {
            spare.push_back(holder);
            return true;
        }
        if (at < index) return false;
        holder->itemIndex += change == CountChange::Insert ? count : -count;
        onIndexShifted(*holder);
        return false;
    });
}

void RecyclingList::setSize(int index, float size, bool keepEndEdge) {
    const float growth = size - sizes.at(index);
    if (std::abs(growth) < 0.01f) return;
    const float before = distance();
    // An item that lies wholly before the view shifts it: if it grows from 40 to 60, a distance of
    // 100 becomes 120 and what is seen stays.
    const bool isBeforeView = before > 0 && startOf(index) + sizes[index] <= before;
    sizes[index] = size;
    sumSizes();
    // Any other item that shrinks goes through setDistance as well, without a shift, since the
    // shorter content may no longer reach the old distance.
    if (keepEndEdge || isBeforeView || growth < 0) setDistance(before + (keepEndEdge || isBeforeView ? growth : 0));
}

void RecyclingList::changeItemSize(int index, float size, bool keepEndEdge) {
    setSize(index, size, keepEndEdge);
    bindRows();
}

void RecyclingList::measure(bool keepEndEdge) {
    const float start = distance();
    // A copy is walked, since the calls to the holder and onMeasured may change `visible`.
    for (const Holder& holder : std::vector(visible)) {
        if (!holder->root) continue;
        holder->MarkForRebuild();
        rebuildLayout(*holder->root);
        const float size = lengthOf(*holder->root, axis());
        holder->UnmarkForRebuild();
        // A row that comes in at the near edge grows away from those that are seen.
        setSize(holder->itemIndex, size, keepEndEdge || (start > 0 && startOf(holder->itemIndex) < start));
        onMeasured(*holder);
    }
    // Makes the next bindRows place the rows it already has, not just new ones.
    isStale = true;
}

// ---- rows ----

void RecyclingList::onLate() {
    if (initialized) fitView();  // before the view springs back from what its old length allowed
    ScrollView::onLate();
}

void RecyclingList::onSettled() {
    if (!initialized || isBinding) return;
    fitView();
    bindRows();
    // Smaller rows make room for more, which are measured in their turn.
    for (int round = 0; measuring && round < 8; ++round) {
        // The request is taken out before measure runs, so one made meanwhile counts for the next
        // round. The limit keeps rows that ask each time from looping without end; a request still
        // open then waits for the next call.
        measure(*std::exchange(measuring, std::nullopt));
        bindRows();
    }
}

std::pair<int, int> RecyclingList::itemsInView() const {
    if (!hasCanvas) return {0, itemCount()};
    const double from = distance() - lead(), to = from + lengthOf(view(), axis());
    // An item ends `spacing` before the next entry, hence the added spacing. With three items of
    // 40, a spacing of 10 and a view from 45 to 105, item 0 ends at 40 and is out, which gives {1,
    // 3}. A view beyond all items gives an empty range.
    const auto first = std::upper_bound(starts.begin() + 1, starts.end(), from + spacing) - 1;
    const auto end = std::lower_bound(first, starts.end() - 1, to);
    return {first - starts.begin(), end - starts.begin()};
}

// A change of the list by a row that is being bound comes back here, is turned away by isBinding
// and leaves isStale set. That breaks off the inner loop, and the next round starts from the new
// sizes.
void RecyclingList::bindRows() {
    if (isBinding) return;
    // A row that is being bound may change the list.
    for (int round = 0; round < 4 && isAlive() && (isStale || itemsInView() != bound); ++round) {
        isBinding = true;
        const bool placeAll = std::exchange(isStale, false);
        bound = itemsInView();
        std::erase_if(visible, [&](const Holder& holder) {
            const bool hasLeft = holder->itemIndex < bound.first || holder->itemIndex >= bound.second;
            if (hasLeft) spare.push_back(holder);
            return hasLeft;
        });
        for (int index = bound.first; index < bound.second && !isStale; ++index) {
            if (const ListHolder* const known = visibleHolder(index)) {
                if (placeAll) place(*known);
                continue;
            }
            try {
                const Holder holder = takeHolder(index);
                if (!holder) continue;
                // The row joins `visible` before updateHolder runs, so that a change of the count
                // in there shifts its index too.
                visible.insert(std::ranges::upper_bound(visible, index, {}, &ListHolder::itemIndex), holder);
                place(*holder);
                updateHolder(*holder);
            } catch (...) {
                // One row's failure doesn't keep those after it from being bound, and isBinding is
                // still reset below.
                reportFailure(FailureKind::callback, std::current_exception(), object().name + ": row of a list");
            }
        }
        for (const Holder& holder : spare)
            if (holder->root) holder->root->object().setActive(false);
        isBinding = false;
    }
}

// The search runs from the back, so the row that left last is tried first. If canRecycle refuses
// them all, a new row is made.
RecyclingList::Holder RecyclingList::takeHolder(int index) {
    // Rows that have only just left are still active, so the canvas needn't look at its tree again.
    const auto found = std::find_if(spare.rbegin(), spare.rend(),
                                    [&](const Holder& holder) { return holder->root && canRecycle(*holder, index); });
    if (found == spare.rend()) return createHolder(index);
    const Holder holder = *found;
    // base() points one behind the element found, hence the - 1. `holder` is a copy, as erasing
    // ends `found`.
    spare.erase(found.base() - 1);
    holder->itemIndex = index;
    holder->root->object().setActive(true);
    return holder;
}

void RecyclingList::place(const ListHolder& holder) const {
    if (!holder.root) return;
    const Axis side = across(axis());
    stretch(*holder.root, side, padding.start(side), padding.along(side) - padding.start(side));
    holder.root->setInsetAndSize(startEdge(axis()), startOf(holder.itemIndex), sizes[holder.itemIndex]);
}

ListHolder* RecyclingList::visibleHolder(int index) const {
    const auto found = std::ranges::lower_bound(visible, index, {}, &ListHolder::itemIndex);
    return found != visible.end() && (*found)->itemIndex == index ? found->get() : nullptr;
}

void RecyclingList::ForceUpdateViewsHolderIfVisible(int index) {
    if (ListHolder* const holder = visibleHolder(index)) updateHolder(*holder);
}
