/*
 * Lets props make way. One component checks at intervals whether the camera looks at the room's
 * centre from behind its object, and hides what it was given; the other follows the events of the
 * menu table and changes its object's layer.
 */
#include "game/table/render/room/RoomProps.h"

#include "engine/async/Clock.h"
#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/effects/CameraUtils.h"
#include "game/table/render/room/MenuTable.h"

// Height is dropped, so only the direction around the room's origin counts.
static Vec3 headingOf(Vec3 way) { return normalize(Vec3{way.x, 0, way.z}); }

void CameraAvoidingObject::describe(TypeDescription<CameraAvoidingObject>& type) {
    type.name("CameraAvoidingObject")
        .base<Component>()
        .field("threshold", &CameraAvoidingObject::threshold)
        .field("checkFrequency", &CameraAvoidingObject::checkFrequency)
        .field("rendererToHide", &CameraAvoidingObject::rendererToHide)
        .field("objectToHide", &CameraAvoidingObject::objectToHide);
}

// Taken once: an object that moves later is still judged by where it woke.
void CameraAvoidingObject::onWake() { normalFromCenter = headingOf(transform().position()); }

void CameraAvoidingObject::onFrame() {
    tilCheck -= gameClock().deltaTime();
    if (tilCheck >= 0) return;
    // The timer starts at 0, so the first check comes as soon as any time has passed.
    tilCheck = checkFrequency;
    const Transform* const camera = CameraUtils::getCurrentCameraTransform();
    if (!camera) return;
    const bool isVisible = !isInTheWayOf(*camera);
    if (rendererToHide) rendererToHide->setEnabled(isVisible);
    if (objectToHide) objectToHide->setActive(isVisible);
}

bool CameraAvoidingObject::isInTheWayOf(const Transform& camera) const {
    constexpr float steeplyDown = -0.8f, cCAMERA_FACE_CENTER_THRESHOLD = 0.8f;
    const Vec3 side = headingOf(camera.position());
    const bool facesCenter = -dot(side, headingOf(camera.forward())) > cCAMERA_FACE_CENTER_THRESHOLD;
    // All three must hold: the camera looks no more than about 53 degrees down, faces the centre
    // within about 37 degrees, and stands on the object's side. A threshold of 0.9 allows about 26
    // degrees between the two sides.
    return camera.forward().y >= steeplyDown && facesCenter && dot(side, normalFromCenter) >= threshold;
}

void DynamicEnvironmentLayerController::describe(TypeDescription<DynamicEnvironmentLayerController>& type) {
    type.name("DynamicEnvironmentLayerController")
        .base<Component>()
        .field("layerName", &DynamicEnvironmentLayerController::layerName);
}

void DynamicEnvironmentLayerController::onWake() {
    constexpr float fadeOfBackground = 0.4f;
    previousLayer = object().layer;
    // Without a menu table at this moment the object never listens, and keeps its layer for good.
    if (!MenuTable::current()) return;
    MenuTable::onShowBackground().add(*this, [this] {
        isBackgroundHidden = false;
        object().setLayerOfTree(previousLayer);
    });
    MenuTable::onHideBackground().add(*this, [this] {
        isBackgroundHidden = true;
        // Hiding waits 0.4 s before the layer changes, while showing restores it at once.
        delayedCall(*this, fadeOfBackground, [this] { moveToOtherLayer(); });
    });
}

void DynamicEnvironmentLayerController::moveToOtherLayer() {
    if (!isBackgroundHidden) return;  // it has come back meanwhile
    if (const auto layer = layerByName(layerName))
        object().setLayerOfTree(*layer);
    else
        logError("Layer " + layerName + " does not exist!");
}
