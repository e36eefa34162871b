/*
 * Plays a shot and writes the points of the preview lines into the shared paths. Points come from
 * two sources: recordBalls adds the current positions after each group of steps, and the collision
 * handlers add the exact centres at a contact, where one line ends and the next begins. The
 * contact counters decide which line a ball is drawing, and the done flags say when it needs no
 * more points. A ball whose line is complete is usually frozen, and once the cue, target and combo
 * flags are all set the whole run stops.
 */
#include "game/table/physics/simulation/PartialPoolPhysicsSimulator.h"

#include <stdexcept>

namespace {

// Together these limit a run to 4010 steps. A run that reaches the limit still counts as
// successful, even if balls are moving.
constexpr int stepsPerPoint = 10, maxPoints = 401;
// What lies outside has left the table's surroundings.
constexpr FBounds playBounds(FVector3::zero, {Fix64(5), Fix64(2), Fix64(3)});

// The lengths are meant for drawing, so single precision is enough.
bool isLonger(const PreviewPaths::Points& line, const FVector3& end, float length) {
    // Measures the straight distance from the first point, not the length along the line, so the
    // line must already have a point. Squaring would hide a negative length; callers rule out
    // lengths of zero or less beforehand.
    const FVector3& start = line.front();
    const float x = static_cast<float>(start.x) - static_cast<float>(end.x);
    const float y = static_cast<float>(start.y) - static_cast<float>(end.y);
    const float z = static_cast<float>(start.z) - static_cast<float>(end.z);
    return x * x + y * y + z * z > length * length;
}

void freeze(PoolBallPhysicsBody& ball) {
    // disablePhysics lowers the ball each time it is called, so a ball that was already taken off
    // must not go through it again. A ball that sleeps on the table stays where it is.
    if (!ball.isSleeping) ball.disablePhysics();
}

// The centre of one of the two balls when they touched.
FVector3 centerAtContact(const BallBallCollisionResult& collision, const BallBody& ball) {
    // The normal points to ball1, so the centre of ball2 lies on the other side of the contact.
    const FVector3 towardsBall = ball == collision.ball1 ? collision.normal : -collision.normal;
    return collision.contactPoint + towardsBall * ball->radius;
}

const BallBody& otherBall(const BallBallCollisionResult& collision, const BallBody& ball) {
    return ball == collision.ball1 ? collision.ball2 : collision.ball1;
}

// Runs before the base class is built, because the constructor then takes the first ball as the
// cue ball, which an empty list doesn't have.
const BallBodies& checked(const BallBodies& balls) {
    if (balls.empty()) throw std::invalid_argument("a preview needs a cue ball");
    return balls;
}

}  // namespace

PartialPoolPhysicsSimulator::PartialPoolPhysicsSimulator(PreviewPaths& paths, const PreviewLineLengths& lengths,
                                                         std::shared_ptr<const PoolTablePhysicsBody> table,
                                                         std::stop_token token)
    : PoolPhysicsSimulation(checked(paths.simBalls), std::move(table), std::move(token)),
      paths(paths),
      lengths(lengths),
      cueBall(balls.front()) {}

bool PartialPoolPhysicsSimulator::simulateShot(const FImpulse& strike) {
    // The strike comes first, since recordCueBall closes the line of a ball that sleeps. The point
    // recorded next is the start of the aim line, before any step.
    hitWithCueStick(*cueBall, strike);
    recordCueBall();
    for (int i = 0; i < maxPoints; i++) {
        for (int step = 0; step < stepsPerPoint; step++) {
            simulateOneStep();
            if (isComplete()) break;
        }
        // Also runs after an early break, so the final positions are recorded. The second check
        // below notices lines that this call has completed.
        recordBalls();
        if (isComplete()) break;
    }
    return !isCancelled();
}

bool PartialPoolPhysicsSimulator::isComplete() {
    // This check also acts: it stops the balls when the run is cancelled or the lines are
    // complete. The target and combo flags start as true, so a cue ball that finishes without
    // meeting a ball ends the run too.
    if (isCancelled() || (cueBallDone && targetDone && comboDone)) forceStopAllBalls();
    for (const BallBody& ball : balls) {
        if (!ball->isSleeping && !ball->isFlying && !playBounds.contains(ball->position)) {
            freeze(*ball);
            paths.movedOutOfRoom = true;
        }
        if (!ball->isSleeping) return false;
    }
    return true;
}

void PartialPoolPhysicsSimulator::onStepDone(const std::vector<BallBallCollisionResult>& ballBall,
                                             const std::vector<BallTableCollisionResult>& cushions) {
    // Ball contacts are handled before cushions. If the cue ball meets both in one step, the
    // cushion handler already sees a ball count of 1 and treats the cushion as part of the
    // deflection.
    for (const auto& collision : ballBall) onBallsCollided(collision);
    for (const auto& collision : cushions) onCushionHit(collision);
    if (cueBallContacts.total() > 0) paths.cueballHitTargetBallOrRail = true;
}

