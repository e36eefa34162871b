#pragma once
#include "game/features/campaign/api/CampaignActiveChallenge.h"
#include "game/table/rules/SoloGameManager.h"
#include "game/table/rules/challenge/CampaignChallengeGameState.h"

class ChallengeGameLogic;
class IChallengeGameUI;
struct MessageInfo;

// Leads a campaign challenge. After each shot the mode lets the player take it back; only when that window has closed
// the challenge goes on or ends.
class ChallengeGameManager : public SoloGameManager {
public:
    // The mode ignores the end of a shot meanwhile, and sets it itself while the player pays for a rewind.
    bool rewindInProgress = false;
    std::string verdict;  // why it has ended, in a sentence; empty where it had ended before he came back

    void setChallengeGameUI(IChallengeGameUI* ui) { gameUI = ui; }
    Promise<> startChallenge(const CampaignActiveChallenge::ProgressData* saved = nullptr);
    Promise<> restartChallenge();
    Promise<> rewindLastShot();
    void rewindWindowEnded();

    ChallengeGameLogic& challengeLogic() const;
    ChallengeContext& context() const;
    std::shared_ptr<GameState> currentGameState() const override;
    PoolBall* getBallToAimAt() const override;
    void OnStartShot(const Player& player) override;
    void stopGame() override;
    void OnDisable() override;

    void showChallengeOverMessage();
    void challengeComplete();

protected:
    void onBallHitBall(BallListener& ball, BallListener& hitBall, Vec3 contactPoint) override;
    void onBallHitRail(BallListener& ball, int railId) override;
    void onBallHitPocket(BallListener& ball, PocketListener& pocket) override;

private:
    void showMessage(const std::string& key, bool isNegative, float delay = 0);
    void updateGameUI();
    void updateClock();
    void onChallengeDecided();

    IChallengeGameUI* gameUI = nullptr;
    bool shotInProgress = false;  // until its rewind window has closed
};
