#include "game/table/physics/QuadraticCurve.h"

#include <algorithm>

namespace {

// The parabola that is at three points at their places along the path.
Vec3 parabola(float start, float time, const Vec3* node) {
    const float t0 = start, t1 = t0 + distance(node[0], node[1]), t2 = t1 + distance(node[1], node[2]);
    const Vec3 offset = node[0] * t1 - node[1] * t0, step = node[1] - node[0];
    const Vec3 a = (node[2] - (offset + step * t2) / (t1 - t0)) / (t1 * t0 + t2 * (t2 - t0 - t1));
    const Vec3 b = step / (t1 - t0) - a * (t1 + t0);
    const Vec3 c = offset / (t1 - t0) + a * (t0 * t1);
    return a * (time * time) + b * time + c;
}

}  // namespace

float QuadraticCurve::CalculateLength(std::span<const Vec3> nodes) {
    float length = 0;
    for (std::size_t i = 1; i < nodes.size(); ++i) length += distance(nodes[i - 1], nodes[i]);
    return length;
}

Vec3 QuadraticCurve::CalculateValue(float time01, std::span<const Vec3> nodes) {
    if (nodes.empty()) return {};
    if (nodes.size() == 1) return nodes[0];
    if (nodes.size() == 2) return lerp(nodes[0], nodes[1], time01);
    if (time01 < 0 || time01 > 1) return {};

    // Through each piece between two nodes run the parabolas of both neighbours; the first and the last have one.
    const float time = CalculateLength(nodes) * time01;
    float start = 0, before = 0;
    for (std::size_t i = 0; i + 2 < nodes.size(); ++i) {
        const float end = start + distance(nodes[i], nodes[i + 1]);
        if (time < end || (i == 0 && time == end)) {
            const Vec3 value = parabola(start, time, &nodes[i]);
            return i == 0 ? value : (parabola(before, time, &nodes[i - 1]) + value) * 0.5f;
        }
        before = start;
        start = end;
    }
    return parabola(before, time, &nodes[nodes.size() - 3]);
}
