/*
 * Passes the collected values to one renderer, to one of its material slots, or to a list of
 * renderers. Materials take another way: they are swapped in the renderer at once, without waiting
 * for the late push.
 */
#include "game/table/render/shaders/BlockPropertyController.h"

#include "engine/graphics/Renderer.h"
#include "engine/types/TypeDescription.h"

void BlockPropertyController::describe(TypeDescription<BlockPropertyController>& type) {
    type.name("BlockPropertyController")
        .base<BasePropertyBlockController>()
        .field("meshRenderer", &BlockPropertyController::meshRenderer)
        .field("useSpecificMaterialIdx", &BlockPropertyController::useSpecificMaterialIdx)
        .field("materialIdx", &BlockPropertyController::materialIdx);
}

void BlockPropertyController::onWake() {
    // A renderer from the template, or one set before waking, is kept.
    if (!meshRenderer) meshRenderer = getComponent<Renderer>();
}

void BlockPropertyController::applyPropertyBlock() {
    if (!meshRenderer) return;
    if (useSpecificMaterialIdx)
        meshRenderer->setBlock(block(), materialIdx);
    else
        meshRenderer->setBlock(block());
}

void BlockPropertyController::setSharedMaterial(std::shared_ptr<Material> material, int overrideIdx) {
    if (!meshRenderer) return;
    std::vector<std::shared_ptr<Material>>& materials = meshRenderer->sharedMaterials;
    // With one material an index of 2 still means slot 0. With three, -1 falls back on
    // materialIdx, and 5 is out of range, so nothing changes. A negative materialIdx turns into a
    // huge number and is ignored as well.
    const auto slot = materials.size() == 1 ? 0 : static_cast<std::size_t>(overrideIdx < 0 ? materialIdx : overrideIdx);
    if (slot < materials.size()) materials[slot] = std::move(material);
}

void BlockPropertyArrayController::describe(TypeDescription<BlockPropertyArrayController>& type) {
    type.name("BlockPropertyArrayController")
        .base<BasePropertyBlockController>()
        .field("meshRenderers", &BlockPropertyArrayController::meshRenderers);
}

void BlockPropertyArrayController::applyPropertyBlock() {
    for (const Ref<Renderer>& renderer : meshRenderers)
        if (renderer) renderer->setBlock(block());
}
