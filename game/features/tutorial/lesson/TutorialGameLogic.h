// The rules of the lessons. They know no fouls and no turns: only the balls to pot, their order, and what each shot did.
#pragma once
#include <map>

#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/rules/ShotStats.h"
#include "game/table/rules/scoring/SoloTrialJudge.h"

class TutorialGameState : public GameState {
public:
    std::shared_ptr<GameState> clone() const override { return nullptr; }  // no rule depends on it
    bool relocatePocketedCueBallBeforeShot() const override { return false; }
};

struct TutorialContext {
    std::vector<ShotStats> shotStats;
    int numTargetBalls = 0;

    ShotStats& currentShot() { return shotStats.back(); }
    void startShot() { shotStats.emplace_back(); }
    std::vector<int> pocketedTargetBallIds() const;
};

class TutorialGameLogic : public RuzuDuzuGameLogic {
public:
    std::shared_ptr<TutorialGameState> gameState = std::make_shared<TutorialGameState>();
    TutorialContext tutorialContext;
    std::vector<Ref<PoolBall>> orderedTargetBalls;
    Ref<PoolBall> targetBall;  // the last that plays a part

    const RuzuDuzuGameLogicProcessor* gameLogicProcessor() const override { return &trialJudge; }
    void start(const std::vector<Ref<PoolBall>>& balls);
    PoolBall* getNextTargetBall() const;
    void onStartShot();
    void onBallHitBall(const PoolBall& poolBall, const PoolBall& hitBall);
    void onBallInPocket(const PoolBall& poolBall);

private:
    bool checkAndUpdateShotOrder(int ballOrder);

    std::map<int, int> ballsLeftOfOrder;
    SoloTrialJudge trialJudge;
};
