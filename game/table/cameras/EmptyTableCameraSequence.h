// Looks at the break area until there are balls, then hands over to the aiming view.
#pragma once
#include "engine/async/Routine.h"
#include "game/table/cameras/PoolCameraSequence.h"

class EmptyTableCameraSequence : public PoolCameraSequence {
public:
    static void describe(TypeDescription<EmptyTableCameraSequence>& type);
    float camAngle = 42.5f, camDistance = 1.3f;
    bool debug = false;  // follows changes of the two

    bool ballsInitialized() const;
    void beforeEnter() override;
    void onEnter() override;
    void onExit() override;

protected:
    void onFrame() override;

private:
    void init();
    Routine leaveWhenBallsAreReady();
};
