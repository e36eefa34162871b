// The layer of a head-to-head driver that is the same around every game: loading, the clocks, the cue ball that is used
// up, the cue that the opponent sees move, the results, and the way out.
#pragma once
#include "game/features/h2h/driver/H2HEventsProcessor.h"

class MatchResultsState;
struct CueControlUpdates;
struct InventoryCueBall;
struct PlayerControls;

class H2HMatchDriver : public H2HEventsProcessor {
public:
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void beginHide() override;
    void onForfeit() override;
    void quit() override;

    void onAimChange(Vec3 aimDirection) override;
    void onInitiatingShot(const Player& player) override;
    void onStartShot(const Player& player) override;
    void setGameMessage(const MessageInfo& message) override;
    void setHint(bool enable, const std::string& text) override;
    void sendCueControlInfo(Quat rotation, Vec3 shotPoint, float sliderValue, float angle) override;
    void forceSendCueControlInfo(Quat rotation, Vec3 shotPoint, float sliderValue, float angle) override;

protected:
    virtual Task<> loadEngine() = 0;  // the scenes are there
    void resetTimers();

    // ---- shots ----
    // With all that a report has in every game; the end state is the game's own.
    Shot makeShotTakenAction(const InputEventInfo& input, const ShotSimResults& results,
                             const H2HSimResults& judged) const;
    // Enters it in the book, and reports it.
    void sendShotTakenAction(const Shot& action, const RuzuDuzuPlayer& player,
                             const FastBreakShotInfo* fastBreakShotInfo = nullptr);
    void reportTimeOut(const H2HTimer& timer);

    // ---- clocks ----
    void onFrame() override;
    void onPause(bool isPaused) override;
    // Null when the input's clock runs here already: the server tells it again when the player was away, and it goes on
    // with the rest.
    std::shared_ptr<H2HTimer> makeTimer(const H2HInputTimerStartedEvent& event);

    // ---- controls ----
    void sendControls(std::shared_ptr<PlayerControls> controls);
    void processUpdatedState(const H2HPlayerStateUpdate& update) override;  // his cue, and his change of cue ball
    virtual void showOpponentsCue(CueControlUpdates& cue);
    void playOpponentsShot(const H2HUserShotTakenAction& action) override;

    // ---- cue balls ----
    void equipFirstCueBall(float secondsUntilAnimation);  // in the local player's first turn
    virtual void setOpponentsCueBall(const std::shared_ptr<InventoryCueBall>& cueBall);

    // ---- the end ----
    virtual std::shared_ptr<MatchResultsLoadData> makeResultsData(
        const std::vector<MatchLeaderboardEntry>& results) = 0;
    void gotoMatchResultsState(const std::vector<MatchLeaderboardEntry>& results) override;
    bool showsResults() const;
    void handleGameStateDone(GameModeState& state) override;

private:
    bool isFastBreak() const;
    bool isWatchedByOpponent() const;
    Task<> prepareMatch();

    void initCueBallSystem();
    void equipCueBall(const std::shared_ptr<InventoryCueBall>& cueBall);
    void chargeCueBall();
    void sendStartAimActionUpdate();
    void reportConsumedCueBall() const;
    void sendCueBallUpdate(std::shared_ptr<InventoryCueBall> cueBall);

    Task<> leave();
    void showGuildPointsNotificationIfApplicable() const;
    void followH2HChallenge();
    void announceChallengePoints() const;
    struct NextScreen {
        const char* path;
        Box data = {};
    };
    NextScreen nextScreen() const;

    std::map<std::string, std::shared_ptr<H2HTimer>> clocks;  // the last of each player
    Ref<MatchResultsState> matchResultsState;
    bool firstTimeIn = true;            // no cue ball was equipped yet
    bool mayHaveMissedCueBall = false;  // the opponent
    bool wasTutorialMatch = false;
    std::string currentCueSchoolActiveItemId;  // when the match began
};
