// Keeps its object when another scene is loaded. Acts on root objects only.
#pragma once
#include "engine/scene/Scene.h"

class DontDestroy : public Component {
public:
    static void describe(TypeDescription<DontDestroy>& type);

protected:
    void onWake() override { keepAcrossScenes(object()); }
};
