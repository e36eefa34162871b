#include "game/table/effects/BallTrail.h"

#include "engine/async/Clock.h"
#include "engine/base/TypeDescription.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/scene/Transform.h"

void BallTrail::describe(TypeDescription<BallTrail>& type) {
    type.name("BallTrail").base<Component>().field("seconds", &BallTrail::seconds);
}

void BallTrail::onLate() {
    const double now = gameClock().time();
    way.push_front({now, transform().position()});
    while (now - way.back().time > seconds) way.pop_back();
    std::vector<Vec3> points;
    for (const Place& place : way) points.push_back(place.position);
    if (auto* const line = getComponent<LineRenderer>()) line->setPositions(points);
}
