/*
 * Passes requests for a camera shake on to the camera effects it refers to, and drops them while
 * that reference is empty. The first instance to wake stays registered until it is destroyed.
 */
#include "game/table/render/postfx/PoolRenderEffectsManager.h"

#include "engine/base/PerRun.h"
#include "engine/base/TypeDescription.h"
#include "engine/math/Numbers.h"
#include "game/table/render/postfx/PoolCameraRenderEffects.h"

namespace {
PerRun<PoolRenderEffectsManager*> registered;
}

void PoolRenderEffectsManager::describe(TypeDescription<PoolRenderEffectsManager>& type) {
    type.name("PoolRenderEffectsManager")
        .base<Component>()
        .field("cameraEffects", &PoolRenderEffectsManager::cameraEffects);
}

PoolRenderEffectsManager* PoolRenderEffectsManager::instance() { return *registered; }

void PoolRenderEffectsManager::onWake() {
    if (*registered)
        destroy(this);
    else
        *registered = this;
}
void PoolRenderEffectsManager::onDestroy() {
    // A duplicate that is destroyed must leave the entry of the registered one alone.
    if (*registered == this) *registered = nullptr;
}

void PoolRenderEffectsManager::shakeCamera(float shakeFactor) const {
    if (cameraEffects) cameraEffects->screenshake(cameraEffects->is3DCamera() ? 2 * shakeFactor : shakeFactor);
}
// The force is cut to 0..1 and not doubled for the player's view: 1.4 shakes with 1 in both views.
void PoolRenderEffectsManager::onShootBall(float force) const {
    if (cameraEffects) cameraEffects->screenshake(clamp01(force));
}
