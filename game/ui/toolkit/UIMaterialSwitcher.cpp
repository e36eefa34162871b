/*
 * Swaps the look of a list of graphics, or of one renderer, between a normal and another state.
 * SwitchMaterial() remembers the state, and enabling the component applies it again. The mesh
 * variant keeps no state and just sets the material asked for.
 */
#include "game/ui/toolkit/UIMaterialSwitcher.h"

#include "engine/canvas/Text.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/types/TypeDescription.h"

void UIMaterialSwitcher::describe(TypeDescription<UIMaterialSwitcher>& type) {
    type.name("UIMaterialSwitcher")
        .base<Component>()
        .field("switched", &UIMaterialSwitcher::switched)
        .field("switchedMaterial", &UIMaterialSwitcher::switchedMaterial)
        .field("normalTextColor", &UIMaterialSwitcher::normalTextColor)
        .field("switchedTextColor", &UIMaterialSwitcher::switchedTextColor)
        .field("imagesAndText", &UIMaterialSwitcher::imagesAndText)
        .operation("SwitchMaterial", &UIMaterialSwitcher::SwitchMaterial);
}

void UIMaterialSwitcher::SwitchMaterial(bool state) {
    // Stored even if no graphic can be changed now, so that the next enabling shows the right
    // look.
    switched = state;
    for (const Ref<Graphic>& graphic : imagesAndText) {
        // Looks at the object's own switch, not at its parents. A graphic skipped here keeps its
        // former look until SwitchMaterial() runs again while it is active.
        if (!graphic || !graphic->object().isActiveSelf()) continue;
        // Texts keep their material and change colour; everything else keeps its colour and gets
        // the material, or null for the normal state.
        if (dynamic_cast<Text*>(graphic.get()))
            graphic->setColor(toColor(state ? switchedTextColor : normalTextColor));
        else
            graphic->setMaterial(state ? switchedMaterial : nullptr);
    }
}

void MeshRendererMaterialSwitcher::describe(TypeDescription<MeshRendererMaterialSwitcher>& type) {
    type.name("MeshRendererMaterialSwitcher")
        .base<Component>()
        .field("meshRenderer", &MeshRendererMaterialSwitcher::meshRenderer)
        .field("defaultMaterial", &MeshRendererMaterialSwitcher::defaultMaterial)
        .field("alternateMaterial", &MeshRendererMaterialSwitcher::alternateMaterial)
        .operation("ToggleMaterial", &MeshRendererMaterialSwitcher::ToggleMaterial)
        .operation("ToggleMaterialOn", &MeshRendererMaterialSwitcher::ToggleMaterialOn)
        .operation("ToggleMaterialOff", &MeshRendererMaterialSwitcher::ToggleMaterialOff);
}

void MeshRendererMaterialSwitcher::ToggleMaterial(bool swap) {
    if (meshRenderer) meshRenderer->setSharedMaterial(swap ? alternateMaterial : defaultMaterial);
}
