/*
 * Turns a scrolling list into a carousel and lets other objects follow a scroll position. The snap
 * listens to the adapter beside it, takes the middle item as the selected one, raises
 * onSelectedIndexChangedEvent and hands the index to the adapter. Buttons, dots and the timed
 * scroll all move through the snap's GotoIndex, whose lock lets one move run at a time. The dots
 * read the snap each frame, while the button events wait for its selection event. The UV and
 * rotation followers need no snap and read a ScrollView directly.
 */
#include "game/ui/toolkit/lists/ScrollNavigation.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Rects.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/time/TimeUtil.h"
#include "game/ui/toolkit/TavToggle.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

void describe(EnumDescription<AutoScrollType>& type) {
    type.value("NONE", AutoScrollType::NONE)
        .value("INCREMENT", AutoScrollType::INCREMENT)
        .value("DECREMENT", AutoScrollType::DECREMENT);
}

// StartAutoScroll is overloaded; taking<AutoScrollType> registers the form with one argument,
// which keeps the current scrollSnapSpeedInSeconds.
void TavGeneralScrollSnap::describe(TypeDescription<TavGeneralScrollSnap>& type) {
    type.name("TavGeneralScrollSnap")
        .base<ListSnapper>()
        .field("onSelectedIndexChangedEvent", &TavGeneralScrollSnap::onSelectedIndexChangedEvent)
        .field("scrollSnapSpeedInSeconds", &TavGeneralScrollSnap::scrollSnapSpeedInSeconds)
        .operation("ScrollToNext", &TavGeneralScrollSnap::ScrollToNext)
        .operation("ScrollToPrevious", &TavGeneralScrollSnap::ScrollToPrevious)
        .operation("StartAutoScroll", taking<AutoScrollType>(&TavGeneralScrollSnap::StartAutoScroll))
        .operation("PauseAutoScroll", &TavGeneralScrollSnap::PauseAutoScroll)
        .operation("ResumeAutoScroll", &TavGeneralScrollSnap::ResumeAutoScroll)
        .operation("OnEquipSelectedAndUpdate", &TavGeneralScrollSnap::OnEquipSelectedAndUpdate)
        .operation("onUnEquipSelectedAndUpdate", &TavGeneralScrollSnap::onUnEquipSelectedAndUpdate);
}

void TavGeneralScrollSnap::onWake() {
    adapter = getComponent<TavGeneralScrollAdapter>();
    if (!adapter) return;
    // A scroll to an item ends where the snap would put it.
    adapter->scrollSettings.normalizedOffsetFromViewportStart = viewportSnapPivot;
    adapter->scrollSettings.normalizedPositionOfItemPivotToUse = itemSnapPivot;
    adapter->onPositionChanged.add(*this, [this](Vec2) { onPositionChanged(); });
}

int TavGeneralScrollSnap::GetItemsCount() const { return adapter ? adapter->data.Count() : 0; }

// Both exchanges run on each call, so index and length are stored even when no event follows.
// Going from 5 to 6 items with item 2 in the middle raises 2 again; a negative index is stored
// silently, so the next real item counts as a change.
void TavGeneralScrollSnap::onPositionChanged() {
    const int index = GetSelectedIndex(), count = GetItemsCount();
    const bool isOther = std::exchange(currentSnappedIndex, index) != index;
    if ((std::exchange(previousListSize, count) == count && !isOther) || index < 0) return;
    onSelectedIndexChangedEvent.raise(index);
    adapter->HandleOnSelectedIndexChangedEvent(index);
}

Promise<> TavGeneralScrollSnap::GotoIndex(int index, bool instant) {
    if (gotoIndexLock || !adapter) return Promise<>::rejected(cancelledFailure());
    resetItemChangeTime();
    // Closed before ScrollTo, because that raises onScrollStart, whose listeners may call back
    // here, and because an instant scroll returns a promise that is already resolved.
    gotoIndexLock = true;
    return adapter->ScrollTo(index, false, instant).then(*this, [this] { gotoIndexLock = false; });
}

