// Tells the last moves of a finger that is being lifted from meant ones: its pressure drops while its contact shrinks.
#pragma once

struct PointerEvent;

class TouchSensitivityTracker {
public:
    void reset(const PointerEvent& event);
    // Notes the touch as well.
    bool ignoreInput(const PointerEvent& event);

private:
    void update(const PointerEvent& event);
    float touchPressure = 0, radius = 0;
    float thresholdRadius = 0;  // 0: the last radius counts
};
