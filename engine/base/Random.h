// Random numbers with code of our own, since the standard library's distributions differ between systems.
#pragma once
#include <cstdint>
#include <deque>
#include <initializer_list>

struct Color;
struct Vec3;

class Random {
public:
    Random();  // another sequence at every start
    explicit Random(uint64_t seed) : state(seed) {}

    void seed(uint64_t seed) { state = seed; }
    // For tests: the next calls of `range` give exactly these numbers, one each. A number outside the range that is
    // asked for throws.
    void script(std::initializer_list<double> results) { scripted.assign(results); }

    // Both ends included.
    float range(float from, float to);
    // The upper end is left out; equal ends give that number.
    int range(int from, int to);

    // Evenly spread, in three ranges a try.
    Vec3 pointInUnitSphere();
    // A bright colour of any hue.

    // How many numbers were taken. What computer players do depends on it, so tests compare it.
    uint64_t draws() const { return drawCount; }

private:
    uint32_t draw();
    bool takeScripted(double from, double to, double& result);

    uint64_t state = 0;
    uint64_t drawCount = 0;
    std::deque<double> scripted;
};

// The source that the game's decisions share. Mere looks (particles, shakes) use one of their own, so that they don't
// shift its order.
Random& sharedRandom();

// Knuth's subtractive generator. Racks and layouts are laid out from its numbers on both sides of a match, so every bit
// of its sequence is fixed.
class SubtractiveRandom {
public:
    explicit SubtractiveRandom(int32_t seed);

    int32_t next();                           // 0 to 2147483646
    int32_t next(int32_t end);                // below `end`, which may not be negative
    int32_t next(int32_t from, int32_t end);  // from <= end; equal ends give that number
    double nextDouble();                      // below 1

private:
    int32_t values[56] = {};  // the first one is not used
    int first = 0, second = 21;
};
