// Which views the player used since his turn began.
#pragma once
#include "game/table/cameras/CamMode.h"

struct CamUsageInfo {
    CamMode camMode = CamMode::TwoD;
    bool inZoomView = false;  // now
    bool used3D = false, usedZoom = false;
};
