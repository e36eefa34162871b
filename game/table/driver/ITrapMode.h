// A driver of a mode in which traps on the cloth bring new target balls.
#pragma once
#include <memory>

class PoolBall;
class RuzuDuzuPlayer;

class ITrapMode {
public:
    virtual ~ITrapMode() = default;
    virtual void onAddingNewTargetBall(const std::shared_ptr<RuzuDuzuPlayer>& player, PoolBall& ball) = 0;
};