// With 5 items, index 4 is the end for INCREMENT and 0 for DECREMENT. An empty list (last index
// -1, nothing snapped) is at both ends, and NONE has no end.
bool TavGeneralScrollSnap::DidReachExtremity(AutoScrollType type) const {
    return type == AutoScrollType::INCREMENT ? currentSnappedIndex >= lastItemIndex()
                                             : type == AutoScrollType::DECREMENT && currentSnappedIndex < 1;
}

// With 5 items, next from 4 goes to 0 and previous from 0 goes to 4. During a running move
// GotoIndex rejects the call, and the list stays on its way.
void TavGeneralScrollSnap::ScrollToNextItem(AutoScrollType type) {
    if (type == AutoScrollType::INCREMENT) GotoIndex(DidReachExtremity(type) ? 0 : currentSnappedIndex + 1).done();
    if (type == AutoScrollType::DECREMENT)
        GotoIndex(DidReachExtremity(type) ? lastItemIndex() : currentSnappedIndex - 1).done();
}

// With nothing snapped the index is -1, which setEquipped logs and ignores.
void TavGeneralScrollSnap::OnEquipSelectedAndUpdate() {
    if (adapter) adapter->OnEquipAndUpdate(currentSnappedIndex);
}

void TavGeneralScrollSnap::onUnEquipSelectedAndUpdate() {
    if (adapter) adapter->OnUnEquipAndUpdate(currentSnappedIndex);
}

// The field is a waiting time, not a speed: with 5, the timed move comes more than 5 seconds after
// the last reset.
void TavGeneralScrollSnap::resetItemChangeTime() {
    nextItemChangeTime = TimeUtil::now() + Duration::fromSeconds(scrollSnapSpeedInSeconds);
}

void TavGeneralScrollSnap::StartAutoScroll(AutoScrollType type, int secondsUntilScroll) {
    scrollType = type;
    scrollSnapSpeedInSeconds = secondsUntilScroll;
    autoScrollActive = true;
    resetItemChangeTime();
    if (EventHub* const hub = EventHub::instance()) {
        // Starting again must replace the earlier ping handler, not add a second one.
        hub->unsubscribe(*this);
        hub->subscribe<PeriodicPingEvent>(*this, [this](const PeriodicPingEvent&) { onPing(); });
    }
}

// An index that differs from the one seen at the last ping, or a held list, starts the wait
// afresh. The exchange stands before isHeld() so that the index is recorded either way. While
// paused neither happens, so after ResumeAutoScroll a deadline that has passed can move the list
// at the first ping.
void TavGeneralScrollSnap::onPing() {
    if (!autoScrollActive || !isActiveAndEnabled()) return;
    if (std::exchange(lastSeenUpdateSnapIndex, currentSnappedIndex) != currentSnappedIndex || isHeld())
        resetItemChangeTime();
    if (TimeUtil::now() > nextItemChangeTime) ScrollToNextItem(scrollType);
}

// ---- dots and buttons ----

void TavGeneralScrollPagination::describe(TypeDescription<TavGeneralScrollPagination>& type) {
    type.name("TavGeneralScrollPagination")
        .base<Component>()
        .field("paginationTemplate", &TavGeneralScrollPagination::paginationTemplate)
        .field("paginationParent", &TavGeneralScrollPagination::paginationParent)
        .operation("GotoIndex", &TavGeneralScrollPagination::GotoIndex);
}

void TavGeneralScrollPagination::GotoIndex(int index) {
    auto* const snap = getComponent<TavGeneralScrollSnap>();
    if (!snap || goal) return;
    // Set before the call, since the move may end at once. It is cleared with finally, not then,
    // so that a rejected move does not leave the dots stuck on this goal.
    goal = index;
    snap->GotoIndex(index).finally(*this, [this] { goal.reset(); }).done();
}

