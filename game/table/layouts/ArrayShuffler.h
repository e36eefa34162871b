// Swaps the items of an array in pairs. The same seed gives the same order on every machine.
#pragma once
#include <cstdint>
#include <set>
#include <utility>
#include <vector>

// 0 to `maxValue`.
int shuffledIndex(std::int32_t seed, int index, int maxValue);

template<class T>
class ArrayShuffler {
public:
    ArrayShuffler(std::vector<T> array, std::int32_t seed) : array(std::move(array)), seed(seed % 100000) {}

    std::vector<T> shuffle() const {
        std::vector<T> result = array;
        std::set<int> used;
        const int count = static_cast<int>(array.size());
        for (int i = 0; i < count; ++i) {
            if (used.contains(i)) continue;
            const int other = getRandomIndex(i, count - 1);
            if (used.contains(other)) continue;
            result[other] = array[i];
            result[i] = array[other];
            used.insert({other, i});
        }
        return result;
    }
    int getRandomIndex(int index, int maxValue) const { return shuffledIndex(seed, index, maxValue); }

private:
    const std::vector<T> array;
    const std::int32_t seed;
};
