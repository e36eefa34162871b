// One calculation as the search sees the table: what may be aimed at, and from where.
#pragma once
#include <functional>

#include "game/table/ai/search/ShotContext.h"

class AICalcContext;
using AICalcContextPtr = std::shared_ptr<AICalcContext>;

// The flags widen what may be aimed at: to every ball that is no foul to hit, and to those that only a combination can
// pot.
using CannotTargetBall = std::function<bool(const PoolBall& ball, bool includeAnyValidNonFoulBall,
                                            bool includeBallsThatCanOnlyBeTargetedInDirectly)>;

class AICalcContext {
public:
    using Pockets = std::vector<Ref<PocketListener>>;
    static constexpr float MAX_TIME_TO_SPEND_FOR_A_SPECIFIC_TYPE_OF_SHOT = 8;  // seconds

    // On the whole cloth, with all pockets.
    AICalcContext(ShotContextPtr shotContext, CannotTargetBall cannotTarget);

    const ShotContextPtr shotContext;
    const CannotTargetBall cannotTarget;
    std::function<bool(const PocketedShotPtr&)> canUsePocketedShot;  // may be empty

    const Pockets allPockets;
    Pockets targets;                     // those that count
    ShotContext::Balls targetPoolBalls;  // on the table, and allowed
    Vec3 initialCueBallPosition;         // ball in hand changes it
    Ref<Transform> moveSpace;            // where the cue ball may be placed
    bool canMoveCueBall = false, breakShot = false;

    const std::shared_ptr<RuzuDuzuPlayer>& player() const { return shotContext->player; }
    const ShotContext::Balls& poolBalls() const { return shotContext->poolBalls; }
    PoolBall& cuePoolBall() const { return shotContext->cueball(); }
    ShotPtr makeShot(Vec3 aimPoint, ShotType shotType) const;  // from the initial position

    bool canUse(const PocketedShotPtr& pocketedShot) const;
    float getMaxRayCastDistToRail() const;
    Bounds moveSpaceBounds() const;  // with some room at its edges
};
