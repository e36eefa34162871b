// The table of a match in turns, 8-ball or 9-ball. Against a person it streams the player's aim, and shows the other's.
#pragma once
#include "game/table/driver/PlayerStateObserver.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/modes/H2HPoolEngineManagerAdapter.h"
#include "game/table/physics/numbers/FVector3.h"

class SyncH2HGameManager;
class SyncH2HRuzuDuzuGameState;

// A derived mode supplies the game state, the rack, the players and the manager; setupGame here
// fixes the order in which they are made. Override the hooks rather than setupGame to keep that
// order.
class SyncH2HPoolEngineManagerAdapter : public H2HPoolEngineManagerAdapter {
public:
    static void describe(TypeDescription<SyncH2HPoolEngineManagerAdapter>& type);
    // The longest wait before a change of aim is sent, as onInitiatingShot and the selection of
    // the cue ball send at once.
    static constexpr float PERIODIC_NETWORK_TRANSFER_INTERVAL = 0.3f;  // seconds
    static constexpr float MAIN_PLAYER_FTUE_SHOT_ALTER_ANGLE = 15;

    float seed = 11111;  // of the match; both machines build the same rack from it

    SyncH2HGameManager* gameManager() const;
    // Most methods here dereference the result without a test, so it must not be null once
    // setupGame has made the manager.
    virtual SyncH2HRuzuDuzuGameState* gameState() const = 0;
    bool isAIMode() const;
    bool isHotSeatMode() const;
    bool isCallShotPlayMode() const { return isAIMode() || isHotSeatMode(); }

    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig> config) override;
    void startGame() override;
    bool ignorePointerEventCallbacks() override;
    // Leaves out what can't be a ball of this table.
    void syncBallMechStatesFromNetwork(const std::vector<BallMechanicalData>& states, const Player& player) override;
    bool shouldToggleViewOnStartOfShotInHybridMode() override;
    Promise<> setRelaventCamera() override;
    void onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) override;
    void onInitiatingShot(const Player& player) override;
    // Puts balls back into play after a shot, if the states or the mode call for it.
    void restoreJumpedBalls(const std::vector<BallMechanicalData>& states);

    Promise<int> enableCallPocketVisuals() override;
    void disableCallPocketVisuals(int excludePocketId, const Markers* controllers = nullptr) override;
    void onCallingPocket(const Player& player, int pocketId);
    bool isAIRequiredToCallShot() const;
    void callAIShot(int pocketId);
    // Lights the cushions that face the pocket, when the player must use one; -1: none.
    void highLightRailsIfRequired(const Player& player, int selectedPocketId);

protected:
    void onFrame() override;
    // The seed without its fraction, for code that needs a whole number.
    int integerSeed() const;

    // Called after setupBalls and before initGameManager. It must create both players, as
    // setupGame uses otherPlayer right afterwards.
    virtual void setupPlayers(const H2HUserInfo& mainPlayer, const H2HUserInfo& otherPlayer) = 0;
    virtual std::shared_ptr<GameLayout> setupBalls(const H2HAdapterConfig& config) = 0;
    using PoolEngineManager::setupBalls;
    virtual std::shared_ptr<RuzuDuzuGameManager> initGameManager(const H2HAdapterConfig& config) = 0;
    // Runs once the manager exists. An override should call this one too, or the rules and bonus
    // levels never reach the game state.
    virtual void updateGameState(const H2HAdapterConfig& config, const GameLayout* layout);
    virtual void setupMiscEntities(const H2HAdapterConfig& config);
    void onCalculatingShot(const std::shared_ptr<ShotInfo>& shot, const Player& player,
                           bool allowTimerToExpire) override;
    void alterShotIfNeeded(const Player& player, ShotInfo& shot) override;
    virtual bool shouldAlterAICalculatedShot(const RuzuDuzuPlayer& /*player*/) const { return false; }
    // Lets a mode ask for balls to be put back for reasons of its own; by default there are none.
    virtual bool shouldRestoreAnyBall() const { return false; }
    BonusState* getBonusState(RuzuDuzuPlayer& player) override;
    int getTurnNumberForTableBonuses(const RuzuDuzuPlayer& player) const override;

private:
    // To be called once for each manager, since every call adds the listeners again.
    void attachEventListeners();
    void onSetActiveBallsIds(const Player& player);
    bool isWatchedFromElsewhere() const;
    bool isAiming(const RuzuDuzuPlayer& player) const;
    void SendToNetwork();
    void onSelectBall();
    void onUnselectBall();

    // Empty until startGame, and for good unless the opponent is a person online.
    std::optional<PlayerStateObserver> playerStateObserver;
    // Where the opponent last heard the cue ball to be; written at every send.
    FVector3 cueBallPositionSentOverNetwork;
};
