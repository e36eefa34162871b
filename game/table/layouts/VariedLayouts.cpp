// The part of PoolUtils that varies layouts. The order of the draws, and where numbers are single or double, decide
// whether two machines lay out the same table.
#include <algorithm>
#include <array>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/scene/Transform.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/layouts/ArrayShuffler.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/layouts/RandomPositionPicker.h"
#include "game/table/physics/Geometry.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/physics/PhysicsManager.h"

namespace PoolUtils {
namespace {

constexpr float MIN_POSITIONAL_VARIANCE = 1e-5f, MAX_POSITIONAL_VARIANCE = 0.007f;
// The greatest variance less the least, 0.007 - 0.00001. It has to follow a change of either, or
// positionalVariance would cover another range than addPositionalVariance.
constexpr float POSITION_VARIANCE_DIFF = 0.00699f;

using PocketIds = std::vector<int>;

// The turn is about the up axis, so a step in this direction leaves a ball's height alone.
Vec3 levelDirection(float degrees) { return angleAxis(degrees, Vec3::up()) * Vec3::forward(); }
Vec3 randomDirection(SeededRandom& random) { return levelDirection(static_cast<float>(random.nextDouble()) * 360); }

// The normal has to be of length 1. With the table's centre at z 0, a ball at z 0.3 is 0.3 from
// the plane and moves back by 0.6, to -0.3.
Vec3 mirrored(Vec3 position, Vec3 normal) {
    const float fromPlane = dot(normal, position) - dot(normal, PhysicsManager::TableCenter);
    return position - normal * (2 * fromPlane);
}

bool isFlipped(RandomType type) { return hasFlag(type, RandomType::FlipOverX) || hasFlag(type, RandomType::FlipOverY); }

bool isOfType(const GameLayout::MPoolBall& ball, ChallengeBall::BallType type) {
    return ball.challengeBallConfig && ball.challengeBallConfig->ballType == type;
}

// Moves back by a ball for each one that lies near the way to the new position.
Vec3 getCollisionFreePosition(Vec3 position, const GameLayout::MPoolBall& cueBall, const Balls& balls) {
    const Vec3 from = cueBall.position;
    const Vec3 way = normalize(position - from);
    const float reach = distance(from, position) + BALL_RADIUS;
    Vec3 free = position;
    for (const GameLayout::MPoolBall& ball : balls) {
        const Vec3 offset = ball.position - from;
        // The cue ball is known by its address, so it has to be an element of the list and not a
        // copy.
        if (&ball == &cueBall || squaredLength(offset) > reach * reach) continue;
        const Vec3 nearestOnWay = from + project(offset, way);
        if (squaredLength(nearestOnWay - free) > BALL_RADIUS * BALL_RADIUS) continue;
        // With the cue ball at 0, the wanted place at 0.50 and a ball at 0.52 on the way, the two
        // are within 0.035 of each other, so the place becomes 0.52 - 0.07 = 0.45. Balls later in
        // the list are compared with that new place.
        free = nearestOnWay - way * (2 * BALL_RADIUS);
    }
    return free;
}

// ---- target rings ----

// The quarters of the cloth in which a ring has room: two for one long half, two for the other.
std::array<std::array<Bounds, 2>, 2> getDividedTableBounds(const Transform& clothSpace) {
    const Vec3 size = clothSpace.localScale(), middle = clothSpace.position();
    // A quarter loses a trap radius on each side, so a ring centred in it doesn't reach over its
    // border. A cloth 2 long has quarters 1 long; less 0.48 that leaves 0.52, thus an extent of
    // 0.26.
    const Vec3 extents{(size.x / 2 - 2 * TRAP_RADIUS) / 2, size.y / 2, (size.z / 2 - 2 * TRAP_RADIUS) / 2};
    const Vec3 aside{0, 0, size.z / 4}, along{size.x / 4, 0, 0};
    return {{{Bounds{middle + aside + along, extents}, Bounds{middle + aside - along, extents}},
             {Bounds{middle - aside + along, extents}, Bounds{middle - aside - along, extents}}}};
}

Vec3 randomPositionOnTable(const Bounds& box, const Transform& clothSpace, float radius, std::int32_t seed) {
    return Geometry::ClampPositionInCube(RandomPositionPicker{box, BALL_RADIUS}.getRandomPosition(seed), radius,
                                         clothSpace);
}

Rings flipTargetRings(Rings rings, RandomType randomType) {
    for (GameLayout::MTargetRing& ring : rings) {
        if (hasFlag(randomType, RandomType::FlipOverX)) ring.position = mirrored(ring.position, Vec3::right());
        if (hasFlag(randomType, RandomType::FlipOverY)) ring.position = mirrored(ring.position, Vec3::forward());
    }
    return rings;
}

// ---- pockets ----

PocketIds getFlippedPocketIds(PocketIds ids, RandomType randomType) {
    for (int& id : ids) {
        if (id < 0 || id > 5) continue;
        // Ids 0 to 2 lie on one long rail and 3 to 5 on the other, with 0 opposite 5. This flip
        // reverses the order within a rail and the next one changes the rail; with both, 0 becomes
        // 2 and then 3.
        if (hasFlag(randomType, RandomType::FlipOverX)) id = std::array{2, 1, 0, 5, 4, 3}[static_cast<std::size_t>(id)];
        if (hasFlag(randomType, RandomType::FlipOverY)) id = 5 - id;
    }
    return ids;
}

int getNumberOfPocketsToSelect(const MetaInfo& rules, int numTargetBalls, std::int32_t seed) {
    const int count = static_cast<int>(rules.validPocketIds->size());
    if (rules.invalidatePocketOnSinkingBall) return rules.useSameNumberOfPockets ? count : std::min(6, numTargetBalls);
    // The upper end is exclusive: three pockets give 2 or 3, six give 5, and one stays one.
    return SeededRandom(seed).next(std::max(count - 1, 1), std::min(6, count + 1));
}

// Takes the generator by value and replays it, so a shot's number can be found from the seed and n
// without any state kept between shots. With n 0 nothing is drawn and the result is 0.
int getNthRandomNumber(SeededRandom random, int maxValue, int n) {
    int number = 0;
    for (int i = 0; i < n; ++i) number = random.next(maxValue);
    return number;
}

}  // namespace

GameLayout alterAndRandomizeLayout(GameLayout layout, const Transform& clothSpace, std::int32_t seed) {
    Balls& balls = layout.mPoolBalls;
    std::optional<MetaInfo>& rules = layout.challengeMetaInfo;
    SeededRandom random = addPositionalVariance(balls, seed, clothSpace);
    addAdditionalPositionalVariancetoCueball(rules ? &*rules : nullptr, balls, random, clothSpace);

    const int numTargetBalls = static_cast<int>(std::ranges::count_if(
        balls, [](const auto& ball) { return isOfType(ball, ChallengeBall::BallType::TargetBall); }));
    // A fresh generator from the same seed, so the type doesn't depend on how many numbers the cue
    // ball used up, which differs with the rules.
    SeededRandom typeRandom(seed);
    const RandomType randomType = getRandomType(rules ? rules->randomType : RandomType::Default, typeRandom);
    flipBalls(balls, randomType);
    layout.mTargetRings = alterTargetRings(layout.mTargetRings, clothSpace, randomType, seed);
    rules = alterMetaInfo(rules, numTargetBalls, seed, randomType);
    layout.name.clear();
    return layout;
}

SeededRandom addPositionalVariance(Balls& balls, std::int32_t seed, const Transform& clothSpace) {
    SeededRandom random(seed);
    const Vec3 direction = randomDirection(random);
    const Vec3 step = direction * getRandom(random, MIN_POSITIONAL_VARIANCE, MAX_POSITIONAL_VARIANCE);
    // One step for all keeps the gaps between balls, so a rack stays together; a ball that is
    // clamped at the edge may move less than the rest.
    for (GameLayout::MPoolBall& ball : balls)
        ball.position = Geometry::ClampPositionInCube(ball.position + step, BALL_RADIUS, clothSpace);
    return random;
}

Vec3 positionalVariance(float randNum) {
    // One number gives both length and angle: 0.01 leaves 0.00301 after the modulo, so the step is
    // 0.00302 long at 0.01 degrees. For a negative number fmod keeps the sign, but the step stays
    // shorter than 0.007.
    const float size = std::fmod(randNum, POSITION_VARIANCE_DIFF) + MIN_POSITIONAL_VARIANCE;
    return levelDirection(std::fmod(randNum, 360.0f)) * size;
}

void addAdditionalPositionalVariancetoCueball(const MetaInfo* rules, Balls& balls, SeededRandom& random,
                                              const Transform& clothSpace) {
    if (!rules || !rules->canRandomlyShiftCueball()) return;
    const auto cueBall = std::ranges::find(balls, 0, &GameLayout::MPoolBall::id);
    if (cueBall == balls.end()) return logAssertion("No cueball in the layout??");
    const Vec3 direction = randomDirection(random);
    const float way = rules->cueballRadiusOfMovement * static_cast<float>(random.nextDouble());
    // Clamped first, so that the search for a free place starts on the cloth and goes back towards
    // the cue ball's old place.
    const Vec3 wanted = Geometry::ClampPositionInCube(cueBall->position + direction * way, BALL_RADIUS, clothSpace);
    cueBall->position = getCollisionFreePosition(wanted, *cueBall, balls);
}

RandomType getRandomType(RandomType layoutsRandomType, SeededRandom& random) {
    switch (layoutsRandomType) {
        case RandomType::Default:
            // Default draws nothing. It differs from NoRandomization: alterTargetRings and
            // alterMetaInfo give it new ring places and new pockets.
            return RandomType::Default;
        case RandomType::FlipOverX:
        case RandomType::FlipOverY:
            return random.next(0, 2) ? RandomType::NoRandomization : layoutsRandomType;
        case RandomType::FlipOverXAndY:
            // Each outcome has one chance in four. The order of the array decides what a seed
            // gives, so it matters as much as the order of the draws.
            return std::array{RandomType::FlipOverX, RandomType::FlipOverY, RandomType::FlipOverXAndY,
                              RandomType::NoRandomization}[static_cast<std::size_t>(random.next(0, 4))];
        default:
            return RandomType::NoRandomization;
    }
}

// FlipOverX alone leaves the balls in place; it mirrors the rings and the pocket ids.
void flipBalls(Balls& balls, RandomType randomType) {
    if (!hasFlag(randomType, RandomType::FlipOverY)) return;
    for (GameLayout::MPoolBall& ball : balls) ball.position = mirrored(ball.position, Vec3::forward());
}

Rings alterTargetRings(const Rings& rings, const Transform& clothSpace, RandomType randomType, std::int32_t seed) {
    if (rings.empty() || hasFlag(randomType, RandomType::NoRandomization)) return rings;
    if (isFlipped(randomType)) return flipTargetRings(rings, randomType);
    const auto quarters = getDividedTableBounds(clothSpace);
    std::array<std::size_t, 2> picks{};
    Rings placed = rings;
    for (std::size_t i = 0; i < placed.size(); ++i) {
        const std::size_t side = i & 1;
        // Rings 0 and 2 get the two quarters of one half, 1 and 3 those of the other; ring 4
        // starts again with the first quarter.
        const Bounds& box = quarters[side][picks[side]++ % 2];
        // The seed is the same for each ring, so they take the same spot within their quarters,
        // and the quarter alone sets them apart.
        placed[i].position = flatten(randomPositionOnTable(box, clothSpace, TRAP_RADIUS, seed));
        placed[i].radius = TRAP_RADIUS;
    }
    return placed;
}

std::optional<MetaInfo> alterMetaInfo(const std::optional<MetaInfo>& rules, int numTargetBalls, std::int32_t seed,
                                      RandomType randomType) {
    if (!rules || !rules->validPocketIds || !rules->usePocketRule || hasFlag(randomType, RandomType::NoRandomization))
        return rules;
    std::optional<MetaInfo> altered = rules;
    altered->validPocketIds = isFlipped(randomType) ? getFlippedPocketIds(*rules->validPocketIds, randomType)
                                                    : getNewRandomListOfPocketIds(*rules, numTargetBalls, seed);
    return altered;
}

std::vector<int> getNewRandomListOfPocketIds(const MetaInfo& rules, int numTargetBalls, std::int32_t seed) {
    constexpr auto isLeft = [](int id) { return id < 3; };
    PocketIds chosen = ArrayShuffler<int>({0, 1, 2, 3, 4, 5}, seed).shuffle();
    chosen.resize(static_cast<std::size_t>(getNumberOfPocketsToSelect(rules, numTargetBalls, seed)));
    const auto left = std::ranges::count_if(chosen, isLeft), all = std::ssize(chosen);
    if (all < 2 || (left > 0 && left < all)) return chosen;

    // All lie on one long rail: one of them moves to the other.
    SeededRandom random(seed);
    chosen.erase(chosen.begin() + random.next(0, static_cast<int>(all)));
    // The other rail has no chosen pocket yet, so the new id can't be a duplicate. Of 0 and 2 one
    // goes, and 3, 4 or 5 is added at the end.
    chosen.push_back(random.next(0, 3) + (left > 0 ? 3 : 0));
    return chosen;
}

void applyPocketVariation(MetaInfo& rules, std::int32_t seed, int shotNumber) {
    using enum ChallengeMetaInfo::PocketVariation;
    if (rules.pocketVariation == None || !rules.validPocketIds || rules.validPocketIds->empty()) return;
    PocketIds& ids = *rules.validPocketIds;
    if (rules.pocketVariation == Random) {
        const PocketIds all{0, 1, 2, 3, 4, 5};
        const int size = static_cast<int>(ids.size());
        // Two pockets of six have 15 combinations; the shot's number picks one, whatever the ids
        // were before.
        const int choices = MathUtil::getNumberOfCombinations(size, all);
        ids =
            MathUtil::getNthCombinationOfSizeK(getNthRandomNumber(SeededRandom(seed), choices, shotNumber), size, all);
        return;
    }
    // Works from the current ids, so each call turns the pockets one step further and belongs to
    // exactly one shot. Adding 5 modulo 6 is a step back: 0 becomes 5, and 5 becomes 4.
    for (int& id : ids) id = (id + (rules.pocketVariation == RotateClockwise ? 1 : 5)) % 6;
}

void shuffleBalls(Balls& balls, std::int32_t seed) {
    std::vector<GameLayout::MPoolBall*> moved;
    std::vector<Vec3> places;
    for (GameLayout::MPoolBall& ball : balls) {
        if (!isOfType(ball, ChallengeBall::BallType::TargetBall) &&
            !isOfType(ball, ChallengeBall::BallType::NothingBall))
            continue;
        moved.push_back(&ball);
        places.push_back(ball.position);
    }
    places = ArrayShuffler<Vec3>(places, seed).shuffle();
    for (std::size_t i = 0; i < moved.size(); ++i) moved[i]->position = places[i];
}

bool canBeATargetOrNothingBall(int ballId) { return ballId != 0 && ballId != 8; }
bool canBeATargetBall(int ballId) { return canBeATargetOrNothingBall(ballId) && ballId != NOTHING_BALL_ID; }

GameLayout::MPoolBall getNewTargetBallToAdd(const std::vector<int>& allBallIds,
                                            const std::vector<int>& existingTargetBallIds, std::int32_t seed,
                                            Vec3 position) {
    std::vector<int> candidates, free;
    for (const int id : allBallIds) {
        if (!canBeATargetBall(id)) continue;
        candidates.push_back(id);
        if (std::ranges::find(existingTargetBallIds, id) == existingTargetBallIds.end() &&
            std::ranges::find(free, id) == free.end())
            free.push_back(id);
    }
    // With all ids in use one of them is repeated; unlike free, candidates keeps the duplicates of
    // allBallIds.
    if (free.empty()) free = candidates;
    GameLayout::MPoolBall ball;
    // allBallIds needs at least one id that passes canBeATargetBall, as the size is a divisor
    // here. Seed 7 with 3, 5 and 9 free gives index 1, thus ball 5.
    ball.id = free.at(static_cast<std::size_t>(seed) % free.size());
    ball.position = position;
    ball.challengeBallConfig.emplace();
    return ball;
}

NoStopForce getRingTrap(const GameLayout::MTargetRing& ring) {
    return {ring.position, ring.radius.value_or(TRAP_RADIUS)};
}

}  // namespace PoolUtils
