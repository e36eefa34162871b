// Where the match asks for effects of the picture.
#pragma once
#include "engine/scene/Component.h"

class PoolCameraRenderEffects;

class PoolRenderEffectsManager : public Component {
public:
    static void describe(TypeDescription<PoolRenderEffectsManager>& type);
    static PoolRenderEffectsManager* instance();  // the first one; later ones destroy themselves

    void shakeCamera(float shakeFactor) const;  // felt twice as much from the player's eye as from above
    void onShootBall(float force) const;

protected:
    void onWake() override;
    void onDestroy() override;

private:
    Ref<PoolCameraRenderEffects> cameraEffects;
};
