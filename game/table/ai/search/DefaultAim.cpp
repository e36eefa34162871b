// The part of PoolAICalculator that points a cue: at a ball, round what is in the way, or just past it.
#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/queries/SphereCollider.h"
#include "engine/scene/Transform.h"
#include "game/table/ai/search/PoolAICalculator.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotPreview.h"

using namespace TableGeometry;

namespace {

// Enough for the sweep around the table: from 0 to 180 degrees in steps of 5 takes 36 steps a
// side, 72 for both.
constexpr int MAX_ITER = 100;
constexpr float PERIODIC_STEP_SIZE = 5, HALF_TURN_ANGLE = 180;  // degrees

// Compares the collider itself, not the layer, so another ball in front of this one doesn't pass
// for it.
bool isOn(const Hit& hit, const PoolBall& ball) {
    return hit && hit.collider.get() == ball.listener->ballSphereCollider.get();
}
bool isOnLayer(const Hit& hit, int layer) { return hit && hit.collider->object().layer == layer; }
int layerOf(const PoolBall& ball) { return ball.listener->object().layer; }

// The way is an offset, not a unit vector: given the whole gap to a ball, the aim point is that
// ball's centre.
ShotPtr plainShot(const AICalcContext& context, Vec3 way, ShotType shotType) {
    const Vec3 from = context.cuePoolBall().position();
    const auto shot = std::make_shared<ShotInfo>(context.player(), from, from + way, shotType);
    shot->setDefaultShotPoint();
    return shot;
}

// Whether the preview of the rebound would point out a ball.
bool isKickLineTouchingABall(const RuzuDuzuPlayer& player, Vec3 shotDirection, const Hit& rail, LayerMask balls) {
    const float lineLength = player.cueStickController->shotPreviewer->previewLineConfig.kickLineLength;
    // At the moment of contact the cue ball's centre is one radius off the rail, and the rebound
    // starts from there.
    const Vec3 start = rail.point + rail.normal * ballRadius;
    const Vec3 end = start + normalize(flatten(reflect(shotDirection, rail.normal))) * lineLength;
    return checkCapsule(start, end, ballDiameter, balls);
}

// What the cue ball meets first. A direction that ends on a rail is turned to pass just clear of that place.
struct Sighting {
    Vec3 direction;
    Hit first;
};
// Callers must go on with the returned direction, not their own, as it may have been turned. The
// second cast can meet a rail again and isn't corrected further, so its hit has to be checked.
Sighting look(const PoolBall& ball, Vec3 from, Vec3 direction) {
    const LayerMask layers = maskOf(layerOf(ball)) | GameLayers::Board_Layer_Mask;
    const Hit first = ballCast(from, direction, longestCast, layers);
    if (!isOnLayer(first, GameLayers::Board_Layer_Num)) return {direction, first};
    // The tenth of a radius on top keeps the turned path from brushing the same spot of the rail.
    const Vec3 clear = flatten(first.point + first.normal * (1.1f * ballRadius) - from);
    return {clear, ballCast(from, clear, longestCast, layers)};
}

// Both edges count as inside: for direction equal to a, the first cross product is zero. The sweep
// relies on this, since it starts exactly on its first edge.
bool isInBetween(Vec3 direction, Vec3 a, Vec3 b) {
    const Vec3 axis = cross(a, b);
    return dot(cross(a, direction), axis) >= 0 && dot(cross(direction, b), axis) >= 0;
}

// A little further off each time that the same obstacle is met again.
Vec3 getAimDirAwayFromObstacle(Vec3 obstacle, Vec3 from, int increment) {
    // Centres 2 radii apart would touch. The first try passes at 2.02 radii, and after three
    // repeats it is 2.11. The shift goes to the side of the sweep's second edge, so the sweep
    // keeps moving forward.
    const float aside = (static_cast<float>(increment) * 0.03f + 2.02f) * ballRadius;
    return obstacle - cross(towards(from, obstacle), Vec3::up()) * aside - from;
}

// From one edge of the ball to the other, past every ball in the way.
std::optional<Vec3> sweepAcrossTheTargetBallToFindAimDir(const PoolBall& ball, Vec3 from) {
    // Contact needs the centres to pass within one diameter, so 0.99 of it gives the thinnest hits
    // on either side.
    const Vec3 toBall = ball.position() - from, aside = cross(normalize(toBall), Vec3::up()) * (0.99f * ballDiameter);
    const Vec3 firstEdge = toBall + aside, secondEdge = toBall - aside;
    Vec3 direction = firstEdge;
    const Collider* previous = nullptr;
    for (int i = 1, repeats = 0; i <= MAX_ITER && isInBetween(direction, firstEdge, secondEdge); ++i) {
        const Sighting sighting = look(ball, from, direction);
        if (isOn(sighting.first, ball)) return sighting.direction;
        // Rails and empty casts give null here, which also sets the repeat count back to zero. For
        // a ball, the next direction is the one that just passes it.
        const Collider* const obstacle =
            isOnLayer(sighting.first, layerOf(ball)) ? sighting.first.collider.get() : nullptr;
        repeats = obstacle ? repeats + (obstacle == previous) : 0;
        direction = obstacle ? getAimDirAwayFromObstacle(obstacle->transform().position(), from, repeats)
                             : toBall - aside * static_cast<float>(i);
        previous = obstacle;
    }
    return {};
}

}  // namespace

