// As wide as the screen, and in its middle: for what stands behind a popup, whose own frame is narrower.
#pragma once
#include "engine/canvas/Layout.h"

class ScreenWidth : public Component, public LayoutController {
public:
    static void describe(TypeDescription<ScreenWidth>& type);

    void setLayout(Axis axis) override;
    bool arrangesChildren() const override { return false; }

protected:
    void onEnabled() override { markLayoutDirty(object()); }
    void onFrame() override;

private:
    float knownWidth = 0;  // in pixels
};
