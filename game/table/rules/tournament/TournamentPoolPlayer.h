// The player of a tournament's challenge keeps its score. A challenge counts strokes or points (see
// TournamentChallengeConfig); a run of pocketed target balls is worth more and more.
#pragma once
#include <optional>

#include "game/features/match/api/UserShotTakenAction.h"
#include "game/online/models/TournamentConfigItem.h"
#include "game/table/layouts/ChallengeMetaInfo.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/rules/BallCollisionEventRecorder.h"
#include "game/table/rules/ITrapPlayer.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/rules/ShotStats.h"
#include "game/table/rules/scoring/Touches.h"
#include "game/table/rules/tournament/TournamentScoreUpdate.h"

struct AimState;
struct BallMechanicalData;
struct GameLayout;

struct TournamentShotStats : ShotStats {
    int ballsPocketed = 0;  // that count
    bool scratched = false, cueballJumpedOutOfTable = false;
    int score = 0, tieBreakerScore = 0;
    float forceApplied = 0;
    std::vector<int> pocketIds;  // that took such a ball
    BallCollisionEventRecorder ballCollisionEventRecorder;
    Touches touches;

    UserShotTakenAction::ShotStats getShotTakenActionShotStats() const;
};

class TournamentPoolPlayer : public RuzuDuzuPlayer, public ITrapPlayer {
public:
    static void describe(TypeDescription<TournamentPoolPlayer>& type);
    static std::shared_ptr<TournamentPoolPlayer> mainPlayer() {
        return std::dynamic_pointer_cast<TournamentPoolPlayer>(RuzuDuzuPlayer::mainPlayer());
    }
    using Update = std::optional<TournamentScoreUpdate>;

    int score = 0;
    int streak = 0;  // balls in a row; in a challenge for points also misses in a row, as a negative number
    int bestStreak = 0;
    std::optional<ChallengeMetaInfo::SerializableData> gameRules;  // his own: pockets may die
    std::vector<NoStopForce> traps;
    std::shared_ptr<const TournamentChallengeConfig> currentChallengeConfig;
    std::optional<TournamentShotStats> currentShotStats;
    std::vector<TournamentPoints> bonusPoints;  // of the last pot in this shot

    TournamentPoolPlayer() = default;
    Ptr clone() const override;
    void copy(const RuzuDuzuPlayer& other, bool fullCopy) override;
    void OnDeactivate() override {}
    using RuzuDuzuPlayer::isHittingCorrectBall;
    bool isHittingCorrectBall(const BallListener& ball) const override;

    void removeTrapAt(std::optional<Vec3> position) override;
    void updateBallSet(const std::vector<Ref<PoolBall>>& balls,
                       const std::optional<std::vector<NoStopForce>>& newTraps) override;
    std::vector<Ref<PoolBall>> targetBalls() const override { return ballsToPocket; }
    std::vector<Ref<PoolBall>> allBalls() const override { return ballsOnTable; }
    bool isValidPocket(int pocketId) const { return !gameRules || gameRules->isValidPocket(pocketId); }

    void reset(std::shared_ptr<const TournamentChallengeConfig> config, const std::vector<Ref<PoolBall>>& balls,
               const GameLayout& layout);
    void resumeChallenge(const std::vector<BallMechanicalData>& savedBalls, const TournamentPoolPlayer* saved);

    // A shot. Each update is already part of the score; none when nothing changed.
    Update onStartShot(const AimState* preShotAimState);
    Update onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall, Vec3 contactPoint);
    void onBallHitRail(const PoolBallPhysicsBody& ball, int railId);
    Update onBallInPocket(const PlayedBall& ball, int pocketId);
    Update onBallJumpOutOfTable(const PoolBallPhysicsBody& ball);
    using RuzuDuzuPlayer::onEndShot;
    Update onEndShot();

private:
    TournamentPoolPlayer(const TournamentPoolPlayer&) = default;

    bool isForPoints() const { return currentChallengeConfig && currentChallengeConfig->pocketPointsConfig(); }
    bool updateStreak(int change);
    PocketCongratulateType countPot(const PlayedBall& ball, int pocketId);  // in the statistics of the shot
    std::vector<TournamentPoints> getBonusPoints(PocketCongratulateType kindOfPot, int streakBefore) const;
    Update addToScore(TournamentScoreUpdate update);

    std::vector<Ref<PoolBall>> ballsOnTable, ballsToPocket;
};
