// A simulated path with as few points as its bends allow, ready to be drawn on the cloth.
#pragma once
#include <optional>
#include <span>
#include <vector>

#include "engine/math/Vec.h"

class SimLineCache {
public:
    // The way of a ball's middle. `atTable` lays all of it on the cloth, for a shadow; else it rises where the ball
    // flies. `end` replaces the last point.
    void setPositions(std::span<const Vec3> path, std::optional<Vec3> end, bool atTable);
    void clear();

    std::span<const Vec3> positions() const { return points; }
    float totalLineLength() const { return length; }
    Vec3 startingDirection() const { return direction; }

private:
    void thin(Vec3 end);
    void add(Vec3 point);

    std::vector<Vec3> laid;  // the path on the cloth, before it is thinned
    std::vector<Vec3> points;
    float length = 0;
    Vec3 direction;
};
