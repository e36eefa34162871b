/*
 * Lets a table made in one piece answer the loader like any other part. Once its template is
 * loaded, it fills the lists that the data left empty; the other methods then pass on what those
 * lists hold.
 */
#include "game/table/render/parts/EntireTable.h"

#include "engine/graphics/Renderer.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/parts/TableComponent.h"

void EntireTable::describe(TypeDescription<EntireTable>& type) {
    type.name("EntireTable")
        .base<Component>()
        .field("tableSizeSettings", &EntireTable::tableSizeSettings)
        .field("id", &EntireTable::id)
        .field("shaderVariants", &EntireTable::shaderVariants)
        .field("renderers", &EntireTable::renderers)
        .field("shadowRenderer", &EntireTable::shadowRenderer)
        .field("fadeableRenderers", &EntireTable::fadeableRenderers)
        .field("planarElements", &EntireTable::planarElements);
}

// Lists given by the data are kept as they are. fadeableRenderers gets no default here, so only
// renderers named in the data are in it.
void EntireTable::onTemplateLoaded() {
    if (renderers.empty())
        for (Renderer* const renderer : object().getComponentsInChildren<Renderer>(true)) renderers.push_back(renderer);
    planarElements.addMissing(object());
    if (shaderVariants.empty())
        shaderVariants = ShaderVariantUtils::getSerializedShaderVariantArrayUsedByObject(object());
}

// The shadow is optional; a table without one ignores the call.
void EntireTable::setShadowEnabled(bool enabled) {
    if (shadowRenderer) shadowRenderer->setEnabled(enabled);
}
void EntireTable::addShaderVariantsToCollection(ShaderVariantCollection& collection) const {
    addSafeVariants(shaderVariants, collection);
}
// Reaches only what is in renderers, so it has to come after onTemplateLoaded when the data names
// none.
void EntireTable::setRefProbe(Transform* probe) { anchorReflections(renderers, probe); }
