// A player of fast break. He has a copy of the balls of his own and shoots at the same time as the other, against his
// own clock. His penalties stand in one record a shot; who has fewer points in the end wins.
#pragma once
#include <optional>
#include <set>

#include "game/table/layouts/ChallengeMetaInfo.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/physics/simulation/BallMechanicalData.h"
#include "game/table/rules/BallCollisionEventRecorder.h"
#include "game/table/rules/ITrapPlayer.h"
#include "game/table/rules/bonuses/TableBonusesManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HShotProgress.h"
#include "game/table/rules/fastbreak/TieBreakShotResult.h"
#include "game/table/rules/online/H2HPoolPlayer.h"
#include "game/table/rules/scoring/Touches.h"

class CallPocketController;
class H2HTimer;
class PocketTextController;

class SimultaneousH2HPoolPlayer : public H2HPoolPlayer, public ITavPlayer, public ITrapPlayer {
public:
    static void describe(TypeDescription<SimultaneousH2HPoolPlayer>& type);
    static constexpr int TURN_DURATION = 30;  // seconds
    static constexpr int BACK_RAIL_ID = 2;

    using Balls = std::vector<Ref<PoolBall>>;
    using BallStates = std::vector<BallMechanicalData>;
    using Penalty = SimultaneousH2HPenalty;
    using GameRules = ChallengeMetaInfo::SerializableData;

    static std::shared_ptr<SimultaneousH2HPoolPlayer> mainPlayer();
    static std::shared_ptr<SimultaneousH2HPoolPlayer> otherPlayer();
    // The other player's table lies on the hidden layer, and makes sounds only while it is watched.
    static bool canHear(const Object& source);

    std::string userId;
    int maxShotsAllowed = 0;  // the main player's holds for both
    int seed = 0;             // of the match, for pockets that vary
    std::optional<GameRules> gameRules;
    std::vector<NoStopForce> traps;  // still live
    TableBonusesManager::BonusState bonusState;

    std::map<int, SimultaneousH2HShotProgress> resultPerShot;  // by shot number
    BallStates allBallsMechanicalData;                         // after the last shot
    bool isFinished = false;                                   // all target balls are down, or the tie-break is played

    // The markers and texts of his pockets.
    std::pair<std::vector<Ref<CallPocketController>>, std::vector<Ref<PocketTextController>>> pocketEntities;

    // The current shot.
    bool cueBallInPocket = false;
    std::set<int> railsHit;  // in the tie-break
    Touches touches;
    std::shared_ptr<BallCollisionEventRecorder> ballCollisionEventRecorder =
        std::make_shared<BallCollisionEventRecorder>();

    bool inTieBreak = false;
    Vec3 tieBreakTargetPosition;
    std::optional<float> distToTieBreakTarget;  // once the back rail was hit
    std::optional<TieBreakShotResult> tieBreakShotResult;
    std::string finalTieBreakDistance;  // as it is shown

    // The main player looks at the other one's table.
    bool isInWatchMode = false, isViewingOpponentsPlay = false;

    SimultaneousH2HPoolPlayer() = default;
    SimultaneousH2HPoolPlayer(int playerId, std::string userId, const Balls& balls, std::optional<GameRules> gameRules,
                              std::vector<NoStopForce> traps);
    SimultaneousH2HPoolPlayer(const SimultaneousH2HPoolPlayer& other);
    Ptr clone() const override;
    // Takes over what the server knows; in full also to the balls on the table.
    void copy(const RuzuDuzuPlayer& other, bool fullCopy) override;
    void OnDeactivate() override {}
    std::string playerUserId() const override { return userId; }

    // ---- his balls ----

    Balls allBalls() const override { return all; }  // the cue ball first
    Balls targetBalls() const override { return targets; }
    PoolBall* cueball() const override;
    bool owns(const PoolBall& ball) const;
    void updateBallSet(const Balls& balls, const std::optional<std::vector<NoStopForce>>& newTraps) override;
    void clearBallSet();
    void removeTrapAt(std::optional<Vec3> position) override;
    BallStates getBallsMechanicalData() const;
    void updateBalls(const BallStates& states);  // nothing when they are of other balls

    std::vector<int> pocketBallIds() const;  // of the target balls that are down
    int sunkTargetBalls() const;
    int numRemainingTargetBalls() const { return static_cast<int>(targets.size()) - sunkTargetBalls(); }
    bool sunkAllTargetBalls() const { return !numRemainingTargetBalls(); }
    bool isBallTargetBall(int ballId) const;
    bool hasPocketRule() const;  // only some pockets count

    // ---- how far he is ----

    const SimultaneousH2HShotProgress* lastShotResult() const;  // of the current shot
    int totalScore() const;
    int shotsTaken() const { return static_cast<int>(resultPerShot.size()); }
    double timeTakenToFinishGame() const;
    bool inBreak() const { return shotNumber < 2; }
    bool reachedMaxShotLimit() const;  // and the last shot is played
    bool hasTakenAllAllowedShots() const { return isFinished || reachedMaxShotLimit(); }
    void addNoShotPenaltiesForMissingShots(int currentShotNumber);

    std::shared_ptr<H2HTimer> h2hShotTimer() const;
    bool isTimerRunning() const;

    // ---- his shot; what it costs at each step ----

    void onStartTurn();
    std::optional<Penalty> onStartShot();
    std::optional<Penalty> onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall);
    void onBallHitRail(const PoolBallPhysicsBody& ball, int railId);
    std::optional<Penalty> onPocketingBall(const PlayedBall& ball, int pocketId);
    std::optional<Penalty> onBallJumpOutOfTable(int ballId);
    using RuzuDuzuPlayer::onEndShot;
    void onEndShot(BallStates states);
    std::optional<Penalty> onEndTurnTime();  // without a shot

    void initTieBreak(const Balls& balls, Vec3 targetRingPosition);
    void updateDistanceToTieBreakTarget(Vec3 cueballPosition);
    void updateTieBreakShotResult(bool tookShot);

    // ---- as the table sees him ----

    int shotIndex() const override { return inTieBreak ? 0 : shotNumber - 1; }
    using RuzuDuzuPlayer::isHittingCorrectBall;
    bool isHittingCorrectBall(const BallListener& ball) const override;
    bool canPlayCrowdReactions() const override;
    LayerMask ballAndBoardLayerMask() const override;  // the other one's balls lie on hidden layers
    LayerMask ballsLayerMask() const override;

private:
    SimultaneousH2HShotProgress& currentRecord();
    const Penalty& add(const Penalty& penalty) { return currentRecord().addPenalty(penalty); }
    std::optional<Penalty> penaltyForPocketing(const PlayedBall& ball, int pocketId) const;
    bool isDone() const;
    void updateGameRulesIfRequired();

    Balls all, targets;
};
