/*
 * Drives the intensity of an overlay from two switches, and it rises only while both are on.
 * Either setter goes through change, which turns the renderer on when needed; onFrame then moves
 * the intensity step by step and turns the renderer off at zero.
 */
#include "game/table/shot/BaseTableOverlay.h"

#include "engine/async/Clock.h"
#include "engine/graphics/Renderer.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/shaders/BlockPropertyController.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

// Also true during a fade out, until the intensity reaches zero.
bool BaseTableOverlay::isFadedIn() const { return fadeIntensity > 0 && renderer->enabled(); }

void BaseTableOverlay::onWake() { renderer->setEnabled(false); }

void BaseTableOverlay::setFadeTarget(bool fadeOn, bool forceInstant) { change(fadeTarget, fadeOn, forceInstant); }
void BaseTableOverlay::setFadeOverride(bool fadeOn, bool forceInstant) { change(fadeOverride, fadeOn, forceInstant); }

void BaseTableOverlay::change(bool& value, bool fadeOn, bool forceInstant) {
    // A forced call goes on even with an unchanged value, since it may have to cut short a fade
    // that is still running.
    if (value == fadeOn && !forceInstant) return;
    value = fadeOn;
    if (forceInstant) fadeIntensity = hasFadeTarget() ? 1 : 0;
    applyFade();
    // The renderer stays on while an overlay without a target still has intensity left to fade.
    renderer->setEnabled(hasFadeTarget() || fadeIntensity > 0);
}

void BaseTableOverlay::onFrame() {
    const float before = fadeIntensity;
    // At the default rates a full fade in takes half a second and a full fade out a quarter.
    const float step = gameClock().deltaTime() * (hasFadeTarget() ? fadeRateUp : -fadeRateDown);
    fadeIntensity = clamp01(fadeIntensity + step);
    if (fadeIntensity == before) return;
    applyFade();
    renderer->setEnabled(fadeIntensity > 0);
}

void BaseTableOverlay::applyFade() { block().setFloat(ShaderPropertyConstants::kIntensity, fadeIntensity); }

void BaseTableOverlay::describe(TypeDescription<BaseTableOverlay>& type) {
    type.base<Component>()
        .field("renderer", &BaseTableOverlay::renderer)
        .field("block", &BaseTableOverlay::properties)
        .field("fadeRateUp", &BaseTableOverlay::fadeRateUp)
        .field("fadeRateDown", &BaseTableOverlay::fadeRateDown);
}
