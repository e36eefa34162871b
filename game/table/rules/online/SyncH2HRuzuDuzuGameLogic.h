// The rules of a live match in turns: takes what happens on the table to the judge, with the match's state and players.
#pragma once
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogicProcessor.h"

class SyncH2HRuzuDuzuGameLogic : public RuzuDuzuGameLogic {
public:
    using Player = std::shared_ptr<SyncH2HPoolPlayer>;

    virtual std::shared_ptr<SyncH2HRuzuDuzuGameState> syncH2HRuzuDuzuGameState() const = 0;
    virtual const SyncH2HRuzuDuzuGameLogicProcessor& syncH2HGameLogicProcessor() const = 0;
    const RuzuDuzuGameLogicProcessor* gameLogicProcessor() const override { return &syncH2HGameLogicProcessor(); }

    static Player getShotPlayer();
    static Player getOtherPlayer();

    void onStartTime(GameState& state, RuzuDuzuPlayer& player) override;
    // The opponent gets the turn with the ball in hand.
    void OnEndTime(GameState& state, RuzuDuzuPlayer& player) override;
    void onStartShot();
    void onBallHitBall(const PoolBallPhysicsBody& ball1, const PoolBallPhysicsBody& ball2);
    void OnBallHitBoard(const PoolBallPhysicsBody& ball, int railId);
    bool OnBallInPocket(const PoolBallPhysicsBody& ball, int pocketId);
    void onBallJumpOutOfTable(int ballId);
    ShotVerdict OnEndShot();

    // Whether the player may go for the ball. Without a state, or in another game, any.
    static bool canTarget(int ballId, const SyncH2HPoolPlayer& player, const SyncH2HRuzuDuzuGameState* state);
    // Despite its name: whether a pot was legal, so that table bonuses are granted.
    static bool isFoul(int pocketedBallId, const SyncH2HPoolPlayer& player, const SyncH2HRuzuDuzuGameState* state);

private:
    SyncH2HRuzuDuzuGameLogicProcessor::Shot currentShot() const;
};
