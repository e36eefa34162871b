// The log of one shot: which balls touched each other, the rails and the pockets, in order.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "game/table/physics/simulation/PoolBallPhysicsBody.h"

class BallCollisionEventRecorder {
public:
    struct Node {
        const Instant timestamp;
        const PoolBallPhysicsBody ball;  // as it was at that moment

        explicit Node(const PoolBallPhysicsBody& ball);
        virtual ~Node() = default;
        virtual std::string ToString() const;
    };
    struct BallHitBallEvent : Node {
        const int hitBallId;
        BallHitBallEvent(const PoolBallPhysicsBody& ball, const PoolBallPhysicsBody& hitBall)
            : Node(ball), hitBallId(hitBall.id) {}
        bool containsBall(int id) const { return ball.id == id || hitBallId == id; }
        int getOtherBall(int id) const;
        bool isSameAs(const BallHitBallEvent& other) const {
            return containsBall(other.ball.id) && containsBall(other.hitBallId);
        }
        std::string ToString() const override;
    };
    struct BallHitRailEvent : Node {
        const int railId;
        BallHitRailEvent(const PoolBallPhysicsBody& ball, int railId) : Node(ball), railId(railId) {}
        std::string ToString() const override;
    };
    struct BallHitPocketEvent : Node {
        const int pocketId;
        BallHitPocketEvent(const PoolBallPhysicsBody& ball, int pocketId) : Node(ball), pocketId(pocketId) {}
        bool isPocketedBall(int id) const { return ball.id == id; }
        std::string ToString() const override;
    };
    using Nodes = std::vector<std::shared_ptr<const Node>>;

    Nodes collisionEvents;

    void addEvent(std::shared_ptr<const Node> shotEvent) { collisionEvents.push_back(std::move(shotEvent)); }
    // Without the contacts that a pair, or a ball and a rail, repeat at once.
    Nodes getFilteredEvents() const;
    std::string ToString() const { return createStringFromNodes(collisionEvents); }
    static std::string createStringFromNodes(const Nodes& nodes);
};
