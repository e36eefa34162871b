// A list of up to eight items without any allocation.
#pragma once
#include <array>
#include <stdexcept>

#include "engine/base/Exception.h"

// The items lie in the object itself, and all eight are default-constructed up front, so T needs a
// default constructor.
template<class T>
class ShortSequence {
public:
    static constexpr int MAX_CAPACITY = 8;

    void add(T element) {
        if (size == MAX_CAPACITY) throw Exception("Trying to add more than 8 items when initialized to short sequence");
        items[size++] = std::move(element);
    }
    int count() const { return size; }
    const T& operator[](int index) const {
        if (index < 0 || index >= size) throw std::out_of_range("Invalid index");
        return items[index];
    }

    // Iteration ends after the added items: with three added, a loop sees three, not eight.
    auto begin() const { return items.begin(); }
    auto end() const { return items.begin() + size; }

private:
    std::array<T, MAX_CAPACITY> items{};
    int size = 0;
};
