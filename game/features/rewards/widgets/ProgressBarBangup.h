// Runs a slider from one value to another.
#pragma once
#include <functional>
#include <optional>

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class Slider;

class ProgressBarBangup : public Component {
public:
    static void describe(TypeDescription<ProgressBarBangup>& type);

    void SetExtents(int min, int max);
    void jumpTo(float value);
    // The callback hears every step, also those beyond the slider's end.
    void Bangup(float from, float to, std::optional<float> seconds = {},
                std::function<void(float)> bangupCallback = {});

private:
    Ref<Slider> slider;
    float duration = 0.6f;
    Ease ease = Ease::OutQuad;
    Tween running;
};
