#include "game/table/cameras/IgnoreLookAtBlendExtension.h"

#include "engine/rig/VirtualCamera.h"

void IgnoreLookAtBlendExtension::onWake() {
    getComponent<VirtualCamera>()->onUpdated.add(*this, [](CameraState& state) { state.ignoreLookAtInBlends = true; });
}
