// The touch target of a ring in the layout editor, on a child of the ring.
#pragma once
#include "game/table/shot/InputControl.h"

class RingInputControl : public InputControl {
public:
    static void describe(TypeDescription<RingInputControl>& type);

protected:
    Transform& inputObjectTransform() const override;
    void onUpdatingPosition() override;
    void onDropped() override;
};
