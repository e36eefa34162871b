/*
 * Plays a timed sequence once a list has its rows, scrolling it to the user's record. init waits
 * for the list's populated event, and that handler builds one Sequence and reads the row's size
 * and the scroll goals while doing so. With a copy and a previous rank, beginStory fills the first
 * 3.6 seconds at the old rank and endStory opens the new slot after the scroll. Otherwise the
 * scroll starts at once. The caller's promise is resolved on each of these paths, and onLate keeps
 * the list from taking input while the sequence runs.
 */
#include "game/ui/framework/lists/ScrollToUserInList.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/ScrollView.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"

// Records that don't implement IScrollToUserItem are left as they are, so their rows stay visible
// during the story.
static void allowDisplay(ListViewItemData& record, bool allow) {
    if (auto* const item = dynamic_cast<IScrollToUserItem*>(&record)) item->setAllowDisplay(allow);
}

void ScrollToUserInList::describe(TypeDescription<ScrollToUserInList>& type) {
    type.name("ScrollToUserInList")
        .base<Component>()
        .field("scrollToNewPosAnimTime", &ScrollToUserInList::scrollToNewPosAnimTime)
        .field("onScrollToUserInListStarted", &ScrollToUserInList::onScrollToUserInListStarted)
        .field("onStartPlacingUserInList", &ScrollToUserInList::onStartPlacingUserInList)
        .field("onPlaceUserInList", &ScrollToUserInList::onPlaceUserInList);
}

void ScrollToUserInList::setPreviousRankItem(Record previousRankRowItemData, Object* previousRankStandingsItem,
                                             Object* parentContainer) {
    previousRank = std::move(previousRankRowItemData);
    copy = previousRankStandingsItem;
    copyParent = parentContainer;
}

void ScrollToUserInList::init(ScrollView& scrollRect, Record userLeaderboardItemData, Promise<> listPositionedPromise) {
    // A second call drops the earlier subscription, so one populated event can't start two
    // sequences.
    if (list) list->onListViewPopulated.remove(populated);
    resolvePromise();  // that of an earlier call
    scrollView = &scrollRect;
    list = scrollRect.content->getComponent<ListViewController>();
    user = std::move(userLeaderboardItemData);
    positioned = std::move(listPositionedPromise);
    populated = list->onListViewPopulated.addOnce(*this, [this] { handleListViewPopulated(); });
}

void ScrollToUserInList::resolvePromise() {
    // The promise is taken out of the member before it is resolved, so a second call does nothing
    // and code that runs on the resolve may call init again.
    if (const auto promise = std::exchange(positioned, std::nullopt)) promise->resolve();
}

void ScrollToUserInList::handleListViewPopulated() {
    if (!user) return resolvePromise();
    const bool tellsStory = copy && previousRank;
    // The size has to be read here, because beginStory sets it to 0 and endStory needs the full
    // value to open the row again.
    const float fullSize = user->size(), start = tellsStory ? 3.6f : 0;
    scrollView->stopMovement();
    sequence.kill();
    sequence = Sequence(*this);
    if (tellsStory) beginStory();
    sequence.insertCallback(start, [this] { onScrollToUserInListStarted.raise(); });
    sequence.insert(start, scrollTo(*user, scrollToNewPosAnimTime));
    if (tellsStory)
        endStory(start + scrollToNewPosAnimTime, fullSize);
    else
        sequence.insertCallback(0, [this] { resolvePromise(); });
}

Tween ScrollToUserInList::scrollTo(const ListViewItemData& record, float seconds) const {
    // Puts the record's position at the middle of the view, within the scrollable range. With a
    // view 600 high and a range of 2000, position 1000 gives 700, while position 200 gives -100
    // and so 0.
    const float goal = std::clamp(record.position - scrollView->view().rect().height / 2, 0.f, scrollView->range().y);
    return tween(*scrollView, &ScrollView::scrolled, &ScrollView::setScrolled, {0, goal}, seconds,
                 {.ease = Ease::OutCubic});
}

