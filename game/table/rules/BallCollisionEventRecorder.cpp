/*
 * Answers who met whom in a logged contact and thins the log by comparing each event with earlier
 * ones; the log itself stays whole, and the result shares its nodes.
 */
#include "game/table/rules/BallCollisionEventRecorder.h"

#include "engine/base/Exception.h"

int BallCollisionEventRecorder::BallHitBallEvent::getOtherBall(int id) const {
    if (!containsBall(id)) throw Exception("Invalid id");
    return ball.id == id ? hitBallId : ball.id;
}

BallCollisionEventRecorder::Nodes BallCollisionEventRecorder::getFilteredEvents() const {
    Nodes kept;
    const BallHitBallEvent* lastPair = nullptr;
    const Node* previous = nullptr;
    for (const auto& node : collisionEvents) {
        bool isRepeated = false;
        if (const auto* contact = dynamic_cast<const BallHitBallEvent*>(node.get())) {
            // The order of the two balls doesn't matter: 3 on 5 repeats 5 on 3. Of three such
            // contacts in a row the first and third are kept.
            isRepeated = lastPair && contact->isSameAs(*lastPair);
            lastPair = isRepeated ? nullptr : contact;  // only one repetition in a row is dropped
        } else if (const auto* rail = dynamic_cast<const BallHitRailEvent*>(node.get())) {
            const auto* before = dynamic_cast<const BallHitRailEvent*>(previous);
            isRepeated = before && before->railId == rail->railId && before->ball.id == rail->ball.id;
        }
        if (!isRepeated) kept.push_back(node);
        // Set for dropped events too, so a ball that touches one rail three times running leaves
        // one event.
        previous = node.get();
    }
    return kept;
}
