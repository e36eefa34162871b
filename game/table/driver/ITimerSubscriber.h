// A driver that acts when a shot timer runs out.
#pragma once
#include <memory>

class GameTimer;

class ITimerSubscriber {
public:
    virtual ~ITimerSubscriber() = default;
    virtual void onEndTime(const std::shared_ptr<GameTimer>& timer) = 0;
};
