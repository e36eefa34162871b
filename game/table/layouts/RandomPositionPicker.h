// Picks places in a level box. Its front is the side towards +x, where the rack lies.
#pragma once
#include <cstdint>

#include "engine/math/Bounds.h"

struct RandomPositionPicker {
    Bounds bounds;
    float yPosition = 0;

    Vec3 getTopLeftCorner() const { return corner(1, 1); }
    Vec3 getTopRightCorner() const { return corner(1, -1); }
    Vec3 getBottomRightCorner() const { return corner(-1, -1); }
    Vec3 getBottomLeftCorner() const { return corner(-1, 1); }

    Vec3 getPositionNearFrontEdge() const;  // in its middle half
    Vec3 getPositionNearSideEdges() const;
    Vec3 getPositionNearRightEdge() const;
    Vec3 getPositionNearLeftEdge() const;
    // Anywhere inside; the same seed gives the same place on every machine.
    Vec3 getRandomPosition(std::int32_t seed) const;

private:
    Vec3 corner(float x, float z) const {
        return {bounds.center.x + x * bounds.extents.x, yPosition, bounds.center.z + z * bounds.extents.z};
    }
};
