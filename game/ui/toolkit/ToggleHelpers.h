// Small components that wire toggles together in templates.
#pragma once
#include <vector>

#include "engine/canvas/Toggle.h"
#include "engine/scene/RectTransform.h"

// Switches all toggles right below its object.
class SetAllChildToggles : public Component {
public:
    static void describe(TypeDescription<SetAllChildToggles>& type);
    void SetChildToggles(bool isOn);
    void SetChildTogglesTrue() { SetChildToggles(true); }
    void SetChildTogglesFalse() { SetChildToggles(false); }

protected:
    void onEnabled() override;

private:
    std::vector<Ref<Toggle>> childToggles;
};

// Puts its toggle into the nearest group above, for toggles that are made while the game runs.
class FindParentToggleGroup : public Component {
public:
    static void describe(TypeDescription<FindParentToggleGroup>& type);
    void HookItUp();

protected:
    void onWake() override { HookItUp(); }
    void onEnabled() override { hookUpIfAlone(); }
    void onFirstFrame() override { hookUpIfAlone(); }

private:
    void hookUpIfAlone() {
        if (!toggleGroup) HookItUp();
    }
    Ref<ToggleGroup> toggleGroup;
};

// A rectangle with two sizes.
class ToggleRectSize : public Component {
public:
    static void describe(TypeDescription<ToggleRectSize>& type);
    void Toggle(bool newState);

protected:
    void onWake() override;
    void onFrame() override;

private:
    Ref<RectTransform> rectTransform;
    Vec2 toggledSize, originalSize;
    bool toggle = false, lastToggle = false;  // animations may change the first
};

// Tells whenever a toggle changes, also without its own event.
class ToggleStateParameterSetter : public Component {
public:
    static void describe(TypeDescription<ToggleStateParameterSetter>& type);
    Event<> toggleOnMessages, toggleOffMessages;
    void OnToggleStateChanged(bool newState);

protected:
    void onWake() override;
    void onFrame() override;

private:
    Ref<Toggle> toggle;
    bool lastIsOnState = false;
};

// Tells whether any toggle of a group is on, a frame after it was asked.
class ToggleGroupEventMessenger : public Component {
public:
    static void describe(TypeDescription<ToggleGroupEventMessenger>& type);
    Event<> onAnyToggleSelected, onNoToggleSelected;
    void CheckForSelectedToggles();
    void CheckToggles();
    void CancelDelay();

protected:
    void onDisabled() override { CancelDelay(); }

private:
    Ref<ToggleGroup> toggleGroup;
};
