/*
 * Moves rows of items and messages sideways. The endless strip shifts its own transform and jumps
 * by one item period, while the runs move the content of a scroll view until it has left on the
 * left side. A run is a cycle: `startOnce` waits, `reset` places the content and sets `moving`,
 * `onFrame` slides it, and at the end `onRunEnded` and a new wait lead back to `reset`. The flag
 * `hasStarted` keeps the first wait from being queued twice, and `currentTween` holds the one wait
 * that is pending.
 */
#include "game/ui/framework/lists/Marquee.h"

#include "engine/canvas/Rects.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

// The copy is switched on here, so the template itself can stay inactive in the scene. The new
// item is added to the caller's list, which `onFrame` and `reset` consult.
static MarqueeItem& addCopy(const MarqueeItem& source, Object& parent, std::vector<Ref<MarqueeItem>>& items) {
    MarqueeItem& item = *instantiate(source, &parent);
    item.transform().reset();
    item.object().setActive(true);
    items.emplace_back(&item);
    return item;
}

void MarqueeItem::describe(TypeDescription<MarqueeItem>& type) {
    type.name("MarqueeItem").base<Component>().field("textField", &MarqueeItem::textField);
}

void MarqueeItem::setData(std::string fieldString) { textField->setText(std::move(fieldString)); }

// ---- the endless strip ----

void describe(EnumDescription<MarqueeDirection>& type) {
    type.value("LEFT", MarqueeDirection::LEFT).value("RIGHT", MarqueeDirection::RIGHT);
}

void MarqueeScroll::describe(TypeDescription<MarqueeScroll>& type) {
    type.name("MarqueeScroll")
        .base<Component>()
        .field("direction", &MarqueeScroll::direction)
        .field("marqueeItemTemplate", &MarqueeScroll::marqueeItemTemplate)
        .field("scrollSpeed", &MarqueeScroll::scrollSpeed);
}

// Copies land under the strip's own object, where the template may sit too. That is why
// `clearItems` has to spare it.
MarqueeItem& MarqueeScroll::addItem() { return addCopy(*marqueeItemTemplate, object(), items); }

MarqueeItem& MarqueeScroll::addItem(std::string itemString) {
    MarqueeItem& item = addItem();
    item.setData(std::move(itemString));
    return item;
}

// Removes all children but the template, also those that `addItem` didn't make. A size of 0 makes
// `onFrame` measure the next first item anew.
void MarqueeScroll::clearItems() {
    itemSize = 0;
    items.clear();
    // Backwards, so that the indexes still to come stay right if a child leaves the list at once.
    for (int i = object().childCount(); i-- > 0;)
        if (!marqueeItemTemplate || object().child(i) != &marqueeItemTemplate->object()) destroy(object().child(i));
}

void MarqueeScroll::onFrame() {
    if (items.empty() || !items.front()) return;
    // Measured once, from the first item, and taken for all. The layout has to be up to date
    // before its width means anything.
    if (itemSize == 0) {
        forceLayout();
        itemSize = rectOf(*items.front()).rect().width;
    }
    const auto* const row = getComponent<HorizontalLayoutGroup>();
    const float period = itemSize + (row ? row->spacing() : 0), way = gameClock().deltaTime() * scrollSpeed;
    const float parentWidth = parentRectOf(object()) ? parentRectOf(object())->rect().width : 0;
    Vec3 position = transform().localPosition();
    // With a period of 100 and a step of 2, a strip at -101 goes to -3 instead of -103, which
    // looks the same as the items repeat. To the right, with a parent 300 wide, it jumps back once
    // it is beyond 400.
    if (direction == MarqueeDirection::LEFT)
        position.x += (position.x + period < 0 ? period : 0) - way;
    else
        position.x += way - (parentWidth > 0 && position.x - period > parentWidth ? period : 0);
    transform().setLocalPosition(position);
}

// ---- runs ----

void MarqueeRun::describe(TypeDescription<MarqueeRun>& type) {
    type.base<Component>()
        .field("scrollSpeed", &MarqueeRun::scrollSpeed)
        .field("startDelaySeconds", &MarqueeRun::startDelaySeconds)
        .field("refreshDelaySeconds", &MarqueeRun::refreshDelaySeconds)
        .operation("pause", &MarqueeRun::pause)
        .operation("play", &MarqueeRun::play);
}

// The content is run past both edges of the view, so the view mustn't hold it within them.
void MarqueeRun::onFirstFrame() { scrollView().movement = ScrollMovement::Unrestricted; }

// `moving` stays as it is, so a run that was cut off can go on when the component is enabled
// again.
void MarqueeRun::onDisabled() {
    dragging = false;
    cleanup();
}

void MarqueeRun::cleanup() {
    currentTween.kill();
    hasStarted = false;
}

// Can be called each frame: only the first call after a `cleanup` queues the wait.
void MarqueeRun::startOnce() {
    if (!std::exchange(hasStarted, true)) resetAfter(startDelaySeconds);
}

