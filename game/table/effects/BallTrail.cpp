/*
 * Records where its object is in each late step and gives the line the recent places that lie
 * clear of the ball.
 */
#include "game/table/effects/BallTrail.h"

#include "engine/async/Clock.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

void BallTrail::describe(TypeDescription<BallTrail>& type) {
    type.name("BallTrail").base<Component>().field("seconds", &BallTrail::seconds);
}

static constexpr float clearOfBall = 0.036f;  // a trail that begins inside cuts through the ball's face

void BallTrail::onLate() {
    const double now = gameClock().time();
    // The new place has age zero, so with a seconds value of zero or more the trimming below stops
    // at it and the queue doesn't run empty.
    way.push_front({now, transform().position()});
    while (now - way.back().time > seconds) way.pop_back();
    std::vector<Vec3> points;
    for (const Place& place : way)
        if (distance(place.position, transform().position()) > clearOfBall) points.push_back(place.position);
    if (auto* const line = getComponent<LineRenderer>()) line->setPositions(points);
}
