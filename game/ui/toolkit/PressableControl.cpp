/*
 * Adds press feedback to a control and passes the pointer events on to it. A press stores the
 * finger in `heldBy` and shrinks the target; a release or an exit passes `letsGo` before the
 * target grows back. All scaling goes through `scaleTo`, which keeps a single tween in
 * `pressTween`.
 */
#include "game/ui/toolkit/PressableControl.h"

#include "engine/canvas/Canvas.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/AudioStateManager.h"
#include "game/ui/toolkit/UIMaterialSwitcher.h"

template<class Control>
void PressableControl<Control>::describe(TypeDescription<PressableControl>& type) {
    type.template base<Control>()
        .field("onPointerDown", &PressableControl::pointerDown)
        .field("onPointerUp", &PressableControl::pointerUp)
        .field("onPointerExit", &PressableControl::pointerExit)
        .field("canvasGroup", &PressableControl::canvasGroup)
        .field("tweenOnPress", &PressableControl::tweenOnPress)
        .field("optionalTweenTarget", &PressableControl::optionalTweenTarget)
        .field("releaseTweenDuration", &PressableControl::releaseTweenDuration)
        .field("uiMaterialSwitcher", &PressableControl::uiMaterialSwitcher)
        .field("audioStateManager", &PressableControl::audioStateManager)
        .operation("SetInteractable", &PressableControl::SetInteractable)
        .operation("SetInteractableTrue", &PressableControl::SetInteractableTrue)
        .operation("SetInteractableFalse", &PressableControl::SetInteractableFalse)
        .operation("SetBlocksRaycasts", &PressableControl::SetBlocksRaycasts);
}

template<class Control>
void PressableControl<Control>::onWake() {
    // The target is chosen once, on waking; setting `optionalTweenTarget` later changes nothing.
    tweenTarget = optionalTweenTarget ? optionalTweenTarget : Ref<Transform>(&this->transform());
    if (!canvasGroup) canvasGroup = this->template getComponent<CanvasGroup>();
}

template<class Control>
void PressableControl<Control>::onDisabled() {
    Control::onDisabled();
    // Without this, the finger held before would still pass `letsGo` after the control is enabled
    // again.
    heldBy.reset();
    // A popup closes with its button still shrunk, which would be seen when it opens again.
    if (!(pressTween == Tween())) scaleTo(Vec3::one(), 0);
}

template<class Control>
void PressableControl<Control>::SetInteractable(bool interactableEnabled) {
    this->setInteractable(interactableEnabled);
    // The switcher gets the opposite value: true stands for the grey look.
    if (uiMaterialSwitcher) uiMaterialSwitcher->SwitchMaterial(!interactableEnabled);
}

template<class Control>
void PressableControl<Control>::SetBlocksRaycasts(bool blocksRaycasts) {
    if (canvasGroup) canvasGroup->blocksRaycasts = blocksRaycasts;
}

template<class Control>
void PressableControl<Control>::scaleTo(Vec3 scale, float seconds) {
    // The old tween has to stop first, or a slow release would go on growing the target against a
    // new press.
    pressTween.kill();
    if (tweenOnPress && tweenTarget) pressTween = tweenScale(*tweenTarget, scale, seconds, {.ease = Ease::OutQuint});
}

template<class Control>
void PressableControl<Control>::onPointerDown(PointerEvent& event) {
    if (isIgnored(event)) return;
    heldBy = event.pointerId;
    scaleTo(pressedScale, 0);
    if (audioStateManager) audioStateManager->PlayPress();
    Control::onPointerDown(event);  // first: listeners see a slider's value under the finger
    pointerDown.raise();
}

template<class Control>
void PressableControl<Control>::onPointerUp(PointerEvent& event) {
    // Has to be asked before `heldBy` is cleared, since it compares the two. If the control was
    // turned off under the finger, it grows back but `pointerUp` stays silent.
    if (!letsGo(event)) return;
    heldBy.reset();
    scaleTo(Vec3::one(), releaseTweenDuration);
    if (!isIgnored(event)) pointerUp.raise();
    Control::onPointerUp(event);
}

template<class Control>
void PressableControl<Control>::onPointerExit(PointerEvent& event) {
    // `heldBy` is kept here, so the later release of the same finger still gets through.
    if (!letsGo(event)) return;
    scaleTo(Vec3::one(), 0);
    if (!isIgnored(event)) pointerExit.raise();
    Control::onPointerExit(event);
}

// The templates are defined in this file and the header declares these three extern, so a further
// control type needs a line in both places to link.
template class PressableControl<Button>;
template class PressableControl<Toggle>;
template class PressableControl<Slider>;
