#include "game/table/cameras/IgnoreLookAtBlendExtension.h"

#include "engine/rig/VirtualCamera.h"
#include "engine/types/TypeDescription.h"

void IgnoreLookAtBlendExtension::describe(TypeDescription<IgnoreLookAtBlendExtension>& type) {
    type.name("IgnoreLookAtBlendExtension").base<Component>();
}

void IgnoreLookAtBlendExtension::onWake() {
    getComponent<VirtualCamera>()->onUpdated.add(*this, [](CameraState& state) { state.ignoreLookAtInBlends = true; });
}
