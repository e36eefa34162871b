/*
 * Brings a scroll view to rest on one item, in two ways, and both wait in onLate while the view is
 * dragged or glides. One asks a recycling list for the item nearest to a pivot and scrolls there
 * once the list is slow. The other lays out the content's children as pages, remembers the current
 * one and glides to it after drags, clicks and calls. A count of running snaps tells the first
 * where further steps start from; a glide number lets just the latest glide of the second end a
 * change.
 */
#include "engine/canvas/Snappers.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/canvas/Rects.h"
#include "engine/canvas/RecyclingList.h"
#include "engine/canvas/Toggle.h"
#include "engine/types/TypeDescription.h"

void ListSnapper::describe(TypeDescription<ListSnapper>& type) {
    type.name("ListSnapper")
        .base<Component>()
        .field("viewportSnapPivot", &ListSnapper::viewportSnapPivot)
        .field("itemSnapPivot", &ListSnapper::itemSnapPivot)
        .field("snapWhenSpeedFallsBelow", &ListSnapper::snapWhenSpeedFallsBelow)
        .field("snapDuration", &ListSnapper::snapDuration)
        .field("snapAllowedError", &ListSnapper::snapAllowedError)
        .field("scrollbar", &ListSnapper::scrollbar)
        .field("SnappingEndedOrCancelled", &ListSnapper::SnappingEndedOrCancelled);
}

int ListSnapper::middleItem() const {
    const auto* const list = getComponent<RecyclingList>();
    return list ? list->nearestItem(viewportSnapPivot, itemSnapPivot) : -1;
}

bool ListSnapper::isHeld() const {
    const auto* const list = getComponent<RecyclingList>();
    return (list && list->isDragged()) || (scrollbar && scrollbar->isDragged());
}

void ListSnapper::announceRest() {
    // Remembered so that onLate doesn't announce the same rest again in the next frame.
    announcedItem = middleItem();
    SnappingEndedOrCancelled.raise();
}

void ListSnapper::snapTo(RecyclingList& list, int index) {
    goal = index;
    ++snapsRunning;
    // The scroll may outlast this component, so its end holds a Ref and checks it.
    const auto ended = [self = Ref(this)] {
        if (!self) return;
        --self->snapsRunning;
        self->announceRest();
    };
    list.smoothScrollTo(index, snapDuration, viewportSnapPivot, itemSnapPivot, ended, true);
}

void ListSnapper::step(int by) {
    auto* const list = getComponent<RecyclingList>();
    if (!list || list->itemCount() == 0) return;
    // During a snap, steps count from its goal and not from the item that happens to pass: two
    // quick steps from 3 lead to 5. With no item in view, middleItem gives -1, and a step of 1
    // leads to item 0.
    snapTo(*list, std::clamp((snapsRunning > 0 ? goal : middleItem()) + by, 0, list->itemCount() - 1));
}

void ListSnapper::onLate() {
    auto* const list = getComponent<RecyclingList>();
    if (!list || !list->enabled() || list->isGliding() || isHeld()) return;
    const float speed = along(list->velocity(), list->axis());
    int index = middleItem();
    if (index < 0 || std::abs(speed) >= snapWhenSpeedFallsBelow) return;
    // What the list still has to scroll, with a sign: below zero, the item lies behind.
    const float way = list->distanceOf(index, viewportSnapPivot, itemSnapPivot) - along(list->scrolled(), list->axis());
    // At rest and close enough, nothing needs to move. The announced item starts as 0, so a list
    // that first rests on item 0 raises nothing.
    if (std::abs(way) <= snapAllowedError && speed == 0) {
        if (index != announcedItem) announceRest();
        return;
    }
    // A list that still runs doesn't turn back.
    if (std::abs(speed) > snapWhenSpeedFallsBelow / 3 && way * speed < 0) index += speed > 0 ? 1 : -1;
    // With the usual limit of 900, a list at speed 500 whose nearest item lies 40 behind goes on
    // to the next one; at 200 it goes back. The clamp keeps it from going past the last item.
    snapTo(*list, std::clamp(index, 0, list->itemCount() - 1));
}

// ---- pages ----

void PageSnapper::describe(TypeDescription<PageSnapper>& type) {
    type.name("PageSnapper")
        .base<Component>()
        .field("pageSize", &PageSnapper::pageSize)
        .field("spacing", &PageSnapper::spacing)
        .field("transitionSpeed", &PageSnapper::transitionSpeed)
        .field("pagination", &PageSnapper::pagination)
        .field("onChangeStart", &PageSnapper::onChangeStart)
        .field("onPageChanged", &PageSnapper::onPageChanged)
        .field("onChangeEnd", &PageSnapper::onChangeEnd)
        .operation("goToPage", &PageSnapper::goToPage)
        .operation("nextPage", &PageSnapper::nextPage)
        .operation("previousPage", &PageSnapper::previousPage);
}

