/*
 * Moves its object around the place where it stood on the first frame, which is the centre of the
 * circle and not a point on it. Height swings at half the rate, so one rise and fall takes two
 * rounds.
 */
#include "game/table/cameras/BirdBehavior.h"

#include <cmath>

#include "engine/async/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

void BirdBehavior::describe(TypeDescription<BirdBehavior>& type) {
    type.name("BirdBehavior")
        .base<Component>()
        .field("circleRadius", &BirdBehavior::circleRadius)
        .field("yVariation", &BirdBehavior::yVariation)
        .field("speed", &BirdBehavior::speed);
}

void BirdBehavior::onFirstFrame() { center = previousPosition = transform().position(); }

void BirdBehavior::onFrame() {
    const float angle = speed * static_cast<float>(gameClock().time());
    const Vec3 position =
        center + Vec3{circleRadius * std::cos(angle), yVariation * std::sin(angle / 2), circleRadius * std::sin(angle)};
    // The heading is the step just made, so it must be set before previousPosition is overwritten.
    transform().setForward(position - previousPosition);
    transform().setPosition(position);
    previousPosition = position;
}
