// Two values as one key of a map.
#pragma once
#include <functional>
#include <optional>

template<class T1, class T2>
struct Pair {
    T1 first{};
    T2 second{};
    bool operator==(const Pair&) const = default;
};

template<class T1, class T2>
struct std::hash<Pair<T1, T2>> {
    size_t operator()(const Pair<T1, T2>& pair) const {
        return std::hash<T1>()(pair.first) * 397 ^ std::hash<T2>()(pair.second);
    }
};
