// Shows one of several looks of a view: each state has the objects that are on in it.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

struct SceneObjectState {
    static void describe(TypeDescription<SceneObjectState>& type);
    std::string stateName;
    std::vector<Ref<Object>> enableObjects;
};

class SceneObjectStateManager : public Component {
public:
    static void describe(TypeDescription<SceneObjectStateManager>& type);

    // Below 0 all managed objects are off; above the last state only those of all states are on.
    void GoToState(int index);
    int activeState() const { return current; }

private:
    std::vector<SceneObjectState> states;
    std::vector<Ref<Object>> objectsInAllStates, allSceneObjects;
    int current = -1;
};
