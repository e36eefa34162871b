// The table from high above, as large as the controls at the edges of the screen leave room for; upright on an upright
// screen.
#pragma once
#include "game/table/cameras/AimCameraSequence.h"

class CameraSequence2D : public AimCameraSequence {
public:
    static void describe(TypeDescription<CameraSequence2D>& type);

    // What the controls take, in units of the interface, and how much of the rest the table fills.
    float left = 150, right = 184, top = 110, bottom = 0;
    float fill = 0.9f;

    void beforeEnter() override;

protected:
    void onFrame() override { place(); }  // the window may change its shape

private:
    void place();
};
