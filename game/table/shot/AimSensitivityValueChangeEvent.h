// On the event bus, while the player moves the slider for the speed of aiming.
#pragma once

struct AimSensitivityValueChangeEvent {
    float Sensitivity = 0;  // 0 to 1
};
