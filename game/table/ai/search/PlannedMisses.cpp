// The part of PoolAICalculator that turns a pot into a miss such as a person makes: the ball rattles in the jaws, stops
// short of the pocket, or goes to its edge.
#include "engine/base/Random.h"
#include "engine/math/Numbers.h"
#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/PoolAICalculator.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/physics/PocketListener.h"

using namespace TableGeometry;

namespace {

// One of its two edges, and beyond that by a share of the mouth's width.
Vec3 getPositionToAimNearPocket(const PocketListener& pocket, float wideMult) {
    // It must be 0 or 1, as `1 - chosen` picks the other edge. With edges at 0 and 0.1 and the
    // first one chosen, a `wideMult` of 1 gives -0.1, a whole mouth outside; 0.25 gives -0.025,
    // and 0 the edge itself.
    const auto chosen = static_cast<std::size_t>(sharedRandom().range(0, 2));
    const Vec3 edge = pocket.mouthEdges().at(chosen), other = pocket.mouthEdges().at(1 - chosen);
    return edge + (edge - other) * wideMult;
}

// Works on a clone, so the shot that was handed in keeps its aim.
ShotPtr aimedElsewhere(const ShotInfo& shot, Vec3 aimPoint) {
    const ShotPtr altered = shot.clone();
    altered->setAimPoint(aimPoint, true);
    return altered;
}

ShotPtr sendingTargetBallTo(const ShotInfo& shot, Vec3 place) {
    const Vec3 ball = shot.targetBall->position();
    return aimedElsewhere(shot, ghostBall(ball, levelTowards(ball, place)));
}

// The two fields swap roles: in a combination the cue ball meets `objectBall` first, in a carom or
// straight shot `targetBall`. It may be null.
const PoolBall* firstBallOf(const ShotInfo& shot) {
    return (shot.isComboShot() ? shot.objectBall : shot.targetBall).get();
}

// Changes the given shot itself and returns it. The aim must be final before the call, because
// `useMinimumForce` judges how full the hit is from the shot's direction. A thin hit hands on
// little speed, hence the stronger impulse.
ShotPtr softened(const ShotPtr& shot, Vec3 destination, float mult) {
    shot->changeShotToJustReachTarget(destination, mult);
    if (!PoolAICalculator::useMinimumForce(*shot)) shot->amplifyImpulse();
    return shot;
}

Task<ShotPtr> alterStraightShot(ShotContextPtr shotContext, PocketedShotPtr pocketedShot, bool canBeAWideShot) {
    const ShotPtr shot = pocketedShot->shotInfo;
    if (canBeAWideShot) {
        // A wide miss needs no trials: the ball is sent a full mouth's width beyond one edge, with
        // just the force to get there.
        const Vec3 beside = getPositionToAimNearPocket(*shot->pocket, 1);
        const ShotPtr wide = sendingTargetBallTo(*shot, beside);
        wide->changeShotToJustReachTarget(beside, 0);
        co_return wide;
    }
    if (shot->isEasyShot()) co_return shot;
    // Both of these searches play trials. The rattle is preferred; the slow shot is the fallback,
    // and it is then turned towards one edge of the mouth.
    if (const ShotPtr rattle = co_await PhysicsSimUtils::getRicochetedShotBetweenPockets(shotContext, pocketedShot))
        co_return rattle;
    const ShotPtr slow = co_await PhysicsSimUtils::getShotToNearlySinkTheBall(shotContext, pocketedShot);
    co_return sendingTargetBallTo(*slow, getPositionToAimNearPocket(*shot->pocket, 0));
}

}  // namespace

Task<ShotPtr> PoolAICalculator::alterShotToMissPocket(AICalcContextPtr context, PocketedShotPtr pocketedShot,
                                                      bool canBeAWideShot) const {
    const ShotPtr shot = pocketedShot->shotInfo;
    // Without a ball or a pocket there is nothing to miss, and the shot goes back as it came.
    if (!shot->targetBall || !shot->pocket) co_return shot;
    if (shot->isComboShot() || shot->isCaromShot()) co_return alterComboOrCaromShot(*context, shot, canBeAWideShot);
    co_return co_await alterStraightShot(context->shotContext, pocketedShot, canBeAWideShot);
}

// Where the new line would miss the first ball, the old one is played too softly.
ShotPtr PoolAICalculator::alterComboOrCaromShot(const AICalcContext& context, const ShotPtr& shot,
                                                bool canBeAWideShot) const {
    const Vec3 beside = getPositionToAimNearPocket(*shot->pocket, canBeAWideShot ? 1 : 0.25f);
    const PoolBall& first = *firstBallOf(*shot);
    const Vec3 second = (shot->isComboShot() ? shot->targetBall : shot->objectBall)->position();
    // A combination meets the second ball from behind, a carom on the side of the pocket.
    const Vec3 touch = ghostBall(second, levelTowards(second, beside) * (shot->isComboShot() ? 1.f : -1.f));
    // The line is built backwards: from the place beside the pocket to where the first ball must
    // touch the second, and from there to where the cue ball must meet the first.
    const Vec3 firstsDirection = levelTowards(first.position(), touch),
               aim = ghostBall(first.position(), firstsDirection);
    const Vec3 direction = levelTowards(shot->cueBallPosition, aim);

    const OutOfCasts cueBall(&context.cuePoolBall());
    const Hit met = ballCast(shot->cueBallPosition, direction, context.getMaxRayCastDistToRail(),
                             ballsLayerMask(*context.player()));
    // If the cast meets nothing, or another ball before the first one, the new aim is of no use.
    // The caller's own shot is then softened in place, not a copy.
    if (!met || &met.collider->object() != &first.listener->object()) return softened(shot, shot->pocket->target(), 0);
    const ShotPtr altered = aimedElsewhere(*shot, aim);
    altered->hitAngleCosine = dot(firstsDirection, direction);
    // The multiplier grows with the cut: a full hit has cosine 1 and gives 0, a cut of 60 degrees
    // has 0.5 and gives 0.5.
    return softened(altered, beside, 1 - altered->hitAngleCosine);
}

bool PoolAICalculator::useMinimumForce(const ShotInfo& shot) {
    const PoolBall* const ball = firstBallOf(shot);
    if (!ball) return false;
    const auto angleTo = [toBall = ball->position() - shot.cueBallPosition](Vec3 direction) {
        return signedAngle(toBall, direction, Vec3::up());
    };
    const auto [left, right] = directionsPast(shot.cueBallPosition, ball->position(), ballDiameter);
    // Places the shot between the two lines that just graze the ball: 0 and 1 are the grazes, 0.5
    // a full hit. With grazes at -10 and 10 degrees, a shot at 5 gives 0.75 and counts as full
    // enough, one at 8 gives 0.9 and doesn't.
    const float across = inverseLerp(angleTo(left), angleTo(right), angleTo(shot.shotDirection()));
    return 0.15f < across && across < 0.85f;
}
