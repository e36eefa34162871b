/*
 * Pairs each target pocket with each target ball and builds the aim backwards, from the pocket
 * through the balls to the cue ball, dropping lines that are cut too thin or that a cast finds
 * blocked. `findBestShot` takes the cue ball out of the casts, places it when it is in hand, and
 * keeps what `findBetterShot` returns as the best so far. What is found also goes through `offer`
 * into the shared `possibleShots`, so a shot can be listed there without ever being the best. If
 * no pot is left, or a cushion shot is wanted, `getSomeShot` supplies a soft or random one.
 */
#include "game/table/ai/search/PoolAICalculator.h"

#include "engine/base/Random.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PocketListener.h"

using namespace TableGeometry;

namespace {

constexpr float caromBallToPocket = 0.34f;  // at most

// Null passes through and is not listed. The list shares the shot with the caller, so later
// changes to it show in both.
ShotPtr offer(const AICalcContext& context, ShotPtr shot) {
    if (shot) context.shotContext->possibleShots.push_back(shot);
    return shot;
}

bool isOtherObjectBall(const PoolBall& ball, const PoolBall& targetBall) {
    return !ball.isCueBall() && &ball != &targetBall && !ball.inPocket();
}

}  // namespace

LayerMask PoolAICalculator::ballsLayerMask(const RuzuDuzuPlayer&) const { return GameLayers::Balls_Layer_Mask; }

// The length of `way` is the length of the cast, so a unit vector has to be multiplied by the
// distance first. The ignored ball is left out for this call only.
bool PoolAICalculator::isAnyObjectInTheDirection(Vec3 from, Vec3 way, LayerMask objects, PoolBall* ignoreBall) {
    const OutOfCasts ignored(ignoreBall);
    return static_cast<bool>(ballCast(from, way, length(way), objects));
}

// The ball itself is ignored, or the cast to its centre would end on it. Kick and bank searches
// call this outside `findBestShot`, so it takes the cue ball out by itself.
bool PoolAICalculator::isBallBlocked(PoolBall& ball, const AICalcContext& context) const {
    const OutOfCasts cueBall(&context.cuePoolBall());  // in hand it lies elsewhere
    const Vec3 from = context.initialCueBallPosition;
    return isAnyObjectInTheDirection(from, ball.position() - from, ballsLayerMask(*context.player()), &ball);
}

// ---- the best shot ----

ShotPtr PoolAICalculator::findBestShot(AICalcContext& context) const {
    // Has to last for the whole function: the helpers below cast from the cue ball's position and
    // mostly rely on this instead of taking it out themselves.
    const OutOfCasts cueBall(&context.cuePoolBall());
    if (context.canMoveCueBall) placeCueBallAtAGoodPosition(context);
    ShotPtr best;
    if (!context.shotContext->playCushionShot)
        for (const Ref<PocketListener>& pocket : context.targets)
            for (const Ref<PoolBall>& ball : context.targetPoolBalls)
                if (ShotPtr better = findBetterShot(best, *ball, *pocket, context)) best = std::move(better);
    return context.shotContext->bestShot = best ? best : getSomeShot(context);
}

