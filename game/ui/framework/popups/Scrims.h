// What lies around a modal, and the ways out of it. The kit's frames bring what they need of this.
#pragma once
#include "engine/base/Ref.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class CanvasGroup;

// A tap on its object closes the screen around it: a cross, a "Not now", a scrim. On a scrim, the tap that ends the
// typing of a text does no more than that.
class DismissButton : public Component, public PointerDownHandler, public PointerClickHandler {
public:
    static void describe(TypeDescription<DismissButton>& type);

    void onPointerDown(PointerEvent& event) override;
    void onPointerClick(PointerEvent& event) override;

protected:
    void onWake() override;

private:
    void dismissScreen() const;

    Ref<Object> onlyWith;  // it does nothing while this is switched off
    bool endsTyping = false;
};

// For a modal whose root is what grows: its scrim keeps its size on the screen, and fades as the modal comes and goes.
class GrowModalWithScrim : public Component {
public:
    static void describe(TypeDescription<GrowModalWithScrim>& type);

protected:
    void onWake() override;
    void onLate() override;

private:
    void fadeTo(float alpha);

    Ref<CanvasGroup> scrim;
    Tween scrimTween;
};
