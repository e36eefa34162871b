/*
 * Picks places along the edges with the shared generator, but anywhere in the box with a generator
 * of its own, so that the latter depends on nothing but the seed and the box.
 */
#include "game/table/layouts/RandomPositionPicker.h"

#include "game/table/layouts/PoolUtils.h"

Vec3 RandomPositionPicker::getPositionNearFrontEdge() const {
    return lerp(getTopLeftCorner(), getTopRightCorner(), 0.5f + sharedRandom().range(-0.25f, 0.25f));
}

Vec3 RandomPositionPicker::getPositionNearSideEdges() const {
    return sharedRandom().range(0, 2) == 1 ? getPositionNearRightEdge() : getPositionNearLeftEdge();
}

Vec3 RandomPositionPicker::getPositionNearRightEdge() const {
    return lerp(getTopRightCorner(), getBottomRightCorner(), sharedRandom().range(0.f, 1.f));
}

Vec3 RandomPositionPicker::getPositionNearLeftEdge() const {
    return lerp(getTopLeftCorner(), getBottomLeftCorner(), sharedRandom().range(0.f, 1.f));
}

Vec3 RandomPositionPicker::getRandomPosition(std::int32_t seed) const {
    SeededRandom random(seed);
    // x takes the first number and z the second; swapping the two lines would move the places that
    // seeds give.
    const float x = bounds.center.x + PoolUtils::getRandom(random, -bounds.extents.x, bounds.extents.x);
    const float z = bounds.center.z + PoolUtils::getRandom(random, -bounds.extents.z, bounds.extents.z);
    return {x, yPosition, z};
}
