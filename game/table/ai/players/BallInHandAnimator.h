// The way on which a computer carries the cue ball: a roaming curve in up to three pieces, with the hand at rest
// between them.
#pragma once
#include <optional>
#include <vector>

#include "engine/math/Bounds.h"
#include "game/table/physics/CubicBezierCurve.h"

class BallInHandAnimator {
public:
    static constexpr float MIN_BALL_IN_HAND_ANIMATION_DURATION = 2.5f, MAX_BALL_IN_HAND_ANIMATION_DURATION = 6.5f;

    BallInHandAnimator(Vec3 start, Vec3 end, const Bounds& bounds);

    float animationDuration;  // seconds
    // Where the ball is at this share of the time; nowhere new while the hand rests.
    std::optional<Vec3> getAnimationParameters(float t) const;

private:
    std::vector<CubicBezierCurve> curves;
    float pauseDuration;  // a share of the time
    int easeOption;
};
