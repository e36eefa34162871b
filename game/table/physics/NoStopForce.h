// A trap ring on the cloth: the cue ball must not come to rest inside.
#pragma once
#include "engine/math/Vec.h"
#include "engine/types/Described.h"

struct NoStopForce {
    static void describe(TypeDescription<NoStopForce>& type);
    NoStopForce() = default;
    NoStopForce(Vec3 position, float radius) : pointOfOrigin(position.x, 0, position.z), radius(radius) {}

    Vec3 pointOfOrigin;
    float radius = 0;
};
