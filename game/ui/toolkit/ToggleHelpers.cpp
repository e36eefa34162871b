/*
 * Five independent components that switch toggles, put them into groups, or follow their state.
 * Two of them compare the present state with the last one they handled on every frame, and so
 * notice changes that raised no event. The group messenger instead waits to be asked and answers
 * through the dispatcher a frame later.
 */
#include "game/ui/toolkit/ToggleHelpers.h"

#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"

void SetAllChildToggles::describe(TypeDescription<SetAllChildToggles>& type) {
    type.name("SetAllChildToggles")
        .base<Component>()
        .operation("SetChildToggles", &SetAllChildToggles::SetChildToggles)
        .operation("SetChildTogglesTrue", &SetAllChildToggles::SetChildTogglesTrue)
        .operation("SetChildTogglesFalse", &SetAllChildToggles::SetChildTogglesFalse);
}

void SetAllChildToggles::onEnabled() {
    // The list is built anew at each enabling, so it holds no child twice. A child added later is
    // not switched until the next enabling.
    childToggles.clear();
    for (int i = 0; i < object().childCount(); ++i)
        if (Toggle* const toggle = object().child(i)->getComponent<Toggle>()) childToggles.emplace_back(toggle);
}

void SetAllChildToggles::SetChildToggles(bool isOn) {
    // Goes through a copy, because a listener of a switched toggle may enable this object again
    // and rebuild childToggles during the loop.
    for (const Ref<Toggle>& toggle : std::vector(childToggles))
        if (toggle) toggle->setIsOn(isOn);
}

void FindParentToggleGroup::describe(TypeDescription<FindParentToggleGroup>& type) {
    type.name("FindParentToggleGroup").base<Component>().operation("HookItUp", &FindParentToggleGroup::HookItUp);
}

void FindParentToggleGroup::HookItUp() {
    Toggle* const toggle = getComponent<Toggle>();
    if (!toggle) return;
    // If there is no group above, toggleGroup stays empty, and hookUpIfAlone() tries again at
    // enabling and on the first frame.
    toggleGroup = getComponentInParent<ToggleGroup>();
    toggle->setGroup(toggleGroup);
}

void ToggleRectSize::describe(TypeDescription<ToggleRectSize>& type) {
    type.name("ToggleRectSize")
        .base<Component>()
        .field("rectTransform", &ToggleRectSize::rectTransform)
        .field("toggledSize", &ToggleRectSize::toggledSize)
        .field("toggle", &ToggleRectSize::toggle)
        .operation("Toggle", &ToggleRectSize::Toggle);
}

void ToggleRectSize::onWake() {
    if (!rectTransform) return;
    // Must be read before Toggle() writes the size, or the way back to the original would be lost.
    originalSize = rectTransform->sizeDelta();
    if (toggle) Toggle(true);
}

void ToggleRectSize::onFrame() {
    // Catches a toggle field that was changed directly. Toggle() sets both fields, so its own
    // changes are not applied a second time here.
    if (toggle != lastToggle) Toggle(toggle);
}

void ToggleRectSize::Toggle(bool newState) {
    toggle = lastToggle = newState;
    if (rectTransform) rectTransform->setSizeDelta(newState ? toggledSize : originalSize);
}

void ToggleStateParameterSetter::describe(TypeDescription<ToggleStateParameterSetter>& type) {
    type.name("ToggleStateParameterSetter")
        .base<Component>()
        .field("toggle", &ToggleStateParameterSetter::toggle)
        .field("toggleOnMessages", &ToggleStateParameterSetter::toggleOnMessages)
        .field("toggleOffMessages", &ToggleStateParameterSetter::toggleOffMessages)
        .operation("OnToggleStateChanged", &ToggleStateParameterSetter::OnToggleStateChanged);
}

void ToggleStateParameterSetter::onWake() {
    if (!toggle) return;
    toggle->setGroup(getComponentInParent<ToggleGroup>());
    // Raised once at the start for either state, so that listeners begin in step with the toggle.
    OnToggleStateChanged(toggle->isOn());
}

void ToggleStateParameterSetter::OnToggleStateChanged(bool newState) {
    // Noted before the event, so that onFrame() does not report the same change again.
    lastIsOnState = newState;
    (newState ? toggleOnMessages : toggleOffMessages).raise();
}

void ToggleStateParameterSetter::onFrame() {
    // With the toggle on and lastIsOnState false, this raises toggleOnMessages once; from the next
    // frame both agree and it stays quiet.
    if (toggle && toggle->isOn() != lastIsOnState) OnToggleStateChanged(toggle->isOn());
}

void ToggleGroupEventMessenger::describe(TypeDescription<ToggleGroupEventMessenger>& type) {
    type.name("ToggleGroupEventMessenger")
        .base<Component>()
        .field("toggleGroup", &ToggleGroupEventMessenger::toggleGroup)
        .field("onAnyToggleSelected", &ToggleGroupEventMessenger::onAnyToggleSelected)
        .field("onNoToggleSelected", &ToggleGroupEventMessenger::onNoToggleSelected)
        .operation("CheckForSelectedToggles", &ToggleGroupEventMessenger::CheckForSelectedToggles)
        .operation("CheckToggles", &ToggleGroupEventMessenger::CheckToggles)
        .operation("CancelDelay", &ToggleGroupEventMessenger::CancelDelay);
}

void ToggleGroupEventMessenger::CheckForSelectedToggles() {
    // Drops an earlier request first, so several calls within one frame lead to a single check.
    CancelDelay();
    if (toggleGroup) DelayedActionDispatcher::startFrames(*this, [this] { CheckToggles(); }, 1);
}

void ToggleGroupEventMessenger::CheckToggles() {
    // Tested again, since the group may have gone during the frame of waiting. A direct call
    // answers at once.
    if (toggleGroup) (toggleGroup->anyOn() ? onAnyToggleSelected : onNoToggleSelected).raise();
}

void ToggleGroupEventMessenger::CancelDelay() { DelayedActionDispatcher::cancel(*this); }
