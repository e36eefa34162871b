/*
 * Runs a slider from one value to another and keeps a label such as "7/10" in step with it. The
 * range and both ends are set first, then the run is started. Each step moves the slider and
 * raises `onSliderUpdate`, through which the bar writes its label. The promise of a run resolves
 * when it completes and is rejected as cancelled when it is killed, which starting another run
 * also does.
 */
#include "game/ui/framework/lists/TweenSlider.h"

#include <algorithm>

#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

void TweenSlider::describe(TypeDescription<TweenSlider>& type) {
    type.name("TweenSlider")
        .base<Component>()
        .field("slider", &TweenSlider::slider)
        .field("easing", &TweenSlider::easing)
        .field("duration", &TweenSlider::duration)
        .field("onSliderStart", &TweenSlider::onSliderStart)
        .field("onSliderComplete", &TweenSlider::onSliderComplete)
        .field("onSliderHitMax", &TweenSlider::onSliderHitMax)
        .field("onSliderUpdate", &TweenSlider::onSliderUpdate)
        .operation("Kill", &TweenSlider::Kill);
}

Slider& TweenSlider::driven() const { return slider ? *slider : *Ref(getComponent<Slider>()); }

void TweenSlider::setValues(float maximum, float minimum, float from, float to) {
    fromValue = from;
    toValue = to;
    driven().setMinValue(minimum);
    driven().setMaxValue(maximum);
    driven().setValue(from);
}

void TweenSlider::show(float value) {
    // `fromValue` follows the slider, so a run started after a kill goes on from where the last
    // one stopped.
    driven().setValue(fromValue = value);
    onSliderUpdate.raise(value);
}

Promise<> TweenSlider::RunTween(bool updateInstantly, bool withoutNotify) {
    running.kill();
    if (!withoutNotify) onSliderStart.raise();
    const Promise<> done(*this);
    const auto complete = [=, this] {
        // In a range of 0 to 10, a run to 10 raises `onSliderComplete` and then `onSliderHitMax`,
        // a run to 7 only the first. The promise resolves before either, and also without
        // notifications.
        const bool isFull = driven().value() >= driven().maxValue();  // before a handler sets the next range
        done.resolve();
        if (withoutNotify) return;
        onSliderComplete.raise();
        if (isFull) onSliderHitMax.raise();
    };
    running =
        tweenFrom(*this, fromValue, toValue, updateInstantly ? 0 : duration, &TweenSlider::show,
                  {.ease = easing, .onComplete = complete, .onKill = [done] { done.reject(cancelledFailure()); }});
    return done;
}

// Works on a copy of the handle, since a handler of `onSliderComplete` may start the next run and
// so replace `running` during the call.
void TweenSlider::Kill(bool complete) { complete ? Tween(running).complete() : Tween(running).kill(); }

void BasicProgressBarController::describe(TypeDescription<BasicProgressBarController>& type) {
    type.name("BasicProgressBarController")
        .base<Component>()
        .field("tweenSlider", &BasicProgressBarController::tweenSlider, required)
        .field("progressAmountLabel", &BasicProgressBarController::progressAmountLabel)
        .operation("setProgressText", &BasicProgressBarController::setProgressText);
}

Promise<> BasicProgressBarController::setFillAmount(float endingProgressAmount, float maxProgressAmount,
                                                    float startingProgressAmount, bool updateInstantly,
                                                    std::string extension) {
    initFillAmount(endingProgressAmount, maxProgressAmount, startingProgressAmount, std::move(extension));
    return startFillAnim(updateInstantly);
}

void BasicProgressBarController::initFillAmount(float endingProgressAmount, float maxProgressAmount,
                                                float startingProgressAmount, std::string extension) {
    // Completes the old run while its range and label listener are still in place. After
    // `setValues`, its last step would overwrite the new start value.
    tweenSlider->Kill(true);
    tweenSlider->setValues(maxProgressAmount, 0, startingProgressAmount, endingProgressAmount);
    const auto showAmount = [=, this](float value) {
        // Rounded down and kept within the range: of 10, a value of 7.9 reads 7, 12 reads 10 and
        // -1 reads 0.
        setProgressText(formatText("{0}/{1}{2}", floorToInt(std::max(std::min(value, maxProgressAmount), 0.f)),
                                   maxProgressAmount, extension));
    };
    // The listener holds the maximum and extension of its own fill, so the previous one must go or
    // both would write the label.
    tweenSlider->onSliderUpdate.remove(labelUpdates);
    labelUpdates = tweenSlider->onSliderUpdate.add(*this, showAmount);
    // `setValues` raises no update, so the first text is written directly.
    showAmount(startingProgressAmount);
}

void BasicProgressBarController::setProgressText(std::string text) {
    if (progressAmountLabel) progressAmountLabel->setText(std::move(text));
}
