// Keeps its rectangle to where things are read and touched: clear of notches and rounded corners, and on a wide screen
// within the column in the middle. Its parent fills the screen; backgrounds stand beside it.
#pragma once
#include "engine/canvas/Layout.h"

class SafeArea : public Component, public LayoutController {
public:
    static void describe(TypeDescription<SafeArea>& type);
    static constexpr float columnWidth = 1440;

    bool top = true, bottom = true;  // off: it reaches that edge of the screen, as a bar does

    void setLayout(Axis axis) override;
    bool arrangesChildren() const override { return false; }

protected:
    void onEnabled() override { markLayoutDirty(object()); }
    void onFrame() override;

private:
    Rect knownArea;
};
