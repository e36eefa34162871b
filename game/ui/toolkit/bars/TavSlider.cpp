/*
 * Moves a slider to a value either at once or by a tween, with one tween handle shared by both
 * ways. Setting, tweening and disabling all kill the running tween first, so at most one drives
 * the value.
 */
#include "game/ui/toolkit/bars/TavSlider.h"

#include "engine/types/TypeDescription.h"

void TavSlider::describe(TypeDescription<TavSlider>& type) {
    type.name("TavSlider")
        .base<PressableControl<Slider>>()
        .field("targetValue", &TavSlider::targetValue)
        .field("tweenDuration", &TavSlider::tweenDuration)
        .field("tweenCurve", &TavSlider::tweenCurve)
        .field("onValueTweenStart", &TavSlider::onValueTweenStart)
        .field("onValueTweenComplete", &TavSlider::onValueTweenComplete)
        .field("onValueHitMax", &TavSlider::onValueHitMax)
        .operation("SetValue", &TavSlider::SetValue)
        .operation("SetSliderTargetValue", &TavSlider::SetSliderTargetValue)
        .operation("ModifyTweenDuration", &TavSlider::ModifyTweenDuration)
        .operation("TweenValue", &TavSlider::TweenValue)
        .operation("FireOnValueHitMax", &TavSlider::FireOnValueHitMax)
        .operation("SetInteractable", &TavSlider::SetInteractable)
        .operation("SetInteractableTrue", &TavSlider::SetInteractableTrue)
        .operation("SetInteractableFalse", &TavSlider::SetInteractableFalse)
        .operation("Cleanup", &TavSlider::Cleanup);
}

// Without the kill, a running tween would go on writing its own values over this one.
// onValueHitMax is not raised here, even when the value is the maximum.
void TavSlider::SetValue(float newValue) {
    Cleanup();
    setValue(newValue);
}

void TavSlider::TweenValue() {
    Cleanup();
    // The target and the maximum are read when the tween ends, while the tween got its own end
    // value at the start. A target changed midway therefore affects this test but not the
    // movement. At a target of 1 with a maximum of 1, completion is raised first, then the hit.
    const auto complete = [this] {
        onValueTweenComplete.raise();
        if (targetValue >= maxValue()) FireOnValueHitMax();
    };
    valueTween = tween(*this, &Slider::value, &Slider::setValue, targetValue, tweenDuration,
                       {.ease = tweenCurve, .onStart = [this] { onValueTweenStart.raise(); }, .onComplete = complete});
}

void TavSlider::SetInteractable(bool interactableEnabled) {
    PressableControl::SetInteractable(interactableEnabled);
    SetBlocksRaycasts(interactableEnabled);
}

void TavSlider::onDisabled() {
    Cleanup();
    PressableControl::onDisabled();
}
