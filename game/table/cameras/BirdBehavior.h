// Flies its object in a circle, up and down.
#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class BirdBehavior : public Component {
public:
    static void describe(TypeDescription<BirdBehavior>& type);
    float circleRadius = 5, yVariation = 2, speed = 1;

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    Vec3 center, previousPosition;
};
