/*
 * Lays a curve through the points and measures it in short straight steps, so that a distance can
 * be turned into a place on it. `pointAt` goes through `placeAt`, which searches `lengths`, to
 * `evaluate`, which computes the point. Every change of `knots` or `closed` must be followed by
 * `measure`, or distances refer to the old line.
 */
#include "engine/motion/Path.h"

#include <algorithm>

#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

void Path::describe(TypeDescription<Path>& type) {
    type.property("points", &Path::points, &Path::setPoints).property("looped", &Path::isLooped, &Path::setLooped);
}

Path::Path(std::vector<Vec3> points, bool looped) : knots(std::move(points)), closed(looped) { measure(); }

void Path::setPoints(std::vector<Vec3> points) {
    knots = std::move(points);
    measure();
}

void Path::setLooped(bool looped) {
    closed = looped;
    measure();
}

// Three points give 2 parts and 32 lengths when open, 3 parts and 48 when looped. A single point
// has no parts, so the length is 0.
void Path::measure() {
    lengths.clear();
    if (knots.empty()) return;
    Vec3 last = knots.front();
    float sum = 0;
    for (std::size_t part = 0; part < partCount(); ++part) {
        for (int step = 1; step <= steps; ++step) {
            const Vec3 point = evaluate({part, static_cast<float>(step) / steps});
            sum += distance(last, point);
            lengths.push_back(sum);
            last = point;
        }
    }
}

Vec3 Path::evaluate(Place place) const {
    // A Catmull-Rom line: at each point it runs parallel to the line between its neighbours.
    const auto knot = [&](std::size_t i, int step) {
        const auto count = static_cast<std::ptrdiff_t>(knots.size());
        // The looped case adds the count because -1 % 4 is -1 in C++; with 4 points, -1 becomes 3.
        // An open path repeats its outer points instead.
        const std::ptrdiff_t at = static_cast<std::ptrdiff_t>(i) + step;
        return knots[static_cast<std::size_t>(closed ? (at + count) % count
                                                     : std::clamp<std::ptrdiff_t>(at, 0, count - 1))];
    };
    const Vec3 a = knot(place.part, -1), b = knot(place.part, 0), c = knot(place.part, 1), d = knot(place.part, 2);
    const float t = place.share;
    // Returns the points themselves, free of rounding.
    if (t == 0) return b;
    if (t == 1) return c;
    return (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - a - 3 * c + d) * (t * t * t)) / 2;
}

Path::Place Path::placeAt(float distance) const {
    if (closed && length() > 0) distance = repeat(distance, length());
    if (distance <= 0) return {0, 0};
    // `pointAt` asks only when the length is above 0, so there is at least one part.
    if (distance >= length()) return {partCount() - 1, 1};
    // Finds the first step that ends beyond the distance, which exists after the checks above and
    // has a length above 0. Halfway through index 20 the share is 4.5, which gives part 1 at 4.5 /
    // 16.
    const auto step = std::ranges::upper_bound(lengths, distance);
    const std::size_t index = static_cast<std::size_t>(step - lengths.begin());
    const float begin = index == 0 ? 0 : lengths[index - 1];
    const float share = static_cast<float>(index % steps) + inverseLerp(begin, *step, distance);
    return {index / steps, share / steps};
}

Vec3 Path::pointAt(float distance) const {
    if (knots.empty()) return {};
    return length() > 0 ? evaluate(placeAt(distance)) : knots.front();
}

Vec3 Path::directionAt(float distance) const {
    if (length() <= 0) return Vec3::forward();
    const float step = length() / 1000;
    // Keeps both sample points on an open path, where they would otherwise be held at its end.
    if (!closed) distance = std::clamp(distance, step, length() - step);
    const Vec3 direction = normalize((pointAt(distance + step) - pointAt(distance - step)) / step);
    // The samples can coincide, for instance where the line turns straight back.
    return direction == Vec3() ? Vec3::forward() : direction;
}
