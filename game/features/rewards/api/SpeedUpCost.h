// The premium price of opening a case at once: it falls evenly to 1 over the wait. The server reckons the same way.
#pragma once
#include <algorithm>
#include <cstdint>

inline int getSpeedUpCost(float speedupStartingCost, int cooldownInMin, std::int64_t curMinRemaining) {
    if (cooldownInMin < 1) return 1;
    const float elapsed = static_cast<float>(cooldownInMin - curMinRemaining);
    const float saved = elapsed / static_cast<float>(cooldownInMin) * speedupStartingCost;
    return static_cast<int>(std::max(1.0f, speedupStartingCost - saved + 0.99f));
}
