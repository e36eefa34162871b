// Reads the reports of a trial, in the order of time, for the few facts that a search needs.
#include <algorithm>

#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotPreview.h"

using namespace TableGeometry;

namespace PhysicsSimUtils {

namespace {

using Place = std::optional<Vec3>;
using Body = PoolBallPhysicsBody;

// Null for a report of another kind, which is how the loops below pick out what they read. The
// pointer is borrowed: the trial owns the report.
template<class Report>
const Report* as(const std::shared_ptr<const SimProgress>& report) {
    return dynamic_cast<const Report*>(report.get());
}

bool anyBall(const Body&) { return true; }
bool cueBall(const Body& ball) { return ball.isCueBall(); }
bool objectBall(const Body& ball) { return !ball.isCueBall(); }
auto ballWithId(int id) {
    return [id](const Body& ball) { return ball.id == id; };
}

// With the ball as it was at that moment.
void forEachCushionContact(const SimCollision& collision, const auto& visit) {
    // Contacts with other parts of the table are left out; only the boundary counts as a cushion.
    for (const auto& contact : collision.ballTableCollisionResults)
        if (contact.simCollisionResult.type == BallTableCollisionType::BallTableBoundary)
            visit(contact.progressReportingCollisionResult);
}
void forEachCushionContact(const ShotSimResults& trial, const auto& visit) {
    for (const auto& report : trial.shotResults)
        if (const auto* const collision = as<SimCollision>(report)) forEachCushionContact(*collision, visit);
}

Place firstCushionContact(const SimCollision& collision, const auto& isWanted) {
    Place place;
    forEachCushionContact(collision, [&](const BallTableCollisionResult& contact) {
        // The visit can't be stopped early, so `!place` is what keeps the first contact from being
        // overwritten by later ones.
        if (!place && isWanted(*contact.ball)) place = contact.collisionBallPosition.to<Vec3>();
    });
    return place;
}

// The wanted ball's own centre at the contact, not the point of touch, and the id of the ball it
// met.
struct BallContact {
    Vec3 position;
    int otherId;
};
// The wanted ball may stand on either side of a pair, so both are tried. When both fit, `ball1` is
// taken.
std::optional<BallContact> firstBallContact(const SimCollision& collision, const auto& isWanted) {
    for (const auto& contact : collision.ballBallCollisionResults) {
        const BallBallCollisionResult& pair = contact.progressReportingCollisionResult;
        if (isWanted(*pair.ball1)) return BallContact{pair.ball1->position.to<Vec3>(), pair.ball2->id};
        if (isWanted(*pair.ball2)) return BallContact{pair.ball2->position.to<Vec3>(), pair.ball1->id};
    }
    return {};
}
Place placeOf(const std::optional<BallContact>& contact) { return contact ? Place(contact->position) : Place(); }
Vec3 placeOf(const SimBallPocketed& pot) { return pot.pocketBall.progressReportingSimBall->position.to<Vec3>(); }

// The rails on the two sides of a pocket have its id and the one before.
int railBefore(int pocketId) { return (pocketId + 5) % 6; }

// For pocket 0, an object ball on rails 1 to 4 counts, and one on 0 or 5 doesn't. The cue ball's
// contacts are ignored.
bool hitNonAdjacentRail(int pocketId, const SimCollision& collision) {
    bool isHit = false;
    forEachCushionContact(collision, [&](const BallTableCollisionResult& contact) {
        isHit |= objectBall(*contact.ball) && contact.railId != pocketId && contact.railId != railBefore(pocketId);
    });
    return isHit;
}

// The flags only gather: a later pot never clears what an earlier one has set.
void notePot(CushionPotResult& result, const SimBallPocketed& pot, int expectedPocketId) {
    const bool isCueBall = pot.pocketBall.simBall->isCueBall();
    result.scratched |= isCueBall;
    result.pocketedTargetBall |= !isCueBall;
    result.inWrongPocket |= !isCueBall && pot.pocketInd != expectedPocketId;
}

// A ball's first cushion, and the next thing that it meets.
struct Rebound {
    Place bounce, next;
    // `result()` reads both places without a check, so this must hold before it is called.
    bool isKnown() const { return bounce && next; }
    CushionBounce result() const { return {*bounce, towards(*bounce, *next)}; }
    // A pot ends the way only after a bounce. A ball that drops without touching a cushion leaves
    // the rebound unknown, and a next place already found is kept.
    void endAt(const SimBallPocketed& pot) {
        if (bounce && !next) next = placeOf(pot);
    }
};

// Looks at the positions in the periodic updates alone, over the whole trial, so a pass that falls
// between two updates goes unnoticed.
bool passesNear(const ShotSimResults& trial, int ballId, Vec3 destination) {
    for (const auto& report : trial.shotResults)
        if (const auto* const update = as<SimPeriodicUpdate>(report))
            for (const SimPoolPhysicsBodyWrapper& ball : update->balls) {
                const Body& now = *ball.progressReportingSimBall;
                if (now.id == ballId && squaredLength(now.position.to<Vec3>() - destination) < MIN_PROXIMITY_DIST_SQR)
                    return true;
            }
    return false;
}

std::optional<StrategicPlaySimResult> towardsDestination(const Rebound& way, const ShotSimResults& trial, int ballId,
                                                         Vec3 destination) {
    if (!way.isKnown()) return {};
    return StrategicPlaySimResult{way.result(), passesNear(trial, ballId, destination)};
}

// In a trial with two balls.
Vec3 startOfTargetBall(const ShotSimResults& trial) { return trial.ballsStateBeforeShot.at(1).position.to<Vec3>(); }

}  // namespace

// Follows the cue ball to its first cushion and on to whatever it meets next: a cushion, the
// target ball or a pocket. Until it touches the target ball nothing else moves, so `anyBall`
// stands for the cue ball there. The loop runs to the end even when the way is known, because pots
// and stray rails may come later. Gives nothing when a ball is met before a cushion, or when
// nothing follows the bounce.
std::optional<KickSimResult> processKickShotSimulationResults(const ShotSimResults& trial, int expectedPocketId) {
    KickSimResult result;
    Rebound way;
    for (const auto& report : trial.shotResults) {
        // Pots are read before the way is looked at, so that one which ends the way is noted as
        // well.
        if (const auto* const pot = as<SimBallPocketed>(report)) {
            notePot(result, *pot, expectedPocketId);
            if (cueBall(*pot->pocketBall.simBall))
                way.endAt(*pot);
            else
                result.pocketedTargetBallFinalPosition = placeOf(*pot);
        }
        const auto* const collision = as<SimCollision>(report);
        if (!collision) continue;
        if (way.isKnown()) {
            result.hitNonAdjacentRailToPocket |= hitNonAdjacentRail(expectedPocketId, *collision);
            continue;
        }
        (way.bounce ? way.next : way.bounce) = firstCushionContact(*collision, anyBall);
        if (!way.bounce) return {};  // a ball came before the cushion
        if (way.next) continue;
        result.touchedTargetBall = true;
        way.next = placeOf(firstBallContact(*collision, cueBall));
    }
    if (!way.isKnown()) return {};
    // Assigns the base part alone; the flags gathered in the loop stay as they are.
    static_cast<CushionBounce&>(result) = way.result();
    // At a touch, the line from the cue ball's centre to the target ball's is the direction in
    // which the target ball leaves.
    result.targetBallShotDirection = towards(*way.next, startOfTargetBall(trial));
    return result;
}

// Like the kick reader, but follows the object ball: its first cushion, then the next cushion,
// ball or pocket. The cue ball's strike comes before the bounce and so can't end the way. Gives
// nothing when the object ball meets no cushion, or nothing after it.
std::optional<BankSimResult> processBankShotSimulationResults(const ShotSimResults& trial, int expectedPocketId) {
    BankSimResult result;
    Rebound way;
    for (const auto& report : trial.shotResults) {
        if (const auto* const pot = as<SimBallPocketed>(report)) {
            notePot(result, *pot, expectedPocketId);
            if (objectBall(*pot->pocketBall.simBall)) way.endAt(*pot);
        }
        const auto* const collision = as<SimCollision>(report);
        if (!collision) continue;
        // Rails are checked only once the way is known, since the cushion that a bank uses on
        // purpose may well lie away from the pocket.
        if (way.isKnown()) {
            result.hitNonAdjacentRailToPocket |= hitNonAdjacentRail(expectedPocketId, *collision);
            continue;
        }
        result.touchedTargetBall = true;
        (way.bounce ? way.next : way.bounce) = firstCushionContact(*collision, objectBall);
        if (way.bounce && !way.next) way.next = placeOf(firstBallContact(*collision, objectBall));
    }
    if (!way.isKnown()) return {};
    static_cast<CushionBounce&>(result) = way.result();
    // Two straight pieces, start to bounce and bounce to the next thing met. With 0.4 and 0.7 it
    // is 1.1, however far the ball rolls afterwards.
    result.distanceTravelled = distance(startOfTargetBall(trial), *way.bounce) + distance(*way.bounce, *way.next);
    return result;
}

// Follows the cue ball off its first cushion, with `ballId` as the only ball it may meet next. The
// loop can stop as soon as the way is known, because `passesNear` reads the trial again from its
// start.
std::optional<StrategicPlaySimResult> processKickShotToJustReachTargetSimulationResults(const ShotSimResults& trial,
                                                                                        Vec3 destination, int ballId) {
    Rebound way;
    for (const auto& report : trial.shotResults) {
        if (const auto* const pot = as<SimBallPocketed>(report); pot && cueBall(*pot->pocketBall.simBall))
            way.endAt(*pot);
        if (way.isKnown()) break;
        const auto* const collision = as<SimCollision>(report);
        if (!collision) continue;
        (way.bounce ? way.next : way.bounce) = firstCushionContact(*collision, cueBall);
        if (way.isKnown()) break;
        const auto contact = firstBallContact(*collision, cueBall);
        // The first collision has to bring the cue ball to a cushion, and a touch of any other
        // ball spoils the kick.
        if (!way.bounce || (contact && contact->otherId != ballId)) return {};
        way.next = placeOf(contact);
    }
    return towardsDestination(way, trial, ballId, destination);
}

std::optional<StrategicPlaySimResult> processBankShotToJustReachTargetSimulationResults(const ShotSimResults& trial,
                                                                                        Vec3 destination, int ballId) {
    // An empty optional also differs from `ballId`, so a cue ball that hits nothing is turned away
    // here too.
    if (firstBallHit(trial) != ballId) return {};
    Rebound way;
    bool isStruck = false;
    for (const auto& report : trial.shotResults) {
        if (const auto* const pot = as<SimBallPocketed>(report); pot && pot->pocketBall.simBall->id == ballId)
            way.endAt(*pot);
        if (way.isKnown()) break;
        const auto* const collision = as<SimCollision>(report);
        if (!collision) continue;
        // Everything up to and including the cue ball's strike is passed over; otherwise that
        // strike would look like a ball met before the cushion.
        if (!isStruck) {
            isStruck = firstBallContact(*collision, cueBall).has_value();
            continue;
        }
        const Place cushion = firstCushionContact(*collision, ballWithId(ballId));
        const Place ball = placeOf(firstBallContact(*collision, ballWithId(ballId)));
        // After the bounce, a cushion goes before a ball reported in the same collision. Before
        // it, any ball contact means no bank: strike, cushion, ball gives a way, while strike,
        // ball gives none. A collision without this ball changes nothing.
        if (way.bounce)
            way.next = cushion ? cushion : ball;
        else if (ball)
            return {};
        else
            way.bounce = cushion;
    }
    return towardsDestination(way, trial, ballId, destination);
}

// Cushions on the way don't matter: a kick gives the ball it reaches after its bounces. Empty when
// the cue ball touches none.
std::optional<int> firstBallHit(const ShotSimResults& trial) {
    for (const auto& report : trial.shotResults)
        if (const auto* const collision = as<SimCollision>(report))
            if (const auto contact = firstBallContact(*collision, cueBall)) return contact->otherId;
    return {};
}

// The first collision report alone decides, hence the return inside the loop. When it holds both a
// ball and a cushion contact of the cue ball, the cushion counts; a trial without collisions gives
// false.
bool didCueballHitRailFirst(const ShotSimResults& trial) {
    for (const auto& report : trial.shotResults)
        if (const auto* const collision = as<SimCollision>(report))
            return firstCushionContact(*collision, cueBall).has_value();
    return false;
}

// A null `ball` counts the contacts of all balls. Each object ball contact overwrites the speed,
// so the last one remains; the cue ball adds to the count but leaves the speed alone.
RailContacts getNumRailsHit(const ShotSimResults& trial, const PoolBall* ball) {
    RailContacts contacts;
    forEachCushionContact(trial, [&](const BallTableCollisionResult& contact) {
        if (ball && contact.ball->id != ball->id) return;
        ++contacts.count;
        if (objectBall(*contact.ball))
            contacts.sqrVelocity = static_cast<float>(lengthSquared(contact.ball->linearVelocity));
    });
    return contacts;
}

// The squared speed of the first ball to arrive, be it at the given rail or in a pocket. A pot
// that is reported sooner ends the search whatever `railId` is. Empty when neither happens.
std::optional<float> hitRailWithMinForce(const ShotSimResults& trial, int railId) {
    const Body* arriving = nullptr;
    for (const auto& report : trial.shotResults) {
        if (const auto* const pot = as<SimBallPocketed>(report))
            arriving = pot->pocketBall.progressReportingSimBall.get();
        if (const auto* const collision = as<SimCollision>(report))
            forEachCushionContact(*collision, [&](const BallTableCollisionResult& contact) {
                if (!arriving && contact.railId == railId) arriving = contact.ball.get();
            });
        if (arriving) return static_cast<float>(lengthSquared(arriving->linearVelocity));
    }
    return {};
}

// Both jaws must be touched close to the pocket, in either order and by whichever balls: for
// pocket 0 these are rails 0 and 5. Contacts further along the same rails don't count.
bool didRicochetBetweenPocketRails(const PocketListener& pocket, const ShotSimResults& trial) {
    bool atFirstJaw = false, atSecondJaw = false;
    forEachCushionContact(trial, [&](const BallTableCollisionResult& contact) {
        if (!isNearPocket(pocket, contact.collisionBallPosition)) return;
        atFirstJaw |= contact.railId == pocket.id;
        atSecondJaw |= contact.railId == railBefore(pocket.id);
    });
    return atFirstJaw && atSecondJaw;
}

}  // namespace PhysicsSimUtils

