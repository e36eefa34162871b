// What the standard library's maps and lists lack.
#pragma once
#include <utility>
#include <vector>

// The value under the key, or the other one; the map stays as it is.
template<class Map, class Key, class Value>
Value getOrDefault(const Map& map, const Key& key, Value defaultValue) {
    const auto found = map.find(key);
    if constexpr (requires { found->second; }) {
        return found == map.end() ? std::move(defaultValue) : found->second;
    } else {
        return found ? *found : std::move(defaultValue);
    }
}

// The order of draws is fixed: the same numbers give the same order of items everywhere.
template<class Generator, class T>
void shuffle(Generator& random, std::vector<T>& items) {
    for (int n = static_cast<int>(items.size()); n > 1; --n) std::swap(items[n - 1], items[random.next(n)]);
}