// The earlier wait is dropped first, so two resets can't be pending together.
void MarqueeRun::resetAfter(float seconds) {
    currentTween.kill();
    currentTween = delayedCall(*this, seconds, [this] { reset(); });
}

// Without a restart this only lifts the pause. With one, `hasStarted` is set so that a later
// `startOnce` doesn't queue a second reset, and the pause must be lifted before `reset`, as
// `MarqueText` doesn't place its content while paused.
void MarqueeRun::play(bool restart) {
    isPaused = false;
    if (!restart) return;
    currentTween.kill();
    hasStarted = true;
    reset();
}

void MarqueeRun::setContentX(float x) const {
    RectTransform& content = *scrollView().content;
    content.setAnchoredPosition({x, content.anchoredPosition().y});
}

void MarqueeRun::onFrame() {
    if (!moving || dragging || isPaused) return;
    const RectTransform& content = *scrollView().content;
    setContentX(content.anchoredPosition().x - gameClock().unscaledDeltaTime() * scrollSpeed);
    // Content 400 wide ends its run once its x is below -400.
    if (content.anchoredPosition().x >= -content.rect().width) return;
    moving = false;
    // Comes before the wait, so that the ticker has moved on to its next message when `reset`
    // shows it.
    onRunEnded();
    resetAfter(refreshDelaySeconds);
}

void MarqueeScrollDrag::describe(TypeDescription<MarqueeScrollDrag>& type) {
    type.name("MarqueeScrollDrag")
        .base<MarqueeRun>()
        .field("marqueeItemTemplate", &MarqueeScrollDrag::marqueeItemTemplate)
        .field("startAtEnd", &MarqueeScrollDrag::startAtEnd)
        .operation("reset", &MarqueeScrollDrag::reset);
}

ScrollView& MarqueeScrollDrag::scrollView() const { return *Ref(getComponent<ScrollView>()); }

// Only swaps the list: it neither moves the items under the content nor destroys the former ones.
// The start is left to `onFrame`.
void MarqueeScrollDrag::setItems(std::vector<Ref<MarqueeItem>> items) {
    ownItems = std::move(items);
    if (ownItems.empty()) cleanup();
}

MarqueeItem& MarqueeScrollDrag::addItem() {
    return addCopy(*marqueeItemTemplate, scrollView().content->object(), ownItems);
}

void MarqueeScrollDrag::reset() {
    // Brings the sizes up to date before the width of the view is read.
    forceLayout();
    setContentX(startAtEnd ? scrollView().view().rect().width : 0);
    moving = !ownItems.empty();
}

void MarqueeScrollDrag::onFrame() {
    // Asked each frame, because `addItem` doesn't start anything itself.
    if (!ownItems.empty()) startOnce();
    MarqueeRun::onFrame();
}

void MarqueText::describe(TypeDescription<MarqueText>& type) {
    type.name("MarqueText")
        .base<MarqueeRun>()
        .field("messageScrollRect", &MarqueText::messageScrollRect, required)
        .field("marqueHeaderField", &MarqueText::marqueHeaderField)
        .field("marqueTextField", &MarqueText::marqueTextField, required)
        .operation("stop", &MarqueText::stop);
}

void MarqueText::onEnabled() {
    if (!messages.empty() && !moving) startOnce();
}

void MarqueText::setMessages(std::vector<MarqueTextData> now) {
    messages = std::move(now);
    // The place is kept while it is still valid: at index 2, a new list of two messages goes back
    // to 0.
    if (currentMessage >= std::ssize(messages)) currentMessage = 0;
    messages.empty() ? cleanup() : startOnce();
}

MarqueTextData MarqueText::getCurrentMessageData() const {
    return messages.empty() ? MarqueTextData() : messages[currentMessage];
}

void MarqueText::play(bool restart) {
    // Must come before the base's `play`, which calls `reset` and shows the message at this index.
    if (restart) currentMessage = 0;
    MarqueeRun::play(restart);
}

// A wait that is pending isn't stopped: its `reset` may still change the text, but leaves the
// content at 0 while paused.
void MarqueText::stop() {
    pause();
    setContentX(0);
}

bool MarqueText::fits() const {
    return marqueTextField->preferredSize().x <= scrollView().view().rect().width;
}

void MarqueText::reset() {
    if (!isPaused) setContentX(scrollView().view().rect().width);
    if (messages.empty()) return cleanup();
    // A copy, so that a listener of `onMessageInView` can call `setMessages` without pulling the
    // data from under the event.
    const MarqueTextData message = getCurrentMessageData();
    if (marqueHeaderField) marqueHeaderField->setText(message.header);
    marqueTextField->setText(message.body);
    moving = true;
    onMessageInView.raise(message);
}

void MarqueText::onRunEnded() {
    // With no messages left this gives 0 too, since 1 is not below 0.
    if (++currentMessage >= std::ssize(messages)) currentMessage = 0;
}
