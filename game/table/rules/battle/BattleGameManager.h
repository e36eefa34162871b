#pragma once
#include <functional>

#include "game/features/battles/api/BattleMatchSession.h"
#include "game/features/battles/api/BattleShotReport.h"
#include "game/table/rules/SoloGameManager.h"
#include "game/table/rules/battle/BattleGameLogic.h"

class IBattleGameUI;
class ITavrixBattleDriver;

// Leads the player through the stages of a battle: rack after rack until the stage's time is up.
class BattleGameManager : public SoloGameManager {
public:
    using SubmitScore = std::function<void(const BattleShotReport&)>;
    static constexpr float DELAY_BEFORE_SETTING_NEXT_RACK = 1.5f;  // seconds

    void setBattleGameUI(IBattleGameUI* ui) { gameUI = ui; }
    void setGameModeDriver(ITavrixBattleDriver* modeDriver) { driver = modeDriver; }

    // The battle's driver tells when the stage is known, and when its time begins and ends.
    void onStageLoaded(std::shared_ptr<const BattleMatchSession> session, SubmitScore submitScore);
    void onStageStartPlay();
    void onStageStopPlay();
    void onPassingCutLine(bool overCutLine);
    void onEndShot();  // once for each shot
    void onShotSimResultsEvent(const ShotSimResults& results);
    // The report of the shot that has just begun to roll, as it will be when the balls lie still.
    BattleShotReport foreseeReport(const ShotSimResults& results) const;
    Promise<> showTable() { return switchCamera(false); }

    void OnStartShot(const Player& player) override;
    void stopGame() override;
    void OnDisable() override;
    std::shared_ptr<GameState> currentGameState() const override { return BattleGameLogic::gameState(); }
    PoolBall* getBallToAimAt() const override;

    PoolBattleClientProgress getClientProgress() const;
    int getShotsTakenThisStage() const { return shotsTakenThisStage; }
    int points() const { return pointsThisStage; }

protected:
    void onBallHitBall(BallListener& ball, BallListener& hitBall, Vec3 contactPoint) override;
    void onBallHitRail(BallListener& ball, int railId) override;
    void onBallHitPocket(BallListener& ball, PocketListener& pocket) override;

private:
    bool isFirstStage() const { return started->stageIndex == 0; }
    BattleGameLogic& rules() const { return dynamic_cast<BattleGameLogic&>(*gameLogic); }
    std::shared_ptr<GameLayout> getLayout() const;
    void setupRack(const PoolBattleClientProgress::ProgressData* existingProgress);
    bool isRackPlayed(const BattleChallengeContext& rack) const;
    int nextBallGroupIndex() const;
    void endShot(BattleShotReport report);
    void setStreak(int streak);
    void onEarningPoints(int points);
    void prepareGameUI();
    void updateGameUI();
    void playEndShotCrowdReaction(const std::vector<BattleGameLogic::RingHit>& hits);
    Promise<> switchCamera(bool setCameraBasedOnClientSettings);

    std::shared_ptr<const BattleMatchSession> matchSession;
    std::shared_ptr<const BattleStageStartedEvent> started;  // the stage
    std::shared_ptr<const PoolBattleStageConfig> currentStageConfig;
    SubmitScore submitScoreCB;
    IBattleGameUI* gameUI = nullptr;
    ITavrixBattleDriver* driver = nullptr;
    int currentBallGroupIndex = 0;  // counts on; the groups repeat
    int pointsThisStage = 0, shotsTakenThisStage = 0, targetBallsPocketedThisStage = 0;
    int consecutiveShotsMadeThisStage = 0, runBeforeShot = 0;  // target balls in a row
    bool stageActive = false;
    Instant stageEndTime;
};
