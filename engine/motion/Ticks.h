// Time in nanoseconds: sums are exact, so steps that belong together meet at the same moment.
#pragma once
#include <cstdint>

using Ticks = std::int64_t;
constexpr Ticks forever = INT64_MAX;

Ticks toTicks(double seconds);  // 0 for negative ones
constexpr float toSeconds(Ticks ticks) { return static_cast<float>(static_cast<double>(ticks) / 1e9); }
constexpr Ticks sum(Ticks a, Ticks b) { return a > forever - b ? forever : a + b; }
