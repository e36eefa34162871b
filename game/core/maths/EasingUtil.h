// The curves of movements by the numbers under which settings keep them.
#pragma once

class EasingUtil {
public:
    static constexpr int Num_Ease_Options = 25;

    // 0 is even; then the in, out and in-out forms of sine 1, circle 4, powers two to five 7, 10, 13, 16, exponential
    // 19 and bounce 22, which `ignoreBouncyOptions` replaces. Any other number is the cubic out form. All stays in 0
    // to 1.
    static float getClampedEaseValue(float t, int option, bool ignoreBouncyOptions);
    static float getEaseValue(float minValue, float maxValue, float t, int option, bool ignoreBouncyOptions);

    static float linear(float minValue, float maxValue, float t);
    // Goes on beyond its ends.
    static constexpr float easeOutQuad(float minValue, float maxValue, float t) {
        return minValue + (maxValue - minValue) * t * (2 - t);
    }
};
