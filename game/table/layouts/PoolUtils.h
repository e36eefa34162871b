// Layouts that vary from match to match and yet are the same on both machines, racks, spin points, and reports of
// doubtful shots. All draws come from generators made from the seed of the match, in a fixed order.
#pragma once
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/Random.h"
#include "engine/base/Ref.h"
#include "engine/math/Bounds.h"
#include "game/online/models/GameLayout.h"

class PocketListener;
class PoolBall;
class Transform;
struct FImpulse;
struct NoStopForce;
struct ShotSimResults;

// The same seed gives the same numbers on every machine.
using SeededRandom = SubtractiveRandom;

namespace PoolUtils {

constexpr float BALL_RADIUS = 0.035f;
constexpr float TRAP_RADIUS = 0.24f;
constexpr int NOTHING_BALL_ID = 16;

using Balls = std::vector<GameLayout::MPoolBall>;
using Rings = std::vector<GameLayout::MTargetRing>;
using MetaInfo = ChallengeMetaInfo::SerializableData;
using RandomType = ChallengeMetaInfo::RandomType;

// The seed of a match, from its id.
std::int32_t getSeed(const std::string& matchId);
float getRandom(SeededRandom& random, float min, float max);  // min to below max

// ---- varied layouts ----

GameLayout alterAndRandomizeLayout(GameLayout layout, const Transform& clothSpace, std::int32_t seed);
// All balls move by the same small step, and stay on the cloth. The generator goes on to the cue ball.
SeededRandom addPositionalVariance(Balls& balls, std::int32_t seed, const Transform& clothSpace);
// The step of a whole match: for racks that are built from scene balls.
Vec3 positionalVariance(float randNum);
void addAdditionalPositionalVariancetoCueball(const MetaInfo* rules, Balls& balls, SeededRandom& random,
                                              const Transform& clothSpace);
RandomType getRandomType(RandomType layoutsRandomType, SeededRandom& random);
void flipBalls(Balls& balls, RandomType randomType);
Rings alterTargetRings(const Rings& rings, const Transform& clothSpace, RandomType randomType, std::int32_t seed);
std::optional<MetaInfo> alterMetaInfo(const std::optional<MetaInfo>& rules, int numTargetBalls, std::int32_t seed,
                                      RandomType randomType);
std::vector<int> getNewRandomListOfPocketIds(const MetaInfo& rules, int numTargetBalls, std::int32_t seed);
// Before each shot.
void applyPocketVariation(MetaInfo& rules, std::int32_t seed, int shotNumber);
// Target and filling balls change places among themselves.
void shuffleBalls(Balls& balls, std::int32_t seed);

GameLayout::MPoolBall getNewTargetBallToAdd(const std::vector<int>& allBallIds,
                                            const std::vector<int>& existingTargetBallIds, std::int32_t seed,
                                            Vec3 position);
bool canBeATargetBall(int ballId);
bool canBeATargetOrNothingBall(int ballId);
NoStopForce getRingTrap(const GameLayout::MTargetRing& ring);

// ---- racks ----

// Which of these places belong together since balls there touch each other, by index; single ones too.
std::vector<std::set<int>> findRackedGroups(std::span<const Vec3> positions);
bool areBallsArrangedInRackedGroup(std::span<const Vec3> positions);

// ---- the point that the cue strikes ----

// From the point on the spin control, which is 1 at its rim, to the surface of the cue ball, and back.
Vec3 getShotPointPosition(Vec3 spinPoint, Vec3 cuePivotForward, Vec3 cueBallCenter, float ballRadius);
Vec3 get2DShotPosition(Vec3 shotPoint, Vec3 cuePivotForward, Vec3 cueBallCenter);
// Turns a point with the plane in which it lies.
Vec3 getPtInPlane(Vec3 oldNormal, Vec3 newNormal, Vec3 point);

// ---- reports to the developers ----

void notifyServerIfBallMovedOutOfTable(const ShotSimResults& results, int tableSize, const Bounds& validationBounds);
void notifyServerAboutBadPreviewLineSimulation(const std::vector<Ref<PoolBall>>& balls, int tableSize,
                                               const FImpulse& impulse);
void logToServer(const std::string& message);
std::string gameMode();
bool isInGame();

PocketListener* getNearestPocketFrom(Vec3 position, const std::vector<Ref<PocketListener>>& pockets);
std::string formatCurrencyAmount(long long amount);

}  // namespace PoolUtils
