// Flies over the table at the start of a match. A tap ends it.
#pragma once
#include "engine/async/Routine.h"
#include "engine/async/Task.h"
#include "game/table/cameras/PoolCameraSequence.h"

class Animator;
class FlybyCoordinator;
class PathCart;

class FlybyCameraSequence : public PoolCameraSequence {
public:
    static void describe(TypeDescription<FlybyCameraSequence>& type);

    float endDelay = 0;      // seconds at the end of a path
    Ref<Animator> animator;  // moves the camera in a flight without a path

    void setPath(FlybyCoordinator* coordinator);
    Promise<> onCompletingPath();
    void onEnter() override;
    void onExit() override;

protected:
    void onWake() override;
    void onFrame() override;

private:
    void setPath(PathCart& cart);
    void setPath(const Animator* source);
    Routine playAnimation();
    Routine followPath();

    Ref<PathCart> pathCart;
    bool completedSequencePath = false;
    Ref<FlybyCoordinator> flybyCoordinator;
};
