/*
 * Works out the aim, force and spin of a shot and tells which of two shots is easier. The
 * constructor sets the aim first, because the point where the cue strikes is derived from the
 * direction, and then draws force and spin. Searches fill in the cosines and distances afterwards;
 * the comparisons, and the choice of a soft shot in setShotPointAndImpulse, rest on them. What is
 * drawn comes from the shared random source, so two equal calls may give different shots.
 */
#include "game/table/ai/ShotInfo.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/math/Numbers.h"
#include "engine/math/Quat.h"
#include "engine/scene/Transform.h"
#include "game/core/maths/EasingUtil.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"

using namespace TableGeometry;

namespace {

constexpr float NO_SPIN_PROBABILITY = 0.7f;
// Squares, to be compared with a squared length: they stand for distances of 0.3 and 0.8.
constexpr float DIST_1_SQR = 0.09f, DIST_2_SQR = 0.64f;  // no spin below the first, little below the second
constexpr float MIN_BACK_SPIN_FOR_GROUP_1 = 10, MAX_BACK_SPIN_FOR_GROUP_1 = 30;
constexpr float MIN_BACK_SPIN_FOR_GROUP_2 = 30, MAX_BACK_SPIN_FOR_GROUP_2 = 80;

// Speeds and ways of soft straight shots; other kinds take twice the largest.
constexpr float MIN_ACCEL_WHEN_TRYING_TO_MISS = 0.1f, MAX_ACCEL_WHEN_TRYING_TO_JUST_HIT = 0.9f;
constexpr float MIN_DIST_TO_AIM_POINT = 0.1f, MAX_DIST_TO_AIM_POINT = 2.15f;

constexpr float MAX_TARGET_BALL_TO_POCKET_DIST_FOR_CLOSE_SHOT = 0.44f;
constexpr float MAX_WEIGHT = 100;

struct Ease {
    float cosine, distance;
    // Either a fuller hit or a shorter way is enough, the latter only for cuts below 60 degrees.
    // Of cosine 0.9 at distance 1 and cosine 0.6 at distance 0.5, each is better than the other,
    // so the result depends on which one is asked.
    bool isBetterThan(Ease other) const {
        return cosine > other.cosine || (distance < other.distance && cosine > ShotInfo::HIT_ANGLE_COSINE_THRESHOLD);
    }
};
Ease easeOverWholeWay(const ShotInfo& shot) {
    return {shot.isKickShot() ? shot.reboundAngleCosine : shot.hitAngleCosine, shot.totalDistanceToTarget};
}
Ease easeOf(const ShotInfo& shot) {
    return shot.isKickShot() ? easeOverWholeWay(shot) : Ease{shot.hitAngleCosine, shot.targetBallToTargetDistance};
}

}  // namespace

ShotInfo::ShotInfo(std::shared_ptr<RuzuDuzuPlayer> player, Vec3 cueBallPosition, Vec3 aimPoint, ShotType shotType)
    : player(std::move(player)), cueBallPosition(cueBallPosition), shotType(shotType) {
    // The cosine of the hit is still 0 when the force is drawn here, so even a full hit close to
    // the pocket gets a random force until setShotPointAndImpulse is called again.
    setAimPoint(aimPoint);
    setShotPointAndImpulse(false);
}

// ---- aim ----

void ShotInfo::setAimPoint(Vec3 aimPoint, bool setShotPointToDefault) {
    // Without the flag, shotPoint stays where it was computed for the old direction. Pass true, or
    // set the shot point afterwards, when the cue is to strike the middle.
    aim = aimPoint;
    direction = normalize(aimPoint - cueBallPosition);
    if (setShotPointToDefault) setDefaultShotPoint();
}

Vec3 ShotInfo::shotDirection2D() const { return normalize(flatten(direction)); }

ShotInfo& ShotInfo::alterAim(float degrees) {
    // Keeps the distance to the aim point, so that only the direction changes.
    const float reach = distance(aim, cueBallPosition);
    direction = turned(direction, degrees);
    aim = cueBallPosition + direction * reach;
    return *this;
}

