// Marks the collider of a rail with its id: rail i runs from pocket i to the next one.
#pragma once
#include "engine/scene/Component.h"

class RailListener : public Component {
public:
    static void describe(TypeDescription<RailListener>& type);
    int id = 0;
};
