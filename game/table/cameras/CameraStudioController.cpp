/*
 * Sets up the cameras of the table and switches them between playing and watching the opponent. On
 * waking it collects the sequences, divides the layers among the cameras and hooks into each
 * virtual camera, so that lens and centre are corrected on every update. Later, watch mode decides
 * which cameras draw and may freeze the own table into a texture. At the end of each frame the
 * secondary cameras are brought in line with the main one or with the view from above.
 */
#include "game/table/cameras/CameraStudioController.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/graphics/Screen.h"
#include "engine/rig/CameraRig.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/CameraSequence2D.h"
#include "game/table/cameras/PoolCameraSequence.h"
#include "game/table/cameras/UprightLens.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/table/shot/InputOutput.h"

namespace {

constexpr LayerMask aboveWorld = maskOf(GameLayers::Render_Above_World_Layer_Num);

// Where the view meets the table.
std::optional<Vec3> middleOfPicture(const CameraState& view) {
    const Ray ray{view.position, view.rotation * Vec3::forward()};
    const RayHit cloth = PhysicsManager::tablePlane.rayCast(ray);
    // Empty when the line of sight misses the table's plane, as when the camera looks upward.
    return cloth ? std::optional(ray.at(cloth.distance)) : std::nullopt;
}

}  // namespace

void CameraStudioController::describe(TypeDescription<CameraStudioController>& type) {
    using Studio = CameraStudioController;
    type.name("CameraStudioController")
        .base<Component>()
        .field("screenshotMainCameraInWatchMode", &Studio::screenshotMainCameraInWatchMode)
        .field("main", &Studio::main)
        .field("mainCamera", &Studio::mainCamera)
        .field("opponentCamera", &Studio::opponentCamera)
        .field("cameraRenderAboveWorld", &Studio::cameraRenderAboveWorld)
        .field("debugRenderTextureCamera", &Studio::debugRenderTextureCamera)
        .field("camera2DSequence", &Studio::camera2DSequence)
        .field("emptyTableCameraSequence", &Studio::emptyTableCameraSequence)
        .field("cueBallCameraSequence", &Studio::cueBallCameraSequence)
        .field("targetBallCameraSequence", &Studio::targetBallCameraSequence)
        .field("fadeCameraSequence", &Studio::fadeCameraSequence)
        .field("flyByCameraSequence", &Studio::flyByCameraSequence)
        .field("tutorialFlybyCameraSequence", &Studio::tutorialFlybyCameraSequence)
        .field("breakCameraSequence", &Studio::breakCameraSequence)
        .field("new3dWatchCameraSequence", &Studio::new3dWatchCameraSequence)
        .field("specialEffectCameraSequence", &Studio::specialEffectCameraSequence);
}

void CameraStudioController::onWake() {
    for (const auto& sequence :
         {camera2DSequence, cueBallCameraSequence, targetBallCameraSequence, emptyTableCameraSequence,
          fadeCameraSequence, flyByCameraSequence, tutorialFlybyCameraSequence, breakCameraSequence,
          specialEffectCameraSequence, new3dWatchCameraSequence})
        if (sequence) sequences.push_back(sequence);
    // What lies above the world is taken from the main camera and given to its own camera, so that
    // it is not drawn twice.
    mainCamera->cullingMask &= ~(GameLayers::Hidden_Balls_Layer_Mask | aboveWorld);
    if (cameraRenderAboveWorld) cameraRenderAboveWorld->cullingMask = aboveWorld;
    for (VirtualCamera* const camera : object().getComponentsInChildren<VirtualCamera>(true))
        camera->onUpdated.add(*this, [this](CameraState& state) {
            state.center = middleOfPicture(state);
            state.fieldOfView = UprightLens::onScreen(state.fieldOfView, mainCamera->aspect());
        });
    // These two views leave out the normal ball layer but keep the hidden one, the reverse of the
    // main camera.
    for (const Ref<Camera>& camera : {opponentCamera, debugRenderTextureCamera})
        if (camera) camera->cullingMask &= ~(GameLayers::Balls_Layer_Mask | aboveWorld);
    main->object().setActive(false);  // until the first sequence is chosen
    // Has to be read before a sequence changes the stage, since resetRigUpdateMethod goes back to
    // this value.
    defaultUpdateMethod = main->stage;
}

