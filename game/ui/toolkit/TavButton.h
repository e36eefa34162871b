// The button of nearly every screen. While several fingers are down it obeys the first one only.
#pragma once
#include "game/ui/toolkit/PressableControl.h"

class TavButton : public PressableControl<Button> {
public:
    static void describe(TypeDescription<TavButton>& type);
    void onPointerClick(PointerEvent& event) override;
    static bool isMultiTouchDisabled(const PointerEvent& event);

protected:
    bool isIgnored(const PointerEvent& event) const override;
};

// A plain button that takes one click a frame at most.
class SingleTouchButton : public Button {
public:
    static void describe(TypeDescription<SingleTouchButton>& type);
    void onPointerClick(PointerEvent& event) override;

protected:
    void onLate() override { hasBeenCalled = false; }

private:
    bool hasBeenCalled = false;
};
