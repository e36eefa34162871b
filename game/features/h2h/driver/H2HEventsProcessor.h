// The layer of a head-to-head driver that hears the server: stages, turns, the other player's shots and controls. It
// keeps book of which shots were reported and which have been played here, and replays the opponent's.
#pragma once
#include <map>

#include "game/features/h2h/driver/GenericH2HController.h"

struct FImpulse;
struct H2HCallShotAction;
struct H2HCueBallPlacedAction;
struct H2HDebugSetStateAction;
struct H2HEvent;
struct H2HPlayerStateUpdate;
struct MatchPlayerStateUpdate;

class H2HEventsProcessor : public GenericH2HController {
public:
    using Shot = std::shared_ptr<H2HUserShotTakenAction>;

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onBallSunk(PoolBall& ball, const Player& player) override;

    bool isShotInPlay() const override;
    Shot getShotTakenAction(const InputEventInfo& input) const;  // null before it is reported
    const std::map<InputEventInfo, Shot>& getShotTakenActions() const { return shotTakenActions; }
    // To its end, or skipped to it. A turn that ran out has no end state, and never counts.
    bool isShotPlayed(const InputEventInfo& input) const;
    virtual void onSkippingShot(const InputEventInfo& input);

protected:
    // What a shot's event or action says of the shot.
    template<class T>
    static InputEventInfo inputOf(const T& record) {
        return {record.userId, record.shotIndex, record.stageIndex};
    }
    InputEventInfo currentInputOf(const RuzuDuzuPlayer& player) const;

    // ---- stages ----
    int currentStageIndex() const { return currentStageStartedEvent ? currentStageStartedEvent->stageIndex : -1; }
    bool isInTieBreakStage() const { return currentStageIndex() > 0; }
    bool hasStageStarted() const override { return currentStageIndex() >= 0; }
    bool receivedAnyInputStartedEvent() const override;
    bool isStageComplete(int stageIndex) const override;
    bool isServerWaitingForStageReadyAction(const std::string& userId) const override;
    virtual void onStageStartedEvent(const H2HStageStartedEvent& /*event*/) {}
    // Restores the table, begins to hear of turns, and tells the server so.
    Task<> sendStageReadyAction();
    Promise<bool> sendStageReadyIfRequired();
    virtual void resumeMatchInProgress(const H2HStageStartedEvent& event) = 0;

    // ---- turns ----
    virtual void onReceivingInputStartedEvent(std::shared_ptr<H2HInputStartedEvent> event) = 0;
    virtual void onReceivingTimerStartedEvent(std::shared_ptr<H2HInputTimerStartedEvent> event) = 0;
    virtual void onReceivingInputCompleteEvent(std::shared_ptr<H2HInputCompleteEvent> event) = 0;
    // The table that the stage was resumed with holds its shot already.
    virtual bool ignoreInputEvent(const InputEventInfo& input) const;
    // A match is over when the server says so, whatever the opponent's shot has looked like here.
    void goOnIfOver();
    // The user's own, and a bot's.
    bool isPlayedHere(const std::string& userId) const { return isLocalUser(userId) || matchSession->isOpponentABot; }
    void sendShotReadyAction(const InputEventInfo& input);
    Task<> waitUntilTimerStartTime(const H2HInputTimerStartedEvent& event);

    // ---- what the other player reports ----
    virtual void onReceivingCallShotAction(const H2HCallShotAction& /*action*/) {}
    virtual void onReceivingCueBallPlacedAction(const H2HCueBallPlacedAction& /*action*/) {}
    virtual void onReceivingDebugSetStateAction(const H2HDebugSetStateAction& /*action*/) {}
    virtual bool canProcessStateUpdatedEvents(const H2HPlayerStateUpdate& update) const = 0;
    virtual void processUpdatedState(const H2HPlayerStateUpdate& update) = 0;
    virtual bool canPlayShot(const InputEventInfo& input) const = 0;  // its turn has begun on this table
    virtual void playOpponentsShot(const H2HUserShotTakenAction& action);
    virtual FImpulse opponentsStrikeOf(const H2HUserShotTakenAction& action) const;  // on this table
    void playOpponentsShotIfAvailable(const InputEventInfo& input);

    // ---- the book ----
    bool canSendShotTakenAction(const InputEventInfo& input) const;
    void trackShotTakenActions(const Shot& action);
    void updateShotPlayedActions(const InputEventInfo& input);
    Shot getEmptyShotTakenAction(const InputEventInfo& input, H2HShotResult result) const;

    std::shared_ptr<H2HStageStartedEvent> currentStageStartedEvent;

private:
    void processMatchEvent(const std::shared_ptr<MatchEvent>& event);
    Task<> showResultsWhenStill(std::shared_ptr<H2HMatchCompleteEvent> event);
    void subscribeToEvents();
    void handleH2HEvent(const H2HEvent& event);
    void handleH2HShotEvent(const std::shared_ptr<H2HPlayerShotEvent>& event);
    void handleUserMatchAction(const std::shared_ptr<UserMatchAction>& action);
    void onReceivingShotTakenAction(const Shot& action);
    Task<> applyControlsInTheirTurn(H2HPlayerStateUpdate update);

    std::shared_ptr<H2HStageCompleteEvent> lastReceivedStageCompleteEvent;
    std::map<InputEventInfo, Shot> shotTakenActions;   // sent from here, relayed, or made up for a time-out
    std::map<InputEventInfo, Shot> shotPlayedActions;  // as they were when they were played
    std::map<InputEventInfo, Shot> relayedOpponentShots;
};
