// Slow motion: sets the time scale, and keeps the fixed step in proportion to it.
#pragma once
#include "game/core/startup/ComponentSingleton.h"

class GameTimeManager : public ComponentSingleton<GameTimeManager> {
public:
    static constexpr float DEFAULT_TIME_SCALE = 1;

    // Throws unless the factor is above 0.
    static void setTimeScale(float scaleFactor, bool adjustFixedDeltaTime);
    static void reset() { setTimeScale(DEFAULT_TIME_SCALE, true); }
};
