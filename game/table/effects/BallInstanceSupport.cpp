/*
 * Dresses a preview ball, either with paint from its ball set or, for ball 0, with a loaded cue
 * ball model. onWake applies the paint to the renderers. setCueBallId records the wanted model and
 * starts a load if that id is new; showEquipped then swaps models once the wanted one has arrived.
 * The map of models serves both as cache and as a note of what is still loading.
 */
#include "game/table/effects/BallInstanceSupport.h"

#include "engine/graphics/Renderer.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/table/effects/UIBallMeshController.h"
#include "game/table/render/parts/BallSetData.h"

void BallInstanceSupport::describe(TypeDescription<BallInstanceSupport>& type) {
    type.name("BallInstanceSupport")
        .base<Component>()
        .field("ballId", &BallInstanceSupport::ballId)
        .field("useLightBalance", &BallInstanceSupport::useLightBalance)
        .field("ballSetData", &BallInstanceSupport::ballSetData)
        .field("meshRenderers", &BallInstanceSupport::meshRenderers);
}

void BallInstanceSupport::onWake() {
    // Without a set or an entry for this id, the renderers keep the look they came with.
    const BallInstanceData* const look = ballSetData ? ballSetData->tryGetBallInstanceData(ballId) : nullptr;
    if (!look) return;
    PropertySet block;
    look->applyToPropertyBlock(block, useLightBalance ? ballSetData->lightBalance : 1);
    for (const Ref<Renderer>& renderer : meshRenderers)
        if (renderer) renderer->setBlock(block);
}

void BallInstanceSupport::setCueBallId(const std::string& cueBallId) {
    constexpr const char* oldName = "cueball_0";
    if (ballId != 0) return;
    currentlyEquippedCueBallId = cueBallId == oldName ? UIBallMeshController::INIT_CUE_BALL_MESH : cueBallId;
    // The empty entry marks the model as requested, so asking again during the load doesn't start
    // a second one.
    if (ballMeshControllers.try_emplace(currentlyEquippedCueBallId).second)
        loadMesh(currentlyEquippedCueBallId).forget();
    showEquipped();
}

Task<> BallInstanceSupport::loadMesh(std::string meshId) {
    const auto model = co_await BallMeshController::load(BallMeshController::pathOf(meshId, "ball_mesh"));
    // The component may have been destroyed while the load was awaited, so its members mustn't be
    // touched before this check.
    if (!isAlive()) co_return;
    if (!model) {
        ballMeshControllers.erase(meshId);  // the next request tries again
        co_return;
    }
    auto* const mesh = instantiate(model)->getComponent<BallMeshController>();
    mesh->attachTo(object());
    // Starts hidden because the choice may have changed meanwhile: if A is requested, then B, a
    // late A must not appear over B.
    mesh->activate(false);
    ballMeshControllers[meshId] = mesh;
    showEquipped();
}

// What was shown stays until the wanted one is there.
void BallInstanceSupport::showEquipped() {
    const auto wanted = ballMeshControllers.find(currentlyEquippedCueBallId);
    if (wanted == ballMeshControllers.end() || !wanted->second) return;
    for (const auto& [id, mesh] : ballMeshControllers)
        if (mesh) mesh->activate(id == currentlyEquippedCueBallId);
    // The painted renderers give way to the model only now, so the ball is never blank while
    // loading.
    for (const Ref<Renderer>& renderer : meshRenderers)
        if (renderer) renderer->setEnabled(false);
}
