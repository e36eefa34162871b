// How much larger things look through another lens. Angles are degrees.
#pragma once
#include <algorithm>
#include <cmath>

namespace FOVUtil {

inline constexpr float cHALF_TO_RADIANS = 3.1415f / 360;  // not quite pi: authored values were tuned with it

inline float getFOVSize(float fov) {
    const float tangent = std::tan(fov * cHALF_TO_RADIANS);
    return tangent > 0 ? 1 / tangent : 1000000;
}
inline float getScaleFactor(float origFOV, float newFOV) {
    if (origFOV < 0.1f || newFOV < 0.1f) return 1000000;
    return std::tan(newFOV * cHALF_TO_RADIANS) / std::tan(origFOV * cHALF_TO_RADIANS);
}
inline float getLODFactor(float origFOV, float newFOV) { return 1 / std::max(getScaleFactor(origFOV, newFOV), 0.001f); }

}  // namespace FOVUtil
