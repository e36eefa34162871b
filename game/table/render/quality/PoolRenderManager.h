// Tells the shaders whether the view is the player's or from above, and dims the picture for a while.
#pragma once
#include "game/core/startup/ComponentSingleton.h"

class PoolRenderManager : public ComponentSingleton<PoolRenderManager> {
public:
    static void describe(TypeDescription<PoolRenderManager>& type);

    void setDimValue(float value);  // 0 to 1; ends by itself after 10 seconds
    static void setCameraState(bool is3DCamera);

protected:
    void onWake() override;
    void onFrame() override;

private:
    float timeSinceSetDim = 0, currentDim = 0;
};
