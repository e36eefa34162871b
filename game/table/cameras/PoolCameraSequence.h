// One way of filming the table. The camera manager switches from a sequence A to B like this: A.beforeExit,
// B.beforeEnter, the rig starts to blend, B.onEnter, and when A is no longer seen, A.onExit.
#pragma once
#include "engine/scene/Component.h"

class Camera;
class NewCueStickController;
class PhysicsManager;
class PoolEngineManager;
class RigCamera;
class ShotController;
class VirtualCamera;
struct Vec3;

class PoolCameraSequence : public Component {
public:
    static void describe(TypeDescription<PoolCameraSequence>& type);

    bool isLive = false;  // between `onEnter` and `onExit`
    Ref<ShotController> shotController;
    Ref<PhysicsManager> physicsManager;
    Ref<PoolEngineManager> poolEngineManager;

    virtual RigCamera* rigCamera() const;               // which the rig shows while the sequence is current
    VirtualCamera* vCam() const;                        // the same, when it has a lens and targets
    NewCueStickController* cueStickController() const;  // of the player whose turn it is

    virtual void beforeEnter() {}
    virtual void onEnter();
    virtual void beforeExit() {}
    virtual void onExit() { isLive = false; }
    virtual void setGameControllers(PoolEngineManager& engine);
    virtual void setFarClipPlane(float value);

    bool isInUse() const;  // shown, or still seen in a blend
    void hideHints() const;
    // By how much the camera has to move back until the whole cloth is in its view.
    float getDistToPullBack(const Camera& dummyCam) const;

protected:
    // Puts the camera where it sees the middle of the table along this direction, with the whole cloth in view.
    // `dummyCam` measures; a longer lens than the camera's leaves a margin.
    void frameTable(Transform& camera, Vec3 direction, Camera& dummyCam) const;
};