// Dots come and go at the back only, so the index each one captured at creation stays equal to its
// place. Growing from 3 to 5 makes dots 3 and 4.
void TavGeneralScrollPagination::fitDots(int count) {
    for (; std::ssize(dots) > count; dots.pop_back())
        if (dots.back()) destroy(&dots.back()->object());
    while (std::ssize(dots) < count) {
        TavToggle& dot = *instantiate(*paginationTemplate, paginationParent.get());
        dot.object().setActive(true);
        dot.setInteractable(true);
        dot.pointerClick.add(*this, [this, index = static_cast<int>(dots.size())] { GotoIndex(index); });
        dots.emplace_back(&dot);
    }
    paginationParent->setActive(count > 1);
}

void TavGeneralScrollPagination::onFrame() {
    const auto* const snap = getComponent<TavGeneralScrollSnap>();
    if (!snap || !paginationTemplate || !paginationParent) return;
    fitDots(snap->GetItemsCount());
    // On the way from item 0 to item 4 the snapped index passes 1, 2 and 3; the goal keeps dot 4
    // lit instead of running through them.
    const int selected = goal.value_or(snap->GetCurrentSnappedIndex());
    for (int i = 0; i < std::ssize(dots); ++i)
        if (dots[i] && dots[i]->isOn() != (i == selected)) dots[i]->setIsOn(i == selected);
}

void TavGeneralScrollButtonNavigation::describe(TypeDescription<TavGeneralScrollButtonNavigation>& type) {
    type.name("TavGeneralScrollButtonNavigation")
        .base<Component>()
        .field("nextButton", &TavGeneralScrollButtonNavigation::nextButton)
        .field("prevButton", &TavGeneralScrollButtonNavigation::prevButton)
        .field("onNextOn", &TavGeneralScrollButtonNavigation::onNextOn)
        .field("onNextOff", &TavGeneralScrollButtonNavigation::onNextOff)
        .field("onPrevOn", &TavGeneralScrollButtonNavigation::onPrevOn)
        .field("onPrevOff", &TavGeneralScrollButtonNavigation::onPrevOff);
}

void TavGeneralScrollButtonNavigation::onFirstFrame() {
    auto* const snap = getComponent<TavGeneralScrollSnap>();
    if (!snap) return;
    snap->onSelectedIndexChangedEvent.add(*this, [this, snap](int) { update(*snap); });
    if (nextButton) nextButton->onClick.add(*snap, [snap] { snap->ScrollToNext(); });
    if (prevButton) prevButton->onClick.add(*snap, [snap] { snap->ScrollToPrevious(); });
    // Announces the starting state, as the selection event may not come until something moves.
    update(*snap);
}

// The optionals start empty and an empty one differs from both true and false, so the first call
// raises an event for each button that is set. Later calls raise on a change only. The events
// disable nothing themselves: a click at the end still wraps round.
void TavGeneralScrollButtonNavigation::update(const TavGeneralScrollSnap& snap) {
    const bool hasNext = !snap.DidReachExtremity(AutoScrollType::INCREMENT);
    const bool hasPrevious = !snap.DidReachExtremity(AutoScrollType::DECREMENT);
    if (nextButton && std::exchange(isNextOn, hasNext) != hasNext) (hasNext ? onNextOn : onNextOff).raise();
    if (prevButton && std::exchange(isPrevOn, hasPrevious) != hasPrevious) (hasPrevious ? onPrevOn : onPrevOff).raise();
}

void TavGeneralScrollTo::describe(TypeDescription<TavGeneralScrollTo>& type) {
    type.name("TavGeneralScrollTo")
        .base<Component>()
        .field("scrollToIndex", &TavGeneralScrollTo::scrollToIndex)
        .field("makeScrollToRequest", &TavGeneralScrollTo::makeScrollToRequest);
}

// The index is recorded only once the list is initialized, so an early change waits for it. A
// negative value is skipped without being recorded: 3, then -1, then 3 again scrolls once.
void TavGeneralScrollTo::onFrame() {
    if (scrollToIndex < 0 || scrollToIndex == lastScrollToIndex) return;
    auto* const list = getComponent<TavGeneralScrollAdapter>();
    if (list && list->IsInitialized()) list->ScrollTo(lastScrollToIndex = scrollToIndex, makeScrollToRequest).done();
}

