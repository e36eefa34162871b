/*
 * Scrolls content inside a window by finger, wheel, glide and momentum, with one common measure:
 * `scrolled`, the distance from the content's left and top. A drag moves the content as its events
 * come; the rest is normally advanced in `onLate`, which serves a drag first, else a glide, else
 * wheel and momentum. They all go through `setScrolled`, which turns the distance into an anchored
 * position. After that the frame settles, fades the edges and announces a changed position. The
 * scrollbar reads and sets the same position as a share from 0 to 1.
 */
#include "engine/canvas/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Rects.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

namespace {

constexpr Axis bothAxes[] = {Axis::horizontal, Axis::vertical};
// Units, and units a second: content that is below both is put exactly in its place and stops.
constexpr float restDistance = 0.5f, restSpeed = 8;
constexpr float catchSpeed = 250;  // from here on a touch only stops the content and presses nothing in it
constexpr float springRate = 16, wheelRate = 18, speedRate = 25;
constexpr float resistance = 0.55f;

// The share of a way that is gone after this time, at a rate a second.
float shareAfter(float seconds, float rate) { return 1 - std::exp(-rate * seconds); }

// How far content follows a finger that is so far beyond its end: never as far as the view is long. And the reverse.
float stretched(float beyond, float length) {
    // In a view 1000 long, a finger 1000 beyond the end shows 550 / 1.55, about 355. The sign is
    // kept, so it serves both ends.
    return beyond * resistance / (std::abs(beyond) * resistance / length + 1);
}
float unstretched(float shown, float length) {
    // The lower bound keeps the divisor above zero when content is shown a whole view length or
    // more beyond its end.
    return shown / (resistance * std::max(1 - std::abs(shown) / length, 0.01f));
}

}  // namespace

void describe(EnumDescription<ScrollMovement>& type) {
    type.value("Elastic", ScrollMovement::Elastic)
        .value("Clamped", ScrollMovement::Clamped)
        .value("Unrestricted", ScrollMovement::Unrestricted);
}

void ScrollView::describe(TypeDescription<ScrollView>& type) {
    type.name("ScrollView")
        .base<Component>()
        .field("content", &ScrollView::content)
        .field("viewport", &ScrollView::viewport)
        .field("horizontal", &ScrollView::horizontal)
        .field("vertical", &ScrollView::vertical)
        .field("movement", &ScrollView::movement)
        .field("inertia", &ScrollView::inertia)
        .field("decelerationRate", &ScrollView::decelerationRate)
        .field("wheelStep", &ScrollView::wheelStep)
        .field("fadingEdge", &ScrollView::fadingEdge)
        .field("onPositionChanged", &ScrollView::onPositionChanged)
        .operation("stopMovement", &ScrollView::stopMovement)
        .operation("setHorizontalNormalizedPosition", &ScrollView::setHorizontalNormalizedPosition)
        .operation("setVerticalNormalizedPosition", &ScrollView::setVerticalNormalizedPosition);
}

void ScrollView::onWake() {
    if (!viewport) viewport = rectOf(object());
    if (!viewport) return;
    // The mask clips the content, and the surface lets a drag begin in the gaps between items too.
    Object& window = viewport->object();
    if (!window.getComponent<RectMask>()) window.addComponent<RectMask>();
    if (!window.getComponent<TouchSurface>()) window.addComponent<TouchSurface>();
}

// ---- where the content is ----

RectTransform& ScrollView::view() const { return viewport ? *viewport : rectOf(*this); }

Vec2 ScrollView::range() const {
    // Zero along an axis on which the content fits, never negative.
    return content ? max(rectIn(*content, view()).size() - view().rect().size(), {}) : Vec2();
}

Vec2 ScrollView::scrolled() const {
    if (!content) return {};
    const Rect window = view().rect(), inner = rectIn(*content, view());
    const Vec2 spare = max(window.size() - inner.size(), {});  // content that fits rests by its pivot
    const Vec2 pivot = content->pivot();
    // With y pointing up, scrolling down lifts the content's top above the window's. Content 300
    // wide in a window of 500 with its pivot at 0.5 rests 100 from the left: -100 + 200 * 0.5
    // reads as 0.
    return {window.x - inner.x + spare.x * pivot.x, inner.max().y - window.max().y + spare.y * (1 - pivot.y)};
}

void ScrollView::setScrolled(Vec2 distance) {
    const Vec2 way = distance - scrolled();
    // Moves by the difference, so the anchors do not matter. To scroll right the content goes
    // left, to scroll down it goes up.
    if (content && way != Vec2()) setContentPosition(content->anchoredPosition() + Vec2{-way.x, way.y});
}

