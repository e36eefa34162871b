// A camera that an animation moves as long as it is shown.
#pragma once
#include "game/table/cameras/PoolCameraSequence.h"

class Animator;

class TutorialFlybyCameraSequence : public PoolCameraSequence {
public:
    static void describe(TypeDescription<TutorialFlybyCameraSequence>& type);
    Ref<Animator> animator;
    void onEnter() override;
    void onExit() override;

protected:
    void onWake() override;
};
