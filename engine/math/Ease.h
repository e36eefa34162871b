// How a movement gathers speed and slows down.
#pragma once

template<class E>
class EnumDescription;

enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InElastic,
    OutElastic,
    InOutElastic,
    InBack,
    OutBack,
    InOutBack,
    InBounce,
    OutBounce,
    InOutBounce,
    Flash,  // there and back again, evenly
};

void describe(EnumDescription<Ease>& type);

struct EaseShape {
    float overshoot = 1.70158f;  // of back: how far it passes its ends; 1.70158 is a tenth of the way
    float amplitude = 1;         // of elastic: how far it swings, from 1 up
    float period = 0.3f;         // of elastic: the time of one swing, as a part of the whole
    int flashes = 1;             // of flash: how many ways it goes; it ends at the far end after an odd number
};

// The part of the way at a part t of the time. Exactly 0 at 0 and, but for an even number of flashes, exactly 1 at 1.
float easeValue(Ease ease, float t, const EaseShape& shape = {});
