// What the game's buttons, toggles and sliders have in common: they shrink under a finger, sound, and turn grey when
// they can't be pressed.
#pragma once
#include <optional>

#include "engine/canvas/Button.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Toggle.h"

class AudioStateManager;
class CanvasGroup;
class UIMaterialSwitcher;

template<class Control>
class PressableControl : public Control {
public:
    static void describe(TypeDescription<PressableControl>& type);
    static constexpr Vec3 pressedScale{0.95f, 0.95f, 1};

    Event<> pointerDown, pointerUp, pointerExit;  // only while it takes touches
    Ref<CanvasGroup> canvasGroup;                 // that of its object unless set
    bool tweenOnPress = true;
    Ref<Transform> optionalTweenTarget;  // shrinks in place of the control
    float releaseTweenDuration = 0.5f;
    Ref<UIMaterialSwitcher> uiMaterialSwitcher;
    Ref<AudioStateManager> audioStateManager;

    void SetInteractable(bool interactableEnabled);
    void SetInteractableTrue() { SetInteractable(true); }
    void SetInteractableFalse() { SetInteractable(false); }
    void SetBlocksRaycasts(bool blocksRaycasts);

    void onPointerDown(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;
    void onPointerExit(PointerEvent& event) override;

protected:
    virtual bool isIgnored(const PointerEvent& /*event*/) const { return !this->interactable(); }
    void onWake() override;
    void onDisabled() override;

private:
    // Also true for the finger under which it turned grey: it still has to grow back.
    bool letsGo(const PointerEvent& event) const { return heldBy == event.pointerId || !isIgnored(event); }
    void scaleTo(Vec3 scale, float seconds);
    Ref<Transform> tweenTarget;
    std::optional<int> heldBy;  // finger
    Tween pressTween;
};
extern template class PressableControl<Button>;
extern template class PressableControl<Toggle>;
extern template class PressableControl<Slider>;
