// The rules of a live match in turns: takes what happens on the table to the judge, with the match's state and players.
#pragma once
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogicProcessor.h"

class SyncH2HRuzuDuzuGameLogic : public RuzuDuzuGameLogic {
public:
    virtual std::shared_ptr<SyncH2HRuzuDuzuGameState> syncH2HRuzuDuzuGameState() const = 0;
    virtual SyncH2HRuzuDuzuGameLogicProcessor& syncH2HGameLogicProcessor() const = 0;
    RuzuDuzuGameLogicProcessor* gameLogicProcessor() const override { return &syncH2HGameLogicProcessor(); }

    static std::shared_ptr<SyncH2HPoolPlayer> getShotPlayer();
    static std::shared_ptr<SyncH2HPoolPlayer> getOtherPlayer();
    void updateGameState(const SyncH2HRuzuDuzuGameState& newGameState);
    void setBallInHand(bool ballInHand);
    void recordCollisionEvent(std::shared_ptr<const BallCollisionEventRecorder::Node> node);

    void onStartTime(GameState& state, RuzuDuzuPlayer& player) override;
    void OnEndTime(GameState& state, RuzuDuzuPlayer& player) override;
    void onStartShot();
    void onBallHitBall(int ball1Id, int ball2Id);
    void OnBallHitBoard(int ballId);
    void onBallJumpOutOfTable(int ballId);
    bool OnBallInPocket(int ballId, int pocketId);
    ShotVerdict OnEndShot(TargetRingController* tableFeltBonusController);

    // Whether the player may go for the ball. Without a state, or in another game, any.
    static bool canTarget(int ballId, const SyncH2HPoolPlayer& player, const SyncH2HRuzuDuzuGameState* state);
    // Despite its name: whether a pot was legal, so that table bonuses are granted.
    static bool isFoul(int pocketedBallId, const SyncH2HPoolPlayer& player, const SyncH2HRuzuDuzuGameState* state);
};
