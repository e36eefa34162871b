/*
 * Chooses shots for a game in which the two players' balls lie on separate layers. In the player's
 * break `findBestShot` drives the cue ball hard at a ball it can aim at; after that it leaves the
 * search to `PoolAICalculator`. The remaining methods serve narrower wants: a fixed aim for the
 * tie break, a roll that sets up the next pot, a plain aim to fall back on, and a gentle shot made
 * out of known misses. The set-up and the gentle shot come from coroutines that give null when
 * nothing fits.
 */
#include "game/table/ai/search/SimultaneousH2HAICalculator.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/layouts/ArrayShuffler.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

using namespace TableGeometry;

namespace {

// The first ball that can be aimed at wins, so the order of `balls` decides. With no such ball the
// direction is still a usable one, along `Vec3::right()`.
Vec3 getValidDirectionToHitAnyBall(const ShotContext::Balls& balls, Vec3 cueBall) {
    for (const Ref<PoolBall>& ball : balls)
        if (const auto direction = PoolAICalculator::getValidDirectionToAimAtBall(*ball, cueBall)) return *direction;
    return Vec3::right();
}

// Hard, at any ball that can be seen.
ShotPtr findShotInBreak(const AICalcContext& context) {
    // The shuffle varies the ball that is hit; in list order the first ball that can be aimed at
    // would get every break.
    const int seed = sharedRandom().range(0, SimultaneousH2HAICalculator::MAX_SEED);
    const Vec3 from = context.initialCueBallPosition;
    const Vec3 direction = getValidDirectionToHitAnyBall(ArrayShuffler(context.targetPoolBalls, seed).shuffle(), from);
    const ShotPtr shot = context.makeShot(from + direction, ShotType::Straight);
    shot->setShotImpulse(sharedRandom().range(0.85f, 1.f), true);
    return shot;
}

}  // namespace

ShotPtr SimultaneousH2HAICalculator::findBestShot(AICalcContext& context) const {
    const bool inBreak = dynamic_cast<const SimultaneousH2HPoolPlayer&>(*context.player()).inBreak();
    return inBreak ? findShotInBreak(context) : PoolAICalculator::findBestShot(context);
}

// Casts for one player must meet his balls and pass through the other's, so the mask follows the
// player and not the screen.
LayerMask SimultaneousH2HAICalculator::ballsLayerMask(const RuzuDuzuPlayer& player) const {
    return player.isLocalPlayer() ? GameLayers::Balls_Layer_Mask : GameLayers::Hidden_Balls_Layer_Mask;
}

ShotPtr SimultaneousH2HAICalculator::tieBreakAim(const AICalcContext& context) {
    const ShotPtr shot = context.makeShot(context.initialCueBallPosition + TieBreakShotContext::tieBreakShotDirection,
                                          ShotType::Straight);
    shot->setDefaultShotPoint();
    return shot;
}

// The context comes by value, so the coroutine's frame keeps it alive while the power search is
// awaited. The first ball with a set-up is taken; later ones aren't compared with it.
Task<ShotPtr> SimultaneousH2HAICalculator::hitToSinkBallInNextShot(AICalcContextPtr context) const {
    for (const Ref<PoolBall>& ball : context->targetPoolBalls)
        if (const ShotPtr shot = hasAStraightShotToPocketInNextShot(*ball, *context))
            co_return co_await PhysicsSimUtils::findPowerToMoveCueBallToDesiredPos(context->shotContext, shot);
    co_return nullptr;
}

ShotPtr SimultaneousH2HAICalculator::hasAStraightShotToPocketInNextShot(PoolBall& ball,
                                                                        const AICalcContext& context) const {
    const LayerMask balls = ballsLayerMask(*context.player()), obstacles = balls | GameLayers::Board_Layer_Mask;
    const float reach = context.getMaxRayCastDistToRail();
    const Vec3 cueBall = context.initialCueBallPosition;
    for (const Ref<PocketListener>& pocket : context.targets) {
        const Vec3 toPocket = towards(ball.position(), pocket->target());
        // Measured between centres: 0.12 less a ball's diameter of 0.07 leaves a gap of 0.05 for
        // the next shot.
        const Vec3 place = ball.position() - toPocket * DIST_FROM_TARGET_BALL_FOR_SENSIBLE_SHOT;
        // The cast towards the pocket looks for balls alone, while the room behind the ball and
        // the cue ball's way to its place must be clear of the board too.
        if (ballCast(ball.position(), toPocket, reach, balls) ||
            ballCast(ball.position(), -toPocket, reach, obstacles).distance <
                MIN_DIST_FROM_TARGET_BALL_FOR_SENSIBLE_SHOT ||
            isAnyObjectInTheDirection(cueBall, place - cueBall, obstacles, nullptr))
            continue;
        const ShotPtr shot = context.makeShot(place, ShotType::Straight);
        shot->pocket = pocket;
        return shot;
    }
    return nullptr;
}

ShotPtr SimultaneousH2HAICalculator::findSomeStraightShotToATargetBall(const AICalcContext& context) {
    // Without target balls the reference stays null, and so does the shot's `targetBall`.
    const Ref<PoolBall> ball = context.targetPoolBalls.empty() ? Ref<PoolBall>() : context.targetPoolBalls.front();
    const ShotPtr shot =
        context.makeShot(ball ? ball->position() : context.initialCueBallPosition + Vec3::right(), ShotType::Straight);
    shot->targetBall = ball;
    return shot;
}

// Prefers a straight, combo or carom shot, then a bank, then a kick. Both parameters are copies
// held by the coroutine, but the shots are shared: the chosen one is softened in place, and other
// holders of it see the change.
Task<ShotPtr> SimultaneousH2HAICalculator::findASoftShot(std::vector<ShotPtr> safelyMissedShots,
                                                         ShotContextPtr shotContext) {
    for (const ShotPtr& shot : safelyMissedShots) {
        if (!shot->isStraightOrComboOrCaromShot()) continue;
        shot->changeShotToJustReachTarget(shot->pocket ? std::optional(shot->pocket->target()) : std::nullopt, 0);
        co_return shot;
    }
    for (const ShotType kind : {ShotType::Bank, ShotType::Kick})
        if (const auto found = std::ranges::find(safelyMissedShots, kind, &ShotInfo::shotType);
            found != safelyMissedShots.end())
            co_return co_await PhysicsSimUtils::alterKickOrBankShotToHitWithMinForce(shotContext, *found);
    co_return nullptr;
}
