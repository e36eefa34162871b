// For developers: the camera of its object follows fingers or the mouse.
#pragma once
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class InputPanZoomRotate;

class PanZoomRotateTest : public Component {
public:
    static void describe(TypeDescription<PanZoomRotateTest>& type);

protected:
    void onWake() override;
    void onLate() override;

private:
    Ref<InputPanZoomRotate> input;
};
