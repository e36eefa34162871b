#pragma once
#include "engine/math/Vec.h"

struct AightRuzuDuzuBallsSortingManager {
    static constexpr Vec3 AIGHT_BALL_POS{0.6156551f, 0.035f, 0};  // the black ball's spot
};
