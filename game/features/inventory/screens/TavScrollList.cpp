/*
 * Spreads a long grid over pages and fills only those from `currentPage` on,
 * `DisplayablePageCount` of them. `initialize` sizes the content for the whole count and must come
 * before the pages are added, because it empties the list first; `refresh` then has the pages in
 * the window lay out their cards. Dragging and the wheel both end in `glideToPage`, while
 * `onSettled` works out the first page from the scroll position and refreshes if it has changed.
 */
#include "game/features/inventory/screens/TavScrollList.h"

#include <cmath>

#include "engine/canvas/Rects.h"
#include "engine/canvas/Toggle.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/features/inventory/widgets/CueItemController.h"

static constexpr float snapSeconds = 0.35f;
static constexpr float coastingSeconds = 0.25f;  // a flick goes as far as it would in this time

void TavScrollList::describe(TypeDescription<TavScrollList>& type) {
    type.name("TavScrollList")
        .base<ScrollView>()
        .field("itemsPerPage", &TavScrollList::ItemsPerPage)
        .field("cellLength", &TavScrollList::cellLength)
        .field("spacing", &TavScrollList::spacing)
        .field("positionDuration", &TavScrollList::positionDuration)
        .field("dotTemplate", &TavScrollList::dotTemplate)
        .operation("scrollToPage", &TavScrollList::scrollToPage);
}

// Rounds up, so a page that shows only in part counts: a view of 1000 with pages of 317 + 24 = 341
// gives 3.
int TavScrollList::pagesInView() const { return static_cast<int>(std::ceil(lengthOf(view(), axis()) / PageSize())); }

// `DisplayablePageCount` dates from `initialize`, whereas the view is measured now. With 10 pages
// and 3 in view it was set to 4; once 4 are in view, 5 are needed and this turns true.
bool TavScrollList::isOutgrown() const { return DisplayablePageCount < std::min(TotalPageCount, pagesInView() + 1); }

void TavScrollList::initialize(int totalDataCount) {
    deleteAllListContent();
    // Rounds up so that a part-filled last page counts: 7 items at 3 a page make 3 pages.
    TotalPageCount = (totalDataCount + ItemsPerPage - 1) / ItemsPerPage;
    DisplayablePageCount = std::min(TotalPageCount, pagesInView() + 1);
    // No gap follows the last page, hence the one spacing less; an empty list would come out
    // negative without the `max`.
    content->setSize(axis(), std::max(0.f, PageSize() * static_cast<float>(TotalPageCount) - spacing));
    setScrolled({});
    currentPage = 0;
    const int screenfuls = dotTemplate ? (TotalPageCount + pagesInView() - 1) / std::max(1, pagesInView()) : 0;
    while (std::ssize(dots) < screenfuls) {
        dots.emplace_back(instantiate(*dotTemplate, dotTemplate->object().parent()));
        dots.back()->object().setActive(screenfuls > 1);
    }
}

void TavScrollList::deleteAllListContent() {
    pages.clear();
    TotalPageCount = DisplayablePageCount = 0;
    // The loop ends only because `destroyNow` lowers the child count at once.
    for (Object& cards = content->object(); cards.childCount() > 0;) destroyNow(cards.child(cards.childCount() - 1));
    for (const Ref<Toggle>& dot : std::exchange(dots, {})) destroy(&dot->object());
}

// The cards of a page share the breadth of the list, whatever that is.
void TavScrollList::place(RectTransform& card, int page, int indexInPage) const {
    const Axis breadth = across(axis());
    const float count = static_cast<float>(ItemsPerPage);
    // Anchors grow upwards, so a vertical breadth is counted from the far end: of 3 cards, index 0
    // takes the anchors from 2/3 to 1, at the top.
    const float index = static_cast<float>(breadth == Axis::vertical ? ItemsPerPage - 1 - indexInPage : indexInPage);
    card.setPivot({0.5f, 0.5f});
    card.setInsetAndSize(startEdge(axis()), PageSize() * static_cast<float>(page), cellLength);
    card.setAnchorMin(withAlong(card.anchorMin(), breadth, index / count));
    card.setAnchorMax(withAlong(card.anchorMax(), breadth, (index + 1) / count));
    card.setSizeDelta(withAlong(card.sizeDelta(), breadth, -spacing));
    card.setAnchoredPosition(withAlong(card.anchoredPosition(), breadth, 0));
}

void TavScrollList::refresh() {
    for (int page = currentPage; page < currentPage + DisplayablePageCount && page < std::ssize(pages); ++page)
        pages[page]->displayPage(*this);
}

void TavScrollList::updateDisplayablePageItems() {
    for (int page = currentPage; page < currentPage + DisplayablePageCount && page < std::ssize(pages); ++page)
        pages[page]->forceItemUpdate();
}

void TavScrollList::onSettled() {
    const int first = static_cast<int>(std::floor(along(scrolled(), axis()) / PageSize()));
    // The upper bound keeps a full window of pages after the first: with 10 pages and 4
    // displayable, it is at most 6.
    const int page = std::clamp(first, 0, std::max(0, TotalPageCount - DisplayablePageCount));
    if (std::exchange(currentPage, page) != page) refresh();
    showDots();
}

void TavScrollList::showDots() {
    const float way = along(range(), axis());
    const float share = way > 0 ? clamp01(along(scrolled(), axis()) / way) : 0;
    const auto lit = std::lround(share * static_cast<float>(std::ssize(dots) - 1));
    if (!dots.empty() && !dots[lit]->isOn()) dots[lit]->setIsOn(true);
}

void TavScrollList::glideToPage(int firstPage, float seconds) {
    // The 0.01 absorbs rounding, since a range of 7.001 pages would otherwise allow an eighth
    // step.
    const int lastPage = static_cast<int>(std::ceil(along(range(), axis()) / PageSize() - 0.01f));
    goalPage = std::clamp(firstPage, 0, std::max(0, lastPage));
    glideTo([this] { return std::min(PageSize() * static_cast<float>(goalPage), along(range(), axis())); }, seconds);
}

void TavScrollList::scrollToPage() {
    // Pages below `pagesInView` are in view from the start and need no glide. Page 5 is reached by
    // gliding to 4.
    if (!pages.empty() && scrollToPageIndex >= pagesInView()) glideToPage(scrollToPageIndex - 1, positionDuration);
}

void TavScrollList::onEndDrag(PointerEvent& event) {
    ScrollView::onEndDrag(event);
    glideToPage(roundToInt(along(scrolled() + velocity() * coastingSeconds, axis()) / PageSize()), snapSeconds);
}

bool TavScrollList::onWheel(float notches) {
    // During a glide the count goes on from its goal, so quick notches add up: three forward from
    // page 2 aim at 5.
    const int from = isGliding() ? goalPage : roundToInt(along(scrolled(), axis()) / PageSize());
    glideToPage(from + (notches > 0 ? -1 : 1), snapSeconds);
    return true;
}

void InventoryCueScrollPage::displayPage(const TavScrollList& list) {
    for (int i = 0; i < std::ssize(itemControllers); ++i) {
        CueItemController& card = *itemControllers[i];
        // The last page may have fewer rows than cards, and the cards left over are hidden.
        card.object().setActive(i < std::ssize(data));
        if (i >= std::ssize(data)) continue;
        card.setProgressionItem(data[i], false);
        card.refreshUI(true);
        list.place(rectOf(card), PageIndex, i);
    }
}

void InventoryCueScrollPage::forceItemUpdate() {
    for (const Ref<CueItemController>& card : itemControllers) card->updateCue();
}
