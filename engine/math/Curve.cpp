/*
 * Keeps keys in order of time and reads a value by finding the two neighbours of a moment and
 * blending them with a cubic that follows their slopes. The factories only choose keys and slopes;
 * evaluate does all the drawing.
 */
#include "engine/math/Curve.h"

#include <algorithm>
#include <cmath>

namespace {

bool isEarlier(const CurveKey& a, const CurveKey& b) { return a.time < b.time; }

}  // namespace

Curve::Curve(std::vector<CurveKey> keys) : sorted(std::move(keys)) {
    // Stable, so keys at the same time stay in the order given; evaluate then jumps from the first
    // to the last of them.
    std::stable_sort(sorted.begin(), sorted.end(), isEarlier);
}

Curve Curve::constant(float value) { return Curve({{0, value}}); }

Curve Curve::linear(float startTime, float startValue, float endTime, float endValue) {
    if (startTime == endTime) return Curve({{startTime, startValue}});
    const float slope = (endValue - startValue) / (endTime - startTime);
    return Curve({{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}});
}

Curve Curve::easeInOut(float startTime, float startValue, float endTime, float endValue) {
    if (startTime == endTime) return Curve({{startTime, startValue}});
    // Slopes stay 0 at both ends, which makes the start and the stop gentle.
    return Curve({{startTime, startValue}, {endTime, endValue}});
}

float Curve::evaluate(float time) const {
    if (sorted.empty()) return 0;
    // The first key strictly later than `time`, so the span below is above zero even with
    // duplicate times.
    const auto next = std::upper_bound(sorted.begin(), sorted.end(), CurveKey{.time = time}, isEarlier);
    if (next == sorted.begin()) return next->value;
    const CurveKey& from = *std::prev(next);
    if (next == sorted.end()) return from.value;
    const CurveKey& to = *next;
    if (std::isinf(from.outTangent) || std::isinf(to.inTangent)) return from.value;

    const float span = to.time - from.time;
    const float t = (time - from.time) / span;
    const float t2 = t * t, t3 = t2 * t;
    // Slopes are per unit of time but t runs from 0 to 1, hence the factor span. With flat keys
    // (0, 0) and (2, 10), time 0.5 gives t = 0.25 and a value of 1.5625.
    return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * span * from.outTangent +
           (t3 - t2) * span * to.inTangent + (3 * t2 - 2 * t3) * to.value;
}
