/*
 * Moves a slider from one value to another over time and reports each value on the way. The
 * running tween is held in a member, so that a jump or a new run can stop it.
 */
#include "game/features/rewards/widgets/ProgressBarBangup.h"

#include "engine/canvas/Slider.h"
#include "engine/types/TypeDescription.h"

void ProgressBarBangup::describe(TypeDescription<ProgressBarBangup>& type) {
    type.name("ProgressBarBangup")
        .base<Component>()
        .field("slider", &ProgressBarBangup::slider, required)
        .field("duration", &ProgressBarBangup::duration)
        .field("ease", &ProgressBarBangup::ease);
}

void ProgressBarBangup::SetExtents(int min, int max) {
    slider->setMinValue(static_cast<float>(min));
    slider->setMaxValue(static_cast<float>(max));
}

void ProgressBarBangup::jumpTo(float value) {
    running.kill();
    slider->setValue(value);
}

void ProgressBarBangup::Bangup(float from, float to, std::optional<float> seconds,
                               std::function<void(float)> bangupCallback) {
    // Stops the earlier tween first; otherwise both would write to the slider.
    jumpTo(from);
    // The callback is copied, as the steps outlive this call.
    const auto step = [this, bangupCallback](float value) {
        slider->setValue(value);
        if (bangupCallback) bangupCallback(value);
    };
    running = tweenFrom(*this, from, to, seconds.value_or(duration), step, {.ease = ease});
}