void PartialPoolPhysicsSimulator::onBallsCollided(const BallBallCollisionResult& collision) {
    const bool withCueBall = collision.containsCueball();
    // The handlers rely on the counters as they were before this contact, so the counts are raised
    // only at the end. A second ball contact of the cue ball takes both balls off.
    if (withCueBall && cueBallContacts.balls == 0) {
        onCueBallHitBall(collision);
    } else if (withCueBall) {
        freeze(*collision.ball1);
        freeze(*collision.ball2);
    }
    if (startsComboLine(collision)) startComboLine(collision);
    if (!paths.targetBall && withCueBall) startTargetLine(collision);
    // The contact that makes a target or combo ball counts for it.
    cueBallContacts.balls += withCueBall;
    targetContacts.balls += collision.contains(paths.targetBall);
    comboContacts.balls += collision.contains(paths.comboBall);
}

void PartialPoolPhysicsSimulator::onCushionHit(const BallTableCollisionResult& collision) {
    if (collision.ball == cueBall && cueBallContacts.cushions == 0) onCueBallHitCushion(collision);
    if (collision.ball == paths.targetBall && canDrawBankLine())
        onTargetBallHitCushion(collision.collisionBallPosition);
    cueBallContacts.cushions += collision.ball->isCueBall();
    targetContacts.cushions += collision.ball == paths.targetBall;
    comboContacts.cushions += collision.ball == paths.comboBall;
}

void PartialPoolPhysicsSimulator::onCueBallHitBall(const BallBallCollisionResult& collision) {
    const FVector3 position = centerAtContact(collision, cueBall);
    // The contact ends the aim line, or the kick line if a cushion came first, and the same point
    // begins the deflection. The lines are named explicitly because the counters don't include
    // this contact yet.
    if (cueBallContacts.cushions == 0)
        extendAimLine(position);
    else
        extendCueBallDeflection(position, &paths.kickLinePositions);
    extendCueBallDeflection(position, &paths.cueballReflectionPositions);
}

void PartialPoolPhysicsSimulator::onCueBallHitCushion(const BallTableCollisionResult& collision) {
    const bool beforeAnyBall = cueBallContacts.balls == 0;
    if (beforeAnyBall)
        extendAimLine(collision.collisionBallPosition);
    else
        extendCueBallDeflection(collision.collisionBallPosition, &paths.cueballReflectionPositions);
    paths.kickLineTableCollisionNormal = collision.normal;
    // A cushion before any ball turns the aim line into a kick line. A cushion after a ball ends
    // the drawing of the cue ball.
    if (!cueBallDone && beforeAnyBall)
        return extendCueBallDeflection(collision.collisionBallPosition, &paths.kickLinePositions);
    cueBallDone = true;
    freeze(*cueBall);
}

void PartialPoolPhysicsSimulator::onTargetBallHitCushion(const FVector3& position) {
    // Reopens the line, as extendTargetLine adds nothing while the flag is set. With only the cue
    // ball's contact counted, the cushion is also the end of the target line.
    targetDone = false;
    paths.targetBallCollisionType = PreviewPaths::CollisionType::Rail;
    if (targetContacts.total() <= 1) extendTargetLine(position);
    extendTargetDeflection(position, targetContacts.balls > 1);
    if (targetDone) freeze(*paths.targetBall);
}

void PartialPoolPhysicsSimulator::startTargetLine(const BallBallCollisionResult& collision) {
    paths.targetBall = otherBall(collision, cueBall);
    // The flag has been true until now and must be cleared before the first point can be added; it
    // stays set if no target line is wanted.
    targetDone = lengths.targetLine <= 0;
    extendTargetLine(centerAtContact(collision, paths.targetBall));
    if (targetDone) freeze(*paths.targetBall);
}

bool PartialPoolPhysicsSimulator::startsComboLine(const BallBallCollisionResult& collision) const {
    // The target ball must hit another object ball before its own deflection has begun; after a
    // bank no combo line starts.
    return !paths.comboBall && paths.targetBall && collision.contains(paths.targetBall) &&
           !collision.containsCueball() && paths.targetBallReflectionPositions.empty();
}

void PartialPoolPhysicsSimulator::startComboLine(const BallBallCollisionResult& collision) {
    paths.comboBall = otherBall(collision, paths.targetBall);
    paths.targetBallCollisionType = PreviewPaths::CollisionType::Ball;
    comboDone = lengths.comboLine <= 0;
    const FVector3 targetPosition = centerAtContact(collision, paths.targetBall);
    extendTargetLine(targetPosition);
    extendTargetDeflection(targetPosition, true);
    recordComboBall(centerAtContact(collision, paths.comboBall));
    // recordComboBall returns early when no combo line is wanted, so the combo ball is frozen here
    // as well.
    if (targetDone) freeze(*paths.targetBall);
    if (comboDone) freeze(*paths.comboBall);
}

