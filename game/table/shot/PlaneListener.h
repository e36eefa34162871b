// The cloth as a touch target: a tap toggles the close view of the target ball. What lies around it only leads out.
#pragma once
#include "game/table/shot/TapTimer.h"

class PlaneListener : public Component, public PointerDownHandler, public PointerClickHandler {
public:
    static void describe(TypeDescription<PlaneListener>& type);

    bool leadsIn = true;  // else a tap only leaves the close view

    void onPointerDown(PointerEvent& event) override;
    void onPointerClick(PointerEvent& event) override;

private:
    TapTimer tap;
};
