/*
 * Plans at random a curve from start to end, cuts it into one to three pieces and later says where
 * the ball is at a given share of the time. The random choices are made in the constructor, so
 * asking again for the same time gives the same place.
 */
#include "game/table/ai/players/BallInHandAnimator.h"

#include "engine/base/Random.h"
#include "engine/math/Numbers.h"
#include "game/core/maths/EasingUtil.h"
#include "game/table/ai/search/TableGeometry.h"

using namespace TableGeometry;

namespace {

CubicBezierCurve getCubicBezierCurve(Vec3 start, Vec3 end, const Bounds& bounds) {
    const auto controlPoint = [&](int mostDegrees, float shortest) {
        const auto degrees = static_cast<float>(sharedRandom().range(-mostDegrees, mostDegrees));
        const Vec3 point =
            bounds.closestPoint(start + turned(towards(start, end), degrees) * sharedRandom().range(shortest, 4.5f));
        return Vec3{point.x, end.y, point.z};
    };
    return {start, controlPoint(135, 1), controlPoint(45, 0.5f), end};
}

std::vector<CubicBezierCurve> getCurves(int count, const CubicBezierCurve& whole) {
    if (count == 1) return {whole};
    const auto [first, second] = CubicBezierCurve::split(whole, 0.5f);
    if (count == 2) return {first, second};
    const bool splitsFirst = sharedRandom().range(0, 2) == 1;
    const auto [one, other] = CubicBezierCurve::split(splitsFirst ? first : second, 0.5f);
    return splitsFirst ? std::vector{one, other, second} : std::vector{first, one, other};
}

}  // namespace

BallInHandAnimator::BallInHandAnimator(Vec3 start, Vec3 end, const Bounds& bounds) {
    const CubicBezierCurve whole = getCubicBezierCurve(start, end, bounds);
    // A curve of length 1 gives 2.5 + 0.47 * 4 = 4.38 seconds.
    animationDuration = lerp(MIN_BALL_IN_HAND_ANIMATION_DURATION, MAX_BALL_IN_HAND_ANIMATION_DURATION,
                             0.47f * whole.getApproximateLength());
    curves = getCurves(sharedRandom().range(1, 4), whole);
    pauseDuration = sharedRandom().range(0.15f, 0.25f);
    easeOption = sharedRandom().range(0, EasingUtil::Num_Ease_Options);
}

std::optional<Vec3> BallInHandAnimator::getAnimationParameters(float t) const {
    const auto pieces = static_cast<float>(curves.size());
    // Pieces and the pauses between them add up to 1: three pieces with pauses of 0.2 get (1 -
    // 0.4) / 3 = 0.2 each.
    const float pieceDuration = (1 - (pieces - 1) * pauseDuration) / pieces;
    for (const CubicBezierCurve& curve : curves) {
        // The last piece takes whatever time is left, so that rounding near t = 1 can't end in an
        // empty result.
        if (t < pieceDuration || &curve == &curves.back())
            return curve.getPosition(EasingUtil::getClampedEaseValue(t / pieceDuration, easeOption, true));
        // Below zero the time falls in the pause: with the numbers above, 0.3 - 0.4 = -0.1 is
        // rest, while 0.5 leaves 0.1, half of the second piece.
        t -= pieceDuration + pauseDuration;
        if (t < 0) break;
    }
    return {};
}