void ShotInfo::updatePocket(PocketListener* newPocket) {
    // Only the first pocket is kept, so the original survives however often the pocket is changed.
    if (!originalTargetPocket) originalTargetPocket = pocket;
    pocket = newPocket;
}

PocketListener* ShotInfo::getOriginalPocketBeingAimedAt() const {
    return (originalTargetPocket ? originalTargetPocket : pocket).get();
}

ShotInfo& ShotInfo::alterShotTypeIfRequired(int pocketId) {
    const auto& cue = player->cueStickController;
    const PocketListener* const hole =
        cue && cue->poolEngineManager ? cue->poolEngineManager->getPocket(pocketId) : nullptr;
    // A ball that is struck directly can't go back past the cue ball, so a pocket beside or behind
    // it means that a cushion was used.
    if (hole && isStraightShot() && dot(cueHitDirection(), hole->pocketCenter() - cueBallPosition) <= 0)
        shotType = ShotType::Bank;
    return *this;
}

// ---- force and spin ----

ShotInfo& ShotInfo::setShotPointAndImpulse(bool useDefaultShotPoint) {
    // A nearly full hit close to the pocket is never left to chance: its force follows from the
    // distance, and it gets no spin whatever the argument says.
    if (isNearPerfectStraightShot())
        return changeShotToJustReachTarget(pocket ? std::optional(pocket->target()) : std::nullopt, 0);
    setDefaultShotPoint();
    if (isStraightShot() && !useDefaultShotPoint) drawShotPoint();
    drawImpulse();
    return *this;
}

void ShotInfo::drawShotPoint() {
    const float reachSqr = squaredLength(aim - cueBallPosition);
    if (reachSqr < DIST_1_SQR || sharedRandom().range(0.f, 1.f) < NO_SPIN_PROBABILITY) return;
    const auto& cue = player->cueProgressionItem;
    // The cue's spin is a percentage of 90 degrees: 50 allows 45, which cuts the far range of 30
    // to 80 down to 30 to 45. Both ends are limited, so the range can't turn round, and without a
    // cue item it shrinks to 0, the middle.
    const float limit = cue ? static_cast<float>(cue->spin) * 0.01f * 90 : 0;
    const bool isNear = reachSqr < DIST_2_SQR;
    setBackSpin(sharedRandom().range(std::min(limit, isNear ? MIN_BACK_SPIN_FOR_GROUP_1 : MIN_BACK_SPIN_FOR_GROUP_2),
                                     std::min(limit, isNear ? MAX_BACK_SPIN_FOR_GROUP_1 : MAX_BACK_SPIN_FOR_GROUP_2)));
}

void ShotInfo::drawImpulse() {
    if (isBreakShot())
        shotImpulse = MAX_FORCE;
    else if (isComboShot() || isKickOrBankShot())
        shotImpulse = sharedRandom().range(0.7f, 1.f);
    else
        shotImpulse = sharedRandom().range(0.4f, 0.7f);
}

// Starts from the point that faces the cue and tips it down over the ball's surface about a level
// axis. At 30 degrees it lies half a radius below the middle.
Vec3 ShotInfo::getShotPointWithBackSpin(float degrees) const {
    const Vec3 back = -shotDirection2D();
    return cueBallPosition + (degrees == 0 ? back : angleAxis(degrees, cross(Vec3::up(), back)) * back) * ballRadius;
}

void ShotInfo::setBackSpin(float degrees) { shotPoint = getShotPointWithBackSpin(degrees); }

ShotInfo& ShotInfo::setDefaultShotPoint() {
    setBackSpin(0);
    return *this;
}

Vec3 ShotInfo::getDefaultShotPoint(const RuzuDuzuPlayer& player) {
    return player.cueball()->position() - player.cueStickController->cuePivot->forward() * ballRadius;
}

bool ShotInfo::isApplyingSpin() const { return !equal(shotPoint, getShotPointWithBackSpin(0)); }
float ShotInfo::spinAngle() const { return angle(-shotDirection2D(), shotPoint - cueBallPosition); }

