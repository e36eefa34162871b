// Calls its listeners when it is tapped.
#pragma once
#include "engine/canvas/Selectable.h"

class Button : public Selectable, public PointerClickHandler {
public:
    static void describe(TypeDescription<Button>& type);

    Event<> onClick;
    void click() { onClick.raise(); }  // also while the button takes no touches

    void onPointerClick(PointerEvent& event) override;
};
