// Slows the game's time down for a while and gives it back as it was.
#pragma once

class TimeScale {
public:
    static float get();
    static void push(float value);
    static void pop();  // without a `push` before: normal speed
    static void resetToDefault();
};
