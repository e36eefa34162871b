// Any value between two others, or beyond them. Inside this folder only.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>

#include "engine/math/Color.h"
#include "engine/math/Numbers.h"
#include "engine/math/Quat.h"
#include "engine/math/Rect.h"

template<class T>
T mix(const T& from, const T& to, float share) {
    return lerpUnclamped(from, to, share);
}
// Must stay above the versions for whole numbers, which use it.
template<>
inline double mix(const double& from, const double& to, float share) {
    return from + (to - from) * share;
}
template<>
inline int mix(const int& from, const int& to, float share) {
    // Halves go to the even number: midway from 0 to 5 is 2.5 and gives 2. A share beyond 1 can
    // leave the range of int, hence the saturation.
    return saturatedInt(roundToEven(mix<double>(from, to, share)));
}
template<>
inline std::int64_t mix(const std::int64_t& from, const std::int64_t& to, float share) {
    // Just below the largest 64-bit value, about 9.22e18, so that rounding can't overflow. Beyond
    // 2^53 the doubles lose the last digits.
    constexpr double end = 9.2e18;
    return std::llround(std::clamp(mix(static_cast<double>(from), static_cast<double>(to), share), -end, end));
}
template<>
inline Quat mix(const Quat& from, const Quat& to, float share) {
    return slerpUnclamped(from, to, share);
}
template<>
inline Rect mix(const Rect& from, const Rect& to, float share) {
    const auto part = [&](float Rect::* side) { return lerpUnclamped(from.*side, to.*side, share); };
    return {part(&Rect::x), part(&Rect::y), part(&Rect::width), part(&Rect::height)};
}
