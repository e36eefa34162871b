#include "game/table/render/room/DefaultEnvironmentController.h"

#include "engine/scene/Scene.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/render/quality/PoolRenderManager.h"
#include "game/table/render/quality/RenderQualityManager.h"

void DefaultEnvironmentController::describe(TypeDescription<DefaultEnvironmentController>& type) {
    type.name("DefaultEnvironmentController")
        .base<Component>()
        .field("ceiling", &DefaultEnvironmentController::ceiling);
}

Object* DefaultEnvironmentController::findEnvironmentArtRoot() { return findObjectWithTag("EnvironmentArtRoot"); }

void DefaultEnvironmentController::onWake() {
    if (auto* const quality = RenderQualityManager::instance()) {
        quality->onPreBakeRefProbes.add(*this, [this] { setReflectionProbeBakeOverride(true); });
        quality->onPostBakeRefProbes.add(*this, [this] { setReflectionProbeBakeOverride(false); });
    }
    PoolCameraManager::onSwitchingView().add(*this, [this] { determineCameraSettings(reflectionProbeBakeOverride); });
    determineCameraSettings(false);
    if (TableLoader* const table = TableLoader::findTableLoader()) table->setEnvironmentController(this);
}

void DefaultEnvironmentController::setReflectionProbeBakeOverride(bool isBaking) {
    reflectionProbeBakeOverride = isBaking;
    determineCameraSettings(true);
}

void DefaultEnvironmentController::determineCameraSettings(bool force) {
    if (const auto* const cameras = PoolCameraManager::instance()) is3DCamera = cameras->isIn3DView();
    applyCameraSettings(is3DCamera || reflectionProbeBakeOverride, force);
}

void DefaultEnvironmentController::applyCameraSettings(bool is3D, bool /*force*/) {
    if (ceiling) ceiling->setActive(is3D);
    PoolRenderManager::setCameraState(is3D);
}
