// Buttons that pop when they are released, and buttons that work once.
#pragma once
#include "engine/canvas/Button.h"

class PressEffectButtonBase : public Button {
public:
    static void describe(TypeDescription<PressEffectButtonBase>& type);
    Event<> onDown;
    Event<> onPress;           // first, on a release inside the button
    Event<> onRelease;         // when the pop has ended
    bool isImmediate = false;  // `onRelease` comes as the pop begins
    bool animationEnabled = true;

    void processButtonPress();
    void onPointerDown(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;

protected:
    void onWake() override;

private:
    Vec3 defaultScale = Vec3::one();
    Tween currentTween;
};

class PressEffectButton : public PressEffectButtonBase {
public:
    static void describe(TypeDescription<PressEffectButton>& type);
};

// The kind whose press, not only whose click, trips a `LockButtonOnPress`.
class UtilsPressEffectButton : public PressEffectButtonBase {
public:
    static void describe(TypeDescription<UtilsPressEffectButton>& type);
};

// The first click disables the button on its object, until the screen enables it again.
class LockButtonOnPress : public Component {
public:
    static void describe(TypeDescription<LockButtonOnPress>& type);
    void setButtonEnabled(bool enabled);

protected:
    void onWake() override;
};

// A marker: the sounds of a button are its `AudioStateManager`'s.
class ButtonAudio : public Component {
public:
    static void describe(TypeDescription<ButtonAudio>& type);
};
