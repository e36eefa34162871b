// The screen of a campaign challenge: what the table asks of it.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "game/table/modes/ISoloGameUI.h"

class ChallengeContext;
class PoolBall;

// The inheritance is virtual so that a screen which also implements another interface derived from
// ISoloGameUI in this way has one shared base, and a single override of setGameMessage serves
// both.
class IChallengeGameUI : public virtual ISoloGameUI {
public:
    virtual void useMinutesTimerFormatter() = 0;
    virtual void useSecondsTimerFormatter() = 0;
    virtual void setTimer(const ChallengeContext& context) = 0;
    virtual void setNumShots(const std::string& text) = 0;
    virtual void setOrderedTargetBalls(const std::vector<Ref<PoolBall>>& balls) = 0;
    virtual void initBallReturn(const std::vector<int>& pocketedTargetBallIds) = 0;
    virtual void resetAfterRewind() = 0;
};
