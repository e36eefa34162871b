// The searches that try shots out. None reasons about the paths of balls: it plays a shot on a copy of the table, looks
// at what happened, changes the shot and tries again. A search that finds nothing gives null; one whose calculation or
// token is cancelled ends with a CancelledException. A shot that is handed in keeps the last force tried, unless said
// otherwise.
#pragma once
#include "engine/async/Task.h"
#include "game/table/ai/search/AICalcContext.h"
#include "game/table/ai/search/TrialResults.h"

struct BallMechanicalData;
struct FVector3;

namespace PhysicsSimUtils {

using BallStates = std::vector<BallMechanicalData>;
using Ball = Ref<PoolBall>;
using PocketRef = Ref<PocketListener>;

constexpr int MAX_ITER = 6, MAX_ITER_IN_FAST_PLAY = 12;  // trials of a search for a force
constexpr int MAX_ITER_FOR_KICK_AND_BANK_SIMS = 10;      // aims at one cushion
constexpr float MIN_SHOT_IMPULSE = 0.04f;
constexpr float MIN_SQR_VELOCITY = 0.02f;  // of a ball that just touches a cushion
constexpr float MIN_PROXIMITY_DIST = 0.07f, MIN_PROXIMITY_DIST_SQR = 0.0049f;

// ---- a trial and its verdict (Trials.cpp) ----

struct TrialOptions {
    ShotContext::Balls balls = {};  // the cue ball first; empty: all
    bool ignoreMines = false;
    std::optional<CancellationToken> token = {};  // instead of the calculation's, to which it must be linked
};
Task<TrialPtr> runTrial(ShotPtr shot, ShotContextPtr shotContext, TrialOptions options = {});
Task<TrialVerdict> doesShotPocketValidBalls(ShotPtr shot, ShotContextPtr shotContext,
                                            std::optional<CancellationToken> token = {});
TrialVerdict getSunkPocketInfo(const TrialPtr& trial, const ShotContext& shotContext, const ShotPtr& shot);

const BallMechanicalData* findBall(const BallStates& states, int ballId);
bool isInPocket(const BallStates& states, int ballId);
Vec3 finalPosition(const ShotSimResults& trial, int ballId);
BallStates newlyPocketedBalls(const ShotSimResults& trial);  // but for the cue ball

bool isFoul(const RuzuDuzuPlayer* player, const BallStates& after);  // the cue ball dropped, or in 8-ball the black
bool isNonAllowedFoul(const RuzuDuzuPlayer* player, const BallStates& after, bool scratched);  // it loses the game
bool isNonGameEndingFoul(const ShotSimResults& trial);
bool isAFoulShotInSyncH2HGame(const ShotSimResults& trial, const RuzuDuzuPlayer& player);  // by its contacts
bool isValidBallPocketed(const RuzuDuzuPlayer* player, int ballId);
bool didPocketCorrectBall(const ShotSimResults& trial, const RuzuDuzuPlayer* player);
bool anyOtherTargetBallInPocket(int targetBallId, const RuzuDuzuPlayer* player, const ShotSimResults& trial);
bool anyBallPocketed(const ShotSimResults& trial);  // the last to drop was not the cue ball
bool didCueballLandOnMine(const RuzuDuzuPlayer* player, const ShotSimResults& trial);
enum class StopResult { tooShort, there, overshot };  // touching anything counts as overshot
StopResult didCueballStopInDesiredPos(const ShotSimResults& trial, Vec3 desiredPos);

// ---- what the reports of a trial tell (TrialReaders.cpp); none for a trial that is of no use ----

std::optional<KickSimResult> processKickShotSimulationResults(const ShotSimResults& trial, int expectedPocketId);
std::optional<BankSimResult> processBankShotSimulationResults(const ShotSimResults& trial, int expectedPocketId);
std::optional<StrategicPlaySimResult> processKickShotToJustReachTargetSimulationResults(const ShotSimResults& trial,
                                                                                        Vec3 destination, int ballId);
std::optional<StrategicPlaySimResult> processBankShotToJustReachTargetSimulationResults(const ShotSimResults& trial,
                                                                                        Vec3 destination, int ballId);
std::optional<int> firstBallHit(const ShotSimResults& trial);  // by the cue ball
bool didCueballHitRailFirst(const ShotSimResults& trial);
struct RailContacts {
    int count = 0;
    float sqrVelocity = -1;  // at the last one of an object ball
};
RailContacts getNumRailsHit(const ShotSimResults& trial, const PoolBall* ball);  // of all balls without one
// The squared speed with which a ball first meets this rail or drops.
std::optional<float> hitRailWithMinForce(const ShotSimResults& trial, int railId);
bool didRicochetBetweenPocketRails(const PocketListener& pocket, const ShotSimResults& trial);

// ---- geometry (AimGeometry.cpp) ----

PocketListener* getPocketBeingAimedAt(const AICalcContext::Pockets& pockets, Vec3 cueballPosition, Vec3 direction);
struct PocketEdge {
    Vec3 position, toOtherEdge;
};
PocketEdge getPocketEdgePositionToAim(const PocketListener& pocket, const PoolBall* targetBall, Vec3 cueballPosition,
                                      bool chooseAlternateEdge);
// The cue ball's aim that sends the target ball against a jaw.
Vec3 getAimPointToRicochetTargetBall(const ShotInfo& shot, const PocketListener& pocket, bool chooseAlternateAimPoint);
Vec3 getShotAimPoint(float angle, Vec3 targetBallPositon, Vec3 targetBallToPocketEdgeDir);
bool isNearPocket(const PocketListener& pocket, const FVector3& ballPosition);  // among its jaws
bool isCloseToPocket(Vec3 position, const AICalcContext::Pockets& pockets);     // about to drop
PoolBall* getClosestBall(const ShotContext::Balls& balls, const PoolBall& targetBall);
struct OpenLines {
    bool isAvailable, canAttemptBankShot, canAttemptKickShot;
};
OpenLines isStraightShotAvailable(Vec3 targetPoint, PoolBall& targetBall, PoolBall& obstructingBall,
                                  const AICalcContext& context);

// On the cushion with this inward normal: where a mirror would reflect the way to the target, and two points around it.
struct CushionPoints {
    Vec3 boundPoint1, boundPoint2, aimPoint;
};
CushionPoints getAimPoints(Vec3 targetPoint, Vec3 cueballPosition, Vec3 railNormal, const Bounds& clothBounds);
Vec3 getAimPoint(const PoolBall& ball, Vec3 targetBallToRailAimPoint);  // of the cue ball, to send the ball there
// Whether both points lie on the same side of the rebound.
bool aimTowardsPoint(Vec3 point, const CushionBounce& bounce, Vec3 targetToReach);
bool hasValidAimPointForKickShot(const ShotInfo& shot, Vec3 positionToHitTargetBall);
bool hasValidAimPointForBankShot(const ShotInfo& shot);

// A kick or a bank off one cushion that is to send the ball to a place. Each trial halves the stretch of cushion that
// is still in question.
class CushionAim {
public:
    CushionAim(ShotType kind, const AICalcContext& context, PoolBall& ball, Vec3 destination, Vec3 railNormal);
    ShotPtr shot;
    bool isValid() const;
    void narrow(const CushionBounce& bounce);

private:
    Vec3 targetToReach;  // for the ball that comes off the cushion
    CushionPoints points;
};

// ---- forces (ForceSearches.cpp) ----

// These three restore the force when they fail.
Task<ShotPtr> alterShotToNotFoul(ShotContextPtr shotContext, ShotPtr shot);
Task<TrialVerdict> checkIfShotCanPocketAtDifferentPower(ShotPtr shot, ShotContextPtr shotContext);
Task<ShotPtr> alterShotToSinkWithoutScratching(ShotContextPtr shotContext, PocketedShotPtr pocketedShot,
                                               bool canLandCueballOnMine);

Task<ShotPtr> alterShotToSinkBallWithMinForce(ShotContextPtr shotContext, ShotPtr shot, bool canScratch);
Task<ShotPtr> alterKickOrBankShotToHitWithMinForce(ShotContextPtr shotContext, ShotPtr shot);
Task<ShotPtr> getShotToNearlySinkTheBall(ShotContextPtr shotContext, PocketedShotPtr pocketedShot);
// A new shot whose ball rattles in the jaws, or at least stays out without a foul.
Task<ShotPtr> getRicochetedShotBetweenPockets(ShotContextPtr shotContext, PocketedShotPtr pocketedShot);
// The cue ball is to stop at the shot's aim point.
Task<ShotPtr> findPowerToMoveCueBallToDesiredPos(ShotContextPtr shotContext, ShotPtr shot);
Task<ShotPtr> findForceToHitBallInTieBreaker(ShotContextPtr shotContext, ShotPtr shot, TargetRange targetRange);

// ---- kicks and banks (CushionSearches.cpp); each tries the cushions in turn ----

// A pot, or a safe miss when the player means to miss.
Task<ShotPtr> findKickShot(AICalcContextPtr context, Ball ball, PocketRef pocket, CancellationToken token);
Task<ShotPtr> findBankShot(AICalcContextPtr context, Ball ball, PocketRef pocket, CancellationToken token);
Task<ShotPtr> findAnyNonFoulKickShot(AICalcContextPtr context, Ball ball, PocketRef pocket, CancellationToken token);
Task<ShotPtr> findAnyNonFoulBankShot(AICalcContextPtr context, Ball ball, PocketRef pocket, CancellationToken token);
// At least it doesn't lose the game.
Task<ShotPtr> findAnyFoulKickShot(AICalcContextPtr context, Ball ball, PocketRef pocket, CancellationToken token);

// A safety: the ball comes to rest behind its nearest neighbour, or beside it at the cushion.
Task<ShotPtr> missShotByNotGivingAClearShotOfTargetBallToOpponent(AICalcContextPtr context, Ball targetBall,
                                                                  CancellationToken token);
bool isTargetBallBeingBlocked(const ShotSimResults& trial, int ballId);

}  // namespace PhysicsSimUtils
