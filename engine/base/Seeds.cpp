/*
 * Makes seeds from the random device mixed with the clock, or counts them up once
 * repeatSeedsFrom() has set a start other than 0.
 */
#include "engine/base/Seeds.h"

#include <atomic>
#include <chrono>
#include <random>

namespace {
std::atomic<uint64_t> next = 0;  // 0: they differ at every start
}

uint64_t freshSeed() {
    if (next != 0) return next++;
    std::random_device device;
    const auto now = std::chrono::system_clock::now().time_since_epoch().count();
    return (static_cast<uint64_t>(device()) << 32 | device()) ^ static_cast<uint64_t>(now);
}

void repeatSeedsFrom(uint64_t first) { next = first; }
