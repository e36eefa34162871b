// What happened in a challenge of the campaign so far, shot by shot, and its clock. The star rules read it.
#pragma once
#include <optional>
#include <vector>

#include "engine/data/Instant.h"
#include "game/features/campaign/api/CampaignChallengeConfig.h"
#include "game/table/rules/ShotStats.h"

class ChallengeContext {
public:
    static void describe(TypeDescription<ChallengeContext>& type);

    CampaignChallengeConfig::Rules challengeRules;
    int numTargetBalls = 0, numExplodingBalls = 0;  // of the layout
    std::vector<ShotStats> shotStats;
    float elapsedTimeTaken = 0;  // in seconds

    ChallengeContext() = default;
    explicit ChallengeContext(CampaignChallengeConfig::Rules rules) : challengeRules(std::move(rules)) {}
    // Goes on with saved progress.
    ChallengeContext(CampaignChallengeConfig::Rules rules, const ChallengeContext& saved);

    ShotStats& currentShot() { return shotStats.back(); }
    void startShot();  // starts the clock too
    void rewindToLastShot();

    bool isTimeRunning() const { return lastUpdateTime.has_value(); }
    void updateElapsedTime();
    void pauseElapsedTime() { lastUpdateTime.reset(); }
    void resumeElapsedTime();

    float timeRemaining() const { return static_cast<float>(challengeRules.timeLimit) - elapsedTimeTaken; }
    bool isTimeExpired() const { return challengeRules.isTimedEvent() && timeRemaining() <= 0; }
    int shotsTaken() const { return static_cast<int>(shotStats.size()); }
    int shotsRemaining() const { return challengeRules.hasShotLimit() ? challengeRules.maxShots - shotsTaken() : 0; }
    bool areShotsUsedUp() const { return challengeRules.hasShotLimit() && shotsRemaining() <= 0; }
    std::vector<int> pocketedTargetBallIds() const;
    int targetBallsRemaining() const;
    int explodingBallsHit() const;
    int explodingBallsRemaining() const { return numExplodingBalls - explodingBallsHit(); }
    int obstaclesHit() const;  // shots that touched one

private:
    std::optional<Instant> lastUpdateTime;  // none while the clock stands still
};
