// The driver of a head-to-head match of 8-ball or 9-ball, against a person or a bot that this client plays itself. To
// the layers below it adds the HUD, the states of a turn and the calling of pockets.
#pragma once
#include "game/features/h2h/driver/SyncH2HEventsProcessor.h"
#include "game/table/hud/AIChatController.h"

class H2HIdleState;
class H2HPlayState;
class H2HPostShotState;
class H2HPreShotState;
class PocketCaller;
class TimesUpState;
struct UserSummary;

class H2HPoolGameModeController : public SyncH2HEventsProcessor {
public:
    static void describe(TypeDescription<H2HPoolGameModeController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void didShow() override;

    // Lends the pointer; the Ref in this class keeps it.
    CommonPoolGameUIController* gameUIController() override { return gameUI.get(); }
    void onBeginTurn(const Timer& timer) override;
    void onBallSunk(PoolBall& ball, const Player& player) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer) override;
    void onSkippingShot(const InputEventInfo& input) override;
    // The ball's number is not needed, since the whole ball return is rebuilt.
    void onRepositioningPocketedBall(int) override { onReplacingTable(); }
    void exitPostShotState() override;
    void openOpponentsSpinModal(const SpinModalData& data) override;

    // Finishes at once when no pocket is due. The chosen pocket is not its result but arrives
    // through onSelectingPocket.
    Promise<> callShot() override;
    // An empty pocketId is ignored, as is any choice before the game is initialized.
    void onSelectingPocket(std::optional<int> pocketId, bool sendInfoToServer) override;
    bool isRequiredToCallShot(const SyncH2HPoolPlayer& player) override;
    bool isOpponentCallingShot() override;

    const std::shared_ptr<UserSummary>& getOpponentUserSummary() const { return opponentUserSummary; }  // null at first

protected:
    Task<> loadEngine() override;
    std::shared_ptr<MatchResultsLoadData> makeResultsData(const std::vector<MatchLeaderboardEntry>& results) override;
    void cleanup() override;
    // These four requests go through enter, so they have no effect once the results are showing.
    void gotoPreShotState() override;
    void gotoPlayState() override;
    void gotoPostShotState(const MessageInfo* message) override;
    void gotoTimesUpState() override;
    void onReplacingTable() override;
    void setOpponentsCueBall(const std::shared_ptr<InventoryCueBall>& cueBall) override;
    std::vector<Pot>& getUnHandledBonuses(const Player& player) override;

private:
    Task<> startMatch();
    void updateOpponentUserSummary();
    // The way to every change of state made in this class. A new state should be entered here too,
    // or it could cover the results.
    void enter(GameModeState& state, const Box& data = {});
    void beginFirstOwnTurn();

    Ref<CommonPoolGameUIController> gameUI;
    // May be absent; handed to timesUpState when that is created.
    Ref<AnimationAudioPlayer> timerExpiredAudio;

    // The five states are null until beginLoad has made them, and are then reused for each turn.
    Ref<TimesUpState> timesUpState;
    Ref<H2HIdleState> idleState;
    Ref<H2HPlayState> playState;
    Ref<H2HPreShotState> preShotState;
    Ref<H2HPostShotState> postShotState;

    // Works on this driver by reference, and is created along with the states.
    std::shared_ptr<PocketCaller> pocketCaller;
    AIChatController aiChatController;
    std::shared_ptr<UserSummary> opponentUserSummary;
    // Set by the first cleanup that has a session, so that leaving is reported once.
    bool hasReportedLeaving = false;
    // Stays true through the opponent's opening turns.
    bool isFirstShot = true;  // of the local player
};
