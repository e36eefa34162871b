// Balls on a real table, for tests and benchmarks of the simulation.
#pragma once
#include <cmath>
#include <fstream>

#include "tools/ShotFile.h"

inline shotfile::Json readJson(const std::string& file) {
    std::ifstream in(file);
    return shotfile::Json::parse(in);
}

inline std::shared_ptr<const PoolTablePhysicsBody> tableOfSize(int feet) {
    const auto json = readJson("content/table/" + std::to_string(feet) + "-foot.json");
    return std::make_shared<PoolTablePhysicsBody>(shotfile::toTable(json));
}

inline BallBody ballAt(int id, double x, double z) {
    const FVector3 position{Fix64(x), PoolPhysicsConstants::poolBallRadius, Fix64(z)};
    return std::make_shared<PoolBallPhysicsBody>(position, FQuat::identity, id);
}

// A strike through the ball's middle; the impulse of a hard break is about 1.
inline FImpulse strikeTowards(const BallBody& ball, double x, double z, double impulse) {
    const double towardsX = x - static_cast<double>(ball->position.x),
                 towardsZ = z - static_cast<double>(ball->position.z);
    const double length = std::hypot(towardsX, towardsZ);
    const FVector3 direction{Fix64(towardsX / length), {}, Fix64(towardsZ / length)};
    return {ball->position - direction * ball->radius, direction * Fix64(impulse), Fix64::half};
}

// The reports of one kind, in their order.
template<class Report>
std::vector<const Report*> reportsOf(const SimProgressList& reports) {
    std::vector<const Report*> found;
    for (const auto& report : reports)
        if (const auto* match = dynamic_cast<const Report*>(report.get())) found.push_back(match);
    return found;
}
