// A smooth line through points, walked by length. Its ends are the outer points; a looped one goes on to the first.
#pragma once
#include <vector>

#include "engine/math/Vec.h"

template<class T>
class TypeDescription;

class Path {
public:
    static void describe(TypeDescription<Path>& type);

    Path() = default;
    explicit Path(std::vector<Vec3> points, bool looped = false);

    const std::vector<Vec3>& points() const { return knots; }
    void setPoints(std::vector<Vec3> points);
    bool isLooped() const { return closed; }
    void setLooped(bool looped);

    float length() const { return lengths.empty() ? 0 : lengths.back(); }
    // Beyond its ends an open path stays there, a looped one goes round again. The ends are exactly the outer points.
    Vec3 pointAt(float distance) const;
    Vec3 directionAt(float distance) const;  // of length 1; forward where there is none

    bool operator==(const Path& o) const { return knots == o.knots && closed == o.closed; }

private:
    struct Place {
        std::size_t part;
        float share;
    };
    std::size_t partCount() const { return knots.size() < 2 ? 0 : knots.size() - (closed ? 0 : 1); }
    Place placeAt(float distance) const;
    Vec3 evaluate(Place place) const;
    void measure();

    static constexpr int steps = 16;  // between two points
    std::vector<Vec3> knots;
    bool closed = false;
    std::vector<float> lengths;  // up to the end of each step
};
