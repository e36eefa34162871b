// Drives the table of one match: it builds the balls from a layout, follows the shots, chooses the camera and keeps the
// markers of the pockets. Every game mode derives its engine adapter from it.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"
#include "game/core/tasks/WaitUtil.h"
#include "game/online/models/GameLayout.h"
#include "game/table/driver/ITavrixDriver.h"
#include "game/table/driver/PocketCongratulateType.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/physics/PoolEngineData.h"

class BallsUIManager;
class CallPocketController;
class GameTimer;
class GenericTextEffect;
class IEditorModeDriver;
class IMiscForce;
class ITrapPlayer;
class PhysicsManager;
class PocketListener;
class PocketRingController;
class PocketTextController;
class PoolBall;
class RailHighlighter;
class RuzuDuzuAIManager;
class RuzuDuzuGameManager;
class RuzuDuzuPlayer;
class ShotController;
class SimConfig;
class TargetRingController;
enum class CamMode;
enum class GenericTextEffectAnim;
struct AdapterConfig;
struct BallMechanicalData;
struct ShotData;

class PoolEngineManager : public Component {
public:
    static void describe(TypeDescription<PoolEngineManager>& type);
    static constexpr float Default_Ball_Radius = 0.035f;
    static constexpr float MINE_COLLAPSE_DURATION = 1;  // seconds, as the next
    static constexpr float VIEW_DELAY_3D = 0.1f;
    static constexpr float MIN_FORCE_THRESHOLD = 0.5f;
    static constexpr float MAX_DIST = 0.5f, MAX_DIST_BEFORE_HITTING_BALL_OR_RAIL = 1.3333334f;
    static constexpr const char* GENERIC_LAYOUT_NAME = "GameLayout";
    static constexpr const char* ADAPTER_SCENE_OBJECT_NAME = "Engine";

    using Player = std::shared_ptr<RuzuDuzuPlayer>;
    using Markers = std::vector<Ref<CallPocketController>>;

    // The driver of the running mode, looked up anew at each call; null when there is none, or none of that kind.
    static ITavrixDriver* tavrixDriver() { return tavGameModeDriver<ITavrixDriver>(); }
    static IEditorModeDriver* editorModeDriver();
    template<class T>
    static T* tavGameModeDriver() {
        return dynamic_cast<T*>(GameModeManager::getCurrentGameMode());
    }

    // Filled by the engine template.
    Ref<RuzuDuzuAIManager> aiManager;
    std::shared_ptr<PoolEngineData> poolEngineResources;
    Ref<ShotController> shotController;
    Ref<GenericTextEffect> genericTextEffect;  // may be absent
    Event<Vec3> onChangingShotPosition;

    std::vector<Ref<PoolBall>> poolBalls;  // the cue ball first
    Ref<PhysicsManager> physicsManager;
    Ref<BallsUIManager> ballsUIManager;
    std::vector<Ref<PocketRingController>> pocketRings;
    std::vector<Ref<PocketTextController>> pocketTexts;
    std::vector<Ref<GenericTextEffect>> pocketTextEffects, pocketCongratulateTexts;
    std::vector<Ref<RailHighlighter>> railHighlighters;
    Markers callPocketControllers;
    Ref<Transform> poolBallsContainer;
    std::shared_ptr<GameLayout> initialGameLayout;
    std::shared_ptr<RuzuDuzuGameManager> ruzuDuzuGameManager;

    // ---- setting up ----

