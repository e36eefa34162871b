/*
 * Finds shots for games that open with a break and can give a player the cue ball in hand.
 * `findBestShot` aims a break at the ball closest to the cue ball, or passes on to the general
 * search when it is no break or no ball is found. For ball in hand there are two ways: one only
 * moves the context's cue ball position behind a promising ball, the other returns a finished
 * straight shot for a given ball and pocket. Both draw the distance at random.
 */
#include "game/table/ai/search/SyncH2HAICalculator.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/layouts/RandomPositionPicker.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/Geometry.h"
#include "game/table/physics/PocketListener.h"

using namespace TableGeometry;

namespace {

// Any draw other than 0 or 1 leaves the cue ball where it is.
Vec3 placeToBreakFrom(const AICalcContext& context) {
    const RandomPositionPicker picker{context.moveSpaceBounds(), context.cuePoolBall().radius};
    switch (sharedRandom().range(0, 3)) {
        case 0:
            return picker.getPositionNearFrontEdge();
        case 1:
            return picker.getPositionNearSideEdges();
        default:
            return context.initialCueBallPosition;
    }
}

ShotPtr findBestShotDuringBreak(const AICalcContext& context, PoolBall& tipOfRack) {
    const Vec3 from = placeToBreakFrom(context);
    // The aim lies one cue ball radius short of the ball's centre, on the side that faces the cue
    // ball. It depends on `from`, so the place has to be drawn first.
    const Vec3 aim = tipOfRack.position() - towards(from, tipOfRack.position()) * context.cuePoolBall().radius;
    const auto shot = std::make_shared<ShotInfo>(context.player(), from, aim, ShotType::Break);
    shot->targetBall = &tipOfRack;
    return shot;
}

}  // namespace

ShotPtr SyncH2HAICalculator::findBestShot(AICalcContext& context) const {
    PoolBall* const tipOfRack =
        context.breakShot ? PhysicsSimUtils::getClosestBall(context.poolBalls(), context.cuePoolBall()) : nullptr;
    return tipOfRack ? findBestShotDuringBreak(context, *tipOfRack) : PoolAICalculator::findBestShot(context);
}

// Behind the ball that lies nearest to a pocket.
void SyncH2HAICalculator::placeCueBallAtAGoodPosition(AICalcContext& context) const {
    struct Pot {
        Vec3 ball, pocket;
        float way() const { return squaredLength(pocket - ball); }
    };
    // `std::ranges::min` below must not be given an empty range.
    if (context.targets.empty()) return;
    std::vector<Pot> pots;
    for (const Ref<PoolBall>& ball : context.targetPoolBalls) {
        const auto potInto = [&](const Ref<PocketListener>& pocket) { return Pot{ball->position(), pocket->target()}; };
        pots.push_back(
            potInto(std::ranges::min(context.targets, {}, [&](const auto& pocket) { return potInto(pocket).way(); })));
    }
    // Squared distances sort like the distances themselves, and the stable sort keeps the order of
    // the target balls on a tie.
    std::ranges::stable_sort(pots, {}, &Pot::way);
    for (const Pot& pot : pots) {
        // At least 0.08 between centres, a little more than the diameter of 0.07, so that the cue
        // ball doesn't start inside the target ball.
        const float behind = sharedRandom().range(MIN_CUE_BALL_MOVE_DIST, MAX_CUE_BALL_MOVE_DIST);
        const Vec3 wanted = Geometry::ClampPositionInCube(pot.ball + levelTowards(pot.pocket, pot.ball) * behind,
                                                          ballDiameter, *context.moveSpace);
        const auto free =
            Geometry::ReactivateBallInCube(context.cuePoolBall().radius, *context.moveSpace,
                                           GameLayers::Cloth_Layer_Mask, GameLayers::Balls_Layer_Mask, wanted);
        // No free place here, so the ball with the next shortest way is tried. If all fail, the
        // context keeps the position it had.
        if (!free) continue;
        context.initialCueBallPosition = *free;
        return;
    }
}

// In line with ball and pocket.
ShotPtr SyncH2HAICalculator::findShotByMovingCueBall(const AICalcContext& context, PoolBall& ball,
                                                     PocketListener& pocket) const {
    // The casts below start at the ball or right beside it and must not be stopped by it. The
    // destructor puts it back on each return.
    const OutOfCasts target(&ball);
    const LayerMask balls = ballsLayerMask(*context.player()),
                    obstacles = balls | GameLayers::Board_And_Pocket_Layer_Mask;
    const Vec3 mouth = pocket.getTarget(ball.position()), direction = levelTowards(ball.position(), mouth);
    const Vec3 aim = ghostBall(ball.position(), direction);
    if (!pocket.canTargetFrom(ball.position()) || ballCast(ball.position(), direction, longestCast, balls) ||
        checkSphere(aim, ballRadius, obstacles))
        return nullptr;
    // From the aim point itself the shot would have no direction.
    constexpr float nearest = MIN_CUE_BALL_MOVE_DIST - ballDiameter;
    // Looks backwards from the aim point for the room in which the cue ball can stand. `nearest`
    // is 0.08 - 0.07 = 0.01.
    const Hit behind = ballCast(aim, -direction, longestCast, obstacles);
    if (!behind || behind.distance < nearest) return nullptr;
    // The check above keeps the lower end of the range from passing the upper. With 0.3 of free
    // room the draw is from 0.01 to 0.3; with 2 it ends at 0.5.
    const float back = sharedRandom().range(nearest, std::min(behind.distance, MAX_CUE_BALL_MOVE_DIST));

    const auto shot = std::make_shared<ShotInfo>(context.player(), aim - direction * back, aim, ShotType::Straight);
    shot->targetBall = &ball;
    shot->pocket = &pocket;
    // Cue ball, target ball and pocket are in one line, so the cut is zero and its cosine 1.
    shot->hitAngleCosine = 1;
    shot->targetBallToTargetDistance = distance(ball.position(), mouth);
    shot->setShotPointAndImpulse(false);
    return shot;
}
