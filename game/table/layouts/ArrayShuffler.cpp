/*
 * Hashes seed plus index through `stableSin`: the scaled wave, modulo `maxValue` + 1, picks an
 * index.
 */
#include "game/table/layouts/ArrayShuffler.h"

#include <cmath>

#include "engine/math/Numbers.h"

int shuffledIndex(std::int32_t seed, int index, int maxValue) {
    const float wave = stableSin(static_cast<float>(seed + index)) * 100000;
    return std::abs(static_cast<int>(wave)) % (maxValue + 1);
}