Vec2 ScrollView::normalizedPosition() const {
    const Vec2 at = scrolled(), most = range();
    return {inverseLerp(0, most.x, at.x), 1 - inverseLerp(0, most.y, at.y)};
}

void ScrollView::setNormalizedAlong(Axis axis, float share) {
    // The range depends on the content's size, so pending layout comes first. Movement is stopped
    // before the jump, or a running glide would take the content back in the next frame. With a
    // vertical range of 800, a share of 0.25 leads to 600.
    forceLayout();
    stopMovement();
    setScrolled(
        withAlong(scrolled(), axis, along(range(), axis) * clamp01(axis == Axis::vertical ? 1 - share : share)));
}

void ScrollView::setNormalizedPosition(Vec2 position) {
    for (const Axis axis : bothAxes)
        if (scrollsAlong(axis)) setNormalizedAlong(axis, along(position, axis));
}

bool ScrollView::movesAlong(Axis axis) const {
    if (!content || !scrollsAlong(axis)) return false;
    return movement == ScrollMovement::Unrestricted || along(range(), axis) > restDistance;
}

// ---- finger and wheel ----

bool ScrollView::onTouched(PointerEvent& event) {
    if (event.button != PointerButton::Left) return false;
    wheelLeft = 0;
    // Takes the old speed and stops the content in one go. A glide is not ended here but when a
    // drag begins.
    return length(std::exchange(speed, {})) > catchSpeed;
}

bool ScrollView::wantsDrag(const PointerEvent& event) const {
    const Vec2 way = event.position - event.pressPosition;
    // The longer side of the way decides, and a tie counts as vertical: 30 across and 10 up asks
    // for the horizontal axis.
    return movesAlong(std::abs(way.x) > std::abs(way.y) ? Axis::horizontal : Axis::vertical);
}

void ScrollView::onBeginDrag(PointerEvent& event) {
    if (event.button != PointerButton::Left || !content || !isActiveAndEnabled()) return;
    // Starts from where the pointer was before this event's movement. A second finger that begins
    // to drag takes over, and events of the first are then ignored.
    dragPoint = screenToLocal(view(), event.position - event.delta, event.pressCamera.get());
    dragPointer = event.pointerId;
    draggedInFrame = {};
    stopMovement();
}

float ScrollView::pulled(Axis axis, float distance, float by) const {
    if (movement == ScrollMovement::Unrestricted) return distance + by;
    const float most = along(range(), axis), length = std::max(lengthOf(view(), axis), 1.f);
    const auto within = [&](float at) { return std::clamp(at, 0.f, most); };
    if (movement == ScrollMovement::Clamped) return within(distance + by);
    // Content beyond its end lags behind the finger, so the shown distance is turned back into the
    // finger's, moved, and stretched again. With a range of 800 and a view 1000 long, content at
    // 1155 belongs to a finger at 1800; 100 more brings it only to about 1177.
    const float finger = within(distance) + unstretched(distance - within(distance), length) + by;
    return within(finger) + stretched(finger - within(finger), length);
}

void ScrollView::onDrag(PointerEvent& event) {
    if (!dragPoint || event.pointerId != dragPointer) return;
    const std::optional<Vec2> point = screenToLocal(view(), event.position, event.pressCamera.get());
    // The old point stays, so the next event that can be placed covers this movement as well.
    if (!point) return;
    const Vec2 way{dragPoint->x - point->x, point->y - dragPoint->y}, from = scrolled();
    dragPoint = point;
    Vec2 to = from;
    for (const Axis axis : bothAxes)
        if (movesAlong(axis)) to = withAlong(to, axis, pulled(axis, along(from, axis), along(way, axis)));
    // Adds up what the content really moved, resistance included, over all events of a frame;
    // `onLate` makes the speed of it.
    draggedInFrame += to - from;
    setScrolled(to);
}

void ScrollView::onEndDrag(PointerEvent& event) {
    if (event.pointerId != dragPointer) return;
    dragPoint.reset();
    // Otherwise the speed gathered during the drag stays, and `coast` carries on with it.
    if (event.canceled || !inertia) speed = {};
}

