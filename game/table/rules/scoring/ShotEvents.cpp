/*
 * Replays the records of a simulated shot as calls on a ShotEvents listener. The records are
 * walked in their stored order, the kind of each is found by a dynamic cast, and a collision
 * record is split into its single contacts. Where an event needs a role, the reported body is
 * joined with the scene ball behind the simulated one. The live table builds the same pair from a
 * BallListener, so one listener class can serve both sources.
 */
#include "game/table/rules/scoring/ShotEvents.h"

#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/ShotSimResults.h"

namespace {

// Null if the listener, its scene ball or the role is missing; `PlayedBall::isA` then answers
// false for every type.
const ChallengeBall* roleOf(const BallListener* ball) {
    return ball && ball->poolBall ? ball->poolBall->challengeBall() : nullptr;
}

// The scene ball, for its role, is known by the body that was simulated; how the ball moved then, by the report's copy.
PlayedBall playedBall(const ShotSimResults& shot, const BallBody& simulated, const PoolBallPhysicsBody& reported,
                      Fix64 contactTime = {}) {
    // A body that has no entry in the map is still told, only without a role.
    const auto listener = shot.bodyToListener.find(simulated.get());
    return {reported, listener == shot.bodyToListener.end() ? nullptr : roleOf(listener->second.get()), contactTime};
}

void tell(const ShotSimResults& shot, const SimCollision& collision, ShotEvents& events) {
    // All ball contacts of a record are told before its rail contacts.
    for (const auto& [contact, report] : collision.ballBallCollisionResults)
        events.onBallHitBall(playedBall(shot, contact.ball1, *report.ball1, collision.timeElapsed),
                             playedBall(shot, contact.ball2, *report.ball2, collision.timeElapsed),
                             contact.contactPoint.to<Vec3>());
    // Contacts with other parts of the table raise no event.
    for (const auto& [contact, report] : collision.ballTableCollisionResults)
        if (contact.type == BallTableCollisionType::BallTableBoundary)
            events.onBallHitRail(*report.ball, contact.railId);
}

}  // namespace

// The result refers to a body instead of owning one, so it is for the call at hand and not for
// keeping.
PlayedBall PlayedBall::onTable(const BallListener& ball) { return {ball.body(), roleOf(&ball), ball.contactTime}; }

void readShot(const ShotSimResults& shot, ShotEvents& events) {
    for (const auto& record : shot.shotResults) {
        if (const auto* const collision = dynamic_cast<const SimCollision*>(record.get())) {
            tell(shot, *collision, events);
        } else if (const auto* const pot = dynamic_cast<const SimBallPocketed*>(record.get())) {
            const auto& [ball, report] = pot->pocketBall;
            // No contact time is passed, so it stays zero for a pot.
            events.onBallInPocket(playedBall(shot, ball, *report), pot->pocketInd);
        } else if (const auto* const jump = dynamic_cast<const SimBallJumpedOutOfTable*>(record.get())) {
            events.onBallJumpOutOfTable(*jump->jumpedBall.progressReportingSimBall);
        } else if (const auto* const traps = dynamic_cast<const SimExternalForceApplied*>(record.get())) {
            events.onTrapsSprung(traps->externalForces);
        }
    }
}
