// Views of a running shot.
#pragma once
#include "engine/math/Vec.h"
#include "game/table/cameras/PoolCameraSequence.h"

class WatchCameraSequence : public PoolCameraSequence {
public:
    static void describe(TypeDescription<WatchCameraSequence>& type);
    static constexpr float MIN_VERTICAL_FORCE_SQR_TO_USE_SPECIAL_EFFECT_CAMERA = 0.15f;

    static PoolCameraSequence* getWatchCameraSequenceToUse();
    static bool isBreakShot();
    static bool canUseSpecialEffectCamera(Vec3 impulse);  // the ball will jump high enough

protected:
    void onWake() override;
    Ref<VirtualCamera> thisVCam;
};
