#pragma once
#include "game/table/rules/online/SyncH2HGameManager.h"

// Leads a game of nine-ball.
class NineRuzuDuzuGameManager : public SyncH2HGameManager {
public:
    bool shouldPlaceBackAnyPocketedBall(std::vector<SpottedBall>& spottedBallsInfo) const override;
};
