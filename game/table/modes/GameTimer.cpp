#include "game/table/modes/GameTimer.h"

#include "engine/data/Duration.h"
#include "game/core/time/TimeUtil.h"

GameTimer::GameTimer(Instant startTime, Instant endTime)
    : startTime(startTime),
      endTime(endTime),
      duration((endTime - startTime).totalSeconds()),
      durationFl(static_cast<float>(duration)) {}

float GameTimer::elapsedTime() const {
    if (duration <= 0) return 1;
    const auto left = static_cast<float>((endTime - TimeUtil::gameTimeNow()).totalSeconds());
    return (durationFl - left) / durationFl;
}

H2HTimer::H2HTimer(Instant startTime, Instant endTime, std::shared_ptr<RuzuDuzuPlayer> player, int shotIndex,
                   int stageIndex)
    : GameTimer(startTime, endTime), player(std::move(player)), shotIndex(shotIndex), stageIndex(stageIndex) {}