bool PartialPoolPhysicsSimulator::canDrawBankLine() const {
    return lengths.bankLine > 0 && paths.targetBall && !paths.comboBall && targetContacts.cushions == 0;
}

bool PartialPoolPhysicsSimulator::canDrawTargetBallDeflection() const {
    // The cue ball's contact is included in the count. One ball and one cushion is a bank and may
    // be drawn, as may two balls without a cushion; a second cushion, a third ball, or two balls
    // and a cushion end the line.
    if (targetContacts.balls < 2) return targetContacts.cushions < 2;
    return targetContacts.balls == 2 && targetContacts.cushions < 1;
}

void PartialPoolPhysicsSimulator::recordBalls() {
    recordCueBall();
    recordTargetBall();
    if (paths.comboBall) recordComboBall(paths.comboBall->position);
}

void PartialPoolPhysicsSimulator::recordCueBall() {
    if (cueBallDone) return;
    // One ball and one cushion may both occur, in either order; a second contact of the same kind
    // ends the line.
    if (cueBallContacts.balls > 1 || cueBallContacts.cushions > 1) {
        cueBallDone = true;
    } else if (cueBall->isSleeping) {
        cueBallDone = true;
        return;
    } else if (paths.cueballHitTargetBallOrRail) {
        extendCueBallDeflection(cueBall->position);
    } else {
        extendAimLine(cueBall->position);
    }
    if (cueBallDone) freeze(*cueBall);
}

void PartialPoolPhysicsSimulator::extendAimLine(const FVector3& position) {
    if (!cueBallDone) paths.cueballPositions.push_back(position);
}

void PartialPoolPhysicsSimulator::extendCueBallDeflection(const FVector3& position, Points* line) {
    Points &kickLine = paths.kickLinePositions, &reflection = paths.cueballReflectionPositions;
    // Without a given line the counters choose: a cushion but no ball yet means the kick line,
    // anything else the deflection.
    if (!line) line = cueBallContacts.cushions > 0 && cueBallContacts.balls == 0 ? &kickLine : &reflection;
    const bool isKick = line == &kickLine;
    // The flag is decided anew on each call, so its old value only affects which length is
    // consulted here.
    cueBallDone = (isKick || cueBallDone ? lengths.kickLine : lengths.cueBallLine) <= 0;
    if (cueBallDone) return;
    line->push_back(position);
    // A dead ball vanishes, so the line ends with the next point.
    const bool hitDeadBall = paths.targetBall && paths.targetBall->isDeadBall();
    cueBallDone = hitDeadBall || isLonger(*line, position, isKick ? lengths.kickLine : lengths.cueBallLine);
}

void PartialPoolPhysicsSimulator::recordTargetBall() {
    if (targetDone || !paths.targetBall) return;
    PoolBallPhysicsBody& target = *paths.targetBall;
    if (targetContacts.total() < 2)
        extendTargetLine(target.position);
    else if (canDrawTargetBallDeflection())
        extendTargetDeflection(target.position, targetContacts.balls > 1);
    else
        targetDone = true;
    if (targetDone)
        freeze(target);
    else
        targetDone = target.isSleeping;
}

void PartialPoolPhysicsSimulator::extendTargetLine(const FVector3& position) {
    if (targetDone) return;
    targetDone = lengths.targetLine <= 0;
    if (targetDone) return;
    paths.targetBallPositions.push_back(position);
    targetDone = isLonger(paths.targetBallPositions, position, lengths.targetLine);
}

void PartialPoolPhysicsSimulator::extendTargetDeflection(const FVector3& position, bool isCarom) {
    targetDone = (isCarom || targetDone ? lengths.caromLine : lengths.bankLine) <= 0;
    if (targetDone) return;
    paths.targetBallReflectionPositions.push_back(position);
    targetDone =
        isLonger(paths.targetBallReflectionPositions, position, isCarom ? lengths.caromLine : lengths.bankLine);
}

void PartialPoolPhysicsSimulator::recordComboBall(const FVector3& position) {
    if (comboDone) return;
    // The contact with the target ball is the first one, so any further ball or cushion ends the
    // line.
    if (comboContacts.total() > 1) {
        comboDone = true;
    } else {
        paths.comboBallPositions.push_back(position);
        comboDone = paths.comboBall->isSleeping || isLonger(paths.comboBallPositions, position, lengths.comboLine);
    }
    if (comboDone) freeze(*paths.comboBall);
}
