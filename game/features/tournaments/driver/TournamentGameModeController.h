// One round of a tournament: its tables one after the other, with their rules before and the results after them.
// Opened with a `std::shared_ptr<TournamentInfo>`, once the service has begun or resumed the play.
#pragma once
#include "game/features/tournaments/api/TournamentLoadData.h"
#include "game/features/tournaments/driver/TournamentEventsProcessor.h"
#include "game/table/driver/ITavrixTournamentDriver.h"

class TournamentPoolGameUIController;

class TournamentGameModeController : public TournamentEventsProcessor, public ITavrixTournamentDriver {
public:
    static void describe(TypeDescription<TournamentGameModeController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void didShow() override;
    Promise<> onBackButton() override;
    void quit() override;

    void onBeginTurn(const Timer& timer) override;
    void onAimChange(Vec3 aimDirection) override;
    void onStartShot(const Player& player) override;
    void onBallSunk(PoolBall& ball, const Player& player) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onUpdatingPlayerScore(TournamentPoolPlayer& player) override;
    void onUpdatingScoreUpdate(const TournamentScoreUpdate& scoreUpdate) override;
    void onResumingChallenge(TournamentPoolPlayer& player) override;
    void onAddingNewTargetBall(const Player& player, PoolBall& ball) override;

protected:
    SoloGameUIController& hud() const override;
    TableSceneLoaderInfo determineTableToLoad() override;
    int tableSizeToUse() const override;
    void setupCue(const Player& player, const Inventory& inventory) override;
    void setupCueBall(const Player& player, const Inventory& inventory) override;
    void onCueBallDeducted(const CueBallSystem::CueBall& cueBall) override;
    void onShotRefused() override;

private:
    using Table = std::shared_ptr<TournamentChallengeStartedEvent>;
    const TournamentConfigItem& config() const { return *matchSession->tournamentConfig; }

    Task<> prepareRound();
    Task<> fetchBestScore();
    void updateCueballSystem(int challengeIndex);

    Task<> playRound();
    Task<Table> waitForTableAfter(int challengeIndex);
    Task<> introduce(Table table);
    void startChallenge(const TournamentChallengeStartedEvent& table);
    Task<> showRoundResults();
    Task<> watchTheClock();
    Task<> leaveIfStillRefused();
    void stopPlaying();

    // Ends when the player has gone on; the modal stays until the next table is ready.
    template<class Data>
    Task<> showUntilContinued(const char* path, Data data);
    TournamentRulesLoadData rulesOfTable() const;
    Task<> dismissModals();
    void saveAndQuit();
    void sendAnalyticsEndData(bool timedOut) const;

    Ref<TournamentPoolGameUIController> gameUI;
    std::shared_ptr<TournamentInfo> tournamentInfo;
    std::shared_ptr<TournamentChallengeConfig> challengeConfig;  // of the table that is played or introduced
    std::vector<Ref<UIView>> modalsToHide;
    std::optional<int> localUsersBestScore;
    bool isTableDone = false, isOver = false, showSavedGameMessage = false;
};
