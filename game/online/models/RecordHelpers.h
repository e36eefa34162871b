// What the sources of records share: the parts of ids, colours, and looking through lists.
#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Period.h"
#include "engine/math/Color.h"
#include "game/core/text/LocManager.h"

// The id of an event without the "_***_..." that tells its runs apart.
std::string idBaseOf(const std::string& id);
bool isBlank(std::string_view text);
// See-through black when the text is no colour.
Color htmlColor(std::string_view text);
// Throws for a period with months or years, so that its record is refused while it is read.
inline void requireFixedLength(const Period& period) { period.toDuration(); }

template<class List, class T>
bool holds(const List& list, const T& item) {
    return std::ranges::find(list, item) != list.end();
}

// The first item whose member has that value, else null. Of a list of pointers it gives the pointer.
template<class List, class Member, class T>
auto firstWhere(List& list, Member member, const T& value) {
    const auto found = std::ranges::find(list, value, member);
    if constexpr (requires { found->get(); }) {
        return found == list.end() ? nullptr : *found;
    } else {
        return found == list.end() ? nullptr : &*found;
    }
}

template<class K, class V, class Amount>
int sumOf(const OrderedMap<K, V>& entries, Amount amount) {
    int sum = 0;
    for (const auto& [key, value] : entries) sum += std::invoke(amount, value);
    return sum;
}

// JSON may have a null where a record belongs; nobody who walks through the records should meet it.
template<class T>
void dropNulls(std::vector<std::shared_ptr<T>>& list) {
    std::erase(list, nullptr);
}
template<class K, class T>
void dropNulls(OrderedMap<K, std::shared_ptr<T>>& entries) {
    if (std::ranges::all_of(entries, [](const auto& entry) { return entry.second != nullptr; })) return;
    OrderedMap<K, std::shared_ptr<T>> kept;
    for (const auto& [key, value] : entries)
        if (value) kept.set(key, value);
    entries = std::move(kept);
}
template<class K, class T>
void dropNulls(OrderedMap<K, std::vector<std::shared_ptr<T>>>& lists) {
    for (auto& [key, list] : lists) dropNulls(list);
}
template<class T>
void dropNulls(std::optional<T>& collection) {
    if (collection) dropNulls(*collection);
}
template<class... T>
    requires(sizeof...(T) > 1)
void dropNulls(T&... collections) {
    (dropNulls(collections), ...);
}