bool ScrollView::onWheel(float notches) {
    if (!movesAlong(axis()) || wheelStep == 0) return false;  // without a step it leaves the wheel to the view outside
    if (isDragged()) return true;
    const float at = along(scrolled(), axis());
    // Positive notches lead back to the start, so the room that way is the distance already
    // scrolled.
    const float room = notches > 0 ? at : along(range(), axis()) - at;
    if (room <= restDistance) return false;
    if (auto* const snapper = getComponent<ScrollSnapper>(); snapper && snapper->enabled()) {
        // Beside a snapper `wheelLeft` counts notches, not units. Three events of 0.4 add up to
        // -1.2: one step back, and -0.2 is kept.
        wheelLeft -= notches;  // a touch pad sends parts of notches
        const int steps = static_cast<int>(wheelLeft);
        wheelLeft -= static_cast<float>(steps);
        if (steps != 0) snapper->step(steps);
        return true;
    }
    // `stopMovement` clears the way still to go, which must survive for quick notches to add up:
    // 100 left and one notch of 220 make 320.
    const float before = wheelLeft;
    stopMovement();
    wheelLeft = before - notches * wheelStep;
    return true;
}

// ---- moving by itself ----

void ScrollView::glideTo(std::function<float()> distance, float seconds, std::function<void()> onDone) {
    speed = {};
    wheelLeft = 0;
    const float left = distance() - along(scrolled(), axis());
    // The new glide is in place before the old one's `onDone` runs, so a glide begun in there
    // replaces this one and is not overwritten.
    const auto before = std::exchange(glide, Glide{std::move(distance), left, seconds, 0, std::move(onDone)});
    if (before && before->onDone) before->onDone();
    // An inactive view gets no frames to glide in, so it goes to the end at once.
    if (!isActiveAndEnabled() && glide) stepGlide(seconds);
}

void ScrollView::endGlide() {
    // Emptied before the call, so that `onDone` can begin another glide without losing it.
    const std::optional<Glide> ended = std::exchange(glide, std::nullopt);
    if (ended && ended->onDone) ended->onDone();
}

void ScrollView::stopMovement() {
    speed = {};
    wheelLeft = 0;
    endGlide();
}

void ScrollView::stepGlide(float seconds) {
    glide->time += seconds;
    // A glide of no seconds goes straight to 1, without a division by zero.
    const float share = glide->time < glide->seconds ? glide->time / glide->seconds : 1;
    // Measured back from the target, so the glide follows a target that moves and ends exactly on
    // it. With 400 to go to 600, half the time leaves an eighth of the way: 550.
    const float distance = glide->target() - glide->left * (1 - easeValue(Ease::OutCubic, share));
    setScrolled(withAlong(scrolled(), axis(), distance));
    if (share < 1) return;
    onSettled();
    announcePosition();
    if (glide && glide->time >= glide->seconds) endGlide();  // a listener may have begun the next one
}

void ScrollView::stepWheel(float seconds) {
    // What is left here are parts of notches, not a distance.
    if (const auto* const snapper = getComponent<ScrollSnapper>(); snapper && snapper->enabled()) return;
    // An exponential share keeps the pace independent of the frame rate: at 60 frames a second
    // about 26 % of the rest each time. The last half unit is taken whole.
    const float way = std::abs(wheelLeft) < restDistance ? wheelLeft : wheelLeft * shareAfter(seconds, wheelRate);
    const float wanted = along(scrolled(), axis()) + way, reached = std::clamp(wanted, 0.f, along(range(), axis()));
    // At an end the rest is dropped, or it would hold up a turn of the wheel the other way.
    wheelLeft = wanted == reached ? wheelLeft - way : 0;
    setScrolled(withAlong(scrolled(), axis(), reached));
}

void ScrollView::coast(Axis axis, float seconds) {
    float at = along(scrolled(), axis), pace = along(speed, axis);
    const float most = along(range(), axis);
    const bool isFree = movement == ScrollMovement::Unrestricted;
    const float end = isFree ? at : std::clamp(at, 0.f, most), beyond = at - end;
    if (pace == 0 && std::abs(beyond) < restDistance / 2) return;

    if (beyond == 0) {
        // At the default rate 1000 units a second become 135 after one second, however many frames
        // that takes. Elastic content may run past its end here; the spring takes over in the next
        // frame.
        pace *= std::pow(decelerationRate, seconds);
        at += pace * seconds;
    } else {  // a spring that is damped just enough not to swing
        const float push = pace + springRate * beyond, decay = std::exp(-springRate * seconds);
        at = end + (beyond + push * seconds) * decay;
        pace = (pace - springRate * push * seconds) * decay;
    }
    const float inside = isFree ? at : std::clamp(at, 0.f, most);
    // Content that fits has no way to spring along, so it snaps back even when elastic.
    const bool isRigid = movement == ScrollMovement::Clamped || most <= restDistance;
    const bool isResting = std::abs(pace) < restSpeed && std::abs(at - inside) < restDistance;
    if (isResting || (isRigid && at != inside)) {
        at = inside;
        pace = 0;
    }
    speed = withAlong(speed, axis, pace);
    setScrolled(withAlong(scrolled(), axis, at));
}

