// Keeps objects that are dear to make for their next user. Main thread only.
#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Exception.h"

template<class T>
class ObjectPool {
public:
    explicit ObjectPool(std::function<std::unique_ptr<T>()> make, std::size_t mostKept = 100)
        : make(std::move(make)), mostKept(mostKept) {}

    std::unique_ptr<T> take() {
        if (kept.empty()) return make();
        std::unique_ptr<T> object = std::move(kept.back());
        kept.pop_back();
        return object;
    }
    // Empties the caller's pointer, so a second time is an error. After `end` the object is dropped.
    void giveBack(std::unique_ptr<T>& object) {
        if (!object) throw Exception("Attempted to give back an object twice");
        std::unique_ptr<T> returned = std::move(object);
        if (!hasEnded && kept.size() < mostKept) kept.push_back(std::move(returned));
    }
    void end() {
        hasEnded = true;
        kept.clear();
    }

private:
    std::function<std::unique_ptr<T>()> make;
    std::size_t mostKept;
    std::vector<std::unique_ptr<T>> kept;
    bool hasEnded = false;
};