void CameraStudioController::onFirstFrame() {
    InputOutput::setUsedCamera(mainCamera.get());
    setWatchModeCameraMode(false);
}

void CameraStudioController::onLate() {
    // Cameras that are switched off are skipped. The others get the view from above whatever
    // sequence the main camera is in.
    if (const auto* const topView = dynamic_cast<const CameraSequence2D*>(camera2DSequence.get()))
        for (const Ref<Camera>& camera : {opponentCamera, debugRenderTextureCamera})
            if (camera && camera->isActiveAndEnabled()) topView->frame(*camera);
    if (!cameraRenderAboveWorld) return;
    // The two pictures have to fit.
    cameraRenderAboveWorld->fieldOfView = mainCamera->fieldOfView;
    // CameraSequence2D can raise the far plane while it runs, so it is copied each frame and not
    // just once.
    cameraRenderAboveWorld->farClip = mainCamera->farClip;
}

void CameraStudioController::setWatchModeCameraMode(bool isWatchMode) {
    if (opponentCamera) opponentCamera->setEnabled(isWatchMode);
    if (cameraRenderAboveWorld) cameraRenderAboveWorld->setEnabled(!isWatchMode);
    if (RenderQualityManager::instanceValid()) RenderQualityManager::instance()->setEnableCPUFakeAA(false);
    if (!screenshotMainCameraInWatchMode) return;
    // Must come before either branch: a routine still waiting from an earlier switch would turn
    // the main camera off again after the player has returned to the own table.
    ensureCameraScreenshotIsNotRunning();
    if (isWatchMode) {
        screenshot = startRoutine(takeScreenshot());
    } else {
        // Without a target the camera draws to the screen again; it has to be enabled as well,
        // since a finished screenshot leaves it off.
        mainCamera->target = nullptr;
        mainCamera->setEnabled(true);
    }
}

// Draws the own table into a fresh texture of the screen's present size, then turns the main
// camera off so that the picture stands still. It stays off until watch mode ends.
Routine CameraStudioController::takeScreenshot() {
    mainCameraScreenshot = std::make_shared<RenderTarget>(
        TargetDescription{.width = Screen::width(), .height = Screen::height(), .depthBits = 24});
    mainCamera->target = mainCameraScreenshot;
    mainCamera->setEnabled(true);
    // The camera stays on across two frame changes, which gives it time to fill the texture before
    // it is disabled.
    co_yield nextFrame();
    co_yield nextFrame();
    mainCamera->setEnabled(false);
}

// Stops the waiting only: the main camera keeps its target and its enabled state, and the caller
// has to set them.
void CameraStudioController::ensureCameraScreenshotIsNotRunning() { stopRoutine(screenshot); }

void CameraStudioController::updateDepthTextureMode(bool enable) { mainCamera->depthTexture |= enable; }

void CameraStudioController::setRigUpdateMethod(RigStage stage) { main->stage = stage; }

void CameraStudioController::manualUpdate() { main->manualUpdate(); }

void CameraStudioController::enableHiddenViewCamera(bool enable) {
    // Switches the whole object, whereas hiddenViewPicture enables the camera on it. The view is
    // drawn only when both are on.
    if (debugRenderTextureCamera) debugRenderTextureCamera->object().setActive(enable);
}

std::shared_ptr<RenderTarget> CameraStudioController::hiddenViewPicture() {
    // Unlike enableHiddenViewCamera, this needs the camera to be assigned.
    Camera& camera = *debugRenderTextureCamera;
    // The texture is made on the first request and then shared by later callers. Its 216 by 384
    // also sets the aspect with which the view from above is fitted.
    if (!camera.target)
        camera.target = std::make_shared<RenderTarget>(TargetDescription{.width = 216, .height = 384, .depthBits = 24});
    camera.setEnabled(true);
    return camera.target;
}
