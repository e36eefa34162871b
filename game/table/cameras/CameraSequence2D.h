// The table from high above, as large as the controls at the edges of the screen leave room for.
#pragma once
#include "game/table/cameras/AimCameraSequence.h"

class CameraSequence2D : public AimCameraSequence {
public:
    static void describe(TypeDescription<CameraSequence2D>& type);

    // What the controls take, as shares of the screen's height, and how much of the rest the table fills.
    float left = 0.14f, right = 0.17f, top = 0.1f, bottom = 0;
    float fill = 0.9f;

    void beforeEnter() override;

protected:
    void onFrame() override { place(); }  // the window may change its shape

private:
    void place();
};
