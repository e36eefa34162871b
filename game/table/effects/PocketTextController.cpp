/*
 * Places a group of score visuals at a pocket and steers one animator that shows them, marks them
 * red or hides their text. Contents go straight to the score controllers, looks go through
 * animator layer weights, and on or off is a bool parameter. That bool combines what callers ask
 * for with what the fade trigger allows, and onFrame checks the trigger again each frame. The kind
 * of view is read on wake and after each switch of the view.
 */
#include "game/table/effects/PocketTextController.h"

#include <cmath>

#include "engine/motion/Animator.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/effects/PocketFloatingVisualController.h"
#include "game/table/effects/TableBillboards.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PocketListener.h"

void PocketTextController::describe(TypeDescription<PocketTextController>& type) {
    type.name("PocketTextController")
        .base<Component>()
        .field("animOnProp", &PocketTextController::animOnProp)
        .field("animRefreshProp", &PocketTextController::animRefreshProp)
        .field("animIs3DProp", &PocketTextController::animIs3DProp)
        .field("animLayerRed", &PocketTextController::animLayerRed)
        .field("animLayerHideText", &PocketTextController::animLayerHideText)
        .field("scoreControllers", &PocketTextController::scoreControllers)
        .field("animator", &PocketTextController::animator)
        .field("placements", &PocketTextController::placements)
        .field("fadeTrigger", &PocketTextController::fadeTrigger);
}

// ---- place and contents ----

PocketTextController& PocketTextController::init(PocketListener& listener) {
    // The parent comes first, so that the position set by setPocketData is the last word and a
    // change of parent can't shift it.
    object().setParent(&listener.object());
    setPocketData(listener);
    return *this;
}

void PocketTextController::setPocketData(PocketListener& listener) {
    pocketListener = &listener;
    transform().setPosition(flatten(listener.transform().position()));
    for (const auto& score : scoreControllers) score->setPocketId(listener.id);
}

void PocketTextController::initializePocketPoints(int points) {
    for (const auto& score : scoreControllers) score->setPoints(points);
}

// Unlike initializePocketPoints, this also fires the refresh trigger, so a first value can be set
// without an animation.
void PocketTextController::updatePocketPoints(int points) {
    initializePocketPoints(points);
    refresh();
}

void PocketTextController::setPocketSprites(const std::shared_ptr<Sprite>& sprite) {
    for (const auto& score : scoreControllers) score->setSprite(sprite);
}

void PocketTextController::enableTextController(bool enable) {
    for (const auto& score : scoreControllers) score->togglePoints(enable);
}

void PocketTextController::reset() {
    for (const auto& score : scoreControllers) score->reset();
}

void PocketTextController::refresh() { animator->setTrigger(animRefreshProp); }

// ---- looks ----

void PocketTextController::setLayer(const std::string& name, bool on) {
    const int layer = animator->layerIndex(name);
    // A layer that the animator doesn't have is skipped; isInRed likewise answers false for it.
    if (layer >= 0) animator->setLayerWeight(layer, on ? 1.f : 0.f);
}

void PocketTextController::isRed(bool value) { setLayer(animLayerRed, value); }
void PocketTextController::disableText(bool value) { setLayer(animLayerHideText, value); }

bool PocketTextController::isInRed() const {
    const int layer = animator->layerIndex(animLayerRed);
    // The weight is a float, so it's compared with some slack: 0.995 still counts as red, 0.98
    // doesn't.
    return layer >= 0 && std::abs(animator->layerWeight(layer) - 1) <= 0.01f;
}

// The points are switched off whatever the arguments are, and stay so until
// enableTextController(true), which enableText calls.
void PocketTextController::highLight(bool turnRed, bool enable) {
    isRed(turnRed);
    enableTextController(false);
    animate(enable, false);
}

PocketTextController& PocketTextController::highLightWithBonusText(bool highLight) {
    // The sense is turned round: a highlighted pocket is not red, and one without highlight is.
    isRed(!highLight);
    disableText(true);
    animateOn(false);
    return *this;
}

void PocketTextController::enableText(bool allowSFX) {
    isRed(false);
    enableTextController(true);
    animateOn(allowSFX);
}

void PocketTextController::setEnable(bool enable) { object().setActive(enable); }

// ---- on and off ----

void PocketTextController::animateOn(bool) {
    // Only the wish is stored; while the camera blocks the sign, the animator hears nothing and
    // the wish is met once the view is free.
    animatorRequestOn = true;
    setAnimatedOnOffValue();
}

void PocketTextController::animateOff(bool) {
    animatorRequestOn = false;
    setAnimatedOnOffValue();
}

void PocketTextController::setAnimatedOnOffValue() {
    const bool wanted = animatorRequestOn && fadeTriggerAllowsOn;
    // The animator is told of changes only. animatorSentOn starts as false, so a first request for
    // off sends nothing.
    if (wanted == animatorSentOn) return;
    animatorSentOn = wanted;
    animator->setBool(animOnProp, wanted);
}

void PocketTextController::onWake() {
    getCameraType();
    // The view is not polled in onFrame, so this callback is what keeps the 3D parameter up to
    // date.
    PoolCameraManager::onSwitchingView().add(*this, [this] { getCameraType(); });
}

void PocketTextController::getCameraType() {
    const PoolCameraManager* const cameras = PoolCameraManager::instance();
    // Without a manager the parameter keeps its value until the next call.
    if (!cameras) return;
    // An object on the hidden ball layer is treated as not 3D even while the cameras show the 3D
    // view.
    const bool isInGlimpse = object().layer == GameLayers::Hidden_Ball_Layer_Num;
    is3DCamera = !isInGlimpse && cameras->isIn3DView();
    animator->setBool(animIs3DProp, is3DCamera);
}

void PocketTextController::onFrame() {
    const bool allowed = !fadeTrigger || !fadeTrigger->isCameraBlocked();
    // The exchange stores the new answer before the call, since setAnimatedOnOffValue reads it. If
    // a pocket is on and the trigger goes from allowed to blocked, false is sent once, and true
    // again when it clears.
    if (std::exchange(fadeTriggerAllowsOn, allowed) != allowed) setAnimatedOnOffValue();
}
