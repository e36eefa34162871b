/*
 * Adds press events and a short pop to a button, and can lock a button after its use. A left
 * release inside the button leads from `onPointerUp` to `processButtonPress`, which raises
 * `onPress`, starts the pop and raises `onRelease` at once or when the tween completes.
 * `LockButtonOnPress` hooks itself to these events when it wakes.
 */
#include "game/ui/framework/lists/PressEffects.h"

#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Rects.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"

void PressEffectButtonBase::describe(TypeDescription<PressEffectButtonBase>& type) {
    type.base<Button>()
        .field("onDown", &PressEffectButtonBase::onDown)
        .field("onPress", &PressEffectButtonBase::onPress)
        .field("onRelease", &PressEffectButtonBase::onRelease)
        .field("isImmediate", &PressEffectButtonBase::isImmediate)
        .field("animationEnabled", &PressEffectButtonBase::animationEnabled)
        .operation("processButtonPress", &PressEffectButtonBase::processButtonPress);
}

void PressEffectButton::describe(TypeDescription<PressEffectButton>& type) {
    type.name("PressEffectButton").base<PressEffectButtonBase>();
}

void UtilsPressEffectButton::describe(TypeDescription<UtilsPressEffectButton>& type) {
    type.name("UtilsPressEffectButton").base<PressEffectButtonBase>();
}

// The size at waking is the resting size that presses and pops return to, so it must be right by
// then.
void PressEffectButtonBase::onWake() { defaultScale = transform().localScale(); }

void PressEffectButtonBase::onPointerDown(PointerEvent& event) {
    transform().setLocalScale(defaultScale);
    if (event.button != PointerButton::Left) return;
    if (interactable()) onDown.raise();
    Button::onPointerDown(event);
}

void PressEffectButtonBase::onPointerUp(PointerEvent& event) {
    transform().setLocalScale(defaultScale);
    if (event.button != PointerButton::Left) return;
    Button::onPointerUp(event);
    // The base has handled the release by now. A drag, a canceled press or a button that can't be
    // used ends here without `onPress`.
    if (event.dragging || event.canceled || !isInteractable()) return;
    if (contains(rectOf(*this), event.position, event.pressCamera.get())) processButtonPress();
}

void PressEffectButtonBase::processButtonPress() {
    onPress.raise();
    currentTween.kill();
    if (animationEnabled) {
        Transform& target = targetGraphic ? targetGraphic->transform() : transform();
        // Drops to 95 percent at once and grows back within a quarter of a second.
        target.setLocalScale(defaultScale * 0.95f);
        TweenOptions options{.ease = Ease::InOutCubic, .alsoOwnedBy = this};
        if (!isImmediate) options.onComplete = [this] { onRelease.raise(); };
        currentTween = tweenScale(target, defaultScale, 0.25f, std::move(options));
    }
    // Covers the two cases in which no tween will raise it, so one press isn't told twice.
    if (isImmediate || !animationEnabled) onRelease.raise();
}

void LockButtonOnPress::describe(TypeDescription<LockButtonOnPress>& type) {
    type.name("LockButtonOnPress")
        .base<Component>()
        .operation("setButtonEnabled", &LockButtonOnPress::setButtonEnabled);
}

// A `UtilsPressEffectButton` is a `Button` too, so both hooks apply to it; the second to fire sets
// the same values again.
void LockButtonOnPress::onWake() {
    const auto lock = [this] { setButtonEnabled(false); };
    if (auto* const button = getComponent<Button>()) button->onClick.add(*this, lock);
    if (auto* const button = getComponent<UtilsPressEffectButton>()) button->onPress.add(*this, lock);
}

void LockButtonOnPress::setButtonEnabled(bool enabled) {
    auto* const button = getComponent<Button>();
    if (!button) return;
    button->setInteractable(enabled);
    button->setEnabled(enabled);
}

void ButtonAudio::describe(TypeDescription<ButtonAudio>& type) { type.name("ButtonAudio").base<Component>(); }
