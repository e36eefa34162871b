// The spin button: a cue ball with a dot where the tip strikes.
#pragma once
#include "engine/async/Promise.h"
#include "engine/motion/Tween.h"
#include "game/table/shot/ShotPanelButton.h"

class RectTransform;

class SpinButtonController : public ShotPanelButton {
public:
    static void describe(TypeDescription<SpinButtonController>& type);
    void enable() override;
    // The cue ball's edge is at 1.
    Promise<> setLocalDotPosition(Vec3 shotPosition2D, bool instant);
    void applySpinLimits(float maxSpin);

protected:
    void open() override;
    void drag(const PointerEvent& event) override;

private:
    float edge() const;
    void setCueDisplacement(bool updatePreviewLine);

    Ref<RectTransform> cueBoundary, target, maxSpinBoundary;  // the ball, the dot, the ring of what the cue can do
    Tween moveOfDot;
};
