// The slider of the game's screens, also used as a progress bar: it answers a finger like the buttons, and tweens.
#pragma once
#include "engine/math/Curve.h"
#include "game/ui/toolkit/PressableControl.h"

class TavSlider : public PressableControl<Slider> {
public:
    static void describe(TypeDescription<TavSlider>& type);
    float targetValue = 1, tweenDuration = 1;
    Curve tweenCurve;  // without keys it is straight
    Event<> onValueTweenStart, onValueTweenComplete, onValueHitMax;

    void SetValue(float newValue);  // ends a tween
    void SetSliderTargetValue(float value) { targetValue = value; }
    void ModifyTweenDuration(float durationInSeconds) { tweenDuration = durationInSeconds; }
    void TweenValue();
    void FireOnValueHitMax() { onValueHitMax.raise(); }
    void SetInteractable(bool interactableEnabled);  // off, it lets touches through
    void SetInteractableTrue() { SetInteractable(true); }
    void SetInteractableFalse() { SetInteractable(false); }
    void Cleanup() { valueTween.kill(); }

protected:
    void onDisabled() override;

private:
    Tween valueTween;
};
