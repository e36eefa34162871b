/*
 * Turns a distance along a path into the pose of an object. Frames with a speed other than zero
 * advance the distance, and any change of path or distance goes through `setPosition`, which
 * brings it into range before `place` moves the object.
 */
#include "engine/rig/PathCart.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

void PathCart::describe(TypeDescription<PathCart>& type) {
    type.name("PathCart")
        .base<Component>()
        .property("path", &PathCart::path, &PathCart::setPath)
        .property("position", &PathCart::position, &PathCart::setPosition)
        .field("speed", &PathCart::speed);
}

void PathCart::setPath(Path path) {
    way = std::move(path);
    // The old distance may lie past the end of the new path; this also moves the object at once.
    setPosition(travelled);
}

void PathCart::setPosition(float position) {
    // On an open path of length 10, a position of 12 becomes 10 and -1 becomes 0.
    travelled =
        way.isLooped() && way.length() > 0 ? repeat(position, way.length()) : std::clamp(position, 0.f, way.length());
    if (!way.points().empty()) place();
}

void PathCart::onFrame() {
    if (speed != 0) setPosition(travelled + speed * gameClock().deltaTime());
}

void PathCart::place() {
    transform().setLocalPosition(way.pointAt(travelled));
    transform().setLocalRotation(lookRotation(way.directionAt(travelled)));
}
