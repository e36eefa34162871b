// Starts and stops the slow orbit around the table behind the menus.
#pragma once
#include "engine/scene/Component.h"

struct CameraOrbitEnableEvent {};
struct CameraOrbitDisableEvent {};

class CameraOrbitEventListener : public Component {
public:
    static void describe(TypeDescription<CameraOrbitEventListener>& type);
    Ref<Component> loopTweenOnEnable;  // turns the camera while it is enabled

protected:
    void onWake() override;
};
