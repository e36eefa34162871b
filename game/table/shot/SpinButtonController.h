// The spin button: a cue ball with a dot where the tip strikes.
#pragma once
#include "engine/motion/Tween.h"
#include "game/table/shot/ShotPanelButton.h"

class RectTransform;

class SpinButtonController : public ShotPanelButton {
public:
    static void describe(TypeDescription<SpinButtonController>& type);
    // The cue ball's edge is at 1.
    void setLocalDotPosition(Vec2 spin, bool instant);

protected:
    void showCue(const NewCueStickController& cue, bool instant) override;
    void drag(Vec2 way, NewCueStickController& cue) override;

private:
    float edge() const;

    Ref<RectTransform> cueBoundary;      // the ball
    Ref<RectTransform> target;           // the dot
    Ref<RectTransform> buttonDot;        // the same on the closed button
    Ref<RectTransform> maxSpinBoundary;  // a ring around what the cue can do
    Tween moveOfDot;
};
