#include "game/table/ai/RuzuDuzuAIManager.h"

#include <algorithm>

#include "engine/base/Cancellation.h"
#include "engine/math/Quat.h"
#include "engine/queries/Queries.h"
#include "game/features/h2h/H2HShotResult.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogicProcessor.h"
#include "game/table/shot/NewCueStickController.h"

namespace {

constexpr float ballRadius = PoolEngineManager::Default_Ball_Radius;
constexpr float smallestCutCosine = 0.5f;  // 60 degrees

bool isBreak() { return RuzuDuzuGameManager::instance()->currentGameState()->inBreak(); }

bool isWayFree(Vec3 from, Vec3 to) {
    constexpr float margin = 0.002f;  // balls that lie beside the way don't count
    return !sphereCast(from, ballRadius - margin, to - from, distance(from, to) - margin, GameLayers::Balls_Layer_Mask);
}

}  // namespace

std::vector<PoolBall*> RuzuDuzuAIManager::ballsToHit(const RuzuDuzuPlayer& player) const {
    std::vector<PoolBall*> balls;
    for (const Ref<PoolBall>& ball : poolEngineManager->poolBalls)
        if (!ball->isCueBall() && !ball->inPocket() && player.isHittingCorrectBall(*ball->listener))
            balls.push_back(ball.get());
    const Vec3 cueBall = poolEngineManager->cueBall()->position();
    std::ranges::stable_sort(balls, {}, [&](const PoolBall* ball) { return distance(ball->position(), cueBall); });
    return balls;
}

Promise<RuzuDuzuAIManager::Shot> RuzuDuzuAIManager::calculatePlayerShot(const std::shared_ptr<CalcQuery>& calcQuery) {
    const Shot shot = getDefaultAimShot(calcQuery->player);
    calcQuery->player->setDefaultAimShot(shot);
    return Promise<Shot>::resolved(shot);
}

RuzuDuzuAIManager::Shot RuzuDuzuAIManager::getDefaultAimShot(const Player& player) const {
    const Vec3 from = poolEngineManager->cueBall()->position();
    const std::vector<PoolBall*> balls = ballsToHit(*player);
    if (balls.empty()) return std::make_shared<ShotInfo>(player, from, from + Vec3::right(), ShotType::Unknown);
    const Vec3 ball = balls.front()->position();
    if (isBreak()) return std::make_shared<ShotInfo>(player, from, ball, ShotType::Break);
    const Vec3 aside = normalize(cross(Vec3::up(), ball - from)) * (3 * ballRadius);
    return std::make_shared<ShotInfo>(player, from, ball + aside, ShotType::Straight);
}

// ---- games that play themselves ----

std::vector<RuzuDuzuAIManager::Shot> RuzuDuzuAIManager::pots(const Player& player) const {
    const Vec3 cueBall = poolEngineManager->cueBall()->position();
    std::vector<std::pair<float, Shot>> pots;
    for (PoolBall* const ball : ballsToHit(*player)) {
        for (const Ref<PocketListener>& pocket : poolEngineManager->physicsManager->pocketListeners) {
            const Vec3 from = ball->position(), to = pocket->getTarget(from);
            if (!pocket->canTargetFrom(from)) continue;
            const Vec3 path = normalize(to - from);
            const Vec3 ghostBall = from - path * (2 * ballRadius);  // where the cue ball must touch it
            const float cosine = dot(normalize(ghostBall - cueBall), path);
            if (cosine < smallestCutCosine || !isWayFree(cueBall, ghostBall) || !isWayFree(from, to)) continue;
            const auto shot = std::make_shared<ShotInfo>(player, cueBall, ghostBall, ShotType::Straight);
            shot->targetBall = ball;
            shot->pocket = pocket;
            shot->hitAngleCosine = cosine;
            const float cueBallsWay = distance(cueBall, ghostBall), ballsWay = distance(from, to);
            shot->shotImpulse = std::clamp(0.25f + 0.1f * (cueBallsWay + ballsWay / cosine), 0.3f, 0.8f);
            pots.emplace_back((0.2f + cueBallsWay) * (0.1f + ballsWay) / (cosine * cosine), shot);
        }
    }
    std::ranges::stable_sort(pots, {}, &std::pair<float, Shot>::first);
    std::vector<Shot> sorted;
    for (auto& [difficulty, shot] : pots) sorted.push_back(std::move(shot));
    return sorted;
}

std::vector<RuzuDuzuAIManager::Shot> RuzuDuzuAIManager::safeties(const Player& player) const {
    const Vec3 from = poolEngineManager->cueBall()->position();
    std::vector<Shot> shots;
    const auto add = [&](Vec3 direction) {
        shots.push_back(std::make_shared<ShotInfo>(player, from, from + direction, ShotType::Unknown));
    };
    for (const PoolBall* const ball : ballsToHit(*player)) add(ball->position() - from);
    for (float degrees = 0; degrees < 360; degrees += 5) add(angleAxis(degrees, Vec3::up()) * Vec3::forward());
    return shots;
}

Task<H2HShotResult> RuzuDuzuAIManager::tryOut(Shot shot) {
    const RuzuDuzuGameManager& manager = *RuzuDuzuGameManager::instance();
    const auto& judge =
        dynamic_cast<const SyncH2HRuzuDuzuGameLogicProcessor&>(*RuzuDuzuGameLogic::instance()->gameLogicProcessor());
    const auto trial = co_await poolEngineManager->physicsManager->simulate(
        poolEngineManager->poolBalls, shot->player->cueStickController->getImpulse(*shot), shot->cueBallPosition,
        shot->player, true, lifeToken());
    if (trial.cancelled) throw CancelledException();
    ShotSimResults results = *trial.results;
    results.gameState = manager.getClonedCurrentGameState();
    results.players = manager.getAllClonedPlayers();
    results.shotPlayer = RuzuDuzuGameManager::getShotPlayer(results.players, *shot->player);
    if (shot->pocket) dynamic_cast<SyncH2HPoolPlayer&>(*results.shotPlayer).setCallingShot(shot->pocket->id);
    co_return judge.processSimResults(results).shotResults;
}

Task<RuzuDuzuAIManager::Shot> RuzuDuzuAIManager::easiestPot(Player player) {
    if (isBreak()) co_return getDefaultAimShot(player);
    const std::vector<Shot> pots = this->pots(player), safeties = this->safeties(player);
    for (const Shot& shot : pots) {
        for (int tries = 0; tries < 2; ++tries) {
            const H2HShotResult result = co_await tryOut(shot);
            if (result == H2HShotResult::CONTINUE_TURN || result == H2HShotResult::WIN_GAME) co_return shot;
            shot->shotImpulse = std::min(shot->shotImpulse * 1.6f, 1.0f);  // the cue ball ends elsewhere
        }
    }
    for (const Shot& shot : safeties) {
        const H2HShotResult result = co_await tryOut(shot);
        if (result != H2HShotResult::END_TURN_BALL_IN_HAND && result != H2HShotResult::LOSE_GAME) co_return shot;
    }
    co_return safeties.front();
}
