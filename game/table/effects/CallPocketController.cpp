/*
 * Runs the marker of a pocket that a player can call: it fades in and out and passes a click on as
 * the pocket's id. init ties it to a pocket and leaves it dark and unclickable; activate sets the
 * fade target and the callback. onFrame eases the intensity and sends it to the shader block. A
 * click may belong to a neighbour, so onClicked first finds the marker nearest the finger and then
 * calls select on that one.
 */
#include "game/table/effects/CallPocketController.h"

#include <limits>

#include "engine/async/Clock.h"
#include "engine/audio/AudioClip.h"
#include "engine/graphics/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/queries/CapsuleCollider.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/core/sound/SoundManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/effects/CameraUtils.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/render/shaders/BlockPropertyController.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

void CustomInputEventHandler::describe(TypeDescription<CustomInputEventHandler>& type) { type.base<Component>(); }

void InputEventHandlers::describe(TypeDescription<InputEventHandlers>& type) {
    type.name("InputEventHandlers").base<Component>().field("handler", &InputEventHandlers::handler);
}

void CallPocketController::describe(TypeDescription<CallPocketController>& type) {
    type.name("CallPocketController")
        .base<CustomInputEventHandler>()
        .field("fadeInRate", &CallPocketController::fadeInRate)
        .field("fadeOutRate", &CallPocketController::fadeOutRate)
        .field("onClickSFX", &CallPocketController::onClickSFX)
        .field("block", &CallPocketController::block)
        .field("inputTriggerCollider", &CallPocketController::inputTriggerCollider);
}

CallPocketController& CallPocketController::init(PocketListener& listener, PoolEngineManager& engine) {
    pocketId = listener.id;
    poolEngineManager = &engine;
    inputTriggerCollider->setEnabled(false);
    object().setParent(&listener.object());
    transform().setPosition(flatten(listener.transform().position()));
    reset();
    return *this;
}

// Being lit and being clickable are separate: the collider follows the callback, so a marker can
// glow without taking input. The camera must include the collider's layer in its pick mask, or
// clicks wouldn't reach it.
void CallPocketController::activate(bool active, OnSelected onSelected) {
    onSelectedCb = std::move(onSelected);
    inputTriggerCollider->setEnabled(static_cast<bool>(onSelectedCb));
    if (Camera* const camera = onSelectedCb ? CameraUtils::getCurrentCamera() : nullptr)
        camera->pickMask |= maskOf(inputTriggerCollider->object().layer);
    fadeTo(active ? 1.f : 0.f);
}

void CallPocketController::reset() {
    intensity = glow = targGlow = 0;
    fadeTo(0);
    sendValues();
}

void CallPocketController::onFrame() {
    const float rate = targIntensity > intensity ? fadeInRate : fadeOutRate;
    // Covers a share of the remaining way per frame: a rate of 5 and a frame of 0.02 s close 10%
    // of the gap, so the fade slows down near its target.
    intensity = lerp(intensity, targIntensity, rate * gameClock().deltaTime());
    glow = lerp(glow, targGlow, static_cast<float>(gameClock().unscaledTime()));
    sendValues();
}

void CallPocketController::sendValues() {
    using namespace ShaderPropertyConstants;
    // This limit is the smallest positive normal float, not the most negative one, so zero
    // intensity turns the renderer off while a faint glow keeps it on.
    if (block->getRenderer()) block->getRenderer()->setEnabled(intensity > std::numeric_limits<float>::min());
    block->setVector(kObjectPositionWS, transform().position());
    block->setFloat(kIntensity, intensity);
    block->setFloat(kGlow, glow);
    block->setFloat(kIsFadingIn, isFadingIn);
}

void CallPocketController::onClicked(PointerEvent& event) {
    if (poolEngineManager && poolEngineManager->ignorePointerEventCallbacks()) return;
    CallPocketController* chosen = this;
    // Colliders of neighbouring markers can overlap on screen, so the one that got the event isn't
    // always the one meant. Without a press camera there is no ray to compare by, and this marker
    // keeps the click.
    if (event.pressCamera) {
        const Ray ray = event.pressCamera->screenRay(event.position);
        const auto awayFromFinger = [&](const CallPocketController& marker) {
            // Projecting onto the plane across the ray removes depth, so what remains is the
            // sideways distance from the finger's line. A marker 0.02 off the line beats one 0.05
            // off, even if it is farther from the camera. Squares keep the same order.
            return squaredLength(projectOnPlane(marker.transform().position() - ray.origin, ray.direction));
        };
        for (CallPocketController* const other : findAll<CallPocketController>())
            if (other->inputTriggerCollider->rayCast(ray, MAX_RAYCAST_DISTANCE) &&
                awayFromFinger(*other) < awayFromFinger(*chosen))
                chosen = other;
    }
    chosen->select();
}

void CallPocketController::select() {
    // The pocket is reported before the sound plays, and the sound doesn't depend on a callback
    // being set.
    if (const OnSelected selected = onSelectedCb) selected(pocketId);  // it may set another one
    if (SoundManager* const sounds = SoundManager::instance()) sounds->playSfx(onClickSFX);
}
