// The clock of one shot.
#pragma once
#include <memory>
#include <optional>

#include "engine/data/Instant.h"

class CalcQuery;
class RuzuDuzuPlayer;

class GameTimer {
public:
    GameTimer(Instant startTime, Instant endTime);
    virtual ~GameTimer() = default;

    const Instant startTime;
    Instant endTime;        // moves with a clock that has stood
    const double duration;  // in seconds
    const float durationFl;
    bool autoEndTimer = true;              // the game manager itself ends the turn when the time is up
    std::shared_ptr<CalcQuery> calcQuery;  // a computer player's running search

    double secondsLeft() const;
    float elapsedTime();     // 0 at the start, 1 at the end, and on
    void hold(bool isHeld);  // it stands still, then goes on with the rest
    void goOnUntil(Instant end);

private:
    void leaveOutSleep();

    std::optional<Instant> heldSince;
    Instant lastFrame;
};

class H2HTimer : public GameTimer {
public:
    H2HTimer(Instant startTime, Instant endTime, std::shared_ptr<RuzuDuzuPlayer> player, int shotIndex, int stageIndex);

    const std::shared_ptr<RuzuDuzuPlayer> player;
    const int shotIndex, stageIndex;
    bool stopped = false;

    bool isTieBreakTimer() const { return stageIndex > 0; }
    void stopTimer() { stopped = true; }
};
