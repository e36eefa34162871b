// The settings that follow a player from device to device.
#pragma once
#include "engine/types/Described.h"

struct ClientSettings {
    static void describe(TypeDescription<ClientSettings>& type);
    float aimSensitivity = 0.2f;  // 0 to 1
    int perspectiveState = 0;     // his camera: a CamMode
};
