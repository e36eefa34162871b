/*
 * Turns pointer positions into a number between two ends, and shows that number by moving the
 * anchors of a fill and a handle. Presses and drags go through follow, which finds the share of
 * the way under the pointer and hands the result to setValue. That and the silent setter meet in
 * change, which rounds, limits, stores and shows the value. The value from before a press is kept
 * until a drag begins, so that the press can be taken back.
 */
#include "engine/canvas/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Role.h"
#include "engine/canvas/Theme.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

void describe(EnumDescription<SliderDirection>& type) {
    type.value("LeftToRight", SliderDirection::LeftToRight)
        .value("RightToLeft", SliderDirection::RightToLeft)
        .value("BottomToTop", SliderDirection::BottomToTop)
        .value("TopToBottom", SliderDirection::TopToBottom);
}

// The ends stand before the value, since change limits a value to the ends of that moment: 5 would
// become 1 while highest is still 1.
void Slider::describe(TypeDescription<Slider>& type) {
    type.name("Slider")
        .base<Selectable>()
        .property("minValue", &Slider::minValue, &Slider::setMinValue)
        .property("maxValue", &Slider::maxValue, &Slider::setMaxValue)
        .property("value", &Slider::value, &Slider::setValueWithoutNotify)
        .field("wholeNumbers", &Slider::wholeNumbers)
        .field("direction", &Slider::direction)
        .field("fillRect", &Slider::fillRect)
        .field("handleRect", &Slider::handleRect)
        .field("onValueChanged", &Slider::onValueChanged)
        .operation("setValue", &Slider::setValue);
}

void Slider::setMinValue(float value) {
    // The current value goes through setValue again, so listeners hear of it when the new end
    // pushes it along.
    lowest = value;
    setValue(current);
}
void Slider::setMaxValue(float value) {
    highest = value;
    setValue(current);
}
void Slider::setValue(float value) {
    if (change(value)) onValueChanged.raise(current);
}
void Slider::setValueWithoutNotify(float value) { change(value); }

float Slider::normalizedValue() const { return inverseLerp(lowest, highest, current); }

bool Slider::change(float value) {
    if (wholeNumbers) value = std::round(value);
    // std::clamp would be undefined while the ends are crossed, as when a minimum of 5 is set
    // before the maximum has left 1. Here the lower end wins.
    value = std::max(lowest, std::min(value, highest));  // the lower end for no number at all
    const bool changed = value != current;
    current = value;
    // Needed for an unchanged value too, because the ends may have moved: 5 stands at half of 0 to
    // 10, but at a quarter of 0 to 20.
    showValue();
    return changed;
}

bool Slider::isHorizontal() const {
    return direction == SliderDirection::LeftToRight || direction == SliderDirection::RightToLeft;
}

void Slider::showValue() {
    const bool isReversed = direction == SliderDirection::RightToLeft || direction == SliderDirection::TopToBottom;
    // Anchors count from the left or the bottom. A reversed slider at 0.3 has its handle at 0.7
    // and its fill from 0.7 to 1.
    const float share = isReversed ? 1 - normalizedValue() : normalizedValue();
    const auto place = [&](RectTransform& rect, float from, float to) {
        Vec2 low = rect.anchorMin(), high = rect.anchorMax();
        (isHorizontal() ? low.x : low.y) = from;
        (isHorizontal() ? high.x : high.y) = to;
        rect.setAnchorMin(low);
        rect.setAnchorMax(high);
    };
    if (fillRect) place(*fillRect, isReversed ? share : 0, isReversed ? 1 : share);
    if (handleRect) place(*handleRect, share, share);
}

void Slider::follow(const PointerEvent& event) {
    if (!isInteractable()) return;
    // The handle's parent is the way that it can go.
    const RectTransform* way = handleRect ? handleRect.get() : fillRect.get();
    way = way && way->object().parent() ? dynamic_cast<RectTransform*>(&way->object().parent()->transform())
                                        : dynamic_cast<RectTransform*>(&transform());
    if (!way) return;
    const std::optional<Vec2> at = screenToLocal(*way, event.position, event.pressCamera.get());
    if (!at) return;
    const Rect room = way->rect();
    const float share =
        isHorizontal() ? inverseLerp(room.x, room.max().x, at->x) : inverseLerp(room.y, room.max().y, at->y);
    const bool isReversed = direction == SliderDirection::RightToLeft || direction == SliderDirection::TopToBottom;
    // With ends of 10 and 20 and RightToLeft, a pointer a quarter of the way from the left gives
    // 17.5.
    setValue(lerp(lowest, highest, isReversed ? 1 - share : share));
}

void Slider::onPointerDown(PointerEvent& event) {
    Selectable::onPointerDown(event);
    // Must come before follow, which already moves the value to the pointer.
    valueBeforePress = current;
    follow(event);
}
// Where another control has taken the drag, the press wasn't meant for this one.
void Slider::onPointerUp(PointerEvent& event) {
    Selectable::onPointerUp(event);
    const std::optional<float> before = std::exchange(valueBeforePress, {});
    if (before && event.dragging) setValue(*before);
}
bool Slider::wantsDrag(const PointerEvent& event) const {
    const Vec2 way = event.position - event.pressPosition;
    // A movement of 8 across and 3 up belongs to a horizontal slider; an exact diagonal counts as
    // horizontal too.
    return isHorizontal() == (std::abs(way.x) >= std::abs(way.y));
}
void Slider::onBeginDrag(PointerEvent& event) {
    valueBeforePress.reset();
    follow(event);
}
void Slider::onDrag(PointerEvent& event) { follow(event); }
void Slider::onEnabled() {
    Selectable::onEnabled();
    // The parts and the direction are plain fields that move nothing when set, so the anchors are
    // brought up to date here.
    showValue();
}
