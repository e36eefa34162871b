// The layer of the driver of 8-ball and 9-ball that brings the server's turns onto the table, one after the other, and
// reports what is done in them here.
//
//     input started   the shot before comes to its end, the turn passes, "ready" is sent
//     timer started   the turn begins; the opponent's shot is replayed as soon as it is there
//     input complete  without a shot the table goes back to the last one that the server has
#pragma once
#include "game/features/h2h/driver/H2HMatchDriver.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"

class SyncH2HGameManager;
class SyncH2HRuzuDuzuGameState;
struct H2HEndState;

class SyncH2HEventsProcessor : public H2HMatchDriver, public ITavrixSyncH2HDriver {
public:
    static constexpr float MIN_TIME_BEFORE_SKIPPING_THE_SHOT = 3.5f;

    SyncH2HPoolEngineManagerAdapter* poolEngineManager() override;
    IWaiter* waiter() override;
    bool isLocalPlayersTurn() override;

    void onBeginTurn(const Timer& timer) override;
    void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer) override;
    // Unless it was played to its end here, the table becomes what the shooter reported.
    void skipToEndOfShotIfRequired(const InputEventInfo& input);

    void selectCueBallPosition(const FVector3& position) override;
    void moveCueBall(const FVector3& position) override;
    void setCueBallPosition(const FVector3& position) override;
    void onStoppingBallDrag() override;
    void sendSpinModalInfo(const SpinModalData& data) override;
    void sendCamModeInfo(CamMode, bool) override {}  // each has his own view

    int getLongestStreak(const std::string& userId) const;
    int getPlayerFouls(const std::string& userId) const;  // turns that ran out among them

protected:
    SyncH2HGameManager& gameManager();
    SyncH2HRuzuDuzuGameState& gameState();

    void sendPocketSelectedAction(int pocketId);

    virtual void gotoPreShotState() = 0;
    virtual void gotoPlayState() = 0;  // unless it is there
    virtual void gotoPostShotState(const MessageInfo* message) = 0;
    virtual void gotoTimesUpState() = 0;
    virtual void onReplacingTable() = 0;  // by an end state

    void resumeMatchInProgress(const H2HStageStartedEvent& event) override;
    void onReceivingInputStartedEvent(std::shared_ptr<H2HInputStartedEvent> event) override;
    void onReceivingTimerStartedEvent(std::shared_ptr<H2HInputTimerStartedEvent> event) override;
    void onReceivingInputCompleteEvent(std::shared_ptr<H2HInputCompleteEvent> event) override;
    void onReceivingCallShotAction(const H2HCallShotAction& action) override;
    void onReceivingCueBallPlacedAction(const H2HCueBallPlacedAction& action) override;
    void onReceivingDebugSetStateAction(const H2HDebugSetStateAction& action) override;
    bool canProcessStateUpdatedEvents(const H2HPlayerStateUpdate& update) const override;
    void processUpdatedState(const H2HPlayerStateUpdate& update) override;
    void showOpponentsCue(CueControlUpdates& cue) override;
    bool canPlayShot(const InputEventInfo& input) const override { return gameInitialized && begunInput == input; }

private:
    Task<> prepareTurn(std::shared_ptr<H2HInputStartedEvent> event, std::optional<InputEventInfo> previous,
                       Task<> turnBefore);
    void followServersTurn(const H2HInputStartedEvent& event);
    Task<> startTimer(std::shared_ptr<H2HInputTimerStartedEvent> event, Task<> preparation);
    Task<> endInputWithoutShot(InputEventInfo input, Encoded<EndState> tableBefore, Task<> preparation);

    void countTurnsWithoutShot(const H2HStageStartedEvent& event);
    H2HEndState getCurrentState();
    std::shared_ptr<H2HEndState> readEndState(const Encoded<EndState>& encoded);
    void setGameState(const H2HEndState& endState);

    Task<> placeOpponentsCueBall(InputEventInfo input, FVector3 position);
    void applyCalledPocket(const InputEventInfo& input);

    Task<> preTimerTasks;                                 // of the last input announced
    std::optional<InputEventInfo> currentInputEventInfo;  // that one
    std::optional<InputEventInfo> timerForInfo;           // the one whose timer may run
    std::optional<InputEventInfo> begunInput;             // the one whose turn has begun on the table
    Encoded<EndState> lastReceivedEndState;               // of the last shot that the server has, or of the start
    std::map<InputEventInfo, int> calledPockets;          // by the opponent
};
