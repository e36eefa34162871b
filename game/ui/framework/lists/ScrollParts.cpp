/*
 * Holds the parts around scroll views: a view that knows whether a drag has moved it, three ways
 * to scroll to an item, and components that size, shade, scale or stripe what is scrolled. The
 * scrolling parts first bring the layout up to date or take sizes from the caller, then work out a
 * goal, keep it within the range of the view and approach it by a tween or frame by frame. The
 * looks are derived again from the current scroll position as frames pass, so they need no notice
 * of a change.
 */
#include "game/ui/framework/lists/ScrollParts.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Rects.h"
#include "engine/math/Numbers.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/views/UILayer.h"

// From the content's left or top edge to that of the item.
static float distanceTo(const RectTransform& item, const ScrollView& view, Axis axis) {
    // Both places are in the content's own space, where y grows upwards. So the vertical distance
    // runs down from the top: with the content's top at 0 and the item's at -250 it is 250.
    const Rect place = rectIn(item, *view.content), content = view.content->rect();
    return axis == Axis::horizontal ? place.x - content.x : content.max().y - place.max().y;
}

void UIScrollRect::describe(TypeDescription<UIScrollRect>& type) {
    type.name("UIScrollRect").base<ScrollView>().field("isDragHandledExternal", &UIScrollRect::isDragHandledExternal);
}

void UIScrollRect::onBeginDrag(PointerEvent& event) {
    hasMoved = false;
    // Noted before the base begins its drag, as `setContentPosition` measures from this point.
    if (content) dragStart = content->anchoredPosition();
    onDragStart.raise(event);
    ScrollView::onBeginDrag(event);
}

void UIScrollRect::onEndDrag(PointerEvent& event) {
    ScrollView::onEndDrag(event);
    onDragEnd.raise(event);
    // Cleared last, so that listeners of `onDragEnd` run while the flag still tells of this drag.
    hasMoved = false;
}

void UIScrollRect::setContentPosition(Vec2 anchoredPosition) {
    // Once set it stays for the rest of the drag: with a threshold of 10, a move to 12 and back to
    // 3 still counts. Moves without a finger on the view don't.
    hasMoved |= isDragged() && distance(anchoredPosition, dragStart) > eventSystem().dragThreshold;
    ScrollView::setContentPosition(anchoredPosition);
}

void UIScrollRect::onLate() {
    // With the flag set, the view's own late step is left out and whoever set it has to do that
    // work.
    if (!isDragHandledExternal) ScrollView::onLate();
}

// ---- scrolling to an item ----

void ScrollToTransformInList::describe(TypeDescription<ScrollToTransformInList>& type) {
    type.name("ScrollToTransformInList")
        .base<Component>()
        .field("scrollSpeed", &ScrollToTransformInList::scrollSpeed)
        .field("defaultTransform", &ScrollToTransformInList::defaultTransform)
        .field("defaultSpeedInstant", &ScrollToTransformInList::defaultSpeedInstant);
}

void ScrollToTransformInList::onFirstFrame() {
    if (defaultTransform) scrollToItem(*defaultTransform, defaultSpeedInstant);
}

void ScrollToTransformInList::scrollToItem(const RectTransform& targetTransform, bool instant) {
    auto* const view = getComponent<ScrollView>();
    if (!view || !view->vertical) return;
    scrolling.kill();
    // Off while the tween runs, so the view's own movement doesn't work against it. The tween's
    // end switches it on again; a tween killed by a newer call leaves that to the newer one.
    view->setEnabled(false);
    forceLayout();
    // Aims the item's top at the middle of the window: 900 down in a window 400 high gives 700. An
    // item 150 down gives -50, which the clamp below turns into 0.
    const float goal = distanceTo(targetTransform, *view, Axis::vertical) - view->view().rect().height / 2;
    // `scrollSpeed` is used as the length of the tween, so a larger value scrolls more slowly.
    scrolling = tween(*view, &ScrollView::scrolled, &ScrollView::setScrolled,
                      {view->scrolled().x, std::clamp(goal, 0.f, view->range().y)}, instant ? 0 : scrollSpeed,
                      {.onComplete = [view] { view->setEnabled(true); }, .alsoOwnedBy = this});
}

