// A map and a set that keep the order of arrival: a replaced value keeps its place. Many screens depend on that order.
#pragma once
#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

// Entries lie in a vector in order of arrival. Up to eight are searched one by one; the ninth key
// builds `places`, which gives each key's index. From then on the table is kept in step, even when
// the map shrinks below nine, until it is empty again. An empty `places` therefore means that the
// entries must be searched. Adding and erasing can move entries, so don't keep pointers,
// references or iterators across them.
template<class K, class V, class Hash = std::hash<K>>
class OrderedMap {
public:
    using Entry = std::pair<K, V>;
    using iterator = typename std::vector<Entry>::iterator;
    using const_iterator = typename std::vector<Entry>::const_iterator;

    OrderedMap() = default;
    // A key listed twice keeps its first place and its last value: a=1, b=2, a=3 gives a=3, b=2.
    OrderedMap(std::initializer_list<Entry> list) {
        for (const Entry& entry : list) set(entry.first, entry.second);
    }

    // The value, default-made at the end when the key is new.
    V& operator[](const K& key) {
        if (V* known = find(key)) return *known;
        entries.emplace_back(key, V());
        if (!places.empty()) {
            places.emplace(key, entries.size() - 1);
        } else if (entries.size() > mostWithoutTable) {
            // The ninth key enters all entries at once, the new one included. A table with only
            // some of the keys would hide the others from `placeOf`.
            for (std::size_t i = 0; i < entries.size(); ++i) places.emplace(entries[i].first, i);
        }
        return entries.back().second;
    }
    // The value is passed by value, so one copied out of this map stays intact when a new key
    // moves the entries.
    void set(const K& key, V value) { (*this)[key] = std::move(value); }
    V* find(const K& key) {
        const std::size_t index = placeOf(key);
        return index == entries.size() ? nullptr : &entries[index].second;
    }
    // The cast only reuses the search; the other `find` changes nothing.
    const V* find(const K& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    const V& at(const K& key) const {
        const V* found = find(key);
        if (!found) throw std::out_of_range("OrderedMap::at");
        return *found;
    }
    bool contains(const K& key) const { return find(key); }
    bool erase(const K& key) {
        const std::size_t index = placeOf(key);
        if (index == entries.size()) return false;
        const bool hasTable = !places.empty();
        // Must come before the entry goes: `key` may refer to the key inside that very entry.
        if (hasTable) places.erase(key);
        entries.erase(entries.begin() + index);
        // Entries behind the gap moved down by one. Erasing index 2 of 10 rewrites the places of
        // seven keys, so erasing near the front costs most.
        for (std::size_t i = index; hasTable && i < entries.size(); ++i) places[entries[i].first] = i;
        return true;
    }
    void clear() {
        entries.clear();
        places.clear();
    }

    std::size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }
    iterator begin() { return entries.begin(); }
    iterator end() { return entries.end(); }
    const_iterator begin() const { return entries.begin(); }
    const_iterator end() const { return entries.end(); }
    // Order counts: the same entries in another order are not equal.
    bool operator==(const OrderedMap& other) const { return entries == other.entries; }

private:
    // Most maps are small: looking through the keys is quicker than a table for each.
    static constexpr std::size_t mostWithoutTable = 8;

    // An unknown key gives `entries.size()`, which the callers test for.
    std::size_t placeOf(const K& key) const {
        if (!places.empty()) {
            const auto place = places.find(key);
            return place == places.end() ? entries.size() : place->second;
        }
        std::size_t index = 0;
        while (index < entries.size() && !(entries[index].first == key)) ++index;
        return index;
    }

    std::vector<Entry> entries;  // callers never change a key in place
    std::unordered_map<K, std::size_t, Hash> places;
};

// Unlike the map, this has its table from the first item on, so `items` and `places` always hold
// the same keys. Iteration gives constant items, since changing one would part it from its key in
// the table.
template<class K, class Hash = std::hash<K>>
class OrderedSet {
public:
    OrderedSet() = default;
    OrderedSet(std::initializer_list<K> list) {
        for (const K& item : list) insert(item);
    }

    bool insert(const K& item) {
        // One lookup both tests and enters. The size before the push is the index that the new
        // item will get.
        if (!places.try_emplace(item, items.size()).second) return false;
        items.push_back(item);
        return true;
    }
    bool contains(const K& item) const { return places.contains(item); }
    bool erase(const K& item) {
        const auto place = places.find(item);
        if (place == places.end()) return false;
        // Read before the table entry is erased, which ends the iterator.
        const std::size_t index = place->second;
        places.erase(place);
        items.erase(items.begin() + index);
        for (std::size_t i = index; i < items.size(); ++i) places[items[i]] = i;
        return true;
    }
    void clear() {
        items.clear();
        places.clear();
    }

    std::size_t size() const { return items.size(); }
    bool empty() const { return items.empty(); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    bool operator==(const OrderedSet& other) const { return items == other.items; }

private:
    std::vector<K> items;
    std::unordered_map<K, std::size_t, Hash> places;
};
