// A player's panel on the screen of a match.
#pragma once
#include <memory>

class RuzuDuzuPlayer;

class PlayerHudElementController {
public:
    virtual ~PlayerHudElementController() = default;
    virtual void setActiveBallsIds(const std::shared_ptr<RuzuDuzuPlayer>& player) = 0;  // the balls he may play
};
