// 8-ball or 9-ball without a server: two people at one device, or one against the computer. Racks follow one another;
// the breaks alternate.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/math/Quat.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/Rules.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/modes/MessageInfo.h"

class H2HWaitUtil;
class HotSeatGameUIController;
class SyncH2HGameManager;
class Template;
struct MatchBotConfig;

struct TestModeConfig {
    TourType tourType = TourType::eightball;
    std::string matchId = "";  // the seed of all racks; a new one each time when it is empty
    bool playFlyBy = true;
    std::shared_ptr<const MatchBotConfig> computer = {};  // the second player; none: a person
    Rules rules = {.call8Ball = true};
};

class TestPoolGameModeController : public GameModeBaseDriver, public ITavrixSyncH2HDriver {
public:
    static void describe(TypeDescription<TestPoolGameModeController>& type);

    Event<> onRacked;                       // the players of a new rack are there
    Event<> onTurn;                         // of a person or the computer; before a pocket is called
    Event<const std::string&> onRackEnded;  // the winner

    // Loads the table and racks the balls.
    Task<> load(TestModeConfig config);
    // Flies over the table and begins the first turn.
    Task<> begin();
    // The other player breaks.
    Task<> startNewRack();

    SyncH2HPoolEngineManagerAdapter* poolEngineManager() override { return engine.get(); }
    HotSeatGameUIController& screen() const { return *gameUI; }
    const std::vector<int>& racksWon() const { return won; }  // by player

    // What the table tells.
    void gameIsOver() override;
    void onBeginTurn(const Timer& timer) override;
    void onStartShot(const Player& player) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer) override;
    void onRepositioningPocketedBall(int) override {}
    void exitPostShotState() override {}

    Promise<> callShot() override;
    void onSelectingPocket(std::optional<int> pocketId, bool sendInfoToServer) override;
    bool isRequiredToCallShot(const SyncH2HPoolPlayer& player) override;

    void setGameMessage(const MessageInfo& message) override;
    void setHint(bool enable, const std::string& text) override;
    bool isSpinOrAnglePopOverOn() override;
    void openOpponentsSpinModal(const SpinModalData& spinModalData) override;
    PlayerHudElementController* getPlayerUI() override;
    PlayerHudElementController* getOpponentUI() override;
    CommonPoolGameUIController* gameUIController() override;
    IWaiter* waiter() override;
    bool isLocalPlayersTurn() override;
    bool isOpponentCallingShot() override;
    int getTableBonusProgressionItemFrequency(TableBonusType, int) override { return 1; }

    // There is no opponent elsewhere to be told of these.
    void sendCueControlInfo(Quat, Vec3, float, float) override {}
    void forceSendCueControlInfo(Quat, Vec3, float, float) override {}
    void selectCueBallPosition(const FVector3&) override {}
    void moveCueBall(const FVector3&) override {}
    void setCueBallPosition(const FVector3&) override {}
    void onStoppingBallDrag() override {}
    void sendSpinModalInfo(const SpinModalData&) override {}
    void sendCamModeInfo(CamMode, bool) override {}

protected:
    void onViewWake() override;
    void onDestroy() override;

private:
    Task<> loadScenes();
    Task<> createAndLoadMode();
    Task<> playFlyBy();
    Task<> beginNextTurn(float delay);
    void startTurn();
    void clearCalledShot();
    std::string nameOf(int playerId) const;
    SyncH2HGameManager& match() const;

    TestModeConfig config;
    std::string room = "Arena";
    std::shared_ptr<Template> engineTemplate, nineBallEngineTemplate;
    Ref<HotSeatGameUIController> gameUI;
    Ref<SyncH2HPoolEngineManagerAdapter> engine;
    int rack = 0;  // counts from 0; so the first player breaks in the even ones
    std::vector<int> won{0, 0};
    std::string lastMessage;  // on the last shot; empty when there was nothing to say
};
