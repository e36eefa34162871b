// A circle that shows how far something may be moved.
#pragma once
#include "engine/scene/Component.h"

class CircleMovementAreaHighLight : public Component {
public:
    static void describe(TypeDescription<CircleMovementAreaHighLight>& type);
    void setRadius(float radius);  // in the world, whatever the scale of the parents
};
