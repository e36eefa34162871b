/*
 * Turns the changes and clicks of a toggle into separate events and sounds. Changes of value
 * arrive through onValueChanged at OnIsOnChanged(), which compares them with toggled and reports
 * only real ones. onPointerClick() raises its own events first and then hands the click to the
 * base.
 */
#include "game/ui/toolkit/TavToggle.h"

#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/AudioStateManager.h"
#include "game/ui/toolkit/UIMaterialSwitcher.h"

void TavToggle::describe(TypeDescription<TavToggle>& type) {
    type.name("TavToggle")
        .base<PressableControl<Toggle>>()
        .field("onPointerClick", &TavToggle::pointerClick)
        .field("onIsOnTrue", &TavToggle::onIsOnTrue)
        .field("onIsOnFalse", &TavToggle::onIsOnFalse)
        .field("onPointerClickIsOnTrue", &TavToggle::onPointerClickIsOnTrue)
        .field("onPointerClickIsOnFalse", &TavToggle::onPointerClickIsOnFalse)
        .field("disableOnClick", &TavToggle::disableOnClick)
        .operation("SetIsOnToOffWithoutNotification", &TavToggle::SetIsOnToOffWithoutNotification);
}

void TavToggle::onFirstFrame() {
    onValueChanged.add(*this, [this](bool) { OnIsOnChanged(isOn()); });
    // toggled starts false, so a toggle that begins on raises onIsOnTrue here, and one that begins
    // off raises nothing.
    OnIsOnChanged(isOn());
}

void TavToggle::SetIsOnToOffWithoutNotification() {
    // Left true, toggled would make OnIsOnChanged() swallow the next switch to on.
    toggled = false;
    setIsOnWithoutNotify(false);
}

void TavToggle::OnIsOnChanged(bool isOnEnabled) {
    if (isOnEnabled == toggled) return;
    if (audioStateManager) audioStateManager->PlayToggle();
    (isOnEnabled ? onIsOnTrue : onIsOnFalse).raise();
    toggled = isOnEnabled;
}

void TavToggle::onPointerClick(PointerEvent& event) {
    if (isIgnored(event)) return;
    if (uiMaterialSwitcher) uiMaterialSwitcher->SwitchMaterial(disableOnClick);
    if (audioStateManager) audioStateManager->PlayRelease();
    SetBlocksRaycasts(!disableOnClick);
    pointerClick.raise();
    (isOn() ? onPointerClickIsOnFalse : onPointerClickIsOnTrue).raise();
    // Comes last, because isOn() above must still read the old state: a toggle that is on asks for
    // off.
    PressableControl::onPointerClick(event);
}
