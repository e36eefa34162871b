// Buttons of equal width side by side; one below the other when a label wouldn't fit even shrunk.
#pragma once
#include "engine/canvas/Layout.h"

class ButtonRow : public LayoutGroup {
public:
    static void describe(TypeDescription<ButtonRow>& type);
    float spacing = 24;
    bool stacked = false;  // always

    void calculateInput(Axis axis) override;
    void setLayout(Axis axis) override;

private:
    float sharedWidth() const;
    bool mustStack() const;
    bool isStacked = false;
};
