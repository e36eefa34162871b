/*
 * Shows or hides parts of the room to suit the view. A camera switch or a bake of reflections
 * decides between the view from above and the full room, and passes this to the renderer lists and
 * the shaders. In the player's view a per-frame check also hides the ceiling once the camera rises
 * to its boundary. A running bake overrides both and keeps everything visible.
 */
#include "game/table/render/room/DefaultEnvironmentController.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/effects/CameraUtils.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/render/quality/PoolRenderManager.h"
#include "game/table/render/quality/RenderQualityManager.h"

static void show(const std::vector<Ref<Renderer>>& renderers, bool& areShown, bool wanted, bool force) {
    // The new state is stored even when nothing else happens. Force goes through the list
    // regardless, for renderers whose real state may differ from the flag; otherwise an unchanged
    // wish costs no more than this comparison.
    if (std::exchange(areShown, wanted) == wanted && !force) return;
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer) renderer->setEnabled(wanted);
}

void EnvironmentCulling::describe(TypeDescription<EnvironmentCulling>& type) {
    type.field("renderIn3D", &EnvironmentCulling::renderIn3D)
        .field("renderCeiling", &EnvironmentCulling::renderCeiling);
}

void EnvironmentCulling::applyCameraSettings(bool is3DCamera, bool force) {
    show(renderIn3D, is3DVisible, is3DCamera, force);
}

void EnvironmentCulling::setCeilingVisibility(bool visible, bool force) {
    show(renderCeiling, isCeilingVisible, visible, force);
}

void DefaultEnvironmentController::describe(TypeDescription<DefaultEnvironmentController>& type) {
    type.name("DefaultEnvironmentController")
        .base<Component>()
        .field("culling", &DefaultEnvironmentController::culling)
        .field("ceilingBoundaryPlane", &DefaultEnvironmentController::ceilingBoundaryPlane);
}

Object* DefaultEnvironmentController::findEnvironmentArtRoot() { return findObjectWithTag("EnvironmentArtRoot"); }

void DefaultEnvironmentController::onWake() {
    // The quality manager has to exist by now, or this room will not hear about bakes.
    if (auto* const quality = RenderQualityManager::instance()) {
        quality->onPreBakeRefProbes.add(*this, [this] { setReflectionProbeBakeOverride(true); });
        quality->onPostBakeRefProbes.add(*this, [this] { setReflectionProbeBakeOverride(false); });
    }
    // Reads the override at the time of the switch, so a switch during a bake applies the full
    // room again, by force.
    PoolCameraManager::onSwitchingView().add(*this, [this] { determineCameraSettings(reflectionProbeBakeOverride); });
    determineCameraSettings(false);
    if (TableLoader* const table = TableLoader::findTableLoader()) table->setEnvironmentController(this);
}

void DefaultEnvironmentController::setReflectionProbeBakeOverride(bool isBaking) {
    // Must be set before the settings are determined, as they read it. At the end of a bake the
    // same call brings back what the current view needs.
    reflectionProbeBakeOverride = isBaking;
    determineCameraSettings(true);
}

void DefaultEnvironmentController::determineCameraSettings(bool force) {
    // Without a camera manager the last known view stays in force. The bake is left out of
    // is3DCamera, so the real view is still known afterwards.
    if (const auto* const cameras = PoolCameraManager::instance()) is3DCamera = cameras->isIn3DView();
    applyCameraSettings(is3DCamera || reflectionProbeBakeOverride, force);
}

void DefaultEnvironmentController::applyCameraSettings(bool is3D, bool force) {
    culling.applyCameraSettings(is3D, force);
    culling.setCeilingVisibility(is3D, force);
    PoolRenderManager::setCameraState(is3D);
}

void DefaultEnvironmentController::onFrame() {
    if (reflectionProbeBakeOverride || !ceilingBoundaryPlane || !is3DCamera) return;
    const PoolCameraManager* const cameras = PoolCameraManager::instance();
    const Camera* const watching = cameras ? cameras->opponentCamera() : nullptr;
    // An opponent's camera goes first while it is enabled, because its height then decides about
    // the ceiling.
    const Camera* const camera = watching && watching->enabled() ? watching : CameraUtils::getCurrentCamera();
    if (camera)
        culling.setCeilingVisibility(camera->transform().position().y < ceilingBoundaryPlane->position().y, false);
}