void PooledScrollListScrollToItem::describe(TypeDescription<PooledScrollListScrollToItem>& type) {
    type.name("PooledScrollListScrollToItem")
        .base<Component>()
        .field("content", &PooledScrollListScrollToItem::content)
        .field("positionCurve", &PooledScrollListScrollToItem::positionCurve)
        .field("positionDuration", &PooledScrollListScrollToItem::positionDuration)
        .field("allowScrollDown", &PooledScrollListScrollToItem::allowScrollDown)
        .field("targetPosition", &PooledScrollListScrollToItem::targetPosition)
        .field("canScroll", &PooledScrollListScrollToItem::canScroll)
        .operation("setScrollToPosition", taking<float>(&PooledScrollListScrollToItem::setScrollToPosition))
        .operation("allowScrolling", &PooledScrollListScrollToItem::allowScrolling)
        .operation("doScrollTo", &PooledScrollListScrollToItem::doScrollTo);
}

// Only stores the goal; `doScrollTo` moves the content. The sizes come from the caller, so rows
// that have no object at the moment can be reached too.
void PooledScrollListScrollToItem::setScrollToPosition(int index, int countOfItems, int numberOfRowsToCenter,
                                                       float contentHeight, float scrollRectHeight, float size) {
    // False for the last item: of 10 items, index 8 can be scrolled to and index 9 can't.
    canScroll = index < countOfItems - 1;
    // With rows of 100, 2 rows to center, content of 1500 and a window of 600, index 10 gives 800,
    // index 12 gives 900 instead of 1000, and index 1 gives 0. The outer `max` also gives 0 when
    // the content is shorter than the window.
    targetPosition = std::max(
        std::min(static_cast<float>(index - numberOfRowsToCenter) * size, contentHeight - scrollRectHeight), 0.f);
}

void PooledScrollListScrollToItem::doScrollTo() {
    const Vec2 position = content->anchoredPosition();
    // Unless `allowScrollDown` is set, content that is already past the goal stays where it is.
    if (!canScroll || (!allowScrollDown && position.y > targetPosition)) return;
    // Ends the earlier scroll, which is owned by this component too, so that two tweens don't pull
    // at the content.
    killTweensOf(*this);
    tweenAnchoredPosition(*content, {position.x, targetPosition}, positionDuration,
                          {.ease = positionCurve, .alsoOwnedBy = this});
}

void KeepInView::describe(TypeDescription<KeepInView>& type) {
    type.name("KeepInView")
        .base<Component>()
        .field("scrollRect", &KeepInView::scrollRect)
        .field("alignToEnd", &KeepInView::alignToEnd)
        .operation("cancel", &KeepInView::cancel);
}

ScrollView& KeepInView::view() const { return scrollRect ? *scrollRect : *Ref(getComponent<ScrollView>()); }

void KeepInView::goToItem(const RectTransform& target, bool instant) {
    // Needed before the item's length is read for the other overload.
    forceLayout();
    goToItem(target, lengthOf(target, view().axis()), instant);
}

void KeepInView::goToItem(const RectTransform& target, float size, bool instant) {
    forceLayout();
    const Axis axis = view().axis();
    const float room = lengthOf(view().view(), axis);
    // Aligned to the end, an item 900 along, 100 long, in a window of 400 gives 600, which puts
    // its far edge at the window's. One longer than the window is aligned by its start. The upper
    // limit isn't applied yet, because the content may still grow.
    lerpTarget = std::max(distanceTo(target, view(), axis) + (alignToEnd && size <= room ? size - room : 0), 0.f);
    elapsed = 0;
    if (!instant) return;
    view().setScrolled(withAlong(view().scrolled(), axis, std::min(*lerpTarget, along(view().range(), axis))));
    cancel();
}

void KeepInView::onFrame() {
    constexpr float growingSeconds = 0.5f;  // for so long the content may still get longer
    if (!lerpTarget) return;
    ScrollView& scroll = view();
    const Axis axis = scroll.axis();
    // Worked out again each frame, so the goal moves on as the range grows.
    const float goal = std::min(*lerpTarget, along(scroll.range(), axis));
    // Covers a share of the remaining way, so it slows down as it comes near: at 60 frames a
    // second the share is an eighth, and a gap of 80 shrinks by 10.
    const float place = lerp(along(scroll.scrolled(), axis), goal, gameClock().deltaTime() * 7.5f);
    const bool isThere = std::abs(place - goal) < 0.5f;
    // Stops the view's own glide, which would otherwise add to this movement.
    scroll.stopMovement();
    scroll.setScrolled(withAlong(scroll.scrolled(), axis, isThere ? goal : place));
    // Being there isn't enough in the first half second, as a growing range may yet move the goal.
    if ((elapsed += gameClock().deltaTime()) > growingSeconds && isThere) cancel();
}

// ---- sizes and looks ----

void SizeScrollFromContent::describe(TypeDescription<SizeScrollFromContent>& type) {
    type.name("SizeScrollFromContent")
        .base<Component>()
        .field("maxHeight", &SizeScrollFromContent::maxHeight)
        .operation("setDirty", &SizeScrollFromContent::setDirty);
}

