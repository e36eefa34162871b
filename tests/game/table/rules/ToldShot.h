// Shots told as short texts, so that tables of cases can be read like a game:
//   "0-1"  the cue ball touches ball 1      "1|4"  ball 1 touches rail 4, far from all pockets
//   "1>3"  ball 1 drops into pocket 3       "1|4@3"  it touches the rail next to pocket 3
//   "0^"   the cue ball leaves the table
#pragma once
#include <sstream>
#include <string>
#include <vector>

#include "engine/math/Vec.h"
#include "game/table/physics/simulation/SimProgress.h"
#include "game/table/rules/BallCollisionEventRecorder.h"

struct ToldEvent {
    int ball = 0;
    char kind = 0;
    int other = 0;
    int nearPocket = -1;
};

inline std::vector<ToldEvent> tell(const std::string& shot) {
    std::vector<ToldEvent> events;
    std::istringstream text(shot);
    for (ToldEvent event; text >> event.ball >> event.kind; event = {}) {
        if (event.kind != '^') text >> event.other;
        if (text.peek() == '@') text.ignore(), text >> event.nearPocket;
        text.clear();  // the last number may end the text
        events.push_back(event);
    }
    return events;
}

inline PoolBallPhysicsBody bodyOf(int id, Vec3 position = {}) { return {FVector3::from(position), FQuat(), id}; }

// What a simulation of the shot would record. `body` gives the ball of an id.
template<class F>
SimProgressList recordsOf(const std::string& shot, F body) {
    SimProgressList records;
    for (const ToldEvent& event : tell(shot)) {
        const BallBody ball = body(event.ball);
        const auto collision = std::make_shared<SimCollision>();
        if (event.kind == '>') {
            records.push_back(std::make_shared<SimBallPocketed>(event.other, ball));
        } else if (event.kind == '^') {
            records.push_back(std::make_shared<SimBallJumpedOutOfTable>(ball));
        } else if (event.kind == '-') {
            collision->ballBallCollisionResults.emplace_back(
                BallBallCollisionResult{ball, body(event.other), {}, {}, {}});
            records.push_back(collision);
        } else {
            collision->ballTableCollisionResults.emplace_back(
                BallTableCollisionResult{ball, BallTableCollisionType::BallTableBoundary, {}, {}, {}, {}, event.other});
            records.push_back(collision);
        }
    }
    return records;
}