ScrollView& PageSnapper::scrollView() const {
    if (auto* const view = getComponent<ScrollView>()) return *view;
    throw Exception(object().name + " has a PageSnapper and no ScrollView");
}

// Hidden children, those being destroyed and those without a rectangle are left out, so a page's
// index can differ from its child index: behind one hidden child, child 1 is page 0.
std::vector<RectTransform*> PageSnapper::pages() const {
    std::vector<RectTransform*> found;
    const Object& content = scrollView().content->object();
    for (int i = 0; i < content.childCount(); ++i)
        if (const Object& child = *content.child(i); child.isAlive() && child.isActiveSelf() && rectOf(child))
            found.push_back(rectOf(child));
    return found;
}

void PageSnapper::addPage(Object& page) {
    page.setParent(&scrollView().content->object(), false);
    page.setActive(true);
    arrange();
}

Object* PageSnapper::removePage(int index) {
    if (index < 0 || index >= pageCount()) return nullptr;
    Object& page = pages()[index]->object();
    page.setParent(nullptr, false);
    // Keeps the same page current without an event: with page 2 current, removing page 0 makes it
    // page 1. When the current page itself goes, the next one takes its index, and arrange limits
    // that at the end.
    if (index < current) --current;
    arrange();
    return &page;
}

std::vector<Object*> PageSnapper::removeAllPages() {
    std::vector<Object*> removed;
    while (Object* const page = removePage(0)) removed.push_back(page);
    return removed;
}

void PageSnapper::arrange() {
    ScrollView& view = scrollView();
    const Axis axis = view.axis();
    const std::vector<RectTransform*> all = pages();
    const float room = lengthOf(view.view(), axis);
    // Made from the length of the view and the ids of the pages. Multiplying by 31 makes their
    // order count, so a swap of two pages is noticed too.
    std::size_t signature = std::bit_cast<std::uint32_t>(room);
    for (const RectTransform* const page : all) signature = signature * 31 + page->id();
    // The new signature is stored before the work, so a listener of setCurrent that calls goToPage
    // doesn't lay the pages out a second time.
    if (std::exchange(arrangedFor, signature) == signature) return;

    RectTransform& content = *view.content;
    if (content.getComponent<LayoutGroup>()) {
        rebuildLayout(content);
    } else {
        const float size = pageSize > 0 ? pageSize : room, count = static_cast<float>(all.size());
        // Read before the anchors and the size change, as these can shift the content; it is put
        // back afterwards.
        const float before = along(view.scrolled(), axis);
        content.setAnchor(axis == Axis::vertical ? Anchor::topStrip : Anchor::leftStrip);
        stretch(content, across(axis));
        // A view of 400 with three pages of 300 and a spacing of 20 gives 400 + 2 * 320 = 1040.
        // The 640 beyond the view are two steps of one page each.
        content.setSize(axis, room + std::max(count - 1, 0.f) * (size + spacing));
        view.setScrolled(withAlong(view.scrolled(), axis, before));
        // The first page starts at (400 - 300) / 2 = 50 in that example, which centres it in the
        // view; the next ones start at 370 and 690.
        float start = (room - size) / 2;
        for (RectTransform* const page : all) {
            stretch(*page, across(axis));
            page->setInsetAndSize(startEdge(axis), std::exchange(start, start + size + spacing), size);
        }
    }
    setCurrent(std::clamp(current, 0, std::max(static_cast<int>(all.size()) - 1, 0)));
}

// The scroll position at which a page stands in the middle of the view. In the example above, page
// 1 has its middle at 520, less half the view of 400, which makes 320. Vertical distances are
// taken from the top, since y grows upwards.
float PageSnapper::distanceOf(int index) const {
    const ScrollView& view = scrollView();
    const std::vector<RectTransform*> all = pages();
    if (index >= std::ssize(all)) return 0;
    const Vec2 middle = rectIn(*all[index], *view.content).center();
    const Rect content = view.content->rect();
    const float fromStart = along({middle.x - content.x, content.max().y - middle.y}, view.axis());
    return std::clamp(fromStart - lengthOf(view.view(), view.axis()) / 2, 0.f, along(view.range(), view.axis()));
}

int PageSnapper::closestPage() const {
    const float at = along(scrollView().scrolled(), scrollView().axis());
    // Starting from the current page lets it win a tie.
    int closest = current;
    for (int i = 0, count = pageCount(); i < count; ++i)
        if (std::abs(distanceOf(i) - at) < std::abs(distanceOf(closest) - at)) closest = i;
    return closest;
}

