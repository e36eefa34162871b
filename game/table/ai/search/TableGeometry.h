// The few steps of geometry that all searches take.
#pragma once
#include <utility>

#include "engine/math/Quat.h"
#include "engine/queries/Queries.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"

namespace TableGeometry {

constexpr float ballRadius = 0.035f, ballDiameter = 0.07f;
constexpr float longestCast = 3;  // further than across any table

inline Vec3 towards(Vec3 from, Vec3 to) { return normalize(to - from); }
inline Vec3 levelTowards(Vec3 from, Vec3 to) { return normalize(flatten(to - from)); }
inline Vec3 turned(Vec3 direction, float degrees) { return angleAxis(degrees, Vec3::up()) * direction; }

// Where another ball must touch this one to send it that way.
inline Vec3 ghostBall(Vec3 ball, Vec3 direction) { return ball - direction * ballDiameter; }

// The directions that pass a ball on its two sides, so far from its middle.
inline std::pair<Vec3, Vec3> directionsPast(Vec3 from, Vec3 ball, float aside) {
    const Vec3 offset = cross(towards(from, ball), Vec3::up()) * aside;
    return {towards(from, ball + offset), towards(from, ball - offset)};
}

// What a ball that rolls from there meets first.
inline Hit ballCast(Vec3 from, Vec3 direction, float reach, LayerMask layers) {
    return sphereCast(from, ballRadius, direction, reach, layers);
}

// While it stands, casts pass through the ball.
class OutOfCasts {
public:
    explicit OutOfCasts(PoolBall* ball) : ball(ball && ball->isCast() ? ball : nullptr) { setCast(false); }
    ~OutOfCasts() { setCast(true); }
    OutOfCasts(const OutOfCasts&) = delete;
    OutOfCasts& operator=(const OutOfCasts&) = delete;

private:
    void setCast(bool isCast) const {
        if (ball && ball->listener) ball->setIsCast(isCast);
    }
    const Ref<PoolBall> ball;
};

}  // namespace TableGeometry
