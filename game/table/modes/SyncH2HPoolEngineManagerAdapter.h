// The table of a match in turns, 8-ball or 9-ball.
#pragma once
#include "game/table/modes/AdapterUtils.h"
#include "game/table/modes/H2HPoolEngineManagerAdapter.h"

class SyncH2HGameManager;
class SyncH2HRuzuDuzuGameState;

class SyncH2HPoolEngineManagerAdapter : public H2HPoolEngineManagerAdapter {
public:
    static void describe(TypeDescription<SyncH2HPoolEngineManagerAdapter>& type);

    float seed = 11111;  // of the match; both machines build the same rack from it

    SyncH2HGameManager* gameManager() const;
    virtual SyncH2HRuzuDuzuGameState* gameState() const = 0;
    bool isAIMode() const;
    bool isHotSeatMode() const;
    bool isCallShotPlayMode() const { return isAIMode() || isHotSeatMode(); }

    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig> config) override;
    bool ignorePointerEventCallbacks() override;
    void syncBallMechStatesFromNetwork(const std::vector<BallMechanicalData>& states, const Player& player) override;
    bool shouldToggleViewOnStartOfShotInHybridMode() override;
    Promise<> setRelaventCamera() override;
    void onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) override;

    void onCallingPocket(const Player& player, int pocketId);
    bool isAIRequiredToCallShot() const;
    void callAIShot(int pocketId);
    // Lights the cushions that face the pocket, when the player must use one; -1: none.
    void highLightRailsIfRequired(const Player& player, int selectedPocketId);

protected:
    int integerSeed() const;

    virtual void setupPlayers(const H2HUserInfo& mainPlayer, const H2HUserInfo& otherPlayer) = 0;
    virtual std::shared_ptr<GameLayout> setupBalls(const H2HAdapterConfig& config) = 0;
    using PoolEngineManager::setupBalls;
    virtual std::shared_ptr<RuzuDuzuGameManager> initGameManager(const H2HAdapterConfig& config) = 0;
    virtual void updateGameState(const H2HAdapterConfig& config, const GameLayout* layout);
    virtual void setupMiscEntities(const H2HAdapterConfig& config);
    void onCalculatingShot(const std::shared_ptr<ShotInfo>& shot, const Player& player,
                           bool allowTimerToExpire) override;

private:
    void attachEventListeners();
    void onSetActiveBallsIds(const Player& player);
};
