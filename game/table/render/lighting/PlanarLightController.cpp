#include "game/table/render/lighting/PlanarLightController.h"

#include "engine/base/TypeDescription.h"
#include "engine/scene/Scene.h"

void PlanarLightController::describe(TypeDescription<PlanarLightController>& type) {
    type.name("PlanarLightController")
        .base<Component>()
        .field("allowDynamicUpdate", &PlanarLightController::allowDynamicUpdate);
}

PlanarLightController* PlanarLightController::findPlanarLightController() {
    Object* const table = findObjectWithTag("TableLoader");
    return table ? table->getComponent<PlanarLightController>() : nullptr;
}
