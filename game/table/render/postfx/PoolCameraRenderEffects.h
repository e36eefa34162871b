// Lets the room fall back while the table is seen from above.
#pragma once
#include "engine/scene/Component.h"

struct PoolRoomCameraSetup;

class PoolCameraRenderEffects : public Component {
public:
    static void describe(TypeDescription<PoolCameraRenderEffects>& type);
    static PoolCameraRenderEffects* instance();  // the first one; later ones destroy themselves
    static constexpr float cDIM_IN_2D = 0.5f, c2D_DIM_LERP_RATE = 6;

    void applyRoomSettings(const PoolRoomCameraSetup& setup);
    void applyViewSettings(bool is3DCamera) { targGlobalDim2D = is3DCamera ? 0 : cDIM_IN_2D; }
    void reset();

protected:
    void onWake() override;
    void onFrame() override;
    void onDestroy() override;

private:
    float smoothGlobalDim2D = 0, targGlobalDim2D = 0;
};
