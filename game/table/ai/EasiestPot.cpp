// The part of RuzuDuzuAIManager for games that play themselves. It never means to miss, and asks the referee of the
// mode, so that it also plays modes that have no computer opponent.
#include <algorithm>

#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"
#include "game/table/rules/RuzuDuzuGameManager.h"

using namespace TableGeometry;
using Trial = RuzuDuzuGameLogicProcessor::Trial;

namespace {

constexpr float smallestCutCosine = 0.5f;  // 60 degrees

// The nearest first.
std::vector<PoolBall*> ballsToHit(const AICalcContext& context) {
    std::vector<PoolBall*> balls;
    for (const Ref<PoolBall>& ball : context.poolBalls())
        if (!ball->isCueBall() && !ball->inPocket() && context.player()->isHittingCorrectBall(*ball->listener))
            balls.push_back(ball.get());
    std::ranges::stable_sort(
        balls, {}, [&](const PoolBall* ball) { return distance(ball->position(), context.initialCueBallPosition); });
    return balls;
}

// ShotInfo's constructor draws the force, and sometimes back spin, at random. Setting the force
// with `true` replaces both, so the shot has exactly this force and is struck in the middle.
ShotPtr plainShot(const AICalcContext& context, Vec3 aimPoint, ShotType shotType, float force) {
    const ShotPtr shot = context.makeShot(aimPoint, shotType);
    shot->setShotImpulse(force, true);
    return shot;
}

// At its aim point the cue ball just touches the target ball. The sweep is a little thinner and
// shorter than the real way, so that this contact doesn't count as an obstacle.
bool isWayFree(Vec3 from, Vec3 to, LayerMask balls) {
    constexpr float margin = 0.002f;  // balls that lie beside the way don't count
    return !sphereCast(from, ballRadius - margin, to - from, distance(from, to) - margin, balls);
}

// The easiest first.
std::vector<ShotPtr> pots(const AICalcContext& context) {
    const Vec3 cueBall = context.initialCueBallPosition;
    const LayerMask balls = context.player()->ballsLayerMask();
    std::vector<std::pair<float, ShotPtr>> pots;
    for (PoolBall* const ball : ballsToHit(context)) {
        for (const Ref<PocketListener>& pocket : context.allPockets) {
            const Vec3 from = ball->position(), to = pocket->getTarget(from), aim = ghostBall(from, towards(from, to));
            // Compares the cue ball's way with the way that the target ball must take: 1 is a full
            // hit, and the limit of 0.5 rules out cuts thinner than 60 degrees.
            const float cosine = dot(towards(cueBall, aim), towards(from, to));
            if (!pocket->canTargetFrom(from) || cosine < smallestCutCosine || !isWayFree(cueBall, aim, balls) ||
                !isWayFree(from, to, balls))
                continue;
            const float cueBallsWay = distance(cueBall, aim), ballsWay = distance(from, to);
            // A cut passes on only part of the speed, so the target ball's way counts for more the
            // thinner the hit. With ways of 1 and 0.5 and a cosine of 0.5 this gives 0.25 + 0.1 *
            // (1 + 1) = 0.45.
            const float force = std::clamp(0.25f + 0.1f * (cueBallsWay + ballsWay / cosine), 0.3f, 0.8f);
            const ShotPtr shot = plainShot(context, aim, ShotType::Straight, force);
            shot->targetBall = ball;
            shot->pocket = pocket;
            shot->hitAngleCosine = cosine;
            // The lower, the easier. Ways of 1 and 0.5 give 1.2 * 0.6 = 0.72 for a full hit, but
            // 0.72 / 0.25 = 2.88 for a cut of 60 degrees.
            pots.emplace_back((0.2f + cueBallsWay) * (0.1f + ballsWay) / (cosine * cosine), shot);
        }
    }
    std::ranges::stable_sort(pots, {}, &std::pair<float, ShotPtr>::first);
    std::vector<ShotPtr> sorted;
    for (auto& [difficulty, shot] : pots) sorted.push_back(std::move(shot));
    return sorted;
}

// Aims first at the middle of each ball that may be hit, then in 72 directions around the cue
// ball, 5 degrees apart. The directions don't depend on the balls, so the list is never empty.
std::vector<ShotPtr> safeties(const AICalcContext& context) {
    std::vector<ShotPtr> shots;
    const auto add = [&](Vec3 aimPoint) { shots.push_back(plainShot(context, aimPoint, ShotType::Unknown, 0.5f)); };
    for (const PoolBall* const ball : ballsToHit(context)) add(ball->position());
    for (float degrees = 0; degrees < 360; degrees += 5)
        add(context.initialCueBallPosition + turned(Vec3::forward(), degrees));
    return shots;
}

// Simulates the shot and lets the referee of the mode judge the result. The pointers are taken by
// value, because the coroutine still needs them after its wait.
Task<Trial> tryOut(ShotPtr shot, ShotContextPtr shotContext) {
    const auto trial = co_await PhysicsSimUtils::runTrial(shot, shotContext, {.ignoreMines = true});
    if (!trial || !RuzuDuzuGameLogic::instance()) throw CancelledException();  // the table has gone meanwhile
    ShotSimResults results = *trial;
    results.shotPlayer = RuzuDuzuGameManager::getShotPlayer(results.players, *shot->player);  // a copy, to be changed
    co_return RuzuDuzuGameLogic::instance()->gameLogicProcessor()->judgeTrial(*shot, results);
}

}  // namespace

Task<ShotPtr> RuzuDuzuAIManager::easiestPot(Player player) {
    const Context context = makeContext(std::make_shared<CalcQuery>(player, true));
    // A break is returned without a trial, at full force along the default aim.
    if (context->breakShot)
        co_return plainShot(*context, getDefaultAimShot(*context, false)->aimPoint(), ShotType::Break, 1);
    for (const ShotPtr& shot : pots(*context)) {
        for (int tries = 0; tries < 2; ++tries) {
            if (co_await tryOut(shot, context->shotContext) == Trial::Pot) co_return shot;
            // The second try keeps the aim and strikes harder, up to the limit of 1: 0.45 becomes
            // 0.72, and 0.8 becomes 1.
            shot->setShotImpulse(shot->shotImpulse * 1.6f, false);  // the cue ball ends elsewhere
        }
    }
    const std::vector<ShotPtr> others = safeties(*context);
    for (const ShotPtr& shot : others)
        if (co_await tryOut(shot, context->shotContext) != Trial::Foul) co_return shot;
    // Reached when every trial was a foul. The first entry is the hit on the nearest permitted
    // ball, or the first of the directions if there is no such ball.
    co_return others.front();
}
