/*
 * Keeps the shot list and the clock of a challenge and derives its totals from them. startShot
 * adds an entry that later events fill through currentShot, and rewindToLastShot takes it back
 * together with its time. The clock moves only when updateElapsedTime is called.
 */
#include "game/table/rules/challenge/ChallengeContext.h"

#include <algorithm>
#include <numeric>

#include "engine/types/TypeDescription.h"
#include "game/core/time/TimeUtil.h"

void ShotStats::describe(TypeDescription<ShotStats>& type) {
    type.field("collisions", &ShotStats::collisions)
        .field("masse", &ShotStats::masse)
        .field("bank", &ShotStats::bank)
        .field("combo", &ShotStats::combo)
        .field("carom", &ShotStats::carom)
        .field("kick", &ShotStats::kick)
        .field("jump", &ShotStats::jump)
        .field("english", &ShotStats::english)
        .field("obstacleBallTouched", &ShotStats::obstacleBallTouched)
        .field("explodingBallsHit", &ShotStats::explodingBallsHit)
        .field("targetBallsPocketedIds", &ShotStats::targetBallsPocketedIds)
        .field("elapsedTimeAtShotStart", &ShotStats::elapsedTimeAtShotStart)
        .field("krellShot", &ShotStats::krellShot);
}
// Rules and ball totals are not saved, so the restoring constructor takes the rules anew and the
// totals must be set afterwards.
void ChallengeContext::describe(TypeDescription<ChallengeContext>& type) {
    type.field("shotStats", &ChallengeContext::shotStats)
        .field("elapsedTimeTaken", &ChallengeContext::elapsedTimeTaken);
}

ChallengeContext::ChallengeContext(CampaignChallengeConfig::Rules rules, const ChallengeContext& saved)
    : challengeRules(std::move(rules)), shotStats(saved.shotStats), elapsedTimeTaken(saved.elapsedTimeTaken) {}

void ChallengeContext::startShot() {
    shotStats.emplace_back().elapsedTimeAtShotStart = elapsedTimeTaken;
    // Resuming a running clock would lose the seconds since its last update.
    if (!isTimeRunning()) resumeElapsedTime();
}
void ChallengeContext::rewindToLastShot() {
    pauseElapsedTime();
    if (shotStats.empty()) return;
    // Must be read before the entry is removed. A shot begun at 12 seconds and rewound at 20 puts
    // the clock back to 12.
    elapsedTimeTaken = currentShot().elapsedTimeAtShotStart;
    shotStats.pop_back();
}

void ChallengeContext::updateElapsedTime() {
    if (!lastUpdateTime) return;
    const Instant now = TimeUtil::now();
    elapsedTimeTaken += static_cast<float>((now - *lastUpdateTime).totalSeconds());
    // Moving the mark makes each span count once. Pausing drops whatever has passed since this
    // mark, so update first to keep it.
    lastUpdateTime = now;
}
void ChallengeContext::resumeElapsedTime() { lastUpdateTime = TimeUtil::now(); }

std::vector<int> ChallengeContext::pocketedTargetBallIds() const {
    std::vector<int> ids;
    for (const ShotStats& shot : shotStats)
        ids.insert(ids.end(), shot.targetBallsPocketedIds.begin(), shot.targetBallsPocketedIds.end());
    return ids;
}
int ChallengeContext::targetBallsRemaining() const {
    // With 5 target balls and shots that potted two and one, 2 remain.
    return numTargetBalls - static_cast<int>(pocketedTargetBallIds().size());
}
int ChallengeContext::explodingBallsHit() const {
    return std::accumulate(shotStats.begin(), shotStats.end(), 0,
                           [](int sum, const ShotStats& shot) { return sum + shot.explodingBallsHit; });
}
int ChallengeContext::obstaclesHit() const {
    return static_cast<int>(std::ranges::count(shotStats, true, &ShotStats::obstacleBallTouched));
}
