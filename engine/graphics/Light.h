// A light as data: what the table is lit by comes from its light rig through the global shader values.
#pragma once
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

enum class LightType { Directional, Point, Spot };

class Light : public Component {
public:
    static void describe(TypeDescription<Light>& type);
    LightType type = LightType::Point;
    Color color = Color::white();
    float intensity = 1, range = 10;
    float spotAngle = 30;  // in degrees
};
