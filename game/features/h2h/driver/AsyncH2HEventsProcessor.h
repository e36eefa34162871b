// The layer of fast break's driver that brings the server's turns onto the table. Both players have turns of their own,
// side by side, and a tie leads to a second stage.
//
//     input started   his shot before is skipped to its reported end if it isn't there yet, "ready" is sent
//     timer started   his turn begins; the opponent's shot is replayed as soon as it is there
//     input complete  without a shot his balls go back to where the server last knew them, and he pays for the turn
#pragma once
#include "game/features/h2h/driver/H2HMatchDriver.h"
#include "game/table/driver/ITavrixAsyncH2HDriver.h"

class SimultaneousH2HGameManager;
class SimultaneousH2HPoolEngineManagerAdapter;

class AsyncH2HEventsProcessor : public H2HMatchDriver, public ITavrixAsyncH2HDriver {
public:
    static constexpr float MAX_WAIT_TIME = 6;  // seconds, for the rules here to find the tie themselves

    SimultaneousH2HPoolEngineManagerAdapter& table() const;
    SimultaneousH2HGameManager& gameManager() const;

    void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer) override;

protected:
    virtual Task<> setupTieBreakGame() = 0;
    virtual void onReInitializingGame() = 0;
    virtual void beforeStartingTimer(const RuzuDuzuPlayer& player) = 0;
    virtual void displayPreMatchMessages(float animationTime) = 0;

    void onStageStartedEvent(const H2HStageStartedEvent& event) override;
    void resumeMatchInProgress(const H2HStageStartedEvent& event) override;
    bool ignoreInputEvent(const InputEventInfo& input) const override;
    void onReceivingInputStartedEvent(std::shared_ptr<H2HInputStartedEvent> event) override;
    void onReceivingTimerStartedEvent(std::shared_ptr<H2HInputTimerStartedEvent> event) override;
    void onReceivingInputCompleteEvent(std::shared_ptr<H2HInputCompleteEvent> event) override;
    bool hasNextInputCome(const InputEventInfo& input) const override;
    float secondsUntilNextInput() const override { return MAX_WAIT_TIME; }

    bool canProcessStateUpdatedEvents(const H2HPlayerStateUpdate& update) const override;
    void showOpponentsCue(CueControlUpdates& cue) override;
    bool canPlayShot(const InputEventInfo& input) const override;
    FImpulse opponentsStrikeOf(const H2HUserShotTakenAction& action) const override;
    std::vector<Pot>& getUnHandledBonuses(const Player& player) override;

private:
    using FastBreakPlayer = std::shared_ptr<SimultaneousH2HPoolPlayer>;

    FastBreakPlayer playerOf(const std::string& userId) const;
    bool isShooting(const RuzuDuzuPlayer& player) const;
    bool isCurrentTimerEvent(const InputEventInfo& input) const;
    void completePreviousShot(const InputEventInfo& previous);
    Task<> startTimer(std::shared_ptr<H2HInputTimerStartedEvent> event);
    void setGameToLastPlayedShotAndAddPenalty(const InputEventInfo& input);
    void resetPlayerGameStateToInitialTieBreakerState(SimultaneousH2HPoolPlayer& player);

    Task<> prepareForTieBreakerStage();
    void forceTieIfNecessary();

    std::shared_ptr<SimultaneousH2HEndState> getCurrentState(const std::string& userId) const;
    void updatePlayersStateUponResuming(const H2HStageStartedEvent& event);
    void applyPlayerState(const std::string& userId, const PlayerState& state);

    // By player: of his last shot that the server has, or of the start.
    std::map<std::string, Encoded<EndState>> lastReceivedEndStates;
};