// A straight shot takes the place of the best one unasked: the choice among them is made later, by trials.
ShotPtr PoolAICalculator::findBetterShot(const ShotPtr& best, PoolBall& ball, PocketListener& pocket,
                                         const AICalcContext& context) const {
    // Looked for before `canHitDirectly` is asked, since here another ball strikes the target
    // ball. Null from this method means that the best shot so far stays.
    const ShotPtr combo = findBestComboShot(context, ball, pocket);
    const ShotPtr comboIfBetter = combo && combo->isBetterShot(best.get()) ? combo : nullptr;
    if (!canHitDirectly(ball, context)) return comboIfBetter;

    const LayerMask balls = ballsLayerMask(*context.player());
    const Vec3 cueBall = context.initialCueBallPosition, target = pocket.getTarget(ball.position());
    const Vec3 toPocket = levelTowards(ball.position(), target), ghost = ghostBall(ball.position(), toPocket);
    const float cosine = dot(toPocket, levelTowards(cueBall, ghost));
    const float ballsWay = distance(ball.position(), target);
    // A cosine above 0 means a cut of less than 90 degrees, that is, the cue ball is on the side
    // from which it can drive the ball towards the pocket.
    const bool isOpen = cosine > 0 && pocket.canTargetFrom(ball.position()) &&
                        !isAnyObjectInTheDirection(ball.position(), toPocket * ballsWay, balls, &ball);
    // The result is dropped on purpose: a carom never becomes the best shot here, but `offer` has
    // listed it for the later choice.
    if (cosine > 0 && !isOpen) findBestCaromShot(context, ball, pocket);
    if (context.canMoveCueBall) {
        const ShotPtr placed = offer(context, findShotByMovingCueBall(context, ball, pocket));
        // With an open line but no place found for the cue ball, this gives null and the best shot
        // stays. The combination only counts here when the line is closed.
        return placed || isOpen ? placed : comboIfBetter;
    }
    // The cue ball's way ends at the ghost ball, where it touches the target ball, so that ball
    // must not count as an obstacle.
    if (!isOpen || isAnyObjectInTheDirection(cueBall, flatten(ghost - cueBall), balls, &ball)) return comboIfBetter;

    const ShotPtr shot = context.makeShot(ghost, ShotType::Straight);
    shot->targetBall = &ball;
    shot->pocket = &pocket;
    shot->hitAngleCosine = cosine;
    shot->targetBallToTargetDistance = ballsWay;
    shot->setShotPointAndImpulse(false);  // now that the cut is known
    return offer(context, shot);
}

ShotPtr PoolAICalculator::getSomeShot(const AICalcContext& context) const {
    const auto softly = [&](Vec3 aimPoint, float mult) {
        const ShotPtr shot = context.makeShot(aimPoint, ShotType::Unknown);
        shot->changeShotToJustReachTarget({}, mult);
        return shot;
    };
    const PoolBall* firstHidden = nullptr;
    for (const Ref<PoolBall>& ball : context.poolBalls()) {
        if (ball->isCueBall() || ball->inPocket() || context.cannotTarget(*ball, true, false)) continue;
        // Takes the first ball in list order that can be reached, not the nearest. A hidden one is
        // only remembered, and is aimed at straight through whatever hides it if no other can be
        // reached.
        if (const auto direction = getValidDirectionToAimAtBall(*ball, context.initialCueBallPosition))
            return softly(context.initialCueBallPosition + *direction, 1.5f);
        if (!firstHidden) firstHidden = ball.get();
    }
    return firstHidden ? softly(firstHidden->position(), 0) : getRandomShot(context);
}

// Looks at no ball, so the shot may well hit nothing.
ShotPtr PoolAICalculator::getRandomShot(const AICalcContext& context) {
    const Vec3 direction = turned(Vec3::forward(), sharedRandom().range(0.f, 360.f));
    return context.makeShot(context.initialCueBallPosition + direction * 0.965f, ShotType::Unknown);
}

// ---- combinations: another ball drives the target ball in ----

ShotPtr PoolAICalculator::findBestComboShot(const AICalcContext& context, PoolBall& targetBall,
                                            PocketListener& pocket) const {
    // Only the best combination for this ball and pocket is offered, not each one found.
    ShotPtr best;
    for (const Ref<PoolBall>& ball : context.poolBalls()) {
        if (!isOtherObjectBall(*ball, targetBall) || context.cannotTarget(*ball, true, false)) continue;
        const ShotPtr combo = getComboShot(context, *ball, targetBall, pocket);
        if (combo && combo->isBetterComboShot(best.get())) best = combo;
    }
    return offer(context, best);
}

