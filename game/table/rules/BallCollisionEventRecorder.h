// The log of one shot: which balls touched each other, the rails and the pockets, in order.
#pragma once
#include <memory>
#include <vector>

#include "game/table/physics/simulation/PoolBallPhysicsBody.h"

class BallCollisionEventRecorder {
public:
    struct Node {
        const PoolBallPhysicsBody ball;  // as it was at that moment

        explicit Node(const PoolBallPhysicsBody& ball) : ball(ball) {}
        virtual ~Node() = default;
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
    };
    struct BallHitRailEvent : Node {
        const int railId;
        BallHitRailEvent(const PoolBallPhysicsBody& ball, int railId) : Node(ball), railId(railId) {}
    };
    struct BallHitPocketEvent : Node {
        const int pocketId;
        BallHitPocketEvent(const PoolBallPhysicsBody& ball, int pocketId) : Node(ball), pocketId(pocketId) {}
    };
    using Nodes = std::vector<std::shared_ptr<const Node>>;

    Nodes collisionEvents;

    template<class E, class... A>
    void addEvent(const A&... facts) {
        collisionEvents.push_back(std::make_shared<E>(facts...));
    }
    // Without the contacts that a pair, or a ball and a rail, repeat at once.
    Nodes getFilteredEvents() const;
};
