/*
 * Declares the nine-ball player, who adds a foul count to the online player and takes the balls he
 * may play from the game state.
 */
#pragma once
#include "game/table/rules/online/SyncH2HPoolPlayer.h"

// A player of nine-ball.
class NineRuzuDuzuPlayer : public SyncH2HPoolPlayer {
public:
    static void describe(TypeDescription<NineRuzuDuzuPlayer>& type);
    // Raised by the referee after each shot that gives ball in hand and set to 0 after one that
    // doesn't; the third in a row loses the game.
    int consecutiveFouls = 0;

    NineRuzuDuzuPlayer() = default;
    explicit NineRuzuDuzuPlayer(int playerId) : SyncH2HPoolPlayer(playerId) {}
    NineRuzuDuzuPlayer(const NineRuzuDuzuPlayer& other);
    Ptr clone() const override;
    void copy(const RuzuDuzuPlayer& other, bool fullCopy) override;

    bool isHittingCorrectBall(int ballId) const override;
    bool isHittingCorrectBall(const BallListener& ball) const override;
    bool isHittingCorrectBall(const BallListener& targetBall, const BallListener& comboBall) const override;
    bool wasHittingCorrectBall(const BallListener& ball) const override;
    bool shouldCallShot(const Rules& rules, const SyncH2HRuzuDuzuGameState& state) const override;
    std::optional<std::vector<int>> GetActiveBallsIds() const override;
    // Does nothing, because the active balls follow from the state's remainingBalls.
    void SetActiveBalls(const std::vector<Ref<PoolBall>>&) override {}
};
