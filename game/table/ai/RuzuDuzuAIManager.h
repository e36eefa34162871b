// Thinks out shots: where a player's cue points at the start of a turn, and, for games that play themselves, the
// easiest pot. The computer opponents will stand here.
#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/table/ai/CalcQuery.h"
#include "game/table/ai/ShotInfo.h"
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"

class PoolEngineManager;

class RuzuDuzuAIManager : public Component {
public:
    static void describe(TypeDescription<RuzuDuzuAIManager>& type);
    using Player = std::shared_ptr<RuzuDuzuPlayer>;
    using Shot = std::shared_ptr<ShotInfo>;

    Ref<PoolEngineManager> poolEngineManager;

    Promise<Shot> calculatePlayerShot(const std::shared_ptr<CalcQuery>& calcQuery);
    // Just beside the nearest ball that the player may hit: he has to aim himself. In the break at the first ball.
    Shot getDefaultAimShot(const Player& player) const;

    // The easiest pot that a trial confirms; without one a legal hit, and at the worst any shot.
    Task<Shot> easiestPot(Player player);

private:
    std::vector<PoolBall*> ballsToHit(const RuzuDuzuPlayer& player) const;  // the nearest first
    std::vector<Shot> pots(const Player& player) const;                     // the easiest first
    std::vector<Shot> safeties(const Player& player) const;
    Task<RuzuDuzuGameLogicProcessor::Trial> tryOut(Shot shot);
};
