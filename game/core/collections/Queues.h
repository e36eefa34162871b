// First-in, first-out queues from which an element can also be taken out of the middle.
#pragma once
#include <algorithm>
#include <functional>
#include <list>
#include <span>
#include <vector>

#include "engine/base/Exception.h"

// What both queues do alike. Whoever changes one while walking through it walks through a copy.
template<class List>
class RemovableQueue {
public:
    using Value = typename List::value_type;

    void Enqueue(Value value) { list.push_back(std::move(value)); }
    void Add(Value value) { Enqueue(std::move(value)); }
    Value Dequeue() {
        requireElements();
        Value front = std::move(list.front());
        list.erase(list.begin());
        return front;
    }
    // The first one that is equal; false when there is none.
    bool Remove(const Value& value) {
        const auto found = std::ranges::find(list, value);
        if (found == list.end()) return false;
        list.erase(found);
        return true;
    }
    void Clear() { list.clear(); }

    int Count() const { return static_cast<int>(list.size()); }
    bool Contains(const Value& value) const { return std::ranges::find(list, value) != list.end(); }
    void CopyTo(std::span<Value> array, std::size_t arrayIndex) const {
        if (arrayIndex + list.size() > array.size()) throw Exception("The array is too short for the queue");
        std::ranges::copy(list, array.begin() + arrayIndex);
    }
    auto begin() const { return list.begin(); }
    auto end() const { return list.end(); }

protected:
    void requireElements() const {
        if (list.empty()) throw Exception("Sequence contains no elements");
    }

    List list;
};

// Both ends are at hand; an empty queue throws.
template<class T>
class SpecialQueue : public RemovableQueue<std::list<T>> {
public:
    const T& Peek() const {
        this->requireElements();
        return this->list.front();
    }
    const T& PeekLast() const {
        this->requireElements();
        return this->list.back();
    }
};

template<class T>
class SortableQueue : public RemovableQueue<std::vector<T>> {
public:
    T Peek() const { return this->list.empty() ? T() : this->list.front(); }

    template<class Less = std::less<>>
    void Sort(Less less = {}) {
        Sort(0, this->Count(), less);
    }
    template<class Less = std::less<>>
    void Sort(int index, int count, Less less = {}) {
        if (index < 0 || count < 0 || index + count > this->Count()) throw Exception("The range is not in the queue");
        std::sort(this->list.begin() + index, this->list.begin() + index + count, less);
    }
};
