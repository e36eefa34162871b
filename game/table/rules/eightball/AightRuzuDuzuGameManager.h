#pragma once
#include "game/table/rules/online/SyncH2HGameManager.h"

// Leads a game of eight-ball.
class AightRuzuDuzuGameManager : public SyncH2HGameManager {
public:
    // The black, when it went down and the game goes on.
    bool shouldPlaceBackAnyPocketedBall(std::vector<SpottedBall>& spottedBallsInfo) const override;

protected:
    bool canPlayPocketCongratulation(const Player& player, const BallListener& ball) const override;
    bool isFinalBall(const Player& player, const BallListener& ball) const override;
    void playCrowdReactionOnPocketing(BallListener& ball, PocketListener& pocket, const Player& player) override;
};
