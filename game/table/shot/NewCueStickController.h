// The cue of one player. It stands on the cue ball, turns under the player's finger, holds spin, elevation and power,
// and makes of them the strike, the simulation and the stroke. Computer players and remote opponents play through it
// too.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "game/table/physics/simulation/FImpulse.h"
#include "game/table/shot/AimInputSmoother.h"
#include "game/table/shot/MouseState.h"

class Cue3DController;
class CueStickAnimator;
class DraggableShotSlider;
class PoolBall;
class PoolEngineManager;
class PreviewLinesController;
class RuzuDuzuPlayer;
struct ShotInfo;
class ShotPreview;
class SimConfig;
struct AimState;
struct CueProgressionItem;

class NewCueStickController : public Component {
public:
    static void describe(TypeDescription<NewCueStickController>& type);
    static constexpr float MIN_FORCE_TO_TAKE_SHOT = 0.03f;
    static constexpr float MAX_VERTICAL_ANGLE = 90;

    Ref<Transform> cuePivot;      // on the cue ball; looks along the aim
    Ref<Transform> cueShotPoint;  // where the tip meets the ball
    Ref<Transform> cueSlider;     // the cue itself: looks along the stroke, elevation included
    Ref<CueStickAnimator> cueStickAnimator;
    Ref<Cue3DController> cue3DController;
    Ref<PreviewLinesController> previewLinesController;

    std::shared_ptr<ShotPreview> shotPreviewer;
    std::shared_ptr<RuzuDuzuPlayer> player;
    Ref<PoolEngineManager> poolEngineManager;
    std::string cueId;
    float maxPower = 0, maxSpin = 0, maxVerticalAngle = 0;  // of the equipped cue, 0 to 1
    std::shared_ptr<const AimState> aimStateBeforeShot;
    std::shared_ptr<SimConfig> currentSimConfig;
    Event<> updateAimEvent;  // after each event of the pointer

    NewCueStickController& init(PoolEngineManager& poolEngineManager, std::shared_ptr<RuzuDuzuPlayer> player);
    void applyCueStickParameters(const CueProgressionItem& cue);
    void applyCueStickParameters(float power, float spin, float angle);  // percentages
    void setAimSensitivity();                                            // that of the person who plays here
    void setAimSensitivity(float scaleFactor) { aimSmoother.setSpeedScaleFactor(scaleFactor); }

    void setUIForceSlider(DraggableShotSlider& slider);  // instead of the one before
    void reInitializeUISlider();                         // lets go of it
    void initUISlider(bool enable);
    void enableUISlider(bool enable);
    void pullUISlider(float value);
    float getUISliderValue() const;
    DraggableShotSlider* uiShotSlider() const { return slider.get(); }

    // True when a preview was drawn.
    Task<bool> hideCueStick(bool hide, bool drawPreviewLine);
    bool isCueStickVisible() const;
    void hideFromCamera(bool hide);
    void setFixedAngle(bool isFixed);

    PoolBall* cueball() const;
    std::vector<Ref<PoolBall>> allPoolBalls() const;
    bool canUserControl() const;
    bool anyShotInProgress() const;
    bool shotInProgress() const;  // of this player
    bool isAtThisDevice() const;
    bool isLocalPlayer() const;
    bool isCurrentPlayer() const;
    bool isBeingPulled() const;
    bool canPullCueStick() const;
    bool anyCueAnimationInProgress() const;
    bool canProcessBallClicks() const;
    float cueAngle() const { return angle; }
    Vec3 cueStickShotPoint() const;
    MouseState getMouseState() const { return currentMouseState; }
    bool inShot() const { return isInShot; }
    void setInShot(bool value) { isInShot = value; }

    void updateAim(MouseState state);
    void rotateCueStickTowards(Vec3 direction);
    Task<bool> aimTowardsDir(Vec3 direction);
    Task<bool> aimTowardsBall(PoolBall& ball);
    Task<bool> previewShot();
    void refreshShot() { previewShot().forget(); }
    Task<> aimAt(Vec3 shotDirection, bool playPreShotAnimation);
    Task<> aimTowards(Vec3 direction, bool playPreShotAnimation) { return aimAt(direction, playPreShotAnimation); }
    Task<> aimAtBall(PoolBall& ball, bool playPreShotAnimation);
    Task<> aimForTheShot(std::shared_ptr<ShotInfo> shot, bool playPreShotAnimation);
    void forceSendCueInfoIfNecessary();

    // The point lies on the cue ball's surface; the spin is its form on the spin panel, where 1 is the ball's edge.
    void setShotPoint(Vec3 shotPoint, bool updatePreviewLine);
    Vec2 get2DShotPosition() const;
    void setShotPointPosition(Vec2 spin, bool updatePreviewLine);
    void setCueAngle(float degrees, bool updatePreviewLineIfNecessary);

    FImpulse getPlayerImpulse() const;
    FImpulse getPlayerImpulse(Vec3 cueSliderForward, Vec3 shotPointOnCueball, float force) const;
    FImpulse getPlayerImpulse(Vec3 aimDirection, Vec3 shotPointOnCueball, float force, Vec3 cueBallPosition,
                              float radius) const;
    FImpulse getImpulse(const ShotInfo& shot) const;
    float getMaxCueBallVel() const;

    // For shots that no slider plays: a computer's, and an opponent's that was sent here.
    void playShot(const ShotInfo& shot);
    void playShot(const FImpulse& impulse);
    Task<> initiateShot(FImpulse impulse);
    void stopInitiatedShot();
    void updateCuePivotPosition();

private:
    static constexpr float preShotTime = 0.5f, postShotTime = 1.8f;  // seconds

    void onPullingShotSlider(float value);
    void onLiftingMouseFromShotSlider();
    void placeSlider();
    bool commandsSlider() const;
    bool isAtTable() const;  // the cue outlives its table until the end of the frame
    void beginGesture();
    static void notifyAimUpdate(MouseState state);
    Task<bool> ignoreMouseEventsAndPreviewShot();
    Task<> previewShotBasedOnMousePosition();
    void rotateCue(Vec3 forward);
    Vec3 wayTo(const PoolBall& ball) const;
    void setupShot(const ShotInfo& shot);
    float strongestImpulse() const;
    std::shared_ptr<const AimState> aimStateFor(const FImpulse& impulse) const;
    std::shared_ptr<SimConfig> getSimConfig(const FImpulse& impulse, bool simulateAndForget);
    Task<> startShotSimulation(std::shared_ptr<SimConfig> simConfig, bool waitForPlayback);
    Task<> playbackBegins(std::shared_ptr<SimConfig> simConfig);
    void onHittingBallWithCueStick(const std::shared_ptr<SimConfig>& simConfig);

    Ref<Transform> disabledSceneObject;  // the pivot is parked below it while the cue is hidden
    Ref<DraggableShotSlider> slider;
    EventToken pullToken, liftToken;
    AimInputSmoother aimSmoother;
    MouseState currentMouseState = MouseState::Up;
    // At most one preview that follows the pointer is on its way; what the pointer does meanwhile becomes one more.
    struct {
        bool ready = true, pending = false, ignoreMouse = false, inGesture = false;
    } mouseTracker;
    float angle = 0;
    bool isInShot = false;
};