void PageSnapper::setCurrent(int index) {
    const bool changed = std::exchange(current, index) != index;
    if (pagination && index < pagination->object().childCount()) {
        const Object& dots = pagination->object();
        if (auto* const dot = dots.child(index)->getComponent<Toggle>()) dot->setIsOn(true);
        for (int i = 0; i < dots.childCount(); ++i)
            if (auto* const dot = dots.child(i)->getComponent<Toggle>(); dot && i != index) dot->setIsOn(false);
    }
    if (changed) onPageChanged.raise(index);
}

void PageSnapper::beginChange() {
    if (!std::exchange(isChanging, true)) onChangeStart.raise();
}

void PageSnapper::endChange() {
    if (std::exchange(isChanging, false)) onChangeEnd.raise(current);
}

void PageSnapper::settleOn(int index) {
    // A new number makes the end of an earlier glide count for nothing.
    const unsigned own = ++glides;
    beginChange();
    setCurrent(index);
    if (own != glides) return;  // a listener has gone elsewhere
    const Ref<PageSnapper> self(this);
    const auto ended = [self, own] {
        if (self && self->glides == own && !self->scrollView().isDragged()) self->endChange();
    };
    // The target is asked for as a function, so the glide still finds its page when the layout
    // changes on the way. The usual speed of 7.5 takes 0.32 seconds, and the lower limit of 0.1
    // keeps the division from zero.
    scrollView().glideTo([self] { return self ? self->distanceOf(self->current) : 0; },
                         2.4f / std::max(transitionSpeed, 0.1f), ended);
}

void PageSnapper::goToPage(int index) {
    arrange();
    if (index >= 0 && index < pageCount() && index != current) settleOn(index);
}

void PageSnapper::jumpToPage(int index) {
    goToPage(index);
    ScrollView& view = scrollView();
    // Measured for current and not for index, so an ignored index leads to the page that is
    // already current.
    view.setScrolled(withAlong(view.scrolled(), view.axis(), distanceOf(current)));
    view.stopMovement();
}

void PageSnapper::step(int by) { goToPage(std::clamp(current + by, 0, std::max(pageCount() - 1, 0))); }

void PageSnapper::onBeginDrag(PointerEvent& event) {
    if (event.button != PointerButton::Left || !scrollView().enabled()) return;
    // The end of a glide that the finger has caught must not close the change while the drag goes
    // on.
    ++glides;
    pageAtDrag = current;
    beginChange();
}

// A flick turns the page, however short it was.
int PageSnapper::pageAfterDrag() const {
    constexpr float flickSpeed = 300;
    const ScrollView& view = scrollView();
    const float speed = along(view.velocity(), view.axis());
    const float way = along(view.scrolled(), view.axis()) - distanceOf(pageAtDrag);
    const int closest = closestPage();
    // A flick counts if it leads further away from the page where the drag began. Past the halfway
    // point the closest page is already another one, so a flick there doesn't skip a page. From
    // page 2, 30 forward at speed 500 leads to page 3.
    if (closest != pageAtDrag || std::abs(speed) < flickSpeed || speed * way <= 0) return closest;
    return std::clamp(closest + (speed > 0 ? 1 : -1), 0, std::max(pageCount() - 1, 0));
}

void PageSnapper::onEndDrag(PointerEvent& event) {
    if (event.button == PointerButton::Left && isChanging) settleOn(pageAfterDrag());
}

void PageSnapper::onPointerClick(PointerEvent& event) {
    const ScrollView& view = scrollView();
    if (event.button != PointerButton::Left || event.dragging || !view.enabled()) return;
    const Vec3 place = view.content->toLocalPoint(event.worldPosition);
    const std::vector<RectTransform*> all = pages();
    for (int i = 0; i < std::ssize(all); ++i)
        if (rectIn(*all[i], *view.content).contains({place.x, place.y})) return goToPage(i);
}

void PageSnapper::onLate() {
    arrange();
    ScrollView& view = scrollView();
    if (view.isDragged() || view.isGliding()) return;
    if (isChanging) return settleOn(closestPage());  // a drag that only the view was told of has ended
    const float rest = distanceOf(current);
    // Brings the view back to its page after a new layout or another size. Differences up to a
    // quarter of a unit are left, which spares a correction in each frame.
    if (std::abs(rest - along(view.scrolled(), view.axis())) > 0.25f)
        view.setScrolled(withAlong(view.scrolled(), view.axis(), rest));
}

void PageSnapper::onDisabled() {
    // Closes an open change, since no glide would do so while this is disabled.
    if (isAlive()) endChange();
}
