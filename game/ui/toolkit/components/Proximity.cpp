/*
 * Measures how far an element is from a target and turns that into alpha, scale, raycast blocking,
 * an active object or animator parameters. Both components bring the distance to canvas units
 * through inUnits, stop if it equals the last one, and then derive a share of their threshold from
 * it. One of them works in onFrame and hands its result to setParameters; the other works in
 * onLate, with a target it may have found in its first frame.
 */
#include "game/ui/toolkit/components/Proximity.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Scene.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/Messengers.h"

// A canvas has another scale in the world for each size of the window.
static float inUnits(float worldDistance, const Component& element) {
    // The root canvas carries the scale, so nested canvases give the same result. At a scale of
    // 1.5 a world distance of 30 becomes 20 units. Without a canvas, or with a scale that is not
    // above zero, the world distance is used as it is.
    auto* const canvas = element.getComponentInParent<Canvas>();
    const float unit = canvas ? canvas->rootCanvas().transform().worldScale().x : 1;
    return unit > 0 ? worldDistance / unit : worldDistance;
}

void describe(EnumDescription<ProximityAnimatorOptions>& type) {
    type.value("None", ProximityAnimatorOptions::None)
        .value("SetBool", ProximityAnimatorOptions::SetBool)
        .value("SetTrigger", ProximityAnimatorOptions::SetTrigger)
        .value("SetFloat", ProximityAnimatorOptions::SetFloat)
        .value("SetBoth", ProximityAnimatorOptions::SetBoth);
}

void TransformProximityAction::describe(TypeDescription<TransformProximityAction>& type) {
    type.name("TransformProximityAction")
        .base<AnimatorParameterBase>()
        .field("targetTransform", &TransformProximityAction::targetTransform)
        .field("actionThreshold", &TransformProximityAction::actionThreshold)
        .field("actionOptions", &TransformProximityAction::actionOptions)
        .field("animatorFloatName", &TransformProximityAction::animatorFloatName)
        .field("animatorBoolName", &TransformProximityAction::animatorBoolName)
        .field("animatorTriggerName", &TransformProximityAction::animatorTriggerName)
        .field("enableDisableMessenger", &TransformProximityAction::enableDisableMessenger)
        .field("canvasGroup", &TransformProximityAction::canvasGroup)
        .field("blocksRaycastsThreshold", &TransformProximityAction::blocksRaycastsThreshold);
}

void TransformProximityAction::onFrame() {
    if (!targetTransform) return;
    const float gap = inUnits(distance(transform().position(), targetTransform->position()), *this);
    // An unchanged distance ends the work here, so a threshold edited while nothing moves takes
    // effect at the next movement. The empty start value lets the first pass through.
    if (std::exchange(lastDistance, gap) == gap) return;
    const bool isNear = gap <= actionThreshold;
    // With a threshold of 20, a gap of 5 gives 0.75 and a gap of 15 gives 0.25. A gap of exactly
    // 20 still counts as near, with a nearness of 0.
    const float nearness = isNear ? 1 - inverseLerp(0, actionThreshold, gap) : 0;
    if (enableDisableMessenger) enableDisableMessenger->object().setActive(isNear);
    if (canvasGroup) {
        // A nearness of 0.25 gives an alpha of 0.5, and from 0.5 on it stays at 1. With the
        // default of 0.2, raycasts are blocked at 0.25 but not at 0.1.
        canvasGroup->alpha = clamp01(2 * nearness);
        canvasGroup->blocksRaycasts = nearness > blocksRaycastsThreshold;
    }
    setParameters(isNear, nearness);
}

void TransformProximityAction::setParameters(bool isNear, float nearness) {
    using enum ProximityAnimatorOptions;
    // The last flag starts false, so an element that begins outside the threshold sends no bool.
    // The trigger fires on coming in only, and the element has to leave before it can fire again.
    if (std::exchange(lastBoolValue, isNear) != isNear) {
        if (actionOptions == SetBool || actionOptions == SetBoth) setBool(animatorBoolName, isNear);
        if (actionOptions == SetTrigger && isNear) setTrigger(animatorTriggerName);
    }
    // The exchange stands before the test of the options, so the last value is kept up to date
    // even when no float is sent. SetBoth means the bool and the float, without the trigger.
    if (std::exchange(lastFloatValue, nearness) != nearness && (actionOptions == SetFloat || actionOptions == SetBoth))
        setFloat(animatorFloatName, nearness);
}

void TransformProximityScaleTarget::describe(TypeDescription<TransformProximityScaleTarget>& type) {
    type.name("TransformProximityScaleTarget").base<Component>();
}

void TransformProximityScale::describe(TypeDescription<TransformProximityScale>& type) {
    type.name("TransformProximityScale")
        .base<Component>()
        .field("proximityTarget", &TransformProximityScale::proximityTarget)
        .field("scaleTarget", &TransformProximityScale::scaleTarget)
        .field("scaleThresholdDistance", &TransformProximityScale::scaleThresholdDistance)
        .field("scaleAtThreshold", &TransformProximityScale::scaleAtThreshold)
        .field("minimumAlpha", &TransformProximityScale::minimumAlpha)
        .field("canvasGroup", &TransformProximityScale::canvasGroup)
        .field("setBlocksRaycasts", &TransformProximityScale::setBlocksRaycasts)
        .field("blocksRaycastsDistance", &TransformProximityScale::blocksRaycastsDistance);
}

// A target that is set wins over the marker. If the scene has no marker either, onLate does
// nothing.
void TransformProximityScale::onFirstFrame() {
    if (!scaleTarget) scaleTarget = &transform();
    if (proximityTarget) return;
    if (const auto* const marker = findFirst<TransformProximityScaleTarget>()) proximityTarget = &marker->transform();
}

void TransformProximityScale::onLate() {
    if (!scaleTarget || !proximityTarget) return;
    // Only x and y count here, so a difference in depth does not shrink the element.
    const float gap = inUnits(distance(xy(scaleTarget->position()), xy(proximityTarget->position())), *this);
    if (std::exchange(lastDistance, gap) == gap) return;
    // With the defaults, a gap of 16 gives a share of 0.8 and a size of 0.84. The alpha would be
    // 0.2, and a minimumAlpha of 0.3 raises it to that.
    const float share = inverseLerp(0, scaleThresholdDistance, gap), size = lerp(1, scaleAtThreshold, share);
    scaleTarget->setLocalScale({size, size, 1});
    if (!canvasGroup) return;
    canvasGroup->alpha = std::max(1 - share, minimumAlpha);
    // This limit is a distance in canvas units, not a share of the threshold.
    if (setBlocksRaycasts) canvasGroup->blocksRaycasts = gap <= blocksRaycastsDistance;
}
