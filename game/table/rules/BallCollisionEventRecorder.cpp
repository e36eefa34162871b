#include "game/table/rules/BallCollisionEventRecorder.h"

#include <format>

#include "engine/base/Exception.h"
#include "game/core/time/TimeUtil.h"

using Recorder = BallCollisionEventRecorder;

Recorder::Node::Node(const PoolBallPhysicsBody& ball) : timestamp(TimeUtil::now()), ball(ball) {}
std::string Recorder::Node::ToString() const { return "at " + TimeUtil::instantToPreciseFormat(timestamp); }

int Recorder::BallHitBallEvent::getOtherBall(int id) const {
    if (!containsBall(id)) throw Exception("Invalid id");
    return ball.id == id ? hitBallId : ball.id;
}
std::string Recorder::BallHitBallEvent::ToString() const {
    return std::format("Hit Ball: ballId={} hitBallId={} {}", ball.id, hitBallId, Node::ToString());
}
std::string Recorder::BallHitRailEvent::ToString() const {
    return std::format("Hit Rail: ballId={} railId={} {}", ball.id, railId, Node::ToString());
}
std::string Recorder::BallHitPocketEvent::ToString() const {
    return std::format("Sunk Ball: ballId={} pocketId={} {}", ball.id, pocketId, Node::ToString());
}

Recorder::Nodes Recorder::getFilteredEvents() const {
    Nodes kept;
    const BallHitBallEvent* lastPair = nullptr;
    const Node* previous = nullptr;
    for (const auto& node : collisionEvents) {
        bool isRepeated = false;
        if (const auto* contact = dynamic_cast<const BallHitBallEvent*>(node.get())) {
            isRepeated = lastPair && contact->isSameAs(*lastPair);
            lastPair = isRepeated ? nullptr : contact;  // only one repetition in a row is dropped
        } else if (const auto* rail = dynamic_cast<const BallHitRailEvent*>(node.get())) {
            const auto* before = dynamic_cast<const BallHitRailEvent*>(previous);
            isRepeated = before && before->railId == rail->railId && before->ball.id == rail->ball.id;
        }
        if (!isRepeated) kept.push_back(node);
        previous = node.get();
    }
    return kept;
}

std::string Recorder::createStringFromNodes(const Nodes& nodes) {
    std::string text;
    for (std::size_t i = 0; i < nodes.size(); ++i) text += std::format("event{} {}\n", i + 1, nodes[i]->ToString());
    return text;
}
