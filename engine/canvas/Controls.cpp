/*
 * Implements the basic controls: Selectable keeps the pointer state and tints a graphic to match,
 * and Button, Toggle and Slider build on it. Pointer handlers set flags or values, and a single
 * method for each aspect (showState, showValue) brings the picture in line. In Toggle and Slider,
 * each way of setting the value runs through change, which decides whether anything is different;
 * events follow from that. Toggles of a ToggleGroup switch each other off through the same method.
 */
#include <algorithm>
#include <cmath>

#include "engine/base/TypeDescription.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Role.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Theme.h"
#include "engine/canvas/Toggle.h"
#include "engine/math/Numbers.h"

// ---- Selectable ----

void Selectable::describe(TypeDescription<Selectable>& type) {
    type.name("Selectable")
        .base<Component>()
        .property("interactable", &Selectable::interactable, &Selectable::setInteractable)
        .field("targetGraphic", &Selectable::targetGraphic)
        .operation("setInteractable", &Selectable::setInteractable);
}

void Selectable::setInteractable(bool interactable) {
    // While the control is inactive only the flag changes; onEnabled shows the right state later.
    if (takesTouches == interactable) return;
    takesTouches = interactable;
    if (isActiveAndEnabled()) refreshState();
}

// Asks every CanvasGroup on this object and above it. A single one that is not interactable is
// enough to block the control, and the walk ends there.
bool Selectable::isInteractable() const {
    bool allowed = takesTouches;
    for (const Object* above = &object(); above && allowed; above = above->parent())
        eachRole<CanvasGroup>(*above, [&](const CanvasGroup& group) { allowed = allowed && group.interactable; });
    return allowed;
}

// The order ranks the states: a disabled control looks disabled even while pressed, and a pressed
// one does not look highlighted.
ControlState Selectable::state() const {
    if (!isInteractable()) return ControlState::Disabled;
    if (isPressed) return ControlState::Pressed;
    return isUnderPointer ? ControlState::Highlighted : ControlState::Normal;
}

void Selectable::refreshState(bool instant) { showState(state(), instant); }

void Selectable::showState(ControlState state, bool instant) {
    Graphic* const target = targetGraphic ? targetGraphic.get() : getComponent<Graphic>();
    if (!target) return;
    // Indexed by the number of the ControlState, so the rows must stay in the order of that
    // enumeration.
    constexpr Color tints[] = {
        {1, 1, 1, 1}, {1.06f, 1.06f, 1.06f, 1}, {0.8f, 0.8f, 0.8f, 1}, {0.75f, 0.75f, 0.75f, 0.5f}};
    // Ends the running fade first, or two of them would pull at the same tint.
    fade.kill();
    fade =
        tween(*target, &Graphic::tint, &Graphic::setTint, tints[static_cast<int>(state)], instant ? 0 : theme().quick);
}

void Selectable::onPointerDown(PointerEvent&) {
    isPressed = true;
    refreshState();
}
void Selectable::onPointerUp(PointerEvent&) {
    isPressed = false;
    refreshState();
}
void Selectable::onPointerEnter(PointerEvent& event) {
    isUnderPointer = event.pointerId < 0;  // a finger hides what it touches
    refreshState();
}
void Selectable::onPointerExit(PointerEvent&) {
    isUnderPointer = false;
    refreshState();
}
void Selectable::onEnabled() { refreshState(true); }
// Forgets the pointer, so a control that was disabled in the middle of a press does not come back
// looking pressed.
void Selectable::onDisabled() { isPressed = isUnderPointer = false; }

// ---- Button ----

void Button::describe(TypeDescription<Button>& type) {
    type.name("Button").base<Selectable>().field("onClick", &Button::onClick).operation("click", &Button::click);
}

void Button::onPointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Left && isInteractable()) click();
}

// ---- Toggle ----

void Toggle::describe(TypeDescription<Toggle>& type) {
    // The property isOn sets the value silently, while the operation setIsOn raises
    // onValueChanged.
    type.name("Toggle")
        .base<Selectable>()
        .property("isOn", &Toggle::isOn, &Toggle::setIsOnWithoutNotify)
        .property("group", &Toggle::group, &Toggle::setGroup)
        .field("graphic", &Toggle::graphic)
        .field("knob", &Toggle::knob)
        .field("onValueChanged", &Toggle::onValueChanged)
        .operation("setIsOn", &Toggle::setIsOn);
}

void Toggle::setIsOn(bool isOn) { change(isOn, true); }
void Toggle::setIsOnWithoutNotify(bool isOn) { change(isOn, false); }

// Returns whether the value changed. It stays as it is when it is equal already, or when this is
// the only toggle on in a group that wants one to be on.
bool Toggle::change(bool isOn, bool notify) {
    if (on == isOn) return false;
    if (!isOn && ownGroup && !ownGroup->allowSwitchOff && ownGroup->activeToggles() == std::vector{this}) return false;
    // Must be set before the others are switched off: with this one on too, none of them is the
    // group's only active toggle, so none can refuse.
    on = isOn;
    showValue(!isActiveAndEnabled());
    if (on && ownGroup)
        for (Toggle* const other : ownGroup->members())
            if (other != this && on) other->change(false, notify);
    // Raised last, when the rest of the group has already been switched off.
    if (notify) onValueChanged.raise(isOn);
    return true;
}

void Toggle::setGroup(Ref<ToggleGroup> group) {
    // Leaving comes first, so setting the same group again does not list the toggle twice.
    if (ownGroup) std::erase(ownGroup->joined, Ref<Toggle>(this));
    ownGroup = group;
    if (!group) return;
    group->joined.emplace_back(this);
    if (!on) return;
    // A toggle that joins while on wins over the ones there. It has to be in the list by now, or
    // the one active so far would refuse to go off.
    for (Toggle* const other : group->members())
        if (other != this) other->change(false, true);
}

