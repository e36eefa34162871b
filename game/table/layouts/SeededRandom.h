// The random numbers of a match: the same seed gives the same ones on every machine, now and in later versions.
#pragma once
#include <array>
#include <cstdint>

class SeededRandom {
public:
    explicit SeededRandom(std::int32_t seed);

    std::int32_t next(std::int32_t maxValue);  // below it
    std::int32_t next(std::int32_t min, std::int32_t max);
    double nextDouble();  // 0 to below 1

private:
    std::int32_t sample();

    std::array<std::int32_t, 56> state{};  // the first is never used
    int inext = 0, inextp = 21;
};
