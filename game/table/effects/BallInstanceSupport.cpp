#include "game/table/effects/BallInstanceSupport.h"

#include "engine/graphics/Renderer.h"
#include "engine/types/TypeDescription.h"
#include "game/table/effects/UIBallMeshController.h"
#include "game/table/render/parts/BallSetData.h"

void BallInstanceSupport::describe(TypeDescription<BallInstanceSupport>& type) {
    type.name("BallInstanceSupport")
        .base<Component>()
        .field("ballId", &BallInstanceSupport::ballId)
        .field("useLightBalance", &BallInstanceSupport::useLightBalance)
        .field("ballSetData", &BallInstanceSupport::ballSetData)
        .field("meshRenderers", &BallInstanceSupport::meshRenderers)
        .field("meshController", &BallInstanceSupport::meshController);
}

void BallInstanceSupport::onWake() {
    const BallInstanceData* const look = ballSetData ? ballSetData->tryGetBallInstanceData(ballId) : nullptr;
    if (!look) return;
    PropertySet block;
    look->applyToPropertyBlock(block, useLightBalance ? ballSetData->lightBalance : 1);
    for (const Ref<Renderer>& renderer : meshRenderers)
        if (renderer) renderer->setBlock(block);
}

void BallInstanceSupport::setCueBallId(const std::string& cueBallId) {
    constexpr const char* oldName = "cueball_0";
    const std::string id = cueBallId == oldName ? UIBallMeshController::INIT_CUE_BALL_MESH : cueBallId;
    if (ballId != 0 || !meshController || id == currentlyEquippedCueBallId) return;
    currentlyEquippedCueBallId = id;
    for (const Ref<Renderer>& renderer : meshRenderers)
        if (renderer) renderer->object().setActive(false);
    meshController->setup3DCueBall(id).forget();
}
