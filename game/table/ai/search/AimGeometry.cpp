// Where to aim: at the jaws of a pocket, and off a cushion.
#include <algorithm>

#include "engine/base/Random.h"
#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"

using namespace TableGeometry;

namespace PhysicsSimUtils {

// ---- pockets ----

PocketListener* getPocketBeingAimedAt(const AICalcContext::Pockets& pockets, Vec3 cueballPosition, Vec3 direction) {
    // Compares directions and not distances, so a far pocket in line beats a near one off to the
    // side. With no lower limit, a pocket is found even if they all lie behind; null comes only
    // from an empty list.
    const auto found = std::ranges::max_element(pockets, {}, [&](const PocketRef& pocket) {
        return dot(direction, levelTowards(cueballPosition, pocket->target()));
    });
    return found == pockets.end() ? nullptr : found->get();
}

PocketEdge getPocketEdgePositionToAim(const PocketListener& pocket, const PoolBall* targetBall, Vec3 cueballPosition,
                                      bool chooseAlternateEdge) {
    const Vec3 first = pocket.mouthEdges().at(0), second = pocket.mouthEdges().at(1);
    const auto edge = [&](bool isFirst) {
        return isFirst ? PocketEdge{first, towards(first, second)} : PocketEdge{second, towards(second, first)};
    };
    // Without a ball there is no line to judge by, so either edge comes up with equal chance.
    if (!targetBall) return edge(sharedRandom().range(0, 2) == 0);
    const Vec3 ball = targetBall->position(), shot = towards(cueballPosition, ball);
    // The larger product belongs to the edge that lies closer to the line of the shot, where the
    // ball is turned less.
    const float toFirst = dot(towards(ball, first), shot), toSecond = dot(towards(ball, second), shot);
    // 0.9999 is the cosine of about 0.8 degrees. For a ball that straight before the pocket the
    // comparison below is turned round.
    const bool isInLine = dot(shot, towards(ball, pocket.getTarget(ball))) > 0.9999f;
    return edge(!chooseAlternateEdge && (isInLine ? toFirst < toSecond : toFirst > toSecond));
}

Vec3 getAimPointToRicochetTargetBall(const ShotInfo& shot, const PocketListener& pocket, bool chooseAlternateAimPoint) {
    const PocketEdge edge =
        getPocketEdgePositionToAim(pocket, shot.targetBall.get(), shot.cueBallPosition, chooseAlternateAimPoint);
    // The point lies less than a radius from the edge, so the ball strikes the jaw: with a radius
    // of 0.03 it is 0.018 inside, and the ball overlaps the edge by 0.012. The target ball must be
    // set, as it is dereferenced here.
    return getAimPoint(*shot.targetBall, edge.position + edge.toOtherEdge * (0.6f * ballRadius));
}

Vec3 getShotAimPoint(float angle, Vec3 targetBallPositon, Vec3 targetBallToPocketEdgeDir) {
    return ghostBall(targetBallPositon, turned(targetBallToPocketEdgeDir, angle));
}

bool isNearPocket(const PocketListener& pocket, const FVector3& ballPosition) {
    return pocket.isNear(ballPosition.to<Vec3>());
}

bool isCloseToPocket(Vec3 position, const AICalcContext::Pockets& pockets) {
    // Squared lengths save the root: 0.0081 is 0.09 squared, and a ball at exactly that distance
    // still counts.
    return std::ranges::any_of(
        pockets, [&](const PocketRef& pocket) { return squaredLength(pocket->target() - position) <= 0.0081f; });
}

// ---- balls ----

PoolBall* getClosestBall(const ShotContext::Balls& balls, const PoolBall& targetBall) {
    // Used only to compare, so the squared distance will do. Of two balls equally far the earlier
    // in the list wins, and null means that no other ball is left on the table.
    const auto away = [&](const PoolBall& ball) { return squaredLength(ball.position() - targetBall.position()); };
    PoolBall* closest = nullptr;
    for (const Ball& ball : balls)
        if (!ball->isCueBall() && ball != &targetBall && !ball->inPocket() &&
            (!closest || away(*ball) < away(*closest)))
            closest = ball.get();
    return closest;
}

OpenLines isStraightShotAvailable(Vec3 targetPoint, PoolBall& targetBall, PoolBall& obstructingBall,
                                  const AICalcContext& context) {
    // All three are out of the casts until the function returns, so only other balls can close a
    // line.
    const OutOfCasts obstacle(&obstructingBall), target(&targetBall), cueBall(&context.cuePoolBall());
    const auto isOpen = [&](Vec3 way) {
        // Sweeps a whole ball from the start of the way to the target point, since a thin ray
        // would slip through gaps too narrow for a ball.
        return !ballCast(targetPoint - way, way, length(way), GameLayers::Balls_Layer_Mask);
    };
    const Vec3 cueBallsWay = targetPoint - context.initialCueBallPosition,
               ballsWay = targetPoint - targetBall.position();
    const bool forBank = isOpen(cueBallsWay), forKick = isOpen(ballsWay);
    // The first value needs at least one blocked way and two ways less than 90 degrees apart,
    // which is when their dot product is positive.
    return {!(forBank && forKick) && dot(cueBallsWay, ballsWay) > 0, forBank, forKick};
}

// ---- cushions ----

CushionPoints getAimPoints(Vec3 targetPoint, Vec3 cueballPosition, Vec3 railNormal, const Bounds& clothBounds) {
    // Ten units against the normal lies far off the cloth, so the closest point is the foot of the
    // target on that cushion.
    const Vec3 foot = clothBounds.closestPoint(targetPoint - railNormal * 10);
    // A straight line from the mirrored target to the ball crosses the cushion where the angles in
    // and out are equal. With the cushion at z = 1, a target at (0, 0.6) and a ball at (1.2, 0.2),
    // the mirrored target is (0, 1.4) and the bounce (0.4, 1).
    const Vec3 mirrored = foot + (foot - targetPoint);
    const Ray ray(mirrored, towards(mirrored, cueballPosition));
    const Vec3 bounce = ray.at(clothBounds.rayCast(ray).distance);
    // The first two points enclose the bounce, which is their middle: 0.8 and 0 around 0.4 in that
    // example. narrow() relies on this and keeps it so.
    return {bounce * 2 - foot, foot, bounce};
}

Vec3 getAimPoint(const PoolBall& ball, Vec3 targetBallToRailAimPoint) {
    return ghostBall(ball.position(), towards(ball.position(), targetBallToRailAimPoint));
}

bool aimTowardsPoint(Vec3 point, const CushionBounce& bounce, Vec3 targetToReach) {
    // The sign of the cross product tells the side of the bounce line. A point on the line itself
    // gives zero and counts as not on the target's side.
    const auto side = [&](Vec3 place) { return cross(bounce.bounceDirection, towards(bounce.bouncePosition, place)); };
    return dot(side(targetToReach), side(point)) > 0;
}

bool hasValidAimPointForKickShot(const ShotInfo& shot, Vec3 positionToHitTargetBall) {
    const Vec3 ball = shot.targetBall->position();
    // The cushion point and the place of contact must lie on the same side of the ball, or the cue
    // ball would have to pass through it.
    return dot(positionToHitTargetBall - ball, shot.aimPoint() - ball) > 0;
}

bool hasValidAimPointForBankShot(const ShotInfo& shot) {
    const Vec3 ball = shot.targetBall->position();
    // The cue ball has to stand in the half from which it can push the target ball towards the
    // cushion.
    return dot(shot.cueBallPosition - ball, shot.aimPoint() - ball) > 0;
}

CushionAim::CushionAim(ShotType kind, const AICalcContext& context, PoolBall& ball, Vec3 destination, Vec3 railNormal) {
    const bool isKick = kind == ShotType::Kick;
    // In a kick the cue ball bounces and must reach the place of contact behind the ball. In a
    // bank the target ball bounces and goes to the destination itself.
    targetToReach = isKick ? getAimPoint(ball, destination) : destination;
    points = getAimPoints(targetToReach, isKick ? context.initialCueBallPosition : ball.position(), railNormal,
                          context.shotContext->physicsManager().clothBounds());
    shot = context.makeShot(isKick ? points.aimPoint : getAimPoint(ball, points.aimPoint), kind);
    shot->targetBall = &ball;
}

bool CushionAim::isValid() const {
    return shot->isKickShot() ? hasValidAimPointForKickShot(*shot, targetToReach) : hasValidAimPointForBankShot(*shot);
}

void CushionAim::narrow(const CushionBounce& bounce) {
    // Halves the search range. The bound on the target's side of the bounce stays and the other
    // moves to the point just tried: from 0.8 and 0 with 0.4 tried, the next try is 0.2 if the
    // target lies towards 0. These are references, so the new bounds stay for the next call.
    auto& [boundPoint1, boundPoint2, onCushion] = points;
    (aimTowardsPoint(boundPoint2, bounce, targetToReach) ? boundPoint1 : boundPoint2) = onCushion;
    onCushion = (boundPoint1 + boundPoint2) * 0.5f;
    // In a bank the cue ball is aimed at the target ball, so the cushion point is first turned
    // into a place of contact.
    shot->setAimPoint(shot->isKickShot() ? onCushion : getAimPoint(*shot->targetBall, onCushion), true);
}

}  // namespace PhysicsSimUtils