ShotInfo& ShotInfo::setShotImpulse(float value, bool useDefaultShotPoint) {
    if (useDefaultShotPoint) setDefaultShotPoint();
    shotImpulse = clamp01(value);
    return *this;
}

// Keeps the spin. Any force from about 0.48 upwards ends at the limit of 1.
ShotInfo& ShotInfo::amplifyImpulse() { return setShotImpulse(shotImpulse * 2.1f, false); }

// Derives a speed from the length of the way. A straight shot with a way of 1 uses 1 / 2.15, about
// 0.47, of the range; with a `mult` of 1 that is halved to 0.23. Other kinds have twice the range
// and twice the top speed.
ShotInfo& ShotInfo::changeShotToJustReachTarget(std::optional<Vec3> finalTargetPosition, float mult) {
    const float way = std::max(distance(cueBallPosition, aim), MIN_DIST_TO_AIM_POINT) +
                      (finalTargetPosition ? distance(aim, *finalTargetPosition) : 0);
    const float scale = isStraightShot() ? 1 : 2;
    const float speed =
        EasingUtil::easeOutQuad(MIN_ACCEL_WHEN_TRYING_TO_MISS, MAX_ACCEL_WHEN_TRYING_TO_JUST_HIT * scale,
                                way / (MAX_DIST_TO_AIM_POINT * scale * (1 + mult)));
    // The force is a share of the player's strongest shot, so the same speed is a smaller share
    // for a stronger player: 0.6 is 0.2 of a maximum of 3.
    return setShotImpulse(speed / player->getMaxCueBallAccel(false), true);
}

// ---- kinds ----

bool ShotInfo::isNearPerfectStraightShot() const {
    return isStraightShot() && hitAngleCosine > STRAIGHT_SHOT_ANGLE_COSINE &&
           targetBallToTargetDistance < MAX_TARGET_BALL_TO_POCKET_DIST_FOR_CLOSE_SHOT;
}

bool ShotInfo::isEasyShot() const {
    if (!isStraightShot()) return false;
    // Measures from where the ball lies now; the distance noted by the search serves only when the
    // ball or the pocket isn't known.
    if (targetBall && pocket) return distance(targetBall->position(), pocket->pocketCenter()) < 0.175f;
    return targetBallToTargetDistance < 0.15f;
}

// ---- which of two is better ----

bool ShotInfo::isBetterShot(const ShotInfo* other) const {
    if (!other) return true;
    // A straight shot beats every other kind, however hard it is. Ease decides only between two
    // straight shots or two that aren't.
    if (isStraightShot() != other->isStraightShot()) return isStraightShot();
    if (shotType == other->shotType && isBankShot()) return isBetterBankShot(other);
    if (shotType == other->shotType && (isKickShot() || isComboShot())) return isBetterOfKind(shotType, other);
    return easeOf(*this).isBetterThan(easeOf(*other));
}

bool ShotInfo::isBetterOfKind(ShotType kind, const ShotInfo* other) const {
    if (shotType != kind) return other && other->shotType == kind;
    return !other || easeOverWholeWay(*this).isBetterThan(easeOverWholeWay(*other));
}

bool ShotInfo::isBetterBankShot(const ShotInfo* other) const {
    if (!isBankShot()) return other && other->isBankShot();
    return !other || reboundAngleCosine > other->reboundAngleCosine;
}

float ShotInfo::getWeightOfStraightShot(const ShotInfo& shot) {
    if (!shot.isStraightShot()) return shot.hitAngleCosine;
    const float fullness = clamp01((shot.hitAngleCosine + 1) * 0.5f);
    // A full hit over a quarter of the table's length weighs 25. With a cosine of 0.5 the fullness
    // is 0.75, which adds another 25.
    return (shot.targetBallToTargetDistance / PhysicsManager::DEFAULT_TABLE_LENGTH + 1 - fullness) * MAX_WEIGHT;
}
