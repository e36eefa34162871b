// The rules of one stage of a battle: points for pocketed balls, or for balls that come to rest on a target.
#pragma once
#include "game/online/models/BattleConfig.h"
#include "game/online/models/PoolBattleClientProgress.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/rules/scoring/SoloTrialJudge.h"

class TargetRingController;
struct PlayedBall;

class BattlePoolPlayer : public RuzuDuzuPlayer {
public:
    explicit BattlePoolPlayer(int playerId) : RuzuDuzuPlayer(playerId) {}
    Ptr clone() const override { return Ptr(new BattlePoolPlayer(*this)); }
    void OnDeactivate() override {}
    using RuzuDuzuPlayer::isHittingCorrectBall;
    bool isHittingCorrectBall(const BallListener& ball) const override;

private:
    BattlePoolPlayer(const BattlePoolPlayer&) = default;
};

class BattleGameLogic : public RuzuDuzuGameLogic {
public:
    using ShotStats = BattleChallengeContext::ShotStats;
    class BattleGameState : public GameState {
    public:
        bool cueBallHasHitSomeBall = false;
        std::shared_ptr<GameState> clone() const override { return nullptr; }  // `foresee` needs none
        void resetState() override;
    };
    // A ball at rest on a target.
    struct RingHit {
        int ballId, ringIndex, ringCount;
    };

    explicit BattleGameLogic(std::shared_ptr<const PoolBattleStageConfig> stageConfig)
        : stageConfig(std::move(stageConfig)) {}
    static std::shared_ptr<BattleGameState> gameState();  // made at its first use for each rack
    const RuzuDuzuGameLogicProcessor* gameLogicProcessor() const override { return &trialJudge; }
    void Deactivate() override;

    const std::shared_ptr<const PoolBattleStageConfig> stageConfig;
    BattleChallengeContext challengeContext;  // of the rack
    std::vector<Ref<PoolBall>> orderedTargetBalls;

    // Begins a rack, or goes on with one that was interrupted.
    void start(Object& ballGroup, const std::vector<Ref<PoolBall>>& balls,
               const PoolBattleClientProgress::ProgressData* existingProgress, bool isRackedGroup);
    PoolBall* getNextTargetBall() const;

    // These return the points. The stage's run grows with each target ball.
    void onStartShot();
    int onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall);
    void onBallHitRail(const PoolBallPhysicsBody& ball, int railId);
    int onBallInPocket(const PlayedBall& ball, int pocketId, int& consecutiveShotsMade);
    int onEndShot(std::vector<RingHit>& hits);
    void onShotSimResultsEvent(const ShotSimResults& results);
    // What the shot will have brought when its balls lie still, and the run then. The live shot isn't touched.
    ShotStats foresee(const ShotSimResults& results, int& consecutiveShotsMade) const;

    // What the next ball into the pocket is worth in a six-ball mania.
    int getSixBallManiaPocketPoints(int pocketId, int streak) const;

private:
    // The live shot, or one that is foreseen.
    struct Shot {
        BattleGameState& state;
        ShotStats& stats;
    };
    Shot liveShot() { return {*gameState(), challengeContext.currentShot()}; }
    int judgeContact(const Shot& shot, const PlayedBall& ball, const PlayedBall& hitBall) const;
    int judgePot(const Shot& shot, const PlayedBall& ball, int pocketId, int& consecutiveShotsMade) const;
    int judgeRest(ShotStats& shot, int ballId, Vec3 position, std::vector<RingHit>& hits) const;
    int pointsForTargetBall(int pocketId, int streak) const;

    std::vector<Ref<TargetRingController>> targetRings;
    SoloTrialJudge trialJudge;
};
