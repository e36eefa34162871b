/*
 * Times a shot by moving its end instead of counting: a hold, or a long gap between two looks at
 * the clock, pushes endTime back. elapsedTime() and hold() notice such gaps through lastFrame;
 * secondsLeft() only reads.
 */
#include "game/table/modes/GameTimer.h"

#include "engine/data/Duration.h"
#include "game/core/time/TimeUtil.h"

namespace {
const Duration longestFrame = Duration::fromSeconds(7.5);  // whoever is silent for longer is away
}

GameTimer::GameTimer(Instant startTime, Instant endTime)
    : startTime(startTime),
      endTime(endTime),
      duration((endTime - startTime).totalSeconds()),
      durationFl(static_cast<float>(duration)),
      lastFrame(TimeUtil::gameTimeNow()) {}

// While held, it measures from the start of the hold, so the result stands still. It is negative
// once the time is up.
double GameTimer::secondsLeft() const { return (endTime - heldSince.value_or(TimeUtil::gameTimeNow())).totalSeconds(); }

float GameTimer::elapsedTime() {
    leaveOutSleep();
    // A clock without length counts as run out, which also avoids dividing by zero. With 12 of 30
    // seconds left this gives 0.6.
    return duration <= 0 ? 1 : (durationFl - static_cast<float>(secondsLeft())) / durationFl;
}

void GameTimer::hold(bool isHeld) {
    leaveOutSleep();
    if (isHeld == heldSince.has_value()) return;
    const Instant now = TimeUtil::gameTimeNow();
    // Held at second 10 and released at 14, the end moves by 4.
    if (heldSince) endTime = endTime + (now - *heldSince);
    heldSince = isHeld ? std::optional(now) : std::nullopt;
}

// Who put his computer to sleep was away, though no event has said so: his clock has stood on the server.
void GameTimer::leaveOutSleep() {
    const Instant now = TimeUtil::gameTimeNow();
    const Duration sinceLastFrame = now - std::exchange(lastFrame, now);
    // A gap of 8 seconds is added whole, not just the part over the limit. A held clock is
    // skipped, because its release adds the full time.
    if (autoEndTimer && !heldSince && sinceLastFrame > longestFrame) endTime = endTime + sinceLastFrame;
}

void GameTimer::goOnUntil(Instant end) {
    // The new end is final, so the time held is not added to it.
    heldSince.reset();
    endTime = end;
}

H2HTimer::H2HTimer(Instant startTime, Instant endTime, std::shared_ptr<RuzuDuzuPlayer> player, int shotIndex,
                   int stageIndex)
    : GameTimer(startTime, endTime), player(std::move(player)), shotIndex(shotIndex), stageIndex(stageIndex) {}
