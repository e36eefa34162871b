// Switches off what draws and takes touches under a hidden view, so that it costs nothing. What was off when the
// components were collected, and what stands on an object tagged "ExcludeFromUCD", is left alone.
#pragma once
#include <vector>

#include "engine/scene/Component.h"

// Marks the game's own components that may be switched too.
class IDisableUIWhenInvisible {
public:
    virtual ~IDisableUIWhenInvisible() = default;
};

class UIComponentDisabler : public Component {
public:
    static void describe(TypeDescription<UIComponentDisabler>& type);
    bool allowPopulationOnlyOnce = false;

    void populateComponents();
    void populateComponentOnce();
    void disableComponentsRoutine();  // in the next frame
    void enableComponents();          // at once; cancels a disabling that waits
    static bool isNativeTypeToDisable(Component& component);

private:
    Routine disableComponents();
    void switchComponents(bool on);

    std::vector<Ref<Component>> components;
    bool hasPopulated = false, areOff = false;
};

class UIComponentDisablerMessenger : public Component {
public:
    static void describe(TypeDescription<UIComponentDisablerMessenger>& type);
    Ref<UIComponentDisabler> uiComponentDisabler;
    void OnEnableComponents();
    void OnDisableComponents();
};

// A note for the reader of a template: only the tag excludes.
class UIComponentDisablerIgnore : public Component {
public:
    static void describe(TypeDescription<UIComponentDisablerIgnore>& type);
    bool includeChildren = false;
};
