/*
 * Fades a glow at a pocket by sending its strength and place to a property block. animateOn and
 * animateOff only set the target; onFrame moves the intensity towards it and sends the values
 * until the two are equal. init ties the glow to one pocket and takes over its id.
 */
#include "game/table/effects/PocketFeltHighlightController.h"

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/render/shaders/BlockPropertyController.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

void PocketFeltHighlightController::describe(TypeDescription<PocketFeltHighlightController>& type) {
    type.name("PocketFeltHighlightController")
        .base<Component>()
        .field("fadeInRate", &PocketFeltHighlightController::fadeInRate)
        .field("fadeOutRate", &PocketFeltHighlightController::fadeOutRate)
        .field("block", &PocketFeltHighlightController::block);
}

PocketFeltHighlightController& PocketFeltHighlightController::init(PocketListener& listener) {
    pocketId = listener.id;
    object().setParent(&listener.object());
    setPosition(listener.transform().position());
    return *this;
}

void PocketFeltHighlightController::setPosition(Vec3 position) {
    transform().setPosition(flatten(position));
    block->setVector(ShaderPropertyConstants::kObjectPositionWS, flatten(position));
}

// Goes dark at once, without a fade. It has to send the values itself, since onFrame skips equal
// ones.
void PocketFeltHighlightController::reset() {
    intensity = targIntensity = 0;
    sendValues();
}

void PocketFeltHighlightController::onFrame() {
    if (intensity == targIntensity) return;
    const float rate = targIntensity > intensity ? fadeInRate : fadeOutRate;
    // Takes a share of the gap that is left, so the fade slows towards its end: at a rate of 2 and
    // frames of 0.05 s it goes from 0 to 0.1, then to 0.19.
    intensity = lerp(intensity, targIntensity, rate * gameClock().deltaTime());
    sendValues();
}

void PocketFeltHighlightController::sendValues() {
    block->setFloat(ShaderPropertyConstants::kIntensity, intensity);
    block->setVector(ShaderPropertyConstants::kObjectPositionWS, transform().position());
}
