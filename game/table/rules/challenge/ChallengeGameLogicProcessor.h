#pragma once
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"

class CampaignChallengeGameState;
struct AimState;
struct PlayedBall;

// The referee of campaign challenges: target balls in their order, into allowed pockets, and no fouls.
class ChallengeGameLogicProcessor : public RuzuDuzuGameLogicProcessor {
public:
    using State = CampaignChallengeGameState;

    void onStartShot(State& state) const;
    void onBallHitBall(State& state, const PlayedBall& ball, const PlayedBall& hitBall) const;
    void onBallHitRail(State& state, const PoolBallPhysicsBody& ball, int railId) const;
    void onBallInPocket(State& state, const PlayedBall& ball, int pocketId, const AimState* preShotAimState) const;
    void onEndShot(State& state) const;
    // Whether the stars are earned, or can't be any more. Also asked when the time is up.
    void evaluateChallengeOver(State& state) const;

    // Judges a simulated shot on its copy of the state, which then holds the progress to save.
    void processSimResults(const ShotSimResults& results) const;
    Trial judgeTrial(const ShotInfo& shot, const ShotSimResults& results) const override;

    // Whether pots of this shot count: in the statistics, and for praise.
    static bool isValidShotCallOut(const State& state);

private:
    void judgeTargetBall(State& state, const PlayedBall& ball, int pocketId, const AimState* preShotAimState) const;
};
