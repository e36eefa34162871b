#include "game/table/cameras/PoolCameraManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/graphics/Camera.h"
#include "engine/rig/CameraRig.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/errors/Rejected.h"
#include "game/core/sound/SoundManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/table/cameras/CameraSequence2D.h"
#include "game/table/cameras/CameraStudioController.h"
#include "game/table/cameras/CueBallCameraSequence.h"
#include "game/table/cameras/EmptyTableCameraSequence.h"
#include "game/table/cameras/FadeCameraSequence.h"
#include "game/table/cameras/FlybyCameraSequence.h"
#include "game/table/cameras/TargetBallCameraSequence.h"
#include "game/table/cameras/WatchCameraSequence.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/modes/PoolGameSettings.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/render/lighting/RoomRecords.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

namespace {

constexpr CamMode allCamModes[] = {CamMode::TwoD, CamMode::ThreeD};

template<class T>
bool isA(const PoolCameraSequence* sequence) {
    return dynamic_cast<const T*>(sequence);
}

void playSound(const Ref<AnimationAudioPlayer>& own, const char* name) {
    if (own) return own->playClip();
    if (SoundManager::instanceValid()) SoundManager::instance()->playSfx(resources().load<AudioClip>(name));
}

}  // namespace

void PoolCameraManager::describe(TypeDescription<PoolCameraManager>& type) {
    type.name("PoolCameraManager").base<Component>();
}

Event<>& PoolCameraManager::onSwitchingView() {
    static PerRun<Event<>> event;
    return *event;
}

void PoolCameraManager::onWake() {
    ComponentSingleton::onWake();
    scenes().onLoaded.add(*this, [this](const std::string& name) { onSceneLoaded(name); });
    scenes().onUnloaded.add(*this, [this](const std::string& name) { onSceneUnloaded(name); });
}

void PoolCameraManager::onSceneLoaded(const std::string& name) {
    if (PoolGameSettings::instanceInvalid() || name != PoolGameSettings::instance()->playScene) return;
    const Object* const found = findObjectWithTag("CameraStudio");
    studio = found ? found->getComponent<CameraStudioController>() : nullptr;
}

void PoolCameraManager::onSceneUnloaded(const std::string& name) {
    CameraRig::blendOverride() = nullptr;
    if (PoolGameSettings::instanceInvalid() || name != PoolGameSettings::instance()->playScene) return;
    current = previous = nullptr;
    studio = nullptr;
    engine = nullptr;
}

// ---- modes and views ----

void PoolCameraManager::setCamMode(CamMode camMode) {
    const CamMode before = std::exchange(mode, camMode);
    const auto change = camMode == CamMode::Hybrid ? setRelaventCamViewInHybridMode()
                                                   : setActiveCameraSequence(camMode == CamMode::TwoD);
    change.done();
    if (before != camMode) OnSwitchingCameraMode.raise(camMode);
}

void PoolCameraManager::onClickingToggleCamMode() {
    setCamMode(getNextCamMode(isIn2DView() ? CamMode::TwoD : CamMode::ThreeD));
}

CamMode PoolCameraManager::getNextCamMode(CamMode camMode) {
    const auto* const found = std::find(std::begin(allCamModes), std::end(allCamModes), camMode);
    return found == std::end(allCamModes) || found + 1 == std::end(allCamModes) ? allCamModes[0] : found[1];
}

Promise<> PoolCameraManager::setActiveCameraSequence() { return setActiveCameraSequence(isIn2DView()); }

Promise<> PoolCameraManager::setActiveCameraSequence(bool use2DSequence) {
    if (!studio) return activateIfAny(nullptr);
    return activateIfAny(use2DSequence ? studio->camera2DSequence.get() : getAppropriate3DCamToUse());
}

Promise<> PoolCameraManager::activateIfAny(PoolCameraSequence* sequence) {
    if (sequence) return setActiveCameraSequence(*sequence);
    return rejectedWith<void, NonFatalException>("there is no camera for this view");
}

