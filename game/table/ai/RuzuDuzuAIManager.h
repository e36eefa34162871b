// Thinks out shots: where a player's cue points at the start of a turn, and, for games that play themselves, the
// easiest pot. The computer opponents will stand here.
#pragma once
#include <memory>

#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/table/ai/CalcQuery.h"
#include "game/table/ai/ShotInfo.h"

class BallListener;
class PhysicsManager;
class PoolEngineManager;

class RuzuDuzuAIManager : public Component {
public:
    static void describe(TypeDescription<RuzuDuzuAIManager>& type);
    using Player = std::shared_ptr<RuzuDuzuPlayer>;
    using Shot = std::shared_ptr<ShotInfo>;

    Ref<PoolEngineManager> poolEngineManager;

    // A shot just beside the nearest ball that the player may hit; in the break at the first ball.
    Promise<Shot> calculatePlayerShot(const std::shared_ptr<CalcQuery>& calcQuery);
    Shot getDefaultAimShot(const Player& player);

    // The easiest pot that a trial confirms; without one a legal hit. It tries at most so many shots.
    Task<Shot> easiestPot(Player player, CancellationToken token = {});
};
