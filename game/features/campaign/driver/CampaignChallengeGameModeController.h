// One attempt at a challenge of the campaign. The server hears of every shot, so that the attempt outlasts the game;
// a rewind and a retry are paid.
#pragma once
#include "game/features/campaign/api/CampaignLoadData.h"
#include "game/features/campaign/driver/ChallengeTableDriver.h"
#include "game/online/models/CurrencyPrice.h"

class CampaignChallengeGameState;
struct GameplayStats;

struct CampaignActiveChallenge;

class CampaignChallengeGameModeController : public ChallengeTableDriver {
public:
    static void describe(TypeDescription<CampaignChallengeGameModeController>& type);
    using LoadData = ChallengeModeLoadData;
    static constexpr const char* consumeRewindLockKey = "CONSUME_REWIND_LOCK";
    static GameplayStats getGameplayStats(const CampaignChallengeGameState& state);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void didShow() override;
    void beginUnload(ViewPromise unloadPromise) override;
    Promise<> onBackButton() override;
    void quit() override;

    void gameIsOver() override;
    void onStartShot(const Player& player) override;
    void onAimChange(Vec3 aimDirection) override;
    void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) override;
    void onRewind() override { rewind().forget(); }

    Task<> retryChallenge(const char* result, std::shared_ptr<const CampaignActiveChallenge> attempt,
                          bool wasTimeRunning);
    Task<> processGameComplete(int starsEarned);
    std::string getElapsedTimePlayerPrefKey() const;
    void saveElapsedTime();

protected:
    void onQuit() override { saveElapsedTime(); }
    void onCueBallDeducted(const CueBallSystem::CueBall& cueBall) override;

private:
    Task<> fetchLayoutAndLoadMode();
    Task<> startChallenge();
    void forgetElapsedTime();
    void sendAimOrCueBallUpdated();

    Task<bool> canPay(CurrencyPrice fee);
    Task<> rewind();
    bool isDecided() const;  // though the balls may still roll
    void openPauseMenu();
    Task<> forfeit();
    void showObjectivesModal();
    // Locks the input until the server has answered.
    Task<bool> succeeds(Promise<> command, const char* lockKey);
    // Throws `CancelledException` when the mode has begun to unload meanwhile.
    template<class T>
    Promise<T> whileHere(const Promise<T>& promise) {
        return promise.finally(whileRunning(), [] {});
    }

    CampaignChallengeConfig config;
    bool gameFinished = false;
    bool isShotSaved = false;  // a rewind takes back what the server has heard last
    bool isLastShot = false;   // by its outcome, which is known before it is seen
};
