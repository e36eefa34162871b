// The player's hand at the table, its first layer: which marks the cue ball wears, and what the layers above share.
#pragma once
#include <memory>

#include "engine/scene/Component.h"

class AudioClip;
class Camera;
class EffectsController;
class PhysicsManager;
class PoolBall;
class PoolEngineManager;
class RawImage;
class RuzuDuzuPlayer;
class SceneObjectStateManager;
class SyncH2HRuzuDuzuGameState;
struct AimState;

// The numbers are the indicator's states.
enum class ShotState { None = -1, Idle, Aiming, BallInHandReady, BallInHandReadyPlusAiming, BallInHandActive };

class ShotControls : public Component {
public:
    static void describe(TypeDescription<ShotControls>& type);
    using Player = std::shared_ptr<RuzuDuzuPlayer>;

    Ref<PoolEngineManager> poolEngineManager;
    Ref<EffectsController> effectsCtrl;
    Ref<PhysicsManager> physicsManager;

    virtual void setupGame(PhysicsManager& physicsManager);
    virtual void enableCueStick(bool enable, const Player& player) = 0;
    // A turn starts; `value` tells whether somebody at this device plays it.
    virtual void OnEnableControl(bool value) = 0;
    virtual void disableShotControl(const Player& player = {}) = 0;

    ShotState getShotState() const { return currentShotState; }

    // The power slider of whoever plays at this device.
    void enableUserForceSlider(bool enable);
    void disableUserForceSlider() { enableUserForceSlider(false); }

    bool in2DView() const;
    bool inZoomInCam() const;                                            // the close view of the target ball
    std::shared_ptr<SyncH2HRuzuDuzuGameState> syncH2HGameState() const;  // none in games that aren't played in turns
    std::shared_ptr<const AimState> aimStateBeforeShot() const;
    bool anyShotInProgress() const;
    bool shotInProgress(const Player& player) const;
    PoolBall* cuePoolBall() const;

protected:
    void onWake() override;
    void onFrame() override { UpdateActiveCueBallIndicator(); }
    virtual void UpdateActiveCueBallIndicator();
    void setShotState(ShotState state);
    void moveIndicatorsToCueBall();

    Ref<Transform> ballIndicators;
    std::shared_ptr<AudioClip> hitBallClip, quickAimClip;

private:
    Ref<RawImage> rawImage;  // shows what the camera sees
    Ref<Camera> camera;
    Ref<SceneObjectStateManager> sceneObjectStateManager;
    ShotState currentShotState = ShotState::None;
};
