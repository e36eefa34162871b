// The table from high above.
#pragma once
#include "game/table/cameras/AimCameraSequence.h"

class CameraSequence2D : public AimCameraSequence {
public:
    static void describe(TypeDescription<CameraSequence2D>& type);
};
