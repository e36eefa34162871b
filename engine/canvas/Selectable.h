// What can be pressed: the base of all controls, with their looks.
#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/motion/Tween.h"

enum class ControlState { Normal, Highlighted, Pressed, Disabled };

class Selectable : public Component,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public PointerEnterHandler,
                   public PointerExitHandler {
public:
    static void describe(TypeDescription<Selectable>& type);

    // The stored flag. `isInteractable` also asks the groups above.
    bool interactable() const { return takesTouches; }
    void setInteractable(bool interactable);
    bool isInteractable() const;

    Ref<Graphic> targetGraphic;  // shows the state; none: the first graphic of the object

    // Makes the state visible; the base tints the target graphic and tells the object's `Looks`. `instant`: without a
    // transition.
    virtual void showState(ControlState state, bool instant);
    ControlState state() const;
    // Once a frame: the mouse is a hand over what can be pressed.
    static void showCursor();

    void onPointerDown(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;
    void onPointerEnter(PointerEvent& event) override;
    void onPointerExit(PointerEvent& event) override;

protected:
    void onEnabled() override;
    void onDisabled() override;
    void refreshState(bool instant = false);
    void showLook(const std::string& name, bool isShown, bool instant);

private:
    bool takesTouches = true, isPressed = false, isUnderPointer = false;
    bool hasLeft = false;  // the pointer that presses it: letting go there does nothing
    Tween fade;
};
