// One calculation as the player sees it: his settings, the draws that decide whether he misses, and what has been
// found.
#pragma once
#include <vector>

#include "engine/base/Cancellation.h"
#include "engine/math/Bounds.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/table/ai/ShotInfo.h"

class CalcQuery;
class PhysicsManager;
class PoolEngineManager;
class ShotContext;
class Transform;
struct PocketedShotInfo;

using ShotContextPtr = std::shared_ptr<ShotContext>;
using PocketedShotPtr = std::shared_ptr<PocketedShotInfo>;

class ShotContext {
public:
    using Balls = std::vector<Ref<PoolBall>>;

    ShotContext(std::shared_ptr<CalcQuery> calcQuery, const MatchBotConfig& botConfig, Balls poolBalls);
    virtual ~ShotContext() = default;

    const std::shared_ptr<CalcQuery> calcQuery;
    const std::shared_ptr<RuzuDuzuPlayer> player;
    const MatchBotConfig::AIRulesConfig aiRules;
    const int minimumScore;
    const Balls poolBalls;  // the cue ball first
    const Vec3 originalCueballPosition;

    // Drawn once, in this order. Every decision to miss compares its chance with the same `randomFloat01`.
    bool canScratch, canLandOnMine;
    float randomFloat01;
    bool allowTimerToExpire;

    bool playCushionShot = false;  // the rules allow only kicks and banks
    bool isCallingShot = false;
    bool missKickOrBankShotsIgnoringConfig = false;

    std::vector<ShotPtr> possibleShots;               // by geometry alone
    std::vector<ShotPtr> confirmedSafelyMissedShots;  // they pot nothing, and are no foul
    PocketedShotPtr wildShot;                         // pots by luck: another ball, or into another pocket
    ShotPtr bestShot, selectedShot;
    bool hasRunOutOfTime = false;  // one of the timed searches did

    PoolBall& cueball() const;
    PoolEngineManager& poolEngineManager() const;
    PhysicsManager& physicsManager() const;
    CancellationToken cancellationToken() const;
    void throwIfCancelled() const;  // also when another rack lies on the table

    void setWildShot(PocketedShotPtr pocketedShot);  // only a kick or bank replaces an earlier one
    float radomDelayWhenExploringShots() const;      // seconds; each call is a new draw

    bool missShot(KickShotDifficulty difficulty, float distanceSqr) const;
    bool missShot(BankShotDifficulty difficulty) const;
    bool missComboShot(const ShotInfo& shot) const;
    // True for a player who never misses some kind of kick or bank: a safe miss doesn't content him.
    bool exploreAllPossibleKickBankAndShots() const;

private:
    const MatchBotConfig::AIRulesConfig::KickShotConfig& kickShotConfig() const;
    const std::vector<int>& bankShotMissPcts() const;
    bool misses(const std::vector<int>& missPcts, std::size_t difficulty) const;
    bool canExplore(const std::vector<int>& missPcts) const;
};

// A ring around a point, and a place in it.
struct TargetRange {
    float minDist = 0, maxDist = 0;
    Vec3 actualTargetPosition, idealTargetPosition;

    // No wider than the table is long, with a drawn place towards its further end.
    TargetRange clampRange(const Bounds& tableBounds) const;
    bool inRangeSqr(float distSqr) const { return minDist * minDist <= distSqr && distSqr <= maxDist * maxDist; }
};

// For the shot that decides a tied fast break.
class TieBreakShotContext : public ShotContext {
public:
    static constexpr Vec3 tieBreakShotDirection = Vec3::right();

    TieBreakShotContext(const Transform& moveSpace, std::shared_ptr<CalcQuery> calcQuery,
                        const MatchBotConfig& botConfig, Balls poolBalls);

    TargetRange targetPositionRange;  // where the cue ball is to stop
};
