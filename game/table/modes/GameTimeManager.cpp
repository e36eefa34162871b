/*
 * Sets the speed of the game clock and, if asked, scales the fixed step with it, so that a real
 * second keeps its number of fixed steps.
 */
#include "game/table/modes/GameTimeManager.h"

#include "engine/app/Application.h"
#include "engine/async/Clock.h"
#include "engine/base/Exception.h"

void GameTimeManager::setTimeScale(float scaleFactor, bool adjustFixedDeltaTime) {
    if (scaleFactor <= 0) throw Exception("Keep the timeScale values greater than 0");
    gameClock().timeScale = scaleFactor;
    const int framesASecond = application().targetFrameRate > 0 ? application().targetFrameRate : 60;
    // At 60 frames and a factor of 0.5 the step is 0.5 / 60, about 0.0083 seconds.
    if (adjustFixedDeltaTime) gameClock().fixedTimeStep = scaleFactor * (1.f / static_cast<float>(framesASecond));
}
