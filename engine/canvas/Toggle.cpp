/*
 * Switches a value on or off, shows it, and keeps the toggles of a group exclusive. Taps and both
 * setters end in `Toggle::change`, which asks the group whether switching off is allowed, shows
 * the new value, turns the other members off and only then notifies. The group holds nothing but
 * weak references and a permission; which member is on is read from the toggles themselves.
 */
#include "engine/canvas/Toggle.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Theme.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

void Toggle::describe(TypeDescription<Toggle>& type) {
    // Setting `isOn` as a property raises no event, while the operation `setIsOn` does.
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

bool Toggle::change(bool isOn, bool notify) {
    if (on == isOn) return false;
    // The only member that is on refuses to go off unless the group allows it.
    if (!isOn && ownGroup && !ownGroup->allowSwitchOff && ownGroup->activeToggles() == std::vector{this}) return false;
    // Set before the others are turned off, or the line above would refuse them. With A on and B
    // coming on, `activeToggles` holds both, so A may go.
    on = isOn;
    showValue(!isActiveAndEnabled());
    if (on && ownGroup)
        for (Toggle* const other : ownGroup->members())
            if (other != this && on) other->change(false, notify);
    if (notify) onValueChanged.raise(isOn);
    return true;
}

void Toggle::setGroup(Ref<ToggleGroup> group) {
    if (ownGroup) std::erase(ownGroup->joined, Ref<Toggle>(this));
    ownGroup = group;
    if (!group) return;
    // Joins before the others are turned off, so that two are on and the old one may go. The
    // newcomer wins, and the others notify.
    group->joined.emplace_back(this);
    if (!on) return;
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
    showLook("on", on, instant);
    if (graphic) graphic->setEnabled(on);
    if (!knob) return;
    // Otherwise an unfinished slide would go on pulling the knob the other way.
    slide.kill();
    const auto side = [](const RectTransform& place) { return place.pivot().x; };
    // Anchors and pivot share one x: at 0 the knob's left edge lies on its parent's left edge, at
    // 1 the right edges meet, whatever the widths.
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

// Leaves out destroyed toggles. The list is a copy, so handlers may join or leave the group while
// a caller walks it.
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
    // Lifts the rule for the moment, as `change` would otherwise refuse to turn off the last one.
    const bool allowed = std::exchange(allowSwitchOff, true);
    for (Toggle* const toggle : activeToggles()) toggle->change(false, notify);
    allowSwitchOff = allowed;
}
