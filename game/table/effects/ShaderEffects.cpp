/*
 * Plays shader effects by a time value and starts lists of them by their delays. An
 * AnimatedShaderEffectController adds to its own time each frame and sends it to its block; a
 * StagedAnimationController keeps a separate clock and calls runAnimation on each stage that is
 * due. Both do nothing per frame until runAnimation is called.
 */
#include "game/table/effects/ShaderEffects.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/render/shaders/BasePropertyBlockController.h"

void AnimatedShaderEffectController::describe(TypeDescription<AnimatedShaderEffectController>& type) {
    type.name("AnimatedShaderEffectController")
        .base<Component>()
        .field("animRate", &AnimatedShaderEffectController::animRate)
        .field("block", &AnimatedShaderEffectController::block);
}

void AnimatedShaderEffectController::setPosition(Vec3 position) { transform().setPosition(flatten(position)); }

void AnimatedShaderEffectController::sendTime() {
    static const PropertyId id = propertyId("_AnimTime");
    if (block) block->setFloat(id, clamp01(animTime));
}

void AnimatedShaderEffectController::reset() {
    isAnimating = false;
    animTime = 0;
    sendTime();
}

void AnimatedShaderEffectController::runAnimation() {
    animTime = 0;
    isAnimating = true;
}

void AnimatedShaderEffectController::onFrame() {
    if (!isAnimating) return;
    // A rate of 2 makes the effect last half a second. Only a positive rate brings it to an end.
    animTime += gameClock().deltaTime() * animRate;
    sendTime();
    // reset sends 0 right after the final 1, so the effect comes to rest at its starting value and
    // not at its last one.
    if (animTime >= 1) reset();
}

void StagedAnimation::describe(TypeDescription<StagedAnimation>& type) {
    type.field("timeDelay", &StagedAnimation::timeDelay).field("controller", &StagedAnimation::controller);
}

void StagedAnimationController::describe(TypeDescription<StagedAnimationController>& type) {
    type.name("StagedAnimationController")
        .base<Component>()
        .field("animations", &StagedAnimationController::animations);
}

void StagedAnimationController::setPosition(Vec3 position) { transform().setPosition(flatten(position)); }

void StagedAnimationController::reset() {
    isAnimating = false;
    animTime = 0;
    for (StagedAnimation& stage : animations) {
        stage.controller->reset();
        stage.alreadyActivated = false;
    }
}

void StagedAnimationController::runAnimation() {
    // Stops stages that still run from an earlier call and clears their marks; without this,
    // stages already started would be passed over.
    reset();
    isAnimating = true;
}

void StagedAnimationController::onFrame() {
    if (!isAnimating) return;
    // Asked before the loop, so the sequence ends one frame after its last stage has started,
    // whether or not that stage's effect is over. An empty list ends on the first frame.
    isAnimating = !std::ranges::all_of(animations, &StagedAnimation::alreadyActivated);
    animTime += gameClock().deltaTime();
    for (StagedAnimation& stage : animations) {
        // One that still runs from before gets its turn when it has ended.
        if (stage.alreadyActivated || stage.timeDelay > animTime || stage.controller->IsAnimating()) continue;
        // If one controller stands in the list at 0 and at 0.2 seconds and takes a second to play,
        // its second run begins only after the first, at about 1 second.
        stage.controller->runAnimation();
        stage.alreadyActivated = true;
    }
}
