// What the standard library's maps and lists lack.
#pragma once
#include <type_traits>
#include <utility>
#include <vector>

template<class Map>
using MappedType = std::remove_cvref_t<decltype(std::declval<Map&>().begin()->second)>;

// The value under the key, or the other one; the map stays as it is.
template<class Map, class Key>
MappedType<Map> getOrDefault(const Map& map, const Key& key, MappedType<Map> defaultValue = {}) {
    const auto found = map.find(key);
    if constexpr (std::is_pointer_v<decltype(found)>)
        return found ? *found : std::move(defaultValue);  // an `OrderedMap`
    else
        return found != map.end() ? found->second : std::move(defaultValue);
}

// The same, and a new key keeps the default value.
template<class Map, class Key>
MappedType<Map>& getOrCreate(Map& map, const Key& key, MappedType<Map> defaultValue) {
    if (!map.contains(key)) map[key] = std::move(defaultValue);
    return map[key];
}

// The order of draws is fixed: the same numbers give the same order of items everywhere.
template<class Generator, class T>
void shuffle(Generator& random, std::vector<T>& items) {
    for (int n = static_cast<int>(items.size()); n > 1; --n) std::swap(items[n - 1], items[random.next(n)]);
}