ShotPtr PoolAICalculator::findDefaultShot(const AICalcContext& context, bool doNotAimAtBall) const {
    const Vec3 from = context.cuePoolBall().position();
    std::vector<const PoolBall*> candidates;
    for (const Ref<PoolBall>& ball : context.targetPoolBalls)
        if (!context.cannotTarget(*ball, false, false)) candidates.push_back(ball.get());
    // Nearest first. The sort is stable, so balls at equal distance keep the order of
    // targetPoolBalls.
    std::ranges::stable_sort(candidates, {},
                             [&](const PoolBall* ball) { return squaredLength(ball->position() - from); });
    if (!doNotAimAtBall)
        for (const PoolBall* const ball : candidates) {
            const Vec3 way = ball->position() - from;
            // The cast ends at the ball's centre, so things behind it can't count as obstacles.
            // Meeting nothing at all is taken as a clear way too.
            const Hit first = ballCast(from, way, length(way), ballsLayerMask(*context.player()));
            if (!first || isOn(first, *ball)) return plainShot(context, way, ShotType::Straight);
        }
    // Also reached when aiming at balls is unwanted. The nearest candidate then still tells where
    // the sweep starts.
    return aimTowardsARailNear(candidates.empty() ? nullptr : candidates.front(), context);
}

// Sweeps outwards from the ball, on its two sides in turn.
ShotPtr PoolAICalculator::aimTowardsARailNear(const PoolBall* ball, const AICalcContext& context) const {
    if (!ball) {
        logError("No ball to aim at but still want to find the default shot??");
        return plainShot(context, Vec3::right(), ShotType::Unknown);
    }
    const Vec3 from = context.cuePoolBall().position(), toBall = ball->position() - from;
    const LayerMask balls = ballsLayerMask(*context.player());
    // At 3.5 radii from the ball's centre, the cue ball passes with a gap of 1.5 radii, clearly
    // not aiming at it.
    const auto [left, right] = directionsPast(from, ball->position(), 3.5f * ballRadius);
    float angles[] = {signedAngle(toBall, left, Vec3::up()), signedAngle(toBall, right, Vec3::up())};
    for (int i = 0; i < MAX_ITER; ++i) {
        // A reference, so that each side remembers how far it has got: even rounds move the left
        // angle, odd ones the right.
        float& angle = angles[i % 2];
        if (std::abs(angle) > HALF_TURN_ANGLE) continue;
        const Vec3 way = turned(toBall, angle);
        // Balls and pockets are in the mask too. If the first thing met is the board, the way to
        // the rail is free of both.
        const Hit first =
            ballCast(from, way, context.getMaxRayCastDistToRail(), balls | GameLayers::Board_And_Pocket_Layer_Mask);
        if (isOnLayer(first, GameLayers::Board_Layer_Num) &&
            !isKickLineTouchingABall(*context.player(), way, first, balls))
            return plainShot(context, way, ShotType::Straight);
        // The sign is kept, so the sides move apart: 12 becomes 17, and -12 becomes -17.
        angle += angle >= 0 ? PERIODIC_STEP_SIZE : -PERIODIC_STEP_SIZE;
    }
    // Nothing suitable all round: aim at the ball after all, with the type Unknown to mark it.
    return plainShot(context, toBall, ShotType::Unknown);
}

// The straight line is cheapest and is tried first. An empty result means that the sweep found no
// way to the ball either.
std::optional<Vec3> PoolAICalculator::getValidDirectionToAimAtBall(const PoolBall& ballToAimAt, Vec3 cueballPosition) {
    const Sighting straight = look(ballToAimAt, cueballPosition, towards(cueballPosition, ballToAimAt.position()));
    if (isOn(straight.first, ballToAimAt)) return straight.direction;
    return sweepAcrossTheTargetBallToFindAimDir(ballToAimAt, cueballPosition);
}

// For callers that need a direction in any case: without a free one, it is the straight line
// through whatever blocks it.
Vec3 PoolAICalculator::getDirectionToAimAtBall(const PoolBall& ballToAimAt, const PoolBall& cueball) {
    return getValidDirectionToAimAtBall(ballToAimAt, cueball.position())
        .value_or(towards(cueball.position(), ballToAimAt.position()));
}

BallListener* PoolAICalculator::getBallBeingAimedAt(const ShotInfo& shot) {
    const Hit first =
        ballCast(shot.cueBallPosition, shot.shotDirection2D(), longestCast, shot.player->ballsLayerMask());
    // Null if the cast meets no ball that the player's mask includes.
    return first ? first.collider->getComponent<BallListener>() : nullptr;
}
