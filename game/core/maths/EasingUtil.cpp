/*
 * Looks up a curve by its number and scales its result to a range of values.
 */
#include "game/core/maths/EasingUtil.h"

#include "engine/math/Ease.h"
#include "engine/math/Numbers.h"

float EasingUtil::getClampedEaseValue(float t, int option, bool ignoreBouncyOptions) {
    constexpr Ease options[Num_Ease_Options] = {
        Ease::Linear,                                       //
        Ease::InSine,   Ease::OutSine,   Ease::InOutSine,   //
        Ease::InCirc,   Ease::OutCirc,   Ease::InOutCirc,   //
        Ease::InQuad,   Ease::OutQuad,   Ease::InOutQuad,   //
        Ease::InCubic,  Ease::OutCubic,  Ease::InOutCubic,  //
        Ease::InQuart,  Ease::OutQuart,  Ease::InOutQuart,  //
        Ease::InQuint,  Ease::OutQuint,  Ease::InOutQuint,  //
        Ease::InExpo,   Ease::OutExpo,   Ease::InOutExpo,   //
        Ease::InBounce, Ease::OutBounce, Ease::InOutBounce,
    };
    // The bounce forms are the last three, 22 to 24, so a limit of 22 cuts them off: option 23
    // then becomes OutCubic, like an unknown number.
    const int known = ignoreBouncyOptions ? 22 : Num_Ease_Options;
    return clamp01(easeValue(option >= 0 && option < known ? options[option] : Ease::OutCubic, clamp01(t)));
}

// From 10 to 20 at t 0.5, option 0 gives 10 + 10 * 0.5 = 15. A maxValue below minValue simply runs
// downwards.
float EasingUtil::getEaseValue(float minValue, float maxValue, float t, int option, bool ignoreBouncyOptions) {
    return minValue + (maxValue - minValue) * getClampedEaseValue(t, option, ignoreBouncyOptions);
}

float EasingUtil::linear(float minValue, float maxValue, float t) { return lerp(minValue, maxValue, t); }
