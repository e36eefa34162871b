/*
 * Turns managed objects on or off by state index. An object is on if the state or the common list
 * holds it; one missing from `allSceneObjects` is not touched, even if a state lists it.
 */
#include "game/ui/toolkit/SceneObjectStateManager.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"

void SceneObjectStateManager::GoToState(int index) {
    // `current` starts at -1, so a first call with -1 changes nothing.
    if (index == current) return;
    current = index;
    const auto holds = [](const std::vector<Ref<Object>>& objects, const Ref<Object>& object) {
        return std::ranges::find(objects, object) != objects.end();
    };
    // Guards the lookup in `states`: with 3 states, index 3 fails here and leaves just the common
    // list to decide.
    const bool isState = index >= 0 && index < std::ssize(states);
    for (const Ref<Object>& object : allSceneObjects) {
        if (!object) continue;
        const bool isOn = isState && holds(states[static_cast<std::size_t>(index)].enableObjects, object);
        object->setActive(isOn || (index >= 0 && holds(objectsInAllStates, object)));
    }
}

void SceneObjectState::describe(TypeDescription<SceneObjectState>& type) {
    type.field("stateName", &SceneObjectState::stateName).field("enableObjects", &SceneObjectState::enableObjects);
}

void SceneObjectStateManager::describe(TypeDescription<SceneObjectStateManager>& type) {
    type.name("SceneObjectStateManager")
        .base<Component>()
        .field("states", &SceneObjectStateManager::states)
        .field("objectsInAllStates", &SceneObjectStateManager::objectsInAllStates)
        .field("allSceneObjects", &SceneObjectStateManager::allSceneObjects)
        .operation("GoToState", &SceneObjectStateManager::GoToState);
}
