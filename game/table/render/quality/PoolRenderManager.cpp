/*
 * Keeps two global shader inputs up to date: the dimming of the picture and the kind of view.
 * Setting a dim value restarts a countdown, and the per-frame step sets it back to 0 when nobody
 * has renewed it in time.
 */
#include "game/table/render/quality/PoolRenderManager.h"

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

void PoolRenderManager::describe(TypeDescription<PoolRenderManager>& type) {
    type.name("PoolRenderManager").base<Component>();
}

void PoolRenderManager::onWake() {
    ComponentSingleton::onWake();
    setDimValue(0);
    setCameraState(true);
}

void PoolRenderManager::setDimValue(float value) {
    timeSinceSetDim = 0;
    currentDim = clamp01(value);
    globalProperties().setFloat(ShaderPropertyConstants::kGlobalDim, currentDim);
}

void PoolRenderManager::onFrame() {
    constexpr float TimeToAutomaticallyResetDim = 10;
    timeSinceSetDim += gameClock().deltaTime();
    // The check for 0 matters because the timer runs on while nothing is dimmed; without it the
    // reset would repeat every ten seconds.
    if (timeSinceSetDim > TimeToAutomaticallyResetDim && currentDim != 0) setDimValue(0);
}

void PoolRenderManager::setCameraState(bool is3DCamera) {
    static const PropertyId state = propertyId("_CameraState");
    globalProperties().setVector(state, is3DCamera ? Vec4{1, 0, 0.65f, 0.35f} : Vec4{0, 1, 1, 0});
}
