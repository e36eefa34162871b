#pragma once
#include "game/table/rules/SoloGameManager.h"

// Leads a lucky shot: after one shot the game is over, until the table is laid out for another.
class LuckyShotGameManager : public SoloGameManager {
public:
    void start() override;
    void reset();
    void playNextShot(std::shared_ptr<GameTimer> timer) override;
    void OnEndShot(const Player& player, const MessageInfo* messageInfo) override;
    std::shared_ptr<GameState> currentGameState() const override;
    PoolBall* getBallToAimAt() const override;
};
