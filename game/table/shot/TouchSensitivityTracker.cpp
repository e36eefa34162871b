/*
 * Compares a touch with the one noted before it, so reset must run at the press, before
 * ignoreInput is asked about the moves.
 */
#include "game/table/shot/TouchSensitivityTracker.h"

#include "engine/canvas/PointerEvents.h"
#include "engine/input/Input.h"

void TouchSensitivityTracker::reset(const PointerEvent& event) {
    // A radius of 20 with a variance of 4 gives a threshold of 16.
    thresholdRadius = event.radiusVariance != 0 ? event.radius - event.radiusVariance : 0;
    note(event);
}

bool TouchSensitivityTracker::ignoreInput(const PointerEvent& event) {
    const bool isLifted = gameInput().pressureSupported() && event.pressure < pressure &&
                          event.radius < (thresholdRadius != 0 ? thresholdRadius : radius);
    note(event);
    return isLifted;
}

void TouchSensitivityTracker::note(const PointerEvent& event) {
    pressure = event.pressure;
    radius = event.radius;
}
