// Tells the last moves of a finger that is being lifted from meant ones: its pressure drops while its contact shrinks.
#pragma once

struct PointerEvent;

class TouchSensitivityTracker {
public:
    void reset(const PointerEvent& event);
    bool ignoreInput(const PointerEvent& event);  // notes the touch as well

private:
    void note(const PointerEvent& event);
    float pressure = 0, radius = 0;
    float thresholdRadius = 0;  // 0: the last radius counts
};
