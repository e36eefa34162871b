// Takes out of a list what is over. That ends last, when the list is whole again: the end of a function may be the end
// of all that it holds, and this in turn may add to the list.
#pragma once
#include <algorithm>
#include <functional>
#include <iterator>
#include <vector>

template<class T, class IsOver>
void sweep(std::vector<T>& list, const IsOver& isOver) {
    const auto over = std::ranges::stable_partition(list, std::not_fn(isOver));
    const std::vector<T> ended(std::make_move_iterator(over.begin()), std::make_move_iterator(over.end()));
    list.erase(over.begin(), over.end());
}
