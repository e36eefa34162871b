// Makes its camera draw the depth of the scene too.
#pragma once
#include "engine/scene/Component.h"

class DepthPostprocessing : public Component {
public:
    static void describe(TypeDescription<DepthPostprocessing>& type);

protected:
    void onFirstFrame() override;
};
