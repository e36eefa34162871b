// What the table's camera adds to the picture: the room falls back in the view from above, and strong hits shake the
// view.
#pragma once
#include "engine/scene/Component.h"

struct PoolRoomCameraSetup;

// Moves the view for a moment.
class ICameraShaker {
public:
    virtual ~ICameraShaker() = default;
    virtual void createShake(float strength) = 0;
};

class PoolCameraRenderEffects : public Component {
public:
    static void describe(TypeDescription<PoolCameraRenderEffects>& type);
    static PoolCameraRenderEffects* instance();  // the first one; later ones destroy themselves
    static constexpr float cDIM_IN_2D = 0.5f, c2D_DIM_LERP_RATE = 6;

    void applyRoomSettings(const PoolRoomCameraSetup& setup);
    void applyViewSettings(bool is3DCamera);
    bool is3DCamera() const { return is3D; }
    void reset();
    void screenshake(float impact);

    Ref<ICameraShaker> screenshaker;

protected:
    void onWake() override;
    void onFrame() override;
    void onDestroy() override;

private:
    bool is3D = true;
    float smoothGlobalDim2D = 0, targGlobalDim2D = 0;
};
