/*
 * Plays a dimming curve once. Starting it rewinds a clock that runs from 0 to 1, each frame sends
 * the scaled curve value to the global effects, and passing 1 stops it and takes the dimming away.
 */
#include "game/table/render/postfx/ScreenDimmer.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/postfx/GlobalRenderEffectsManager.h"

void ScreenDimmer::describe(TypeDescription<ScreenDimmer>& type) {
    type.name("ScreenDimmer")
        .base<Component>()
        .field("EffectTimeLength", &ScreenDimmer::EffectTimeLength)
        .field("MaxDimFactor", &ScreenDimmer::MaxDimFactor)
        .field("Animation", &ScreenDimmer::Animation)
        .operation("play", &ScreenDimmer::play)
        .operation("stop", &ScreenDimmer::stop);
}

// A length of 5 gives 0.2 per second; zero or less counts as one second. Later changes to the
// length have no effect.
void ScreenDimmer::onFirstFrame() { effectRate = EffectTimeLength > 0 ? 1 / EffectTimeLength : 1; }

void ScreenDimmer::play() {
    effectTime = 0;
    effectIsActive = true;
}

void ScreenDimmer::stop() {
    // An idle dimmer must not send 0, or it would wipe out a dimming set by someone else.
    if (!std::exchange(effectIsActive, false)) return;
    effectTime = 0;
    dim(0);
}

void ScreenDimmer::onFrame() {
    if (!effectIsActive) return;
    effectTime += effectRate * gameClock().deltaTime();
    effectTime > 1 ? stop() : dim(std::max(0.0f, Animation.evaluate(effectTime)));
}

void ScreenDimmer::dim(float value) const {
    if (auto* const effects = GlobalRenderEffectsManager::instance()) effects->setDimValue(MaxDimFactor * value);
}