Promise<> PoolCameraManager::setActiveCameraSequence(PoolCameraSequence& sequence) {
    if (current == &sequence) return waitForBlend(previous);
    const bool isFirst = !studio->main->object().isActiveSelf();
    studio->main->object().setActive(true);
    previous = current;
    if (previous) previous->beforeExit();
    sequence.beforeEnter();
    for (const auto& other : getAllCamSequences())
        if (RigCamera* const camera = other->rigCamera())
            camera->setPriority(other == &sequence ? ACTIVE_SEQUENCE_PRIORITY : INACTIVE_SEQUENCE_PRIORITY);
    current = &sequence;
    sequence.onEnter();
    if (isFirst) manualUpdate();  // this frame is drawn already
    updateCamUsageInfo();
    onSwitchingView().raise();
    return leave(previous);
}

Task<> PoolCameraManager::leave(Ref<PoolCameraSequence> sequence) {
    co_await waitForBlend(sequence);
    // It may have become the current one again meanwhile.
    if (sequence && sequence != current) sequence->onExit();
}

Task<> PoolCameraManager::waitForBlend(Ref<PoolCameraSequence> from) {
    if (from && from->isInUse()) {
        co_await until([this, from] { return !from || from == current || !from->isInUse(); });
    } else {
        co_await until([this] { return !studio || !studio->main->isBlending(); });
    }
}

Promise<> PoolCameraManager::cutTo(PoolCameraSequence* sequence) {
    CameraRig::blendOverride() = [](const RigCamera*, const RigCamera*) { return Blend{}; };
    return activateIfAny(sequence).finally(*this, [] { CameraRig::blendOverride() = nullptr; });
}

Promise<> PoolCameraManager::setRelaventCamViewInHybridMode() {
    const bool isWatching = engine && engine->physicsManager->anyShotInProgress();
    if (isWatching != isIn2DView()) return Promise<>::resolved();
    return setActiveCameraSequence(!isWatching);
}

PoolCameraSequence* PoolCameraManager::getAppropriate3DCamToUse() const {
    const PhysicsManager* const physics = engine ? engine->physicsManager.get() : nullptr;
    if (physics && physics->shotInProgress(RuzuDuzuPlayer::currentPlayer().get()))
        return WatchCameraSequence::getWatchCameraSequenceToUse();
    const bool hasBalls = physics && !physics->ballsListener.empty() && engine->shotController->cuePoolBall();
    return hasBalls ? studio->cueBallCameraSequence.get() : studio->emptyTableCameraSequence.get();
}

const std::vector<Ref<PoolCameraSequence>>& PoolCameraManager::getAllCamSequences() const {
    static const std::vector<Ref<PoolCameraSequence>> none;
    return studio ? studio->allCamSequences() : none;
}

PoolCameraSequence* PoolCameraManager::findSequence(const std::type_info& type, bool notCurrent) const {
    for (const auto& known : getAllCamSequences()) {
        PoolCameraSequence* const sequence = known.get();
        if (sequence && typeid(*sequence) == type && !(notCurrent && current == sequence)) return sequence;
    }
    return nullptr;
}

// ---- the zoom on the target ball ----

bool PoolCameraManager::toggleAimView(Pivot pivot) {
    if (!canToggleAimView()) return false;
    return isInTargetCam() ? exitTargetCam() : enterTargetCam(pivot);
}

bool PoolCameraManager::canToggleAimView() const {
    const auto player = RuzuDuzuPlayer::currentPlayer();
    return isInAimView() && player && isAtThisDevice(*player) && engine && !engine->isGameOver() &&
           !engine->waitsForPocket() && !engine->physicsManager->shotInProgress(player.get()) && !lockAimMode;
}

bool PoolCameraManager::enterTargetCam(Pivot pivot) {
    auto* const zoom = getCameraSequence<TargetBallCameraSequence>();
    if (!zoom || !zoom->canEnter()) return false;
    playSound(zoomInAudio, "zoom_in");
    zoom->setPivot(pivot);
    setActiveCameraSequence(*zoom).done();
    onZoomIn.raise();
    return true;
}

bool PoolCameraManager::exitTargetCam() {
    if (!previous) return false;
    setActiveCameraSequence(*previous).done();
    playSound(zoomOutAudio, "zoom_out");
    onZoomOut.raise();
    return true;
}

