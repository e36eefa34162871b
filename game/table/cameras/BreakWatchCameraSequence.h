// The break, with the whole table in view.
#pragma once
#include "game/table/cameras/WatchCameraSequence.h"

class BreakWatchCameraSequence : public WatchCameraSequence {
public:
    static void describe(TypeDescription<BreakWatchCameraSequence>& type);
    Ref<Transform> breakCamPosition;  // from this side
    Ref<Camera> dummyCamera;          // measures the picture
    void beforeEnter() override;
};
