/*
 * Declares the eight-ball part of the match state, which can be cloned, described by field name
 * and asked about first hits and cushions for a given player.
 */
#pragma once
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"

class AightRuzuDuzuPlayer;

// The state of a game of eight-ball.
class AightRuzuDuzuGameState : public SyncH2HRuzuDuzuGameState {
public:
    static void describe(TypeDescription<AightRuzuDuzuGameState>& type);

    bool playersHasBallType = false;  // the groups are assigned: the table is no longer open
    // Cleared by resetState(), unlike the two flags around it.
    bool blackBallJumpedOutOfTable = false;
    bool playerTypeMessageDisplayed = false;

    AightRuzuDuzuGameState() = default;
    std::shared_ptr<GameState> clone() const override;
    void copy(const SyncH2HRuzuDuzuGameState& other) override;
    void resetState() override;
    bool isPlayerHittingRightBallFirst(int hitBallId, const SyncH2HPoolPlayer& player) const override;
    bool hasToPlayACushionShot(const SyncH2HPoolPlayer& player) const override;
    void onRepositioningPocketedBall(int ballId) override;

    struct Counts {
        int solids = 0, stripes = 0;
    };
    // Counted anew from pocketedBallIds at each call, so there is no stored total to keep in step.
    Counts getPocketedBallsInfo() const;
};