bool PoolCameraManager::changeTargetCamPivot(Pivot pivot) {
    if (!isInTargetCam()) return false;
    auto& zoom = static_cast<TargetBallCameraSequence&>(*current);
    if (zoom.pivot() == pivot) return false;
    zoom.setPivot(pivot);
    playSound(zoomInAudio, "zoom_in");
    return true;
}

Promise<FlybyCameraSequence*> PoolCameraManager::playFlyBy(FlybyCoordinator* flybyCoordinator) {
    auto* const flyby = getCameraSequence<FlybyCameraSequence>();
    if (flyby) flyby->setPath(flybyCoordinator);
    return activateIfAny(flyby).then(*this, [flyby] { return flyby; });
}

// ---- set-up ----

void PoolCameraManager::onLoadingGameMode(PoolEngineManager& poolEngineManager) {
    engine = &poolEngineManager;
    for (const auto& sequence : getAllCamSequences()) sequence->setGameControllers(poolEngineManager);
    setUsersDefaultCamMode();
}

void PoolCameraManager::setUsersDefaultCamMode() {
    mode = currentClientSettings().perspectiveState;
    setActiveCameraSequence(true).done();
}

void PoolCameraManager::applyRoomSettings(const PoolRoomCameraSetup& data) {
    if (!studio) return;
    for (const auto& sequence : getAllCamSequences()) sequence->setFarClipPlane(data.farClip3D);
    studio->camera2DSequence->setFarClipPlane(data.farClip2D);
    studio->updateDepthTextureMode(data.depthTextureMode);
}

// ---- what is seen ----

bool PoolCameraManager::isIn2DView() const { return isA<CameraSequence2D>(current.get()); }
bool PoolCameraManager::isInAimView() const { return isA<AimCameraSequence>(current.get()); }
bool PoolCameraManager::isInCueCam() const { return isA<CueBallCameraSequence>(current.get()); }
bool PoolCameraManager::isInTargetCam() const {
    return current && current == getCameraSequence<TargetBallCameraSequence>();
}
bool PoolCameraManager::isCurrentSequenceFading() const { return isA<FadeCameraSequence>(current.get()); }
bool PoolCameraManager::isCameraFading() const { return studio && studio->fadeCameraSequence->isInUse(); }

Camera* PoolCameraManager::gameCamera() const { return studio ? studio->mainCamera.get() : nullptr; }
Camera* PoolCameraManager::opponentCamera() const { return studio ? studio->opponentCamera.get() : nullptr; }
Transform* PoolCameraManager::getCameraTransform() const {
    const Camera* const camera = gameCamera();
    return camera ? &camera->transform() : nullptr;
}
CameraRig* PoolCameraManager::getMainCameraController() const { return studio ? studio->main.get() : nullptr; }

void PoolCameraManager::setRigUpdateMethod(RigStage stage) {
    if (studio) studio->setRigUpdateMethod(stage);
}
void PoolCameraManager::resetRigUpdateMethod() {
    if (studio) studio->resetRigUpdateMethod();
}
void PoolCameraManager::manualUpdate() {
    if (studio) studio->manualUpdate();
}
void PoolCameraManager::enableWatchModeCamera(bool enable) {
    if (studio) studio->setWatchModeCameraMode(enable);
}
void PoolCameraManager::enableHiddenViewCamera(bool enable) {
    if (studio) studio->enableHiddenViewCamera(enable);
}

void PoolCameraManager::enableHiddenLayer(bool enable, bool maskMainLayer) {
    Camera* const camera = gameCamera();
    if (!camera) return;
    const auto show = [camera](LayerMask layers, bool isShown) {
        camera->cullingMask = isShown ? camera->cullingMask | layers : camera->cullingMask & ~layers;
    };
    show(GameLayers::Hidden_Balls_Layer_Mask, enable);
    show(GameLayers::Balls_Layer_Mask, !maskMainLayer);
}

void PoolCameraManager::resetCamUsageInfo() {
    camUsageInfo = {mode, isInTargetCam(), mode == CamMode::ThreeD, isInTargetCam()};
}

void PoolCameraManager::updateCamUsageInfo() {
    camUsageInfo.camMode = mode;
    camUsageInfo.inZoomView = isInTargetCam();
    camUsageInfo.used3D |= mode == CamMode::ThreeD;
    camUsageInfo.usedZoom |= camUsageInfo.inZoomView;
}
