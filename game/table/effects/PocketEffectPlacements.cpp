/*
 * Holds the two places of a pocket's marker and lets one set take over those of another; the
 * layout finds a pocket's set through its text controller.
 */
#include "game/table/effects/PocketEffectPlacements.h"

#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/effects/PocketTextController.h"

void PocketEffectPlacements::describe(TypeDescription<PocketEffectPlacements>& type) {
    type.name("PocketEffectPlacements")
        .base<Component>()
        .field("locator2D", &PocketEffectPlacements::locator2D)
        .field("locator3D", &PocketEffectPlacements::locator3D);
}

void PocketEffectPlacements::copyFrom(const PocketEffectPlacements& other) {
    // Either form is skipped when one side lacks it, and the target then stays where it was. Scale
    // isn't carried over.
    const auto copy = [](const Ref<Transform>& from, const Ref<Transform>& to) {
        if (!from || !to) return;
        to->setPosition(from->position());
        to->setRotation(from->rotation());
    };
    copy(other.locator2D, locator2D);
    copy(other.locator3D, locator3D);
}

void PocketEffectLayout::describe(TypeDescription<PocketEffectLayout>& type) {
    type.name("PocketEffectLayout").base<Component>().field("controllers", &PocketEffectLayout::controllers);
}

PocketEffectPlacements* PocketEffectLayout::getPlacementForPocket(int pocketIdx) const {
    // Tested before the cast, which would turn -1 into a huge index.
    if (pocketIdx < 0 || pocketIdx >= std::ssize(controllers)) return nullptr;
    const Ref<PocketTextController>& controller = controllers[static_cast<std::size_t>(pocketIdx)];
    return controller ? controller->effectPlacements() : nullptr;
}
