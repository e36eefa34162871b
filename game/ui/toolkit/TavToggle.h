// The toggle of the game's screens, with an event for each state.
#pragma once
#include "game/ui/toolkit/PressableControl.h"

class TavToggle : public PressableControl<Toggle> {
public:
    static void describe(TypeDescription<TavToggle>& type);

    Event<> pointerClick;
    Event<> onIsOnTrue, onIsOnFalse;
    // What the click asks for; a group may still refuse.
    Event<> onPointerClickIsOnTrue, onPointerClickIsOnFalse;
    bool disableOnClick = false;  // one click, then it is grey and lets touches through

    void SetIsOnToOffWithoutNotification();
    void OnIsOnChanged(bool isOnEnabled);
    void onPointerClick(PointerEvent& event) override;

protected:
    void onFirstFrame() override;

private:
    bool toggled = false;  // what the events said last
};
