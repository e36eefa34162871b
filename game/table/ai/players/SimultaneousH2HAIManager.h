// The computer opponent of fast break. It keeps to the pockets that count, plays softly among obstacles, and doesn't
// finish with a better score than its settings allow.
#pragma once
#include "game/table/ai/players/H2HAIManager.h"
#include "game/table/ai/search/SimultaneousH2HAICalculator.h"

// Replaces the steps of H2HAIManager that differ in this mode: which balls may be aimed at, which
// contexts a calculation gets, and how a found shot is altered or given up for a safe one. The
// steps that may wait return a Task and take their contexts by value, so the data outlives a
// suspension.
class SimultaneousH2HAIManager : public H2HAIManager {
public:
    static void describe(TypeDescription<SimultaneousH2HAIManager>& type);
    const PoolAICalculator& aiCalculator() const override { return *calculator; }
    static Vec3 getDefaultShotPointInTieBreaker(const RuzuDuzuPlayer& player);

protected:
    // True leaves the ball out: AICalcContext collects as targets only balls for which this
    // returns false.
    bool cannotTarget(const PoolBall& ball, bool includeAnyValidNonFoulBall, bool) const override;
    // ShotContext reads the first ball of its list as the cue ball, so a list meant for it must
    // begin with that one.
    std::vector<Ref<PoolBall>> poolBalls(const RuzuDuzuPlayer& player) const override;
    ShotPtr getDefaultAimShot(const AICalcContext& context, bool) const override;
    ShotContextPtr getShotContext(const Query& calcQuery) override;
    Context getAICalcContext(ShotContextPtr shotContext) override;
    Task<ShotPtr> calculateComputersShot(Context context) override;

    bool dontConfirmCalculatedShots(const ShotContext& shotContext) const override;
    bool canLetTimerExpire(const ShotContext& shotContext) const override;
    bool isInTutorial() const override;
    int numBallsSunk(const RuzuDuzuPlayer& player) const override;
    bool canUsePocketedShot(const ShotContext& shotContext, const PocketedShotPtr& pot) const override;
    bool shouldPlayerMissShot(float missPct, const ShotContext& shotContext,
                              const PocketedShotInfo& pot) const override;
    Task<ShotPtr> alterPowerOfPocketedShot(ShotContextPtr shotContext, ShotPtr shot, bool canScratch) override;
    Task<ShotPtr> getSomeSafeShot(Context context, ShotPtr defaultShot) override;
    Task<ShotPtr> alterSafelyMissedKickOrBankShot(ShotContextPtr shotContext, Shots safelyMissedShots) override;

private:
    // The pointer is const, so the reference from aiCalculator() holds for as long as the manager
    // lives.
    const std::shared_ptr<SimultaneousH2HAICalculator> calculator = makeOwner<SimultaneousH2HAICalculator>();
};
