// Calls its listeners when it is tapped.
#pragma once
#include "engine/canvas/Selectable.h"

class Button : public Selectable, public PointerClickHandler {
public:
    static void describe(TypeDescription<Button>& type);

    Event<> onClick;
    void click() { onClick.raise(); }  // also while the button takes no touches
    void press();                      // only while it takes them, as for the key that ends an entry

    void onPointerClick(PointerEvent& event) override;
};
