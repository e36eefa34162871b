/*
 * Publishes one dim value to all shaders and lets it lapse: unless setDimValue is called again
 * within cTIME_TO_RESET_DIM, a fixed step puts it back to 0. Whoever wants lasting dimness must
 * keep setting it.
 */
#include "game/table/render/postfx/GlobalRenderEffectsManager.h"

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

void GlobalRenderEffectsManager::describe(TypeDescription<GlobalRenderEffectsManager>& type) {
    type.name("GlobalRenderEffectsManager").base<Component>();
}

void GlobalRenderEffectsManager::onWake() {
    ComponentSingleton::onWake();
    setDimValue(0);
}

void GlobalRenderEffectsManager::setDimValue(float value) {
    sinceSetDim = 0;
    currentDim = clamp01(value);
    globalProperties().setFloat(ShaderPropertyConstants::kGlobalDim, currentDim);
}

void GlobalRenderEffectsManager::onFixedStep() {
    sinceSetDim += gameClock().fixedTimeStep;
    // Without the test for 0 the global would be rewritten needlessly after each further interval.
    if (sinceSetDim > cTIME_TO_RESET_DIM && currentDim != 0) setDimValue(0);
}
