#include "game/table/ai/RuzuDuzuAIManager.h"

#include <algorithm>

#include "engine/base/Cancellation.h"
#include "engine/math/Quat.h"
#include "engine/queries/Queries.h"
#include "engine/types/TypeDescription.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/NewCueStickController.h"

void RuzuDuzuAIManager::describe(TypeDescription<RuzuDuzuAIManager>& type) {
    type.name("RuzuDuzuAIManager").base<Component>().field("poolEngineManager", &RuzuDuzuAIManager::poolEngineManager);
}

using Trial = RuzuDuzuGameLogicProcessor::Trial;

namespace {

constexpr float ballRadius = PoolEngineManager::Default_Ball_Radius;
constexpr float smallestCutCosine = 0.5f;  // 60 degrees

// Only games in turns open a rack.
bool isBreak() {
    const auto state = RuzuDuzuGameManager::instance()->currentGameState();
    return std::dynamic_pointer_cast<SyncH2HRuzuDuzuGameState>(state) && state->inBreak();
}

bool isWayFree(Vec3 from, Vec3 to, LayerMask balls) {
    constexpr float margin = 0.002f;  // balls that lie beside the way don't count
    return !sphereCast(from, ballRadius - margin, to - from, distance(from, to) - margin, balls);
}

}  // namespace

std::vector<PoolBall*> RuzuDuzuAIManager::ballsToHit(const RuzuDuzuPlayer& player) const {
    std::vector<PoolBall*> balls;
    for (const Ref<PoolBall>& ball : player.cueStickController->allPoolBalls())
        if (!ball->isCueBall() && !ball->inPocket() && player.isHittingCorrectBall(*ball->listener))
            balls.push_back(ball.get());
    const Vec3 cueBall = player.cueball()->position();
    std::ranges::stable_sort(balls, {}, [&](const PoolBall* ball) { return distance(ball->position(), cueBall); });
    return balls;
}

Promise<RuzuDuzuAIManager::Shot> RuzuDuzuAIManager::calculatePlayerShot(const std::shared_ptr<CalcQuery>& calcQuery) {
    const Shot shot = getDefaultAimShot(calcQuery->player);
    calcQuery->player->setDefaultAimShot(shot);
    return Promise<Shot>::resolved(shot);
}

RuzuDuzuAIManager::Shot RuzuDuzuAIManager::getDefaultAimShot(const Player& player) const {
    const Vec3 from = player->cueball()->position();
    const std::vector<PoolBall*> balls = ballsToHit(*player);
    if (balls.empty()) return std::make_shared<ShotInfo>(player, from, from + Vec3::right(), ShotType::Unknown);
    const Vec3 ball = balls.front()->position();
    if (isBreak()) return std::make_shared<ShotInfo>(player, from, ball, ShotType::Break);
    const Vec3 aside = normalize(cross(Vec3::up(), ball - from)) * (3 * ballRadius);
    return std::make_shared<ShotInfo>(player, from, ball + aside, ShotType::Straight);
}

// ---- games that play themselves ----

std::vector<RuzuDuzuAIManager::Shot> RuzuDuzuAIManager::pots(const Player& player) const {
    const Vec3 cueBall = player->cueball()->position();
    const LayerMask balls =
        player->cueball()->isHidden() ? GameLayers::Hidden_Balls_Layer_Mask : GameLayers::Balls_Layer_Mask;
    std::vector<std::pair<float, Shot>> pots;
    for (PoolBall* const ball : ballsToHit(*player)) {
        for (const Ref<PocketListener>& pocket : poolEngineManager->physicsManager->pocketListeners) {
            const Vec3 from = ball->position(), to = pocket->getTarget(from);
            if (!pocket->canTargetFrom(from)) continue;
            const Vec3 path = normalize(to - from);
            const Vec3 ghostBall = from - path * (2 * ballRadius);  // where the cue ball must touch it
            const float cosine = dot(normalize(ghostBall - cueBall), path);
            if (cosine < smallestCutCosine || !isWayFree(cueBall, ghostBall, balls) || !isWayFree(from, to, balls))
                continue;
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
    const Vec3 from = player->cueball()->position();
    std::vector<Shot> shots;
    const auto add = [&](Vec3 direction) {
        shots.push_back(std::make_shared<ShotInfo>(player, from, from + direction, ShotType::Unknown));
    };
    for (const PoolBall* const ball : ballsToHit(*player)) add(ball->position() - from);
    for (float degrees = 0; degrees < 360; degrees += 5) add(angleAxis(degrees, Vec3::up()) * Vec3::forward());
    return shots;
}

Task<Trial> RuzuDuzuAIManager::tryOut(Shot shot) {
    const RuzuDuzuGameManager& manager = *RuzuDuzuGameManager::instance();
    const NewCueStickController& cue = *shot->player->cueStickController;
    const auto trial = co_await poolEngineManager->physicsManager->simulate(
        cue.allPoolBalls(), cue.getImpulse(*shot), shot->cueBallPosition, shot->player, true, lifeToken());
    if (trial.cancelled) throw CancelledException();
    ShotSimResults results = *trial.results;
    results.gameState = manager.getClonedCurrentGameState();
    results.players = manager.getAllClonedPlayers();
    results.shotPlayer = RuzuDuzuGameManager::getShotPlayer(results.players, *shot->player);
    co_return RuzuDuzuGameLogic::instance()->gameLogicProcessor()->judgeTrial(*shot, results);
}

Task<RuzuDuzuAIManager::Shot> RuzuDuzuAIManager::easiestPot(Player player) {
    if (isBreak()) co_return getDefaultAimShot(player);
    const std::vector<Shot> pots = this->pots(player), safeties = this->safeties(player);
    for (const Shot& shot : pots) {
        for (int tries = 0; tries < 2; ++tries) {
            if (co_await tryOut(shot) == Trial::Pot) co_return shot;
            shot->shotImpulse = std::min(shot->shotImpulse * 1.6f, 1.0f);  // the cue ball ends elsewhere
        }
    }
    for (const Shot& shot : safeties)
        if (co_await tryOut(shot) != Trial::Foul) co_return shot;
    co_return safeties.front();
}
