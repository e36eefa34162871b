// What a `Random` starts from that was given no seed.
#pragma once
#include <cstdint>

uint64_t freshSeed();
// From now on they follow from this one, so that a run can be repeated.
void repeatSeedsFrom(uint64_t first);
