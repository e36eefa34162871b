// A switch that is on or off, alone or as one choice of a group.
#pragma once
#include <vector>

#include "engine/canvas/Selectable.h"

class RectTransform;
class ToggleGroup;

// A value set by code notifies when it changes, and only then.
class Toggle : public Selectable, public PointerClickHandler {
public:
    static void describe(TypeDescription<Toggle>& type);

    Event<bool> onValueChanged;
    Ref<Graphic> graphic;     // shown while it is on
    Ref<RectTransform> knob;  // stands at the left of its parent, or at the right while it is on

    bool isOn() const { return on; }
    void setIsOn(bool isOn);
    void setIsOnWithoutNotify(bool isOn);
    const Ref<ToggleGroup>& group() const { return ownGroup; }
    void setGroup(Ref<ToggleGroup> group);

    void onPointerClick(PointerEvent& event) override;

protected:
    void onEnabled() override;
    virtual void showValue(bool instant);  // on or off

private:
    friend class ToggleGroup;
    bool change(bool isOn, bool notify);
    bool on = false;
    Tween slide;
    Ref<ToggleGroup> ownGroup;
};

// At most one of its members is on. It holds them weakly, disabled ones too.
class ToggleGroup : public Component {
public:
    static void describe(TypeDescription<ToggleGroup>& type);

    bool allowSwitchOff = false;  // by a tap or by code; a group may start with none on
    bool anyOn() const;
    std::vector<Toggle*> activeToggles() const;
    void setAllOff(bool notify = true);
    void turnAllOff() { setAllOff(); }

private:
    friend class Toggle;
    std::vector<Toggle*> members() const;
    std::vector<Ref<Toggle>> joined;
};
