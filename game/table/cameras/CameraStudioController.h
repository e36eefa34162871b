// The cameras of the table's scene: the real ones, the rig that moves the main one, and all camera sequences.
#pragma once
#include "engine/async/Routine.h"
#include "engine/scene/Component.h"

class Camera;
class CameraRig;
class PoolCameraSequence;
class RenderTarget;
enum class RigStage;

class CameraStudioController : public Component {
public:
    static void describe(TypeDescription<CameraStudioController>& type);

    bool screenshotMainCameraInWatchMode = false;  // the own table stands still while the opponent is watched
    Ref<CameraRig> main;
    Ref<Camera> mainCamera, opponentCamera;
    Ref<Camera> cameraRenderAboveWorld;                  // for what is drawn over the table
    Ref<Camera> debugRenderTextureCamera;                // a further view, into a texture
    std::shared_ptr<RenderTarget> mainCameraScreenshot;  // the own table while the opponent is watched
    Ref<PoolCameraSequence> camera2DSequence, emptyTableCameraSequence, cueBallCameraSequence, targetBallCameraSequence,
        fadeCameraSequence, flyByCameraSequence, tutorialFlybyCameraSequence, breakCameraSequence,
        new3dWatchCameraSequence, specialEffectCameraSequence;

    const std::vector<Ref<PoolCameraSequence>>& allCamSequences() const { return sequences; }
    bool cameraScreenshotInProgress() const { return screenshot.isRunning(); }
    void setWatchModeCameraMode(bool isWatchMode);
    void ensureCameraScreenshotIsNotRunning();
    void updateDepthTextureMode(bool enable);
    void setRigUpdateMethod(RigStage stage);
    void resetRigUpdateMethod() { setRigUpdateMethod(defaultUpdateMethod); }
    void manualUpdate();
    void enableHiddenViewCamera(bool enable);
    // The opponent's table, small. It is drawn only once somebody has asked for it.
    std::shared_ptr<RenderTarget> hiddenViewPicture();

protected:
    void onWake() override;
    void onFirstFrame() override;
    void onLate() override;
    LateStage lateStage() const override { return LateStage::last; }

private:
    Routine takeScreenshot();
    std::vector<Ref<PoolCameraSequence>> sequences;
    RoutineHandle screenshot;
    RigStage defaultUpdateMethod{};
};
