/*
 * Finds the earliest collision within the step just taken: between two balls, with a cushion, or
 * on landing. Ball positions are those at the end of the step, so the tests go back along the
 * velocity to the start and look for the contact in between. Times are offsets from the end of the
 * step, so the smallest is the earliest. Nothing here moves a ball, and on a tie the order of the
 * balls or edge rectangles decides.
 */
#include "game/table/physics/simulation/CollisionDetector.h"

#include "game/table/physics/simulation/SweepGeometry.h"

namespace {

// The normal points from the contact towards the first ball's centre. A timeOffset of 0 is the end
// of the step, and minus the step size is its start.
struct Contact {
    FVector3 point, normal;
    Fix64 timeOffset;
};

// Most pairs are so far apart that they need no exact test. Four times the way of both balls leaves ample room for
// rounding. Where numbers come near their limits, or overlapping balls have made the time longer than a step, the exact
// test decides.
bool areOutOfReach(const PoolBallPhysicsBody& ball1, const PoolBallPhysicsBody& ball2, Fix64 stepSize) {
    // The shift by 9 divides by 512, so this limit on the step keeps the sum from falling short of
    // the real way, rounding aside. At a speed of 5.12 along x against a ball at rest, ways is
    // 0.01, and the centres must be more than 0.04 beyond touching.
    static_assert(PoolPhysicsConstants::simulationStep < Fix64(1.0 / 512));
    const auto way = [](const FVector3& velocity) {
        return (abs(velocity.x).raw() >> 9) + (abs(velocity.y).raw() >> 9) + (abs(velocity.z).raw() >> 9);
    };
    const Fix64 ways = Fix64::fromRaw(way(ball1.linearVelocity) + way(ball2.linearVelocity));
    const FVector3 apart = ball1.position - ball2.position;
    constexpr Fix64 touching = PoolPhysicsConstants::poolBallRadius * Fix64::two + Fix64(0.001);
    // The gap along one axis is never more than the distance, so x or z alone can rule a pair out.
    return stepSize <= PoolPhysicsConstants::simulationStep && ways < Fix64(1000) &&
           max(abs(apart.x), abs(apart.z)) > touching + ways * Fix64(4);
}

std::optional<Contact> contactOfBalls(const PoolBallPhysicsBody& ball1, const PoolBallPhysicsBody& ball2,
                                      Fix64 stepSize) {
    const FVector3 path1 = ball1.linearVelocity * stepSize, path2 = ball2.linearVelocity * stepSize;
    const FVector3 relative = path1 - path2, start1 = ball1.position - path1, start2 = ball2.position - path2;
    const FVector3 apart = start2 - start1;
    // They aren't closing in on each other, so even an overlap is no collision.
    if (dot(apart, relative) <= Fix64::zero) return {};
    const Fix64 travel = length(relative), radii = ball1.radius + ball2.radius;
    if (travel < distance(start1, start2) - radii) return {};
    // Seen from the second ball, the first runs along a line, closest after the way along; contact
    // comes earlier by one side of a right triangle. With the centres 5 ahead and 1.2 aside and
    // radii adding up to 2, that is 5 - sqrt(4 - 1.44) = 3.4.
    const Fix64 along = dot(normalize(relative), apart);
    const Fix64 closest = lengthSquared(apart) - along * along, touching = radii * radii;
    if (closest >= touching) return {};
    const Fix64 travelToContact = along - sqrt(touching - closest);
    if (travelToContact > travel) return {};
    // Balls that already overlap at the start give a negative fraction, and so a time before the
    // step began.
    const Fix64 fraction = travel == Fix64::zero ? Fix64::zero : travelToContact / travel;
    const FVector3 center1 = start1 + path1 * fraction, center2 = start2 + path2 * fraction;
    const FVector3 point = center1 + normalize(center2 - center1) * ball1.radius;
    return Contact{point, normalize(center1 - point), (fraction - Fix64::one) * stepSize};
}

Fix64 timeOffsetOf(const FVector3& contact, const FVector3& start, const FVector3& end, Fix64 stepSize) {
    const Fix64 travel = length(end - start);
    // A contact halfway along gets minus half the step; a ball that hasn't moved counts as
    // touching at the start.
    const Fix64 fraction = travel == Fix64::zero ? Fix64::zero : clamp01(length(contact - start) / travel);
    return (fraction - Fix64::one) * stepSize;
}

std::optional<BallTableCollisionResult> cushionCollision(const BallBody& ball, const PoolTablePhysicsBody& table,
                                                         Fix64 stepSize) {
    const FVector3 start = ball->position - ball->linearVelocity * stepSize;
    const FBounds sweep = boundsOfSweep(start, ball->position, ball->radius);
    const FVector3 lowest = sweep.min(), highest = sweep.max();
    std::optional<SphereHit> best;
    int railId = 0;
    for (const PoolTableEdgeRect& rect : table.edgeRects) {
        if (!rect.boundsMeet(lowest, highest)) continue;
        const auto hit = sweepAgainstRect(rect, ball->radius, start, ball->position);
        if (!hit) continue;
        // All hits lie on the same path, so the squared distance from the start orders them in
        // time. On a tie the earlier rectangle keeps its railId.
        if (best && lengthSquared(best->ballPosition - start) <= lengthSquared(hit->ballPosition - start)) continue;
        best = hit;
        railId = rect.railId;
    }
    if (!best) return {};
    return BallTableCollisionResult{
        .ball = ball,
        .type = BallTableCollisionType::BallTableBoundary,
        .contactPoint = best->contactPoint,
        .normal = best->normal,
        .collisionBallPosition = best->ballPosition,
        .collisionTimeOffset = timeOffsetOf(best->ballPosition, start, ball->position, stepSize),
        .railId = railId};
}

// When the ball came over the pocket, seen from above.
Fix64 timeOffsetOverPocket(const PoolBallPhysicsBody& ball, const PoolTablePhysicsBody& table, int pocketId,
                           Fix64 stepSize) {
    const FVector3 start = (ball.position - ball.linearVelocity * stepSize).flat(), end = ball.position.flat();
    const FVector3 center = table.pocketPositions[pocketId].flat();
    // It was over the pocket from the start, so it gets the earliest time of the step.
    if (lengthSquared(start - center) <= table.pocketRadiusSquared) return -stepSize;
    const FVector3 entry = entryIntoCircle(start, end, center, table.pocketRadius).value_or(FVector3::zero);
    return timeOffsetOf(entry, start, end, stepSize);
}

std::optional<BallTableCollisionResult> landing(const BallBody& ball, const PoolTablePhysicsBody& table,
                                                Fix64 stepSize) {
    const FVector3& position = ball->position;
    if (ball->linearVelocity.y > Fix64::zero || !table.outerTableBounds.contains(position)) return {};
    // The time stays 0, the end of the step, unless a case below works out an earlier one.
    BallTableCollisionResult result{.ball = ball,
                                    .type = BallTableCollisionType::BallCloth,
                                    .contactPoint = position + FVector3::down * ball->radius,
                                    .normal = FVector3::up,
                                    .collisionBallPosition = position,
                                    .collisionTimeOffset = {}};
    if (!isInPolygon(position, table.boundaryLine)) {
        // Outside the boundary line the ball meets the edge once its bottom is down to edgeHeight,
        // but no longer when its centre is below the cloth.
        if (position.y - table.edgeHeight > ball->radius || position.y < Fix64::zero) return {};
        result.type = BallTableCollisionType::BallTableEdge;
        return result;
    }
    if (position.y > ball->radius) return {};
    // Comes before the cloth, for over a pocket only the rim can stop the ball; clear of the rim
    // it falls on.
    if (const auto pocket = table.pocketUnder(*ball)) {
        if (!pocket->touchesRim) return {};
        result.collisionTimeOffset = timeOffsetOverPocket(*ball, table, pocket->pocketId, stepSize);
        result.contactPoint = pocket->rimPoint;
        result.normal = normalize(position - pocket->rimPoint);
        return result;
    }
    // By now the ball may have sunk into the cloth, so the contact is put where it reached it.
    const FVector3 start = position - ball->linearVelocity * stepSize;
    result.collisionBallPosition = positionOnReachingCloth(*ball, stepSize);
    result.collisionTimeOffset = timeOffsetOf(result.collisionBallPosition, start, position, stepSize);
    result.contactPoint = result.collisionBallPosition + FVector3::down * ball->radius;
    return result;
}

// When two are equally early, the first one found counts.
template<class Collision>
void keepEarlier(std::optional<Collision>& first, std::optional<Collision> found) {
    if (found && (!first || found->collisionTimeOffset < first->collisionTimeOffset)) first = std::move(found);
}

}  // namespace

