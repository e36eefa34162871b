/*
 * Turns a FreeType outline into a field of signed distances. makeDistanceField has Flattener break
 * the curves into straight segments, sizes the field around them and shifts them onto its grid.
 * windingsOf then tells inside from outside, squaredDistances measures how far the nearest segment
 * is, and the last loop joins the two into one byte a texel. Windings need closed contours, so
 * they are counted before dropHiddenSegments takes pieces out.
 */
#include "engine/canvas/text/DistanceField.h"

#include <algorithm>
#include <cmath>
#include <ft2build.h>
#include <numeric>
#include FT_OUTLINE_H

namespace {

constexpr float tolerance = 0.05f;  // texels between a curve and its segments

struct Segment {
    Vec2 from, to;
};

class Flattener {
public:
    std::vector<Segment> segments;

    void flatten(const FT_Outline& outline) {
        FT_Outline_Funcs functions{};
        functions.move_to = [](const FT_Vector* to, void* self) { return of(self).move(at(*to)); };
        functions.line_to = [](const FT_Vector* to, void* self) { return of(self).line(at(*to)); };
        functions.conic_to = [](const FT_Vector* c, const FT_Vector* to, void* self) {
            return of(self).conic(at(*c), at(*to));
        };
        functions.cubic_to = [](const FT_Vector* a, const FT_Vector* b, const FT_Vector* to, void* self) {
            return of(self).cubic(at(*a), at(*b), at(*to));
        };
        FT_Outline_Decompose(const_cast<FT_Outline*>(&outline), &functions, this);
        line(start);
    }

private:
    static Flattener& of(void* self) { return *static_cast<Flattener*>(self); }
    static Vec2 at(const FT_Vector& v) { return {static_cast<float>(v.x) / 64, static_cast<float>(v.y) / 64}; }
    // The gap between a curve and its chords shrinks with the square of their number, hence the
    // root. A bend of 0.6 gives 0.6 / 0.05 = 12, whose root 3.46 makes 4 segments.
    static int steps(float bend) { return std::clamp(static_cast<int>(std::ceil(std::sqrt(bend / tolerance))), 1, 32); }
    static float length(Vec2 v) { return std::sqrt(squaredLength(v)); }

    int move(Vec2 to) {
        line(start);  // contours are closed
        start = pen = to;
        return 0;
    }
    int line(Vec2 to) {
        // Segments without length are left out, as dropHiddenSegments and squaredDistances divide
        // by the length.
        if (!(to == pen)) segments.push_back({pen, to});
        pen = to;
        return 0;
    }
    int conic(Vec2 c, Vec2 to) {
        const Vec2 from = pen;
        // A quarter of this second difference is the farthest the curve strays from its chord.
        const int count = steps(length(from - 2 * c + to) / 4);
        for (int i = 1; i <= count; ++i) {
            const float t = static_cast<float>(i) / static_cast<float>(count), s = 1 - t;
            // The end is taken as given: a computed one could miss the contour's start by a
            // rounding error, and closing would add a sliver.
            line(i == count ? to : s * s * from + 2 * s * t * c + t * t * to);
        }
        return 0;
    }
    int cubic(Vec2 a, Vec2 b, Vec2 to) {
        const Vec2 from = pen;
        const int count = steps(0.75f * std::max(length(from - 2 * a + b), length(a - 2 * b + to)));
        for (int i = 1; i <= count; ++i) {
            const float t = static_cast<float>(i) / static_cast<float>(count), s = 1 - t;
            line(i == count ? to : s * s * s * from + 3 * s * s * t * a + 3 * s * t * t * b + t * t * t * to);
        }
        return 0;
    }

