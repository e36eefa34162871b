/*
 * Turns the fixed-point paths of a preview into float points for the scene and finds the balls
 * they belong to. reset clears the last preview and lends out the path object, the simulation
 * fills it, and take brings it back and derives the directions. Both calls need the same balls in
 * the same order.
 */
#include "game/table/physics/PartialPoolPhysicsSimulationData.h"

#include "game/core/maths/MathUtil.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"

namespace {

using Data = PartialPoolPhysicsSimulationData;

Data::Points toScene(const PreviewPaths::Points& points) {
    Data::Points converted;
    converted.reserve(points.size());
    for (const FVector3& point : points) converted.push_back(point.to<Vec3>());
    return converted;
}

// Matches by index: simBalls must follow the order of balls, and hold at least as many entries. No
// body, or one that is not among them, gives null.
PoolBall* ballOf(const BallBody& body, const PreviewPaths& paths, const std::vector<Ref<PoolBall>>& balls) {
    for (std::size_t i = 0; body && i < balls.size(); ++i)
        if (paths.simBalls[i] == body) return balls[i].get();
    return nullptr;
}

BallListener* listenerOf(const Ref<PoolBall>& ball) { return ball ? ball->listener.get() : nullptr; }

}  // namespace

PreviewPaths PartialPoolPhysicsSimulationData::reset(const std::vector<Ref<PoolBall>>& balls) {
    // Moved out before the object is cleared, or the assignment would throw away the path object
    // that is to be used again.
    PreviewPaths reused = std::move(paths);
    *this = {};
    BallBodies bodies;
    // Each ball needs a listener with a body by now; neither is checked.
    for (const Ref<PoolBall>& ball : balls) bodies.push_back(ball->listener->ballPhysics->body);
    reused.reset(bodies);
    return reused;
}

void PartialPoolPhysicsSimulationData::take(PreviewPaths finished, const std::vector<Ref<PoolBall>>& balls) {
    paths = std::move(finished);
    cueballPositions = toScene(paths.cueballPositions);
    kickLinePositions = toScene(paths.kickLinePositions);
    cueballReflectionPositions = toScene(paths.cueballReflectionPositions);
    targetBallPositions = toScene(paths.targetBallPositions);
    targetBallReflectionPositions = toScene(paths.targetBallReflectionPositions);
    comboBallPositions = toScene(paths.comboBallPositions);
    cueballHitTargetBallOrRail = paths.cueballHitTargetBallOrRail;
    targetBallCollisionType = paths.targetBallCollisionType;
    kickLineTableCollisionNormal = paths.kickLineTableCollisionNormal.to<Vec3>();
    movedOutOfRoom = paths.movedOutOfRoom;

    targetPoolBall = ballOf(paths.targetBall, paths, balls);
    comboPoolBall = ballOf(paths.comboBall, paths, balls);
    // Must follow the conversions above, since the direction starts at the end of the converted
    // line. Directions are written only if their ball was found, so it is reset that clears old
    // ones.
    if (targetPoolBallListener()) targetBallDirection = directionFromLineOfCueBall(targetPoolBall->position());
    if (comboPoolBall && !comboBallPositions.empty() && !targetBallPositions.empty())
        comboBallDirection = normalize(flatten(comboBallPositions.front() - targetBallPositions.back()));
}

// The line that led to the target: after a cushion the kick line, else the first line. Its last
// point is where the cue ball met the target, and an empty line gives a zero vector.
Vec3 PartialPoolPhysicsSimulationData::directionFromLineOfCueBall(Vec3 position) const {
    const Points& line = isKickLine() ? kickLinePositions : cueballPositions;
    return line.empty() ? Vec3() : normalize(position - line.back());
}

BallListener* PartialPoolPhysicsSimulationData::targetPoolBallListener() const { return listenerOf(targetPoolBall); }
BallListener* PartialPoolPhysicsSimulationData::comboPoolBallListener() const { return listenerOf(comboPoolBall); }

Vec3 PartialPoolPhysicsSimulationData::getTargetBallDirection(Vec3 targetBallPosition) const {
    // A path that ends where the ball lies has no direction to normalise, so the line from the cue
    // ball's last point to the ball is used instead.
    if (!targetBallPositions.empty() && !equal(targetBallPositions.back(), targetBallPosition))
        return normalize(targetBallPositions.back() - targetBallPosition);
    return cueballPositions.empty() ? Vec3() : normalize(targetBallPosition - cueballPositions.back());
}