std::optional<BallBallCollisionResult> firstBallBallCollision(const BallBodies& balls, Fix64 stepSize) {
    std::optional<BallBallCollisionResult> first;
    std::size_t awakeEnd = balls.size();  // from here on all balls sleep
    while (awakeEnd > 0 && balls[awakeEnd - 1]->isSleeping) awakeEnd--;
    for (std::size_t i = 0; i < awakeEnd; i++) {
        const PoolBallPhysicsBody& ball1 = *balls[i];
        if (ball1.isInPocket) continue;
        // With balls awake, asleep, awake, asleep, asleep, awakeEnd is 3: the sleeper at 1 is
        // paired only with 2, while the ball at 0 goes through all four others.
        const std::size_t end = ball1.isSleeping ? awakeEnd : balls.size();
        for (std::size_t j = i + 1; j < end; j++) {
            const PoolBallPhysicsBody& ball2 = *balls[j];
            if ((ball1.isSleeping && ball2.isSleeping) || ball2.isInPocket) continue;
            if (areOutOfReach(ball1, ball2, stepSize)) continue;
            const auto contact = contactOfBalls(ball1, ball2, stepSize);
            if (!contact || (first && contact->timeOffset >= first->collisionTimeOffset)) continue;
            first = {balls[i], balls[j], contact->point, contact->normal, contact->timeOffset};
        }
    }
    return first;
}

std::optional<BallTableCollisionResult> firstCushionCollision(const BallBodies& balls,
                                                              const PoolTablePhysicsBody& table, Fix64 stepSize) {
    std::optional<BallTableCollisionResult> first;
    for (const BallBody& ball : balls) {
        if (ball->isSleeping || table.isBallInSafeArea(*ball)) continue;
        keepEarlier(first, cushionCollision(ball, table, stepSize));
    }
    return first;
}

std::optional<BallTableCollisionResult> firstLanding(const BallBodies& balls, const PoolTablePhysicsBody& table,
                                                     Fix64 stepSize) {
    std::optional<BallTableCollisionResult> first;
    for (const BallBody& ball : balls) {
        // Balls that aren't flying are left out here, even over a pocket.
        if (ball->isSleeping || !ball->isFlying) continue;
        keepEarlier(first, landing(ball, table, stepSize));
    }
    return first;
}