void Toggle::onPointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Left && isInteractable()) setIsOn(!on);
}

void Toggle::onEnabled() {
    Selectable::onEnabled();
    showValue(true);
}

void Toggle::showValue(bool instant) {
    if (graphic) graphic->setEnabled(on);
    if (!knob) return;
    slide.kill();
    const auto side = [](const RectTransform& place) { return place.pivot().x; };
    // Anchors and pivot move together: at share 0 the knob's left edge sits on the parent's left
    // edge, at 1 right sits on right.
    const auto move = [](RectTransform& place, float share) {
        place.setAnchorMin({share, place.anchorMin().y});
        place.setAnchorMax({share, place.anchorMax().y});
        place.setPivot({share, place.pivot().y});
    };
    slide = tween(*knob, side, move, on ? 1.f : 0.f, instant ? 0 : theme().normal);
}

void ToggleGroup::describe(TypeDescription<ToggleGroup>& type) {
    type.name("ToggleGroup")
        .base<Component>()
        .field("allowSwitchOff", &ToggleGroup::allowSwitchOff)
        .operation("setAllOff", &ToggleGroup::turnAllOff);
}

// Skips toggles that no longer exist and returns a copy, so handlers that change the group do not
// disturb a loop over the result.
std::vector<Toggle*> ToggleGroup::members() const {
    std::vector<Toggle*> living;
    for (const Ref<Toggle>& member : joined)
        if (member) living.push_back(member.get());
    return living;
}

std::vector<Toggle*> ToggleGroup::activeToggles() const {
    std::vector<Toggle*> on = members();
    std::erase_if(on, [](const Toggle* toggle) { return !toggle->isOn(); });
    return on;
}

bool ToggleGroup::anyOn() const { return !activeToggles().empty(); }

void ToggleGroup::setAllOff(bool notify) {
    // Lifts the rule for a moment, because change would refuse to switch off the last active
    // toggle, and puts the old setting back afterwards.
    const bool allowed = std::exchange(allowSwitchOff, true);
    for (Toggle* const toggle : activeToggles()) toggle->change(false, notify);
    allowSwitchOff = allowed;
}

// ---- Slider ----

void describe(EnumDescription<SliderDirection>& type) {
    type.value("LeftToRight", SliderDirection::LeftToRight)
        .value("RightToLeft", SliderDirection::RightToLeft)
        .value("BottomToTop", SliderDirection::BottomToTop)
        .value("TopToBottom", SliderDirection::TopToBottom);
}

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
    lowest = value;
    // Clamps the value to the new range and raises the event if that moved it: with 0.2 in 0 to 1,
    // a new minimum of 0.5 gives 0.5.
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
    // Rounds before clamping, so an end that is not whole can still be reached: in 0 to 2.5, 2.7
    // becomes 3 and then 2.5.
    if (wholeNumbers) value = std::round(value);
    value = std::max(lowest, std::min(value, highest));  // the lower end for no number at all
    const bool changed = value != current;
    current = value;
    // Runs even for an equal value, since the range may have changed: 5 sits at half of 0 to 10
    // but at a quarter of 0 to 20.
    showValue();
    return changed;
}

void Slider::showValue() {
    const bool isHorizontal = direction == SliderDirection::LeftToRight || direction == SliderDirection::RightToLeft;
    const bool isReversed = direction == SliderDirection::RightToLeft || direction == SliderDirection::TopToBottom;
    // Measured from the left or bottom. RightToLeft at a quarter of its range gives 0.75: the fill
    // spans 0.75 to 1 and the handle stands at 0.75.
    const float share = isReversed ? 1 - normalizedValue() : normalizedValue();
    // Sets the anchors along the slider's axis and leaves those across it alone.
    const auto place = [&](RectTransform& rect, float from, float to) {
        Vec2 low = rect.anchorMin(), high = rect.anchorMax();
        (isHorizontal ? low.x : low.y) = from;
        (isHorizontal ? high.x : high.y) = to;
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
    // Without a handle the parent of the fill serves, and without either the slider's own
    // rectangle. A transform that is no RectTransform ends the matter.
    way = way && way->object().parent() ? dynamic_cast<RectTransform*>(&way->object().parent()->transform())
                                        : dynamic_cast<RectTransform*>(&transform());
    if (!way) return;
    const std::optional<Vec2> at = screenToLocal(*way, event.position, event.pressCamera);
    if (!at) return;
    const Rect room = way->rect();
    const bool isHorizontal = direction == SliderDirection::LeftToRight || direction == SliderDirection::RightToLeft;
    const float share =
        isHorizontal ? inverseLerp(room.x, room.max().x, at->x) : inverseLerp(room.y, room.max().y, at->y);
    const bool isReversed = direction == SliderDirection::RightToLeft || direction == SliderDirection::TopToBottom;
    // The reverse of showValue: in a way from 0 to 200, a pointer at 50 gives 0.25, or 0.75 for
    // RightToLeft, which is 7.5 in a range of 0 to 10. A pointer beyond the ends is clamped by
    // change.
    setValue(lerp(lowest, highest, isReversed ? 1 - share : share));
}

void Slider::onPointerDown(PointerEvent& event) {
    Selectable::onPointerDown(event);
    // The value jumps to the pointer on the press itself, before any drag.
    follow(event);
}
void Slider::onBeginDrag(PointerEvent& event) { follow(event); }
void Slider::onDrag(PointerEvent& event) { follow(event); }
void Slider::onEnabled() {
    Selectable::onEnabled();
    showValue();
}