// ---- whether a kick or bank does what the player wants ----

bool CushionPotResult::canUseShot(bool missPocket, bool canScratch) const {
    // Comes first because a scratch rules out a wanted miss just as it does a pot.
    if (scratched && !canScratch) return false;
    // For a miss, a target ball in any pocket is too much, even in the wrong one.
    return missPocket ? !pocketedTargetBall && touchedTargetBall
                      : pocketedTargetBall && !inWrongPocket && !hitNonAdjacentRailToPocket;
}

KickShotDifficulty KickSimResult::getDifficulty(bool isKickPreviewLineTouchingTargetBall, float dotProduct) {
    using enum KickShotDifficulty;
    // A bounce this close to the target ball is the easiest level whatever the cut. Otherwise the
    // cosine decides, with the limits included: a cut of 30 degrees has 0.866, below 0.9063 but
    // above 0.7071, and so is Lvl3.
    if (isKickPreviewLineTouchingTargetBall) return Lvl1;
    return dotProduct >= Lvl2Threshold ? Lvl2 : dotProduct >= Lvl3Threshold ? Lvl3 : Lvl4;
}

bool KickSimResult::canUseShot(const ShotContext& shotContext, const PoolBall& targetBall) const {
    const PreviewLineConfig& lines = shotContext.player->cueStickController->shotPreviewer->previewLineConfig;
    // Whether the line reaches the ball is judged by length alone, from the bounce to the ball's
    // centre.
    const bool isInPreview = squaredLength(bouncePosition - targetBall.position()) <= lines.kickLineLengthSqr();
    const KickShotDifficulty difficulty = getDifficulty(isInPreview, dot(bounceDirection, targetBallShotDirection));
    // A target ball that isn't potted has no final position to measure to, so its way counts as 0.
    const float waySqr =
        pocketedTargetBall ? squaredLength(pocketedTargetBallFinalPosition - targetBall.position()) : 0;
    return canUseShot(shotContext.missShot(difficulty, waySqr), shotContext.canScratch);
}

bool BankSimResult::canUseShot(const ShotContext& shotContext) const {
    // A way exactly at the threshold is already the harder level.
    const bool isShort = distanceTravelled < MatchBotConfig::AIRulesConfig::bankShotTargetBallDistanceThreshold();
    return canUseShot(shotContext.missShot(isShort ? BankShotDifficulty::Lvl1 : BankShotDifficulty::Lvl2),
                      shotContext.canScratch);
}