void SizeScrollFromContent::onFirstFrame() {
    if (const auto* const screen = getComponentInParent<UIView>(); screen && screen->layer)
        screen->layer->onViewDidShow.addOnce(*this, [this](UIView&) { showComplete = true; });
}

void SizeScrollFromContent::onLate() {
    // Until the layer has shown a view, the size is taken each frame; after that, only when
    // `isDirty` was set. The exchange clears the flag in either case.
    if (!std::exchange(isDirty, false) && showComplete) return;
    auto* const view = getComponent<ScrollView>();
    auto* const element = getComponent<LayoutElement>();
    const RectTransform* const parent = parentRectOf(object());
    if (!view || !view->content || !element || !parent) return;
    const float height = view->content->rect().height;
    element->setPreferredWidth(parent->rect().width);
    // With a maximum of 400, content of 250 gets 250 and the view is switched off, since nothing
    // needs scrolling; content of 600 gets 400 and the view stays on.
    element->setPreferredHeight(std::max(std::min(height, maxHeight), 0.f));
    view->setEnabled(height > maxHeight);
}

void ScrollShadows::describe(TypeDescription<ScrollShadows>& type) {
    type.name("ScrollShadows")
        .base<Component>()
        .field("topShadow", &ScrollShadows::topShadow)
        .field("bottomShadow", &ScrollShadows::bottomShadow)
        .field("multiplier", &ScrollShadows::multiplier);
}

void ScrollShadows::onFrame() {
    constexpr float fadeSeconds = 0.1f;
    const auto* const view = getComponent<ScrollView>();
    if (!view) return;
    const auto fade = [&](const Ref<Graphic>& shadow, float hidden) {
        // `hidden` is the share of the way scrolled from that edge. With a multiplier of 10, a
        // position of 0.95 gives the top shadow 0.5 and the bottom one 1. Content that fits shows
        // neither.
        const float alpha = view->range().y > 0 ? clamp01(hidden * multiplier) : 0;
        if (shadow)
            shadow->setAlpha(moveTowards(shadow->alpha(), alpha, gameClock().unscaledDeltaTime() / fadeSeconds));
    };
    fade(topShadow, 1 - view->verticalNormalizedPosition());
    fade(bottomShadow, view->verticalNormalizedPosition());
}

void GrowFromCenterScroll::describe(TypeDescription<GrowFromCenterScroll>& type) {
    type.name("GrowFromCenterScroll")
        .base<Component>()
        .field("scrollRect", &GrowFromCenterScroll::scrollRect)
        .field("scaleFactor", &GrowFromCenterScroll::scaleFactor)
        .field("maxDistance", &GrowFromCenterScroll::maxDistance);
}

void GrowFromCenterScroll::onLate() {
    if (!scrollRect) scrollRect = getComponent<ScrollView>();
    if (!scrollRect || !scrollRect->content) return;
    const RectTransform& window = scrollRect->view();
    const Object& content = scrollRect->content->object();
    for (int i = 0; i < content.childCount(); ++i) {
        RectTransform* const child = rectOf(*content.child(i));
        if (!child) continue;
        // Measured at the pivot, which stays in place when the child is scaled, so the new size
        // doesn't change the next gap.
        const float gap = std::abs(rectIn(*child, window).pointAt(child->pivot()).x - window.rect().center().x);
        // With a factor of 0.5 and a distance of 200, a gap of 0 gives 1, 100 gives 0.75, and 200
        // or more gives 0.5. The factor is both the slope and the smallest size; `maxDistance`
        // mustn't be 0.
        const Vec3 size = Vec3::one() * std::max(1 - gap / maxDistance * scaleFactor, scaleFactor);
        if (!equal(child->localScale(), size)) child->setLocalScale(size);
    }
}

void ZebraStripe::describe(TypeDescription<ZebraStripe>& type) {
    type.name("ZebraStripe")
        .base<Component>()
        .field("bgAlternating", &ZebraStripe::bgAlternating)
        .operation("setIndex", &ZebraStripe::setIndex);
}

void ZebraStripe::onFirstFrame() {
    // An index set from outside before the first frame wins over the place among the siblings.
    if (indexSet || !object().parent()) return;
    const std::vector<ZebraStripe*> stripes = object().parent()->getComponentsInChildren<ZebraStripe>();
    setIndex(static_cast<int>(std::ranges::find(stripes, this) - stripes.begin()));
}

void ZebraStripe::setIndex(int index) {
    indexSet = true;
    // Odd rows show the background: 0 hides it, 1 shows it.
    if (bgAlternating) bgAlternating->setActive(index % 2 != 0);
}
