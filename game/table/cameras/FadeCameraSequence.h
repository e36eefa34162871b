// The way between two views while a called pocket is confirmed.
#pragma once
#include "game/table/cameras/PoolCameraSequence.h"

class FadeCameraSequence : public PoolCameraSequence {
public:
    static void describe(TypeDescription<FadeCameraSequence>& type);
};
