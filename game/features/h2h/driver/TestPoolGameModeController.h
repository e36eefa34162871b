// 8-ball or 9-ball without a server: two people at one device, or one against the computer. It has the rules, the table
// and the HUD of a head-to-head match, and starts its turns itself.
#pragma once
#include "game/features/h2h/driver/OfflineMatchDriver.h"
#include "game/online/models/Rules.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"

class PocketCaller;
struct H2HAdapterConfig;

// The mode's load data; it has these values without any.
struct TestModeConfig {
    PlayMode playMode = PlayMode::PlayerAI;  // or HotSeat
    TourType tourType = TourType::eightball;
    Rules rules = {
        .call8Ball = true, .callAllShots = true, .cushionShotAll = true, .continueOnPocket8BallAndFoul = true};
    std::shared_ptr<const MatchBotConfig> computer = {};  // none: one that misses every other shot
    bool hasTableBonuses = true, hasAimAssist = true;     // the latter in the hot seat
    bool playFlyBy = true;
    std::string room = "Arena";       // where nobody is logged in
    std::string matchId = {};         // the seed of the rack; empty: any
    std::optional<int> breaker = {};  // 0 or 1; none: by chance
    // In place of the way to the main menu. Is told whether the rack was played to its end.
    std::function<void(bool)> onQuit = {};
};

class TestPoolGameModeController : public OfflineMatchDriver, public ITavrixSyncH2HDriver {
public:
    static void describe(TypeDescription<TestPoolGameModeController>& type);

    Event<> onTurn;  // of a person or the computer

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void didShow() override;
    void quit() override;

    SyncH2HPoolEngineManagerAdapter* poolEngineManager() override { return engine.get(); }
    CommonPoolGameUIController* gameUIController() override { return gameUI.get(); }
    IWaiter* waiter() override;
    bool isLocalPlayersTurn() override;

    void onBeginTurn(const Timer& timer) override;
    void onStartShot(const Player& player) override;
    void onBallSunk(PoolBall& ball, const Player& player) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer) override;
    void gameIsOver() override;
    void onRepositioningPocketedBall(int id) override;
    void exitPostShotState() override;
    void openOpponentsSpinModal(const SpinModalData& data) override;

    Promise<> callShot() override;
    void onSelectingPocket(std::optional<int> pocketId, bool sendInfoToServer) override;
    bool isRequiredToCallShot(const SyncH2HPoolPlayer& player) override;
    bool isOpponentCallingShot() override;

    // There is no opponent elsewhere to be told of these.
    void selectCueBallPosition(const FVector3&) override {}
    void moveCueBall(const FVector3&) override {}
    void setCueBallPosition(const FVector3&) override {}
    void onStoppingBallDrag() override {}
    void sendSpinModalInfo(const SpinModalData&) override {}
    void sendCamModeInfo(CamMode, bool) override {}

protected:
    std::shared_ptr<Template> getPoolEngineTemplate() const override;

private:
    Task<> prepareMatch();
    std::shared_ptr<H2HAdapterConfig> makeEngineConfig() const;
    void setAiConfig();
    Task<> startMatch();
    Task<> playTurnAfter(float seconds);
    Task<> showWinnerAndQuit();
    bool isHotSeatMode() const { return config.playMode == PlayMode::HotSeat; }

    Ref<CommonPoolGameUIController> gameUI;
    Ref<AnimationAudioPlayer> timerExpiredAudio;
    std::shared_ptr<Template> nineBallEngineTemplate;

    TestModeConfig config;
    Ref<SyncH2HPoolEngineManagerAdapter> engine;
    Ref<GameModeState> idleState, preShotState, playState, postShotState, timesUpState, matchResultsState;
    std::shared_ptr<PocketCaller> pocketCaller;
};