Tween ScrollToUserInList::fadeCopy(float alpha) const {
    return tween(getOrAddComponent<CanvasGroup>(*copy), &CanvasGroup::alpha, alpha, 0.3f, {.ease = Ease::OutCubic});
}

void ScrollToUserInList::beginStory() {
    // The user's row is closed and the list updated before any scrollTo below or in the caller
    // reads a position.
    user->setSize(0);
    list->UpdateItems();
    allowDisplay(*previousRank, false);
    allowDisplay(*user, false);
    if (!copyParent) copyParent = &list->object();

    sequence.insert(0, scrollTo(*previousRank, 0.1f));
    // Waits for the short scroll to the old rank to end. Pivot and anchors are set before the
    // anchored position, which is measured from them.
    sequence.insertCallback(0.1f, [this] {
        if (!copy) return;
        copy->setParent(copyParent.get(), false);
        rectOf(*copy)->setPivot({rectOf(*copy)->pivot().x, previousRank->pivotVal});
        list->conditionItemAnchors(*rectOf(*copy), *previousRank);
        rectOf(*copy)->setAnchoredPosition(list->getPositionForItem(*previousRank));
        copy->setActive(true);
    });
    sequence.insert(2.1f, tweenScale(copy->transform(), 1.06f, 1, {.ease = Ease::OutCubic}));
    sequence.insert(3.3f, fadeCopy(0));
}

// With the default scroll time start is 4.1: the slot opens until 4.5, the copy flies until 4.8,
// fades in from 4.9, shrinks back from 5.3 and gives way to the real row at 5.7.
void ScrollToUserInList::endStory(float start, float fullSize) {
    const auto open = [record = user](float size) { record->setSize(size); };
    sequence.insert(start, tweenFrom(*this, 0.f, fullSize, 0.4f, open, {.ease = Ease::InCubic}));
    sequence.insertCallback(start + 0.4f, [this] { flyCopyToItsSlot(); });
    sequence.insertCallback(start + 0.8f, [this] { onStartPlacingUserInList.raise(); });
    sequence.insert(start + 0.8f, fadeCopy(1));
    sequence.insertCallback(start + 1.2f, [this] { onPlaceUserInList.raise(); });
    sequence.insert(start + 1.2f, tweenScale(copy->transform(), 1.f, 0.3f, {.ease = Ease::InCubic}));
    sequence.insertCallback(start + 1.6f, [this] {
        allowDisplay(*user, true);
        destroy(copy.get());
        resolvePromise();
    });
}

// Called from the sequence rather than built with it, so that it reads the slot's place after the
// row has opened. The slot is found in the content's space and taken through world space, since
// the copy may have a different parent. Only y changes. The tween runs outside the sequence and
// takes 0.3 of the 0.4 seconds before the copy fades in.
void ScrollToUserInList::flyCopyToItsSlot() const {
    if (!copy || !list) return;
    const RectTransform& content = rectOf(*list);
    const Vec3 slot = content.toWorldPoint({0, content.rect().max().y + list->getPositionForItem(*user).y, 0});
    const Vec3 from = copy->transform().localPosition();
    tweenLocalPosition(copy->transform(), {from.x, copyParent->transform().toLocalPoint(slot).y, from.z}, 0.3f,
                       {.ease = Ease::OutCubic});
}

void ScrollToUserInList::onLate() {
    // Raycasts come back in the first late update after the sequence ends. A scroll view without a
    // CanvasGroup stays open to input throughout.
    if (auto* const group = scrollView ? scrollView->getComponent<CanvasGroup>() : nullptr)
        group->blocksRaycasts = !sequence.isActive();
    if (!sequence.isActive() || !copy || !copy->parent()) return;
    const int last = copy->parent()->childCount() - 1;  // above the rows
    if (copy->siblingIndex() != last) copy->setSiblingIndex(last);
}