    virtual Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig> config) = 0;
    // Binds the engine to the table's scene and loads the markers.
    virtual Task<> initEngine(std::shared_ptr<const AdapterConfig> config);
    virtual void startGame();

    Object* setupBalls();  // those of the start once more
    // Takes over an object of the scene, or makes one from a template, as the balls of the table.
    virtual Object* setupBalls(Object& ballsLayout, bool allowInputDragging, bool animate);
    Object* setupBalls(const std::shared_ptr<Template>& ballsLayout, bool allowInputDragging, bool animate);
    virtual Object* setupBalls(const std::shared_ptr<GameLayout>& gameLayout, bool allowInputDragging, bool animate);
    virtual Object* createLayout(const std::shared_ptr<GameLayout>& gameLayout);
    PoolBall* addBall(const GameLayout::MPoolBall& mBall, Transform* parent);  // null for an id without a template
    virtual TargetRingController* initTargetRing(const GameLayout::MTargetRing& mRing, Transform* parent);
    // A single ring, as a trap or as the target of a tie-break.
    static TargetRingController* addSingleRing(const std::shared_ptr<Template>& looks,
                                               const GameLayout::MTargetRing& mRing, Transform* parent, bool allowSFX);
    void refreshPoolBalls();
    virtual void onInstantiatingCueball(PoolBall* cueball);
    virtual void equipPlayers();

    // ---- balls ----

    PoolBall* cueBall() const;
    PoolBall* getBallById(int id) const;
    PocketListener* getPocket(int id) const;  // null for an id out of range
    std::vector<int> allBallIds() const;

    void repositionOverlappedBalls(const std::vector<Ref<PoolBall>>& balls, LayerMask ballsLayerMask);
    // Puts a ball back on the table; false when there is no free place.
    bool reactivateBall(PoolBall& ball, Transform& relocationSpace, std::optional<Vec3> desiredPosition = {},
                        std::optional<LayerMask> ballsLayerMask = {});
    bool clearBalls(bool animate);
    Promise<> resetBalls();
    void resetBallsToLastState();                // before the last shot
    void resetBallsState(const ShotData& shot);  // before this one
    virtual void syncBallMechStatesFromNetwork(const std::vector<BallMechanicalData>& /*states*/,
                                               const Player& /*player*/) {}

    // ---- traps, which bring new target balls ----

    virtual PoolBall* updateBallsAndTrapsOfPlayer(const GameLayout::MPoolBall& mBall, ITrapPlayer& player,
                                                  const IMiscForce* externalForce);
    Promise<> onCueballLandingOnTrap(const Player& player, const IMiscForce& externalForce,
                                     const std::shared_ptr<SimConfig>& simConfig);
    void addNewTargetBallToPlayer(const Player& player, const IMiscForce& externalForce, const SimConfig& simConfig);
    void addNewTargetBallIfRequired(ITrapPlayer& player, const std::vector<BallMechanicalData>& states);
    // New balls, while they lie where the trap was, may lie on others.
    void separateNewBalls(const std::vector<Ref<PoolBall>>& balls, const GameLayout& layout, LayerMask ballsLayerMask);
    virtual Transform* getPlayerBallsContainer(const Player& player);
    virtual Promise<> playDeadBallExplosionEffect(Vec3 position, const Player& player);

    // ---- the course of a shot ----

    bool isLocalPlayersTurn() const;
    bool isGameOver() const;
    virtual void onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired);
    virtual void calculatePlayerShot(const Player& /*player*/) {}
    virtual void cancelCalculatePlayerShot(const Player& /*player*/) {}
    void raiseChangingShotPosition(Vec3 scaledPosition) { onChangingShotPosition.raise(scaledPosition); }
    virtual void onSettingCueAngle(const Player& player, float angle);
    virtual void onInitiatingShot(const Player& player);
    virtual void onStartShot(const Player& player);
    void onBallSunk(PoolBall& poolBall, const Player& player);
    virtual void onEndShot(const Player& /*player*/) {}
    virtual void onEndTime(const std::shared_ptr<GameTimer>& timer, const Player& player);

    // ---- cameras ----

    void setCamMode(CamMode camMode);
    virtual Promise<> setRelaventCamera();
    virtual Promise<> setRelaventCamViewIfInHybridMode();
    virtual Promise<> setRelaventCamSequenceIfIn3DMode();
    virtual Promise<> setRelavengCamSequenceIfIn2DMode();
    virtual void changeCameraOnReleasingCueStick(const Player& player);
    virtual void changeCameraOnStartShot(const Player& player);
    // Not for a full-power shot, nor when the ball it aims at is about to drop.
    virtual bool shouldToggleViewOnStartOfShotInHybridMode();
    void onCameraChange();
    void changePoolBallInputRadius(bool maximum);

    // ---- markers of the pockets ----

    virtual bool ignorePointerEventCallbacks() { return false; }  // while true, taps on markers count for nothing
    // Shows all; resolves with the pocket that the player taps first.
    virtual Promise<int> enableCallPocketVisuals();
    bool waitsForPocket() const;
    void enableCallPocketVisual(int pocketId, bool enable, const Markers* controllers = nullptr);
    // Only this pocket keeps its marker; -1 hides all.
    virtual void disableCallPocketVisuals(int excludePocketId, const Markers* controllers = nullptr);
    void highLightValidPockets(const std::vector<int>* validPocketIds, bool highLight,
                               const Markers* controllers = nullptr);
    Markers initializeCallPocketVisuals(const std::vector<Ref<PocketListener>>& pocketListeners);

    const std::vector<Ref<PocketTextController>>& initializePocketTexts();
    std::vector<Ref<PocketTextController>> initializePocketTexts(const std::vector<Ref<PocketListener>>& pockets);
    void initializePocketRings();
    void initializePocketCongratulateTexts();
    void initializePocketTextEffects();
    void destroyCallPocketVisuals();
    void destroyRailHighlighters();
    void destroyPocketRings();
    void destroyPocketTexts();
    void destroyPocketCongratulateTexts();
    void destroyPocketTextEffects();

    virtual void turnOffPocketTextAnimation(const Player& player);
    virtual void turnOffFeltBonus(const Player& /*player*/, bool /*triggerSFX*/) {}
    virtual void turnOffTableBonuses(const Player& player);

    void playPocketCongratulation(const PocketListener& pocket, PocketCongratulateType type, float startDelay);
    Promise<> playPocketTextEffect(const PocketListener& pocket, const std::string& text, GenericTextEffectAnim anim);
    Promise<> playGenericTextEffect(const std::string& text, Vec3 position, GenericTextEffectAnim anim);

    Promise<> waitFor(float seconds) { return waiter->waitFor(seconds); }
    Promise<> waitUntil(IWaiter::Predicate predicate, bool checkImmediately = false) {
        return waiter->waitUntil(std::move(predicate), checkImmediately);
    }

protected:
    void onFrame() override;
    void onDestroy() override;
    void disable();

private:
    std::vector<Ref<GenericTextEffect>> initializeGenericTextEffects();
    bool isCollidingWithOtherObjects(Vec3 from, Vec3 direction) const;
    bool isTargetBallCloseToPocket(Vec3 from, Vec3 direction) const;

    Ref<WaitUtil> waiter;
    std::shared_ptr<Template> ballsLayoutTemplateWhenReloading;
    struct Templates {
        std::shared_ptr<Template> callPocket, pocketText, textEffect, pocketRing;
    } templates;
};
