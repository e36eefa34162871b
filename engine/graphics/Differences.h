// Where two lists differ that mostly agree.
#pragma once
#include <algorithm>
#include <span>

// Calls `differ(before, now)` for what has changed in its place, and with null for what is missing on one side.
template<class T, class Same, class Differ>
void compareLists(std::span<const T> before, std::span<const T> now, const Same& same, const Differ& differ) {
    const std::size_t shorter = std::min(before.size(), now.size());
    std::size_t first = 0, last = 0;
    while (first < shorter && same(before[first], now[first])) ++first;
    while (first + last < shorter && same(before[before.size() - 1 - last], now[now.size() - 1 - last])) ++last;
    const std::span<const T> left = before.subspan(first, before.size() - first - last);
    const std::span<const T> right = now.subspan(first, now.size() - first - last);
    if (left.size() != right.size()) {
        for (const T& gone : left) differ(&gone, static_cast<const T*>(nullptr));
        for (const T& added : right) differ(static_cast<const T*>(nullptr), &added);
        return;
    }
    for (std::size_t i = 0; i < left.size(); ++i)
        if (!same(left[i], right[i])) differ(&left[i], &right[i]);
}
