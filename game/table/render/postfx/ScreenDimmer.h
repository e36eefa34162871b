// Darkens the scene along a curve for the length of an effect.
#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class ScreenDimmer : public Component {
public:
    static void describe(TypeDescription<ScreenDimmer>& type);

    float EffectTimeLength = 5;  // seconds
    float MaxDimFactor = 0.5f;
    Curve Animation;  // over the length of the effect, from 0 to 1

    void play();
    void stop();

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    void dim(float value) const;
    bool effectIsActive = false;
    float effectTime = 0, effectRate = 1;
};
