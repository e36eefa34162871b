// Decides through which camera the table is seen. Each view is a camera sequence of the scene's CameraStudioController;
// exactly one is current, and the rig blends to it.
#pragma once
#include <typeinfo>

#include "engine/async/Task.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/table/cameras/CamUsageInfo.h"
#include "game/table/cameras/Pivot.h"

class AnimationAudioPlayer;
class Camera;
class CameraRig;
class CameraStudioController;
class FlybyCameraSequence;
class FlybyCoordinator;
class PoolCameraSequence;
class PoolEngineManager;
enum class RigStage;
struct PoolRoomCameraSetup;

class PoolCameraManager : public ComponentSingleton<PoolCameraManager> {
public:
    static void describe(TypeDescription<PoolCameraManager>& type);
    static constexpr int ACTIVE_SEQUENCE_PRIORITY = 100, INACTIVE_SEQUENCE_PRIORITY = 0;

    static Event<>& onSwitchingView();  // after each change of the current sequence
    Event<> onZoomIn, onZoomOut;        // of the view behind the target ball
    Event<CamMode> OnSwitchingCameraMode;
    bool lockAimMode = false;  // the zoom can't be toggled meanwhile
    CamUsageInfo camUsageInfo;
    Ref<AnimationAudioPlayer> zoomInAudio, zoomOutAudio;  // of the mode; without them the usual sounds play

    CamMode currentCamMode() const { return mode; }
    PoolCameraSequence* CurrentCameraSequence() const { return current.get(); }
    PoolCameraSequence* PreviousCameraSequence() const { return previous.get(); }
    CameraStudioController* cameraStudio() const { return studio.get(); }  // null outside the play scene
    PoolEngineManager* poolEngineManager() const { return engine.get(); }

    // ---- modes and views ----
    void setCamMode(CamMode camMode);
    void onClickingToggleCamMode();
    static CamMode getNextCamMode(CamMode camMode);

    // They resolve when the view before has been left. Rejected where there is no table to look at.
    Promise<> setActiveCameraSequence();
    Promise<> setActiveCameraSequence(bool use2DSequence);
    Promise<> setActiveCameraSequence(PoolCameraSequence& sequence);
    template<class T>
    Promise<> setActiveCameraSequence() {
        return activateIfAny(getCameraSequence<T>());
    }
    template<class T>
    Promise<> setNewActiveCameraSequence() {
        return activateIfAny(getInActiveCameraSequence<T>());
    }
    template<class T>
    Promise<> cutToCamera() {
        return cutTo(getCameraSequence<T>());
    }
    Promise<> setRelaventCamViewInHybridMode();
    PoolCameraSequence* getAppropriate3DCamToUse() const;

    // The sequence of exactly this class.
    template<class T>
    T* getCameraSequence() const {
        return static_cast<T*>(findSequence(typeid(T), false));
    }
    template<class T>
    T* getInActiveCameraSequence() const {
        return static_cast<T*>(findSequence(typeid(T), true));
    }
    const std::vector<Ref<PoolCameraSequence>>& getAllCamSequences() const;

    // ---- the zoom on the target ball: false when nothing changed ----
    bool toggleAimView(Pivot pivot);
    bool canToggleAimView() const;
    bool enterTargetCam(Pivot pivot);
    bool exitTargetCam();
    bool changeTargetCamPivot(Pivot pivot);

    // Resolves once the fly-by is on screen.
    Promise<FlybyCameraSequence*> playFlyBy(FlybyCoordinator* flybyCoordinator);

    // ---- set-up ----
    void onLoadingGameMode(PoolEngineManager& poolEngineManager);
    void setUsersDefaultCamMode();
    void applyRoomSettings(const PoolRoomCameraSetup& data);

    // ---- what is seen ----
    bool isIn2DView() const;
    bool isIn3DView() const { return !isIn2DView(); }
    bool isInAimView() const;  // from above, behind the cue ball or zoomed in
    bool isInCueCam() const;
    bool isInZoomInCam() const { return isIn2DView() || isInCueCam(); }  // from here the player may zoom in
    bool isInTargetCam() const;                                          // zoomed in
    bool isCameraFading() const;
    bool isCurrentSequenceFading() const;

    // Null where there is no table to look at.
    Camera* gameCamera() const;
    Camera* opponentCamera() const;
    Transform* getCameraTransform() const;
    CameraRig* getMainCameraController() const;

    void setRigUpdateMethod(RigStage stage);
    void resetRigUpdateMethod();
    void manualUpdate();
    void enableWatchModeCamera(bool enable);
    void enableHiddenViewCamera(bool enable);
    void enableHiddenLayer(bool enable, bool maskMainLayer);
    void resetCamUsageInfo();

protected:
    void onWake() override;

private:
    PoolCameraSequence* findSequence(const std::type_info& type, bool notCurrent) const;
    Promise<> activateIfAny(PoolCameraSequence* sequence);
    Promise<> cutTo(PoolCameraSequence* sequence);
    Task<> leave(Ref<PoolCameraSequence> sequence);
    Task<> waitForBlend(Ref<PoolCameraSequence> from);
    void onSceneLoaded(const std::string& name);
    void onSceneUnloaded(const std::string& name);
    void updateCamUsageInfo();

    CamMode mode = CamMode::TwoD;
    Ref<PoolCameraSequence> current, previous;
    Ref<CameraStudioController> studio;
    Ref<PoolEngineManager> engine;
};
