// The driver of a head-to-head match of 8-ball or 9-ball, against a person or a bot that this client plays itself. To
// the layers below it adds the HUD, the calling of pockets, the cue ball that is used up, and the way out.
#pragma once
#include "game/features/h2h/driver/SyncH2HEventsProcessor.h"
#include "game/table/hud/AIChatController.h"

class H2HIdleState;
class H2HPlayState;
class H2HPostShotState;
class H2HPreShotState;
class MatchResultsState;
class PocketCaller;
class TimesUpState;

class H2HPoolGameModeController : public SyncH2HEventsProcessor {
public:
    static void describe(TypeDescription<H2HPoolGameModeController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginHide() override;
    void onForfeit() override;
    void quit() override;

    CommonPoolGameUIController* gameUIController() override { return gameUI.get(); }
    void onBeginTurn(const Timer& timer) override;
    void onAimChange(Vec3 aimDirection) override;
    void onInitiatingShot(const Player& player) override;
    void onStartShot(const Player& player) override;
    void onBallSunk(PoolBall& ball, const Player& player) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer) override;
    void onSkippingShot(const InputEventInfo& input) override;
    void onRepositioningPocketedBall(int) override { onReplacingTable(); }
    void exitPostShotState() override;
    void setGameMessage(const MessageInfo& message) override;
    void setHint(bool enable, const std::string& text) override;
    void openOpponentsSpinModal(const SpinModalData& data) override;

    Promise<> callShot() override;
    void onSelectingPocket(std::optional<int> pocketId, bool sendInfoToServer) override;
    bool isRequiredToCallShot(const SyncH2HPoolPlayer& player) override;
    bool isOpponentCallingShot() override;

protected:
    void handleGameStateDone(GameModeState& state) override;
    void gotoPreShotState() override;
    void gotoPlayState() override;
    void gotoPostShotState(const MessageInfo* message) override;
    void gotoTimesUpState() override;
    void gotoMatchResultsState(const std::vector<MatchLeaderboardEntry>& results) override;
    void resetTimers() override;
    void onReplacingTable() override;
    void setOpponentsCueBall(const std::shared_ptr<InventoryCueBall>& cueBall) override;
    std::vector<Pot>& getUnHandledBonuses(const Player& player) override;

private:
    Task<> prepareMatch();
    Task<> startMatch();
    void enter(GameModeState& state, const Box& data = {});
    void beginFirstOwnTurn();

    void initCueBallSystem();
    void equipCueBall(const std::shared_ptr<InventoryCueBall>& cueBall);
    void chargeCueBall();

    Task<> leave();
    void openNextScreen();

    Ref<CommonPoolGameUIController> gameUI;
    Ref<AnimationAudioPlayer> timerExpiredAudio;

    Ref<MatchResultsState> matchResultsState;
    Ref<TimesUpState> timesUpState;
    Ref<H2HIdleState> idleState;
    Ref<H2HPlayState> playState;
    Ref<H2HPreShotState> preShotState;
    Ref<H2HPostShotState> postShotState;

    std::shared_ptr<PocketCaller> pocketCaller;
    AIChatController aiChatController;
    bool isFirstShot = true;  // of the local player
    bool firstTimeIn = true;  // no cue ball was equipped yet
    bool wasTutorialMatch = false;
    std::string currentCueSchoolActiveItemId;  // when the match began
};
