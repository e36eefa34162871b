/*
 * Closes a screen on a tap and fades the scrim behind a growing modal. DismissButton listens to a
 * Button on its object or, without one, to the pointer itself, and passes the tap to the screen
 * above it. GrowModalWithScrim follows its screen's show and hide events and corrects the scrim's
 * scale every frame.
 */
#include "game/ui/framework/popups/Scrims.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/device/Device.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/views/UIScreen.h"

void DismissButton::describe(TypeDescription<DismissButton>& type) {
    type.name("DismissButton").base<Component>().field("onlyWith", &DismissButton::onlyWith);
}

// Where there is a button, that decides what counts as a tap.
void DismissButton::onWake() {
    if (Button* const button = getComponent<Button>()) button->onClick.add(*this, [this] { dismissScreen(); });
}

// Noted on the way down, because the keyboard may already be gone when the click arrives.
void DismissButton::onPointerDown(PointerEvent&) { endsTyping = device().keyboard.isVisible(); }

void DismissButton::onPointerClick(PointerEvent&) {
    // With a Button present its onClick has the say, and dismissing here as well would do it
    // twice.
    if (!getComponent<Button>() && !endsTyping) dismissScreen();
}

void DismissButton::dismissScreen() const {
    if (!enabled() || (onlyWith && !onlyWith->isActive())) return;
    if (UIScreen* const screen = getComponentInParent<UIScreen>()) screen->dismiss();
}

void GrowModalWithScrim::describe(TypeDescription<GrowModalWithScrim>& type) {
    type.name("GrowModalWithScrim").base<Component>().field("scrim", &GrowModalWithScrim::scrim, required);
}

void GrowModalWithScrim::onWake() {
    scrim->alpha = 0;
    const Ref<UIScreen> screen = getComponent<UIScreen>();
    screen->onSHOW.add(*this, [this] { fadeTo(1); });
    screen->onHIDE.add(*this, [this] { fadeTo(0); });
}

void GrowModalWithScrim::fadeTo(float alpha) {
    // A fade that still runs is ended first, or two tweens would write the same alpha.
    scrimTween.kill();
    scrimTween = tween(*scrim, &CanvasGroup::alpha, alpha, 0.2f);
}

void GrowModalWithScrim::onLate() {
    const float grown = transform().localScale().x;
    // The inverse cancels the modal's scale: at 0.5 the scrim gets 2, and 0.5 * 2 = 1. Only x is
    // read, so the modal has to grow evenly. Zero has no inverse, and the scrim then keeps its
    // last scale.
    if (grown != 0) scrim->transform().setLocalScale(Vec3{1, 1, 1} / grown);
}
