// The table from high above, upright, as large as the controls at the edges of the screen leave room for.
#pragma once
#include "game/table/cameras/AimCameraSequence.h"

class CameraSequence2D : public AimCameraSequence {
public:
    static void describe(TypeDescription<CameraSequence2D>& type);

    // What the controls take, in units of the interface. Both sides are alike, since the controls may change sides.
    float side = 150, top = 300, bottom = 240;

    void beforeEnter() override;
    // Gives another camera the same view.
    void frame(Camera& camera) const;

protected:
    void onFrame() override { place(); }  // the window may change its shape

private:
    void place();
    void place(Transform& eye, float aspect) const;
};