ShotPtr PoolAICalculator::getComboShot(const AICalcContext& context, PoolBall& objectBall, PoolBall& targetBall,
                                       PocketListener& pocket) const {
    const Vec3 cueBall = context.initialCueBallPosition, first = objectBall.position(), second = targetBall.position();
    const Vec3 target = pocket.getTarget(second), secondsDirection = towards(second, target);
    const Vec3 firstsAim = ghostBall(second, secondsDirection), firstsDirection = towards(first, firstsAim);
    const Vec3 aim = ghostBall(first, firstsDirection);
    const float cosine = dot(firstsDirection, towards(cueBall, aim));
    // Checked before the casts, as it needs only the directions. The cue ball's hit has the
    // stricter limit: at 85 degrees the cosine is about 0.087, below 0.1045, and the shot is
    // dropped, while the same angle between the two balls still passes, being above 0.0523.
    if (cosine < MAX_HIT_ANGLE_COSINE_THRESHOLD ||
        dot(secondsDirection, firstsDirection) < MAX_COMBO_HIT_ANGLE_COSINE_THRESHOLD)
        return nullptr;
    const LayerMask balls = ballsLayerMask(*context.player());
    // All three ways must be free: cue ball to first ball, first to second, second to pocket. The
    // first two leave out the ball they are meant to strike.
    if (isAnyObjectInTheDirection(cueBall, aim - cueBall, balls, &objectBall) ||
        isAnyObjectInTheDirection(first, firstsAim - first, balls, &targetBall) ||
        isAnyObjectInTheDirection(second, target - second, balls, nullptr))
        return nullptr;

    const ShotPtr shot = context.makeShot(aim, ShotType::Combo);
    shot->pocket = &pocket;
    shot->targetBall = &targetBall;
    shot->objectBall = &objectBall;
    shot->objectBallAimPoint = firstsAim;
    shot->comboTargetBallHitDirection = secondsDirection;
    shot->hitAngleCosine = cosine;
    // Counts from the first ball on, without the cue ball's way: 0.5 between the balls and 0.8 to
    // the pocket make 1.3.
    shot->totalDistanceToTarget = distance(first, second) + distance(second, target);
    return shot;
}

// ---- caroms: the target ball glances off one that lies near the pocket ----

ShotPtr PoolAICalculator::findBestCaromShot(const AICalcContext& context, PoolBall& targetBall,
                                            PocketListener& pocket) const {
    ShotPtr best;
    for (const Ref<PoolBall>& ball : context.poolBalls()) {
        // A ball further from the pocket is skipped before any line is worked out for it.
        if (!isOtherObjectBall(*ball, targetBall) || distance(ball->position(), pocket.target()) > caromBallToPocket)
            continue;
        const ShotPtr carom = getCaromShot(context, *ball, targetBall, pocket);
        if (carom && carom->isBetterCaromShot(best.get())) best = carom;
    }
    return offer(context, best);
}

ShotPtr PoolAICalculator::getCaromShot(const AICalcContext& context, PoolBall& objectBall, PoolBall& targetBall,
                                       PocketListener& pocket) const {
    const Vec3 cueBall = context.initialCueBallPosition, first = targetBall.position(), second = objectBall.position();
    const Vec3 target = pocket.getTarget(second), toPocket = towards(second, target);
    // Where the target ball's centre is when it touches the other ball on the pocket's side, one
    // diameter from that ball's centre. In a combination the contact is on the far side.
    const Vec3 touch = second + toPocket * ballDiameter;
    const bool isBehindRail = isAnyObjectInTheDirection(first, touch - first, GameLayers::Board_Layer_Mask, nullptr);
    // If a cushion stands in the way of that point, the target ball is aimed at the other ball's
    // centre instead.
    const Vec3 firstsWay = (isBehindRail ? second : touch) - first, firstsDirection = normalize(firstsWay);
    const Vec3 aim = ghostBall(first, firstsDirection);
    const float cosine = dot(firstsDirection, towards(cueBall, aim));
    // The second test makes sure that the target ball is already travelling towards the pocket
    // when it glances off, by the same limit of 84 degrees.
    if (cosine < MAX_HIT_ANGLE_COSINE_THRESHOLD || dot(toPocket, firstsDirection) < MAX_HIT_ANGLE_COSINE_THRESHOLD)
        return nullptr;
    const LayerMask balls = ballsLayerMask(*context.player());
    if (isAnyObjectInTheDirection(cueBall, aim - cueBall, balls, &targetBall) ||
        isAnyObjectInTheDirection(first, firstsWay, balls, &objectBall) ||
        isAnyObjectInTheDirection(second, target - second, balls, nullptr))
        return nullptr;

    const ShotPtr shot = context.makeShot(aim, ShotType::Carom);
    shot->pocket = &pocket;
    shot->targetBall = &targetBall;
    shot->objectBall = &objectBall;
    shot->hitAngleCosine = cosine;
    // Measured by way of the touching point, even when the aim is at the other ball's centre.
    shot->totalDistanceToTarget = distance(first, touch) + distance(touch, target);
    return shot;
}