    Vec2 start, pen;
};

// Where the segment crosses the height y, and in which direction; 0 when it doesn't.
int crossing(const Segment& s, float y, float& x) {
    // The lower end counts and the upper one doesn't, so a corner shared by two segments is met
    // once: of one from 0 to 2 and one from 2 to 5, the second alone crosses the height 2. Level
    // segments cross nothing, which spares the division below a 0.
    const bool up = s.from.y <= y && s.to.y > y;
    if (!up && !(s.to.y <= y && s.from.y > y)) return 0;
    x = s.from.x + (s.to.x - s.from.x) * (y - s.from.y) / (s.to.y - s.from.y);
    return up ? 1 : -1;
}

// Adds up the crossings to the left of the point, 1 for upward and -1 for downward; a sum other
// than 0 means inside.
int windingAt(const std::vector<Segment>& segments, Vec2 p) {
    int winding = 0;
    for (const Segment& s : segments) {
        float x = 0;
        const int direction = crossing(s, p.y, x);
        if (direction && x < p.x) winding += direction;
    }
    return winding;
}

// Where contours overlap, parts of them run inside the shape: no edge is seen there.
void dropHiddenSegments(std::vector<Segment>& segments) {
    // erase_if moves elements while it runs, so the windings are taken from a copy of the whole
    // outline.
    const std::vector<Segment> all = segments;
    std::erase_if(segments, [&](const Segment& s) {
        const Vec2 way = s.to - s.from, middle = (s.from + s.to) / 2;
        const Vec2 aside = Vec2{-way.y, way.x} * (0.02f / std::sqrt(squaredLength(way)));
        return windingAt(all, middle + aside) != 0 && windingAt(all, middle - aside) != 0;
    });
}

// Large enough for all segments with `reach` texels around them.
DistanceField emptyFieldAround(const std::vector<Segment>& segments, int reach) {
    // Needs at least one segment. Looking at ends suffices afterwards, since in closed contours
    // each start is another segment's end.
    Vec2 low = segments.front().from, high = low;
    for (const Segment& s : segments) {
        low = {std::min(low.x, s.to.x), std::min(low.y, s.to.y)};
        high = {std::max(high.x, s.to.x), std::max(high.y, s.to.y)};
    }
    DistanceField field;
    field.left = static_cast<int>(std::floor(low.x)) - reach;
    field.bottom = static_cast<int>(std::floor(low.y)) - reach;
    field.width = static_cast<int>(std::ceil(high.x)) + reach - field.left;
    field.height = static_cast<int>(std::ceil(high.y)) + reach - field.bottom;
    return field;
}

// How often the outline goes around each texel. A row has one more than the field is wide, for what crosses beyond it.
std::vector<int> windingsOf(const std::vector<Segment>& segments, int width, int height) {
    std::vector<int> windings(static_cast<std::size_t>(width + 1) * height);
    for (const Segment& s : segments) {
        const int first = std::max(0, static_cast<int>(std::floor(std::min(s.from.y, s.to.y))));
        const int last = std::min(height - 1, static_cast<int>(std::ceil(std::max(s.from.y, s.to.y))));
        for (int y = first; y <= last; ++y) {
            float x = 0;
            const int direction = crossing(s, static_cast<float>(y), x);
            // Notes the change at the first texel right of the crossing: one at 2.4 counts from
            // texel 3 on. What lies left of the field goes to texel 0, what lies beyond it to the
            // extra column.
            if (direction)
                windings[y * (width + 1) + std::clamp(static_cast<int>(std::floor(x)) + 1, 0, width)] += direction;
        }
    }
    // Running sums turn changes into windings: 0 1 0 -1 0 becomes 0 1 1 0 0.
    for (int y = 0; y < height; ++y) {
        int* const row = &windings[y * (width + 1)];
        std::partial_sum(row, row + width + 1, row);
    }
    return windings;
}

// From each texel to the nearest segment, at most `reach`.
std::vector<float> squaredDistances(const std::vector<Segment>& segments, int width, int height, int reach) {
    std::vector<float> squares(static_cast<std::size_t>(width) * height, static_cast<float>(reach * reach));
    for (const Segment& s : segments) {
        const Vec2 way = s.to - s.from;
        const float share = 1 / squaredLength(way), margin = static_cast<float>(reach);
        const int left = std::max(0, static_cast<int>(std::min(s.from.x, s.to.x) - margin));
        const int right = std::min(width - 1, static_cast<int>(std::max(s.from.x, s.to.x) + margin) + 1);
        const int low = std::max(0, static_cast<int>(std::min(s.from.y, s.to.y) - margin));
        const int high = std::min(height - 1, static_cast<int>(std::max(s.from.y, s.to.y) + margin) + 1);
        for (int y = low; y <= high; ++y) {
            float* const row = &squares[y * width];
            const float dy = static_cast<float>(y) - s.from.y;
            for (int x = left; x <= right; ++x) {
                const float dx = static_cast<float>(x) - s.from.x;
                // The nearest point's place along the segment, held between its ends. From (0, 0)
                // to (4, 0), texel (5, 2) gets 20 / 16, cut to 1; the offset is (1, 2) and the
                // square 5.
                const float t = std::min(1.f, std::max(0.f, (dx * way.x + dy * way.y) * share));
                const float ox = dx - t * way.x, oy = dy - t * way.y;
                row[x] = std::min(row[x], ox * ox + oy * oy);
            }
        }
    }
    return squares;
}

}  // namespace

DistanceField makeDistanceField(const FT_Outline_& outline, int reach) {
    Flattener flattener;
    flattener.flatten(outline);
    std::vector<Segment>& segments = flattener.segments;
    if (segments.empty()) return {};

    DistanceField field = emptyFieldAround(segments, reach);
    const int width = field.width, height = field.height;
    // With left = -7 the first column's centre is at -6.5, which the shift moves to 0.
    const Vec2 origin{static_cast<float>(field.left) + 0.5f, static_cast<float>(field.bottom) + 0.5f};
    for (Segment& s : segments) s = {s.from - origin, s.to - origin};  // texel centres are whole numbers now

    const std::vector<int> windings = windingsOf(segments, width, height);
    if (std::ranges::any_of(windings, [](int count) { return std::abs(count) > 1; })) dropHiddenSegments(segments);
    const std::vector<float> squares = squaredDistances(segments, width, height, reach);

    field.texels.resize(squares.size());
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // At a reach of 8, a distance of 4 is the share 0.5: 191 inside, 64 outside. Squares
            // are capped at that of `reach`, so the share stays within 1 and the result within a
            // byte. Rows of `windings` are one longer than the field's.
            const float distance = std::sqrt(squares[y * width + x]) / static_cast<float>(reach);
            const float signedShare = windings[y * (width + 1) + x] ? distance : -distance;
            field.texels[y * width + x] = static_cast<std::uint8_t>(std::lround(127.5f + 127.5f * signedShare));
        }
    return field;
}
