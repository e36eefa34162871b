// Tells a tap from a press that was held or moved.
#pragma once
#include "engine/async/Clock.h"
#include "engine/canvas/PointerEvents.h"

class TapTimer {
public:
    void press() { pressed = gameClock().unscaledTime(); }
    bool isTap(const PointerEvent& event) const {
        constexpr float longest = 0.5f, farthest = 6;  // seconds, pixels
        return gameClock().unscaledTime() - pressed < longest &&
               distance(event.position, event.pressPosition) <= farthest;
    }

private:
    double pressed = 0;
};
