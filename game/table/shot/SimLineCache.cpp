/*
 * Turns the sampled way of a ball's middle into a short list of vertices for drawing, and adds up
 * their length. Each new path replaces the old one: it is lowered into `laid` first, then thinned
 * from there into `points`. Thinning keeps the start and the end, sets a vertex close to the
 * start, and after that adds one where the path strays too far from the current straight piece.
 */
#include "game/table/shot/SimLineCache.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/math/Numbers.h"

namespace {

constexpr float ballRadius = 0.035f;
constexpr float firstStep = 0.025f, lastStep = 0.0125f;  // metres from the ends without a bend
constexpr float cosOfBend = 0.999762f;                   // 1.25 degrees
constexpr float largestMiss = 0.0175f;                   // metres across the line

// How far the way from the last vertex may go on before the line needs a new one; none while it is straight enough.
std::optional<float> shareUntilBend(Vec3 direction, Vec3 way) {
    // Angle and sideways miss both count, so a slight angle still matters over a long way. At 2
    // degrees over 0.5 m the angle decides: 0.000238 / 0.000609 gives 0.39. At 1 degree over 2 m
    // the miss of 0.0247 decides: 0.0175 / 0.0247 gives 0.71.
    const float length = std::max(::length(way), 0.001f);
    const float cosine = dot(direction, way / length);
    const float miss = length * std::sqrt(std::max(1 - cosine, 0.f));
    const float shareOfMiss = miss > largestMiss ? largestMiss / std::max(miss, 0.0001f) : 1;
    if (cosine < cosOfBend) return std::min((1 - cosOfBend) / std::max(1 - cosine, 0.0001f), shareOfMiss);
    if (miss > largestMiss) return std::min(shareOfMiss, 1.f);
    return {};
}

}  // namespace

void SimLineCache::clear() {
    points.clear();
    length = 0;
    direction = {};
}

void SimLineCache::add(Vec3 point) {
    // Equal points still add 0.0001, so a line of two or more points has a length above zero.
    if (!points.empty()) length += std::max(distance(points.back(), point), 0.0001f);
    points.push_back(point);
}

void SimLineCache::setPositions(std::span<const Vec3> path, std::optional<Vec3> end, bool atTable) {
    clear();
    laid.clear();
    const auto lay = [&](Vec3 middle) {
        return Vec3{middle.x, atTable ? 0 : std::max(middle.y - ballRadius, 0.f), middle.z};
    };
    std::ranges::transform(path, std::back_inserter(laid), lay);
    // A single point ignores `end` and leaves the direction at zero.
    if (laid.size() > 1)
        thin(end ? lay(*end) : laid.back());
    else if (!laid.empty())
        add(laid.front());
    if (points.size() > 1) direction = normalize(points[1] - points[0]);
}

void SimLineCache::thin(Vec3 end) {
    const Vec3 start = laid.front();
    add(start);
    const auto isAway = [&](Vec3 point) { return squaredLength(point - start) > firstStep * firstStep; };
    const auto first = static_cast<std::size_t>(std::ranges::find_if(laid, isAway) - laid.begin());
    if (first < laid.size()) {
        // The start is not away from itself, so `first` is at least 1 here. Distances of 0.02
        // before and 0.04 after give a share of 0.25.
        const float before = distance(laid[first - 1], start), after = distance(laid[first], start);
        const float share = (firstStep - before) / std::max(after - before, 0.0001f);
        Vec3 last = lerp(laid[first - 1], laid[first], share);
        Vec3 along = normalize(last - start);
        add(last);
        // The last point is left out, as `end` takes its place.
        for (std::size_t i = first; i + 2 < laid.size(); ++i) {
            if (squaredLength(laid[i + 1] - end) < lastStep * lastStep) break;
            const auto bend = shareUntilBend(along, laid[i + 1] - last);
            if (!bend) continue;
            const Vec3 vertex = lerp(laid[i], laid[i + 1], *bend);
            along = normalize(vertex - last);
            add(last = vertex);
        }
    }
    add(end);
}
