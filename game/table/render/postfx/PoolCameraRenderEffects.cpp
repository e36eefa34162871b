/*
 * Eases a global shader value between 0 for the player's view and 0.5 for the view from above. A
 * view switch or the room settings pick the target, and the per-frame step moves the current value
 * there and hands it to the shaders when it has changed.
 */
#include "game/table/render/postfx/PoolCameraRenderEffects.h"

#include <cmath>

#include "engine/async/Clock.h"
#include "engine/base/PerRun.h"
#include "engine/graphics/PropertySet.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/render/lighting/RoomRecords.h"

namespace {

const PropertyId cPROPERTY_GLOBAL_DIM_2D = propertyId("_GlobalDim2D");
PerRun<PoolCameraRenderEffects*> registered;

}  // namespace

void PoolCameraRenderEffects::describe(TypeDescription<PoolCameraRenderEffects>& type) {
    type.name("PoolCameraRenderEffects").base<Component>();
}

PoolCameraRenderEffects* PoolCameraRenderEffects::instance() { return *registered; }

void PoolCameraRenderEffects::onWake() {
    // A duplicate leaves before it registers or listens to the cameras.
    if (*registered) return destroy(this);
    *registered = this;
    PoolCameraManager::onSwitchingView().add(*this, [this] {
        const PoolCameraManager* const cameras = PoolCameraManager::instance();
        if (cameras && !cameras->isCurrentSequenceFading()) applyViewSettings(cameras->isIn3DView());
    });
}

void PoolCameraRenderEffects::onDestroy() {
    // A duplicate ends here too, and without this check it would undim the picture and unregister
    // the first one.
    if (*registered != this) return;
    reset();
    *registered = nullptr;
}

void PoolCameraRenderEffects::applyRoomSettings(const PoolRoomCameraSetup& setup) {
    // The room may come after the first view has been chosen.
    const PoolCameraManager* const cameras = PoolCameraManager::instance();
    applyViewSettings(cameras && cameras->CurrentCameraSequence() ? cameras->isIn3DView() : setup.startIn3DView);
}

void PoolCameraRenderEffects::onFrame() {
    const float before = smoothGlobalDim2D;
    // At 60 frames a second the factor is 6 / 60 = 0.1, so the way from 0 to 0.5 begins 0.05,
    // 0.095. The clamp makes a frame longer than 1/6 second land on the target instead of
    // overshooting.
    smoothGlobalDim2D += (targGlobalDim2D - smoothGlobalDim2D) * clamp01(c2D_DIM_LERP_RATE * gameClock().deltaTime());
    if (std::abs(targGlobalDim2D - smoothGlobalDim2D) < 0.001f) smoothGlobalDim2D = targGlobalDim2D;  // and rests there
    if (smoothGlobalDim2D != before) globalProperties().setFloat(cPROPERTY_GLOBAL_DIM_2D, smoothGlobalDim2D);
}

void PoolCameraRenderEffects::reset() {
    smoothGlobalDim2D = targGlobalDim2D = 0;
    globalProperties().setFloat(cPROPERTY_GLOBAL_DIM_2D, 0);
}
