/*
 * Places the target on the table and tells which ring a point falls in.
 */
#include "game/table/render/markers/TargetRingController.h"

#include "engine/scene/Transform.h"
#include "game/core/maths/MathUtil.h"

Vec3 TargetRingController::position() const { return transform().position(); }
void TargetRingController::setPosition(Vec3 position) { transform().setPosition(flatten(position)); }

// A ring includes its edge: with radii 1, 2 and 3, a distance of 2 gives index 1, and 3.5 gives
// none.
std::optional<int> TargetRingController::getRingIndex(Vec3 point) const {
    const float away = length(flatten(point - position()));
    for (std::size_t i = 0; i < radii.size(); ++i)
        if (radii[i] >= away) return static_cast<int>(i);
    return std::nullopt;
}

void TargetRingController::animateOn(bool) { object().setActive(true); }
void TargetRingController::animateOff(bool) { object().setActive(false); }