void ScrollView::onLate() {
    if (!content) return;
    // The limit keeps a long frame from turning into a leap.
    const float seconds = std::min(gameClock().unscaledDeltaTime(), 0.1f);
    if (isDragged()) {
        // Without time there is no speed to work out, and the movement waits for the next frame. A
        // finger that rests lets the speed fade, so letting go then throws nothing.
        if (seconds > 0)
            speed = lerp(speed, std::exchange(draggedInFrame, {}) / seconds, shareAfter(seconds, speedRate));
    } else if (glide) {
        stepGlide(seconds);
    } else {
        if (wheelLeft != 0) stepWheel(seconds);
        for (const Axis axis : bothAxes)
            if (scrollsAlong(axis)) coast(axis, seconds);
    }
    // Listeners called at the end of a glide may have destroyed the view.
    if (!isAlive()) return;
    onSettled();
    fadeEdges();
    if (scrolled() != knownScrolled || range() != knownRange) announcePosition();
}

void ScrollView::fadeEdges() {
    auto* const mask = fadingEdge > 0 ? view().getComponent<RectMask>() : nullptr;
    if (!mask) return;
    const Vec2 before = scrolled(), after = range() - before;
    // The fade grows with what is hidden: at an edge of 40 with 10 scrolled it is 10 wide, so it
    // does not pop up.
    const auto fade = [&](bool scrolls, float more) { return scrolls ? std::clamp(more, 0.f, fadingEdge) : 0; };
    mask->fade = {fade(horizontal, before.x), fade(horizontal, after.x), fade(vertical, before.y),
                  fade(vertical, after.y)};
}

void ScrollView::announcePosition() {
    // Stored before the event, so that the next frame notices when a listener scrolls on.
    knownScrolled = scrolled();
    knownRange = range();
    onPositionChanged.raise(normalizedPosition());
}

void ScrollView::onDisabled() {
    dragPoint.reset();
    speed = {};
    wheelLeft = 0;
    if (!isAlive() || !content) glide.reset();
    // Adding the whole duration completes the glide now, so `onDone` is not left waiting for
    // frames.
    if (glide) stepGlide(glide->seconds);
}

// ---- scrollbar ----

void Scrollbar::describe(TypeDescription<Scrollbar>& type) {
    type.name("Scrollbar")
        .base<Selectable>()
        .field("scrollView", &Scrollbar::scrollView)
        .field("handleRect", &Scrollbar::handleRect);
}

float Scrollbar::handleShare() const {
    constexpr float smallest = 0.08f;
    const float seen = lengthOf(scrollView->view(), scrollView->axis());
    // A view of 500 with a range of 1500 gives a quarter. The caller must have checked
    // `scrollView`.
    return std::max(inverseLerp(0, seen + along(scrollView->range(), scrollView->axis()), seen), smallest);
}

void Scrollbar::onDrag(PointerEvent& event) {
    if (!scrollView || !isInteractable()) return;
    const RectTransform& track = rectOf(*this);
    const auto from = screenToLocal(track, event.position - event.delta, event.pressCamera.get());
    const auto to = screenToLocal(track, event.position, event.pressCamera.get());
    const Axis axis = scrollView->axis();
    // The handle travels only the part of the track it leaves free: 400 with a handle of a quarter
    // gives 300, so 30 along it scrolls a tenth of the range.
    const float way = lengthOf(track, axis) * (1 - handleShare());
    if (from && to && way > 0)
        scrollView->setNormalizedPosition(scrollView->normalizedPosition() + (*to - *from) / way);
}

void Scrollbar::onLate() {
    if (!scrollView || !handleRect) return;
    const Axis axis = scrollView->axis();
    // A quarter handle at position 0.5 spans 0.375 to 0.625 of the track.
    const float share = handleShare(), start = along(scrollView->normalizedPosition(), axis) * (1 - share);
    handleRect->object().setActive(share < 1);
    if (along(handleRect->anchorMin(), axis) == start && along(handleRect->anchorMax(), axis) == start + share) return;
    handleRect->setAnchorMin(withAlong(handleRect->anchorMin(), axis, start));
    handleRect->setAnchorMax(withAlong(handleRect->anchorMax(), axis, start + share));
}

void Scrollbar::onDisabled() {
    Selectable::onDisabled();
    dragged = false;
}

void TouchSurface::describe(TypeDescription<TouchSurface>& type) { type.name("TouchSurface").base<Graphic>(); }
