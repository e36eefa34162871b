// Finds shots. Pots and aims come from geometry and casts alone, at once; planned misses, kicks and banks need trials.
// It keeps nothing of a calculation.
#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Layers.h"
#include "game/table/ai/search/AICalcContext.h"

class BallListener;

// Made by `makeOwner`.
class PoolAICalculator : public Owner {
public:
    static constexpr float MAX_HIT_ANGLE_COSINE_THRESHOLD = 0.10452842f;         // 84 degrees
    static constexpr float MAX_COMBO_HIT_ANGLE_COSINE_THRESHOLD = 0.052335974f;  // 87 degrees

    // ---- pots (PoolAICalculator.cpp) ----

    // Always some shot. Every pot that it sees on the way is added to the context's `possibleShots`.
    virtual ShotPtr findBestShot(AICalcContext& context) const;
    ShotPtr getSomeShot(const AICalcContext& context) const;  // that reaches a ball, if any can be reached
    static ShotPtr getRandomShot(const AICalcContext& context);
    virtual LayerMask ballsLayerMask(const RuzuDuzuPlayer& player) const;

    // ---- where the cue points (DefaultAim.cpp) ----

    // At the nearest ball that can be seen, or just past the nearest one, so that the player has to aim himself.
    ShotPtr findDefaultShot(const AICalcContext& context, bool doNotAimAtBall) const;
    // One in which the cue ball meets this ball first; not of length 1.
    static std::optional<Vec3> getValidDirectionToAimAtBall(const PoolBall& ballToAimAt, Vec3 cueballPosition);
    // The same direction, or else straight at the ball.
    static Vec3 getDirectionToAimAtBall(const PoolBall& ballToAimAt, const PoolBall& cueball);
    static BallListener* getBallBeingAimedAt(const ShotInfo& shot);

    // ---- planned misses (PlannedMisses.cpp) ----

    // A believable near miss; a wide one passes the pocket clearly.
    Task<ShotPtr> alterShotToMissPocket(AICalcContextPtr context, PocketedShotPtr pocketedShot,
                                        bool canBeAWideShot) const;
    // Whether it meets its first ball so fully that a soft shot will do.
    static bool useMinimumForce(const ShotInfo& shot);

    // ---- kicks and banks (KickAndBankChoice.cpp); each search gives up after some seconds ----

    Task<ShotPtr> getKickOrBankShot(AICalcContextPtr context) const;
    Task<ShotPtr> getAnyNonFoulOrFoulShotAsync(AICalcContextPtr context, ShotPtr defaultShot) const;
    Task<ShotPtr> getStrategicallyMissedKickOrBankShot(AICalcContextPtr context, Ref<PoolBall> targetBall) const;

protected:
    virtual bool canHitDirectly(const PoolBall& /*ball*/, const AICalcContext& /*context*/) const { return true; }
    // With ball in hand.
    virtual void placeCueBallAtAGoodPosition(AICalcContext& /*context*/) const {}
    virtual ShotPtr findShotByMovingCueBall(const AICalcContext& /*context*/, PoolBall& /*ball*/,
                                            PocketListener& /*pocket*/) const {
        return nullptr;
    }
    // Along the whole way, and no further.
    static bool isAnyObjectInTheDirection(Vec3 from, Vec3 way, LayerMask objects, PoolBall* ignoreBall);

private:
    ShotPtr findBetterShot(const ShotPtr& best, PoolBall& ball, PocketListener& pocket,
                           const AICalcContext& context) const;
    ShotPtr findBestComboShot(const AICalcContext& context, PoolBall& targetBall, PocketListener& pocket) const;
    ShotPtr findBestCaromShot(const AICalcContext& context, PoolBall& targetBall, PocketListener& pocket) const;
    ShotPtr getComboShot(const AICalcContext& context, PoolBall& objectBall, PoolBall& targetBall,
                         PocketListener& pocket) const;
    ShotPtr getCaromShot(const AICalcContext& context, PoolBall& objectBall, PoolBall& targetBall,
                         PocketListener& pocket) const;
    bool isBallBlocked(PoolBall& ball, const AICalcContext& context) const;

    ShotPtr aimTowardsARailNear(const PoolBall* ball, const AICalcContext& context) const;
    ShotPtr alterComboOrCaromShot(const AICalcContext& context, const ShotPtr& shot, bool canBeAWideShot) const;

    Task<ShotPtr> findKickOrBankShot(AICalcContextPtr context, CancellationToken token) const;
    Task<ShotPtr> findAnyNonFoulKickOrBankShot(AICalcContextPtr context, CancellationToken token) const;
};