// Both operations use horizontalScrollSnap without a null check and rely on it being marked
// required.
void ScrollSnapScrollToPage::describe(TypeDescription<ScrollSnapScrollToPage>& type) {
    type.name("ScrollSnapScrollToPage")
        .base<Component>()
        .field("horizontalScrollSnap", &ScrollSnapScrollToPage::horizontalScrollSnap, required)
        .field("scrollToPage", &ScrollSnapScrollToPage::scrollToPage)
        .operation("ScrollToPage", &ScrollSnapScrollToPage::ScrollToPage)
        .operation("Enable", &ScrollSnapScrollToPage::Enable);
}

// ---- followers of a scroll view ----

void ScrollPositionToRawImageUV::describe(TypeDescription<ScrollPositionToRawImageUV>& type) {
    type.name("ScrollPositionToRawImageUV")
        .base<BasePooledUIShaderAnimationController>()
        .field("scrollRect", &ScrollPositionToRawImageUV::scrollRect)
        .field("scrollDirection", &ScrollPositionToRawImageUV::scrollDirection)
        .field("rawImage", &ScrollPositionToRawImageUV::rawImage)
        .field("uvAxis", &ScrollPositionToRawImageUV::uvAxis)
        .field("multiplier", &ScrollPositionToRawImageUV::multiplier);
}

// Moves one coordinate and keeps the size and the other axis: position 0.25 with multiplier 2
// gives an offset of 0.5. Callers check both references first.
Rect ScrollPositionToRawImageUV::wantedPart() const {
    Rect part = rawImage->uvRect();
    (uvAxis == Axis::horizontal ? part.x : part.y) =
        along(scrollRect->normalizedPosition(), scrollDirection) * multiplier;
    return part;
}

Vec4 ScrollPositionToRawImageUV::getPoolValue(PooledShaderValueType) const {
    // Without both references the answer is the whole texture, unshifted.
    const Rect part = scrollRect && rawImage ? wantedPart() : Rect{0, 0, 1, 1};
    return {part.x, part.y, part.width, part.height};
}

// Writes to the image only under the old method; otherwise the shift is available through
// getPoolValue.
void ScrollPositionToRawImageUV::onFrame() {
    if (scrollRect && rawImage && useOldAnimationMethod()) rawImage->setUvRect(wantedPart());
}

void describe(EnumDescription<RotationAxes>& type) {
    type.value("x", RotationAxes::x).value("y", RotationAxes::y).value("z", RotationAxes::z);
}

void ScrollPositionToTransformRotation::describe(TypeDescription<ScrollPositionToTransformRotation>& type) {
    type.name("ScrollPositionToTransformRotation")
        .base<Component>()
        .field("scrollRect", &ScrollPositionToTransformRotation::scrollRect)
        .field("scrollDirection", &ScrollPositionToTransformRotation::scrollDirection)
        .field("rotateTransform", &ScrollPositionToTransformRotation::rotateTransform)
        .field("rotateAxis", &ScrollPositionToTransformRotation::rotateAxis)
        .field("maxRotation", &ScrollPositionToTransformRotation::maxRotation);
}

void ScrollPositionToTransformRotation::onFrame() {
    if (!scrollRect || !rotateTransform) return;
    // Must come before the exchange below fills lastRotation: the angles are read from the
    // transform once, and later turns build on the kept copy.
    if (!lastRotation) angles = rotateTransform->eulerAngles();
    const float rotation = along(scrollRect->normalizedPosition(), scrollDirection) * maxRotation;
    if (std::exchange(lastRotation, rotation) == rotation) return;
    // At position 0.25 with maxRotation 360 the rotation is 90, which gives 270 about x but 90
    // about y or z.
    if (rotateAxis == RotationAxes::x) angles.x = 360 - rotation;
    if (rotateAxis == RotationAxes::y) angles.y = rotation;
    if (rotateAxis == RotationAxes::z) angles.z = rotation;
    rotateTransform->setEulerAngles(angles);
}
