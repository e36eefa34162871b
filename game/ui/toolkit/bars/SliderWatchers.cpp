/*
 * Two routes carry a slider's value to what shows it. The look setters, the event raiser and the
 * text writer subscribe to onValueChanged once, on waking, to the sliders set by then; the
 * animator setters instead compare the value with the last one seen on each frame. Among the look
 * setters, the base turns the value into a share of the maximum, deals with a full slider itself
 * and leaves lower shares to showShare, whose overrides pick a sprite and colour and hand them
 * back to show.
 */
#include "game/ui/toolkit/bars/SliderWatchers.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Sprite.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

// A maximum of 0 yields 0 instead of a division by zero. The slider's minimum plays no part and
// nothing is clamped: 30 of 120 gives 0.25, and a value above the maximum gives more than 1.
static float shareOfMax(const Slider& slider, float value) {
    return slider.maxValue() != 0 ? value / slider.maxValue() : 0;
}

void SliderLookSetter::describe(TypeDescription<SliderLookSetter>& type) {
    type.base<Component>()
        .field("slider", &SliderLookSetter::slider)
        .field("sliderMaxColor", &SliderLookSetter::sliderMaxColor)
        .field("sliderMaxSprite", &SliderLookSetter::sliderMaxSprite)
        .field("imagesToGetColors", &SliderLookSetter::imagesToGetColors)
        .field("imagesToGetSprites", &SliderLookSetter::imagesToGetSprites)
        .operation("ForceUpdateOnSliderValues", &SliderLookSetter::ForceUpdateOnSliderValues);
}

// The float sent with the event is ignored because the update reads the slider again, so the same
// method also serves onEnabled and calls from outside.
void SliderLookSetter::onWake() {
    if (slider) slider->onValueChanged.add(*this, [this](float) { ForceUpdateOnSliderValues(); });
}

void SliderLookSetter::ForceUpdateOnSliderValues() {
    if (!slider) return;
    const float share = shareOfMax(*slider, slider->value());
    // The full look wins over whatever the derived class would choose, so overrides of showShare
    // can count on a share below 1. With a maximum of 0 the share is 0, and the slider goes to
    // showShare, not to the full look.
    share >= 1 ? show(sliderMaxSprite, sliderMaxColor) : showShare(share);
}

// The event is raised after each element that is set, so two pictures and three graphics raise it
// five times, and empty lists never raise it. An image in both lists counts twice. The full look
// passes no event, which leaves the range events silent at the maximum.
void SliderLookSetter::show(const std::shared_ptr<Sprite>& sprite, Color color, Event<>* forEach) {
    for (const auto& image : imagesToGetSprites) {
        if (!image) continue;
        image->setSprite(sprite);
        if (forEach) forEach->raise();
    }
    for (const auto& graphic : imagesToGetColors) {
        if (!graphic) continue;
        graphic->setColor(color);
        if (forEach) forEach->raise();
    }
}

void SliderRangeColorSetter::describe(TypeDescription<SliderRangeColorSetter>& type) {
    type.name("SliderRangeColorSetter")
        .base<SliderLookSetter>()
        .field("rangeBeginVisualSlider", &SliderRangeColorSetter::rangeBeginVisualSlider)
        .field("rangeEndVisualSlider", &SliderRangeColorSetter::rangeEndVisualSlider)
        .field("rangeBeginPercent", &SliderRangeColorSetter::rangeBeginPercent)
        .field("rangeEndPercent", &SliderRangeColorSetter::rangeEndPercent)
        .field("belowRangeColor", &SliderRangeColorSetter::belowRangeColor)
        .field("withinRangeColor", &SliderRangeColorSetter::withinRangeColor)
        .field("aboveRangeColor", &SliderRangeColorSetter::aboveRangeColor)
        .field("belowRangeSprite", &SliderRangeColorSetter::belowRangeSprite)
        .field("withinRangeSprite", &SliderRangeColorSetter::withinRangeSprite)
        .field("aboveRangeSprite", &SliderRangeColorSetter::aboveRangeSprite)
        .field("onValueBelowRange", &SliderRangeColorSetter::onValueBelowRange)
        .field("onValueWithinRange", &SliderRangeColorSetter::onValueWithinRange)
        .field("onValueAboveRange", &SliderRangeColorSetter::onValueAboveRange)
        .operation("SetVisualIndicatorSliders", &SliderRangeColorSetter::SetVisualIndicatorSliders);
}

// The markers are placed before the base updates the look, since that update reaches showShare,
// which places them too, only when there is a slider and it is not full.
void SliderRangeColorSetter::onEnabled() {
    SetVisualIndicatorSliders();
    SliderLookSetter::onEnabled();
}

// The bounds are compared with shares, so a range from a quarter to a half is given as 0.25 and
// 0.5, not 25 and 50. Only the markers move here; the look is chosen again at the next update.
void SliderRangeColorSetter::SetSliderRange(float rangeBeginValue, float rangeEndValue) {
    rangeBeginPercent = rangeBeginValue;
    rangeEndPercent = rangeEndValue;
    SetVisualIndicatorSliders();
}

// The bounds are passed on as shares, without scaling, so a marker stands at the right place on a
// slider that runs from 0 to 1.
void SliderRangeColorSetter::SetVisualIndicatorSliders() {
    if (rangeBeginVisualSlider) rangeBeginVisualSlider->setValue(rangeBeginPercent);
    if (rangeEndVisualSlider) rangeEndVisualSlider->setValue(rangeEndPercent);
}

void SliderRangeColorSetter::showShare(float share) {
    SetVisualIndicatorSliders();
    // Each bound belongs to the part beneath it: with 0.25 and 0.75, a share of 0.25 is below,
    // 0.75 is within and 0.8 is above. The tests run in this order, so the begin must lie under
    // the end for the middle look to appear.
    if (share <= rangeBeginPercent)
        show(belowRangeSprite, belowRangeColor, &onValueBelowRange);
    else if (share <= rangeEndPercent)
        show(withinRangeSprite, withinRangeColor, &onValueWithinRange);
    else
        show(aboveRangeSprite, aboveRangeColor, &onValueAboveRange);
}

void SliderThresholdImageSetter::describe(TypeDescription<SliderThresholdImageSetter>& type) {
    type.name("SliderThresholdImageSetter")
        .base<SliderLookSetter>()
        .field("threshold", &SliderThresholdImageSetter::threshold)
        .field("aboveThresholdColor", &SliderThresholdImageSetter::aboveThresholdColor)
        .field("belowThresholdColor", &SliderThresholdImageSetter::belowThresholdColor)
        .field("aboveThresholdSprite", &SliderThresholdImageSetter::aboveThresholdSprite)
        .field("belowThresholdSprite", &SliderThresholdImageSetter::belowThresholdSprite);
}

// A share equal to the threshold counts as below. With the default of 0, an empty slider gets the
// lower look and any positive share the upper one, until the base takes over at the maximum.
void SliderThresholdImageSetter::showShare(float share) {
    share > threshold ? show(aboveThresholdSprite, aboveThresholdColor)
                      : show(belowThresholdSprite, belowThresholdColor);
}

// ---- parameters ----

void SliderParameterSetter::describe(TypeDescription<SliderParameterSetter>& type) {
    type.base<AnimatorParameterBase>()
        .field("slider", &SliderParameterSetter::slider)
        .field("floatName", &SliderParameterSetter::floatName);
}

void SliderParameterSetter::onFrame() {
    // The exchange stores the current value and returns the former one for the comparison: with 3
    // stored and the slider at 5, it returns 3, keeps 5 and reports 5. The optional starts empty
    // and so differs from any number, which makes the first look report even a value of 0.
    // Overrides run only while a slider is set, so they use it without a test.
    if (slider && std::exchange(lastValue, slider->value()) != slider->value()) onSliderValueChanged(*lastValue);
}

void SliderThresholdParameterSetter::describe(TypeDescription<SliderThresholdParameterSetter>& type) {
    type.name("SliderThresholdParameterSetter")
        .base<SliderParameterSetter>()
        .field("threshold", &SliderThresholdParameterSetter::threshold)
        .field("useSliderMaxAsThreshold", &SliderThresholdParameterSetter::useSliderMaxAsThreshold)
        .field("aboveThresholdSetValueTo", &SliderThresholdParameterSetter::aboveThresholdSetValueTo)
        .field("belowThresholdSetValueTo", &SliderThresholdParameterSetter::belowThresholdSetValueTo)
        .field("aboveThresholdMessage", &SliderThresholdParameterSetter::aboveThresholdMessage)
        .field("belowThresholdMessage", &SliderThresholdParameterSetter::belowThresholdMessage);
}

void SliderThresholdParameterSetter::onSliderValueChanged(float value) {
    // Reaching the threshold is enough here, unlike in the image setter. This runs on every
    // change, not just on a crossing: with a threshold of 5, going from 6 to 7 raises the upper
    // message again.
    const bool isAbove = value >= (useSliderMaxAsThreshold ? slider->maxValue() : threshold);
    (isAbove ? aboveThresholdMessage : belowThresholdMessage).raise();
    // The parameter is written after the message, so listeners that run during the raise come
    // before the new float.
    setFloat(floatName, isAbove ? aboveThresholdSetValueTo : belowThresholdSetValueTo);
}

void SliderValueToAnimatorFloat::describe(TypeDescription<SliderValueToAnimatorFloat>& type) {
    type.name("SliderValueToAnimatorFloat")
        .base<SliderParameterSetter>()
        .field("normalize", &SliderValueToAnimatorFloat::normalize);
}

void SliderValueToAnimatorFloat::onSliderValueChanged(float value) {
    setFloat(floatName, normalize ? shareOfMax(*slider, value) : value);
}

// ---- events and texts ----

void SliderValueChangedEvent::describe(TypeDescription<SliderValueChangedEvent>& type) {
    type.name("SliderValueChangedEvent")
        .base<Component>()
        .field("slider", &SliderValueChangedEvent::slider)
        .field("filledImage", &SliderValueChangedEvent::filledImage)
        .field("normalize", &SliderValueChangedEvent::normalize)
        .field("increaseEvent", &SliderValueChangedEvent::increaseEvent)
        .field("decreaseEvent", &SliderValueChangedEvent::decreaseEvent)
        .field("maxedEvent", &SliderValueChangedEvent::maxedEvent)
        .operation("OnValueChanged", &SliderValueChangedEvent::OnValueChanged);
}

// A slider set beforehand takes precedence over the one on the same object. With neither, nothing
// is subscribed and OnValueChanged returns at once.
void SliderValueChangedEvent::onWake() {
    if (!slider) slider = getComponent<Slider>();
    if (slider) slider->onValueChanged.add(*this, [this](float value) { OnValueChanged(value); });
}

void SliderValueChangedEvent::OnValueChanged(float newValue) {
    if (!slider) return;
    if (filledImage) filledImage->setFillAmount(normalize ? shareOfMax(*slider, newValue) : newValue);
    // The new value is remembered while it is compared with the old one, which starts at 0.
    // Reaching the maximum replaces the other events: with a maximum of 10, going to 4 raises the
    // increase, back to 2 the decrease, and on to 10 only the maxed event.
    const bool hasGrown = newValue > std::exchange(previousValue, newValue);
    (newValue >= slider->maxValue() ? maxedEvent : hasGrown ? increaseEvent : decreaseEvent).raise();
}

void SliderValueToText::describe(TypeDescription<SliderValueToText>& type) {
    type.name("SliderValueToText")
        .base<Component>()
        .field("sliderLevel", &SliderValueToText::sliderLevel)
        .field("sliderIncrease", &SliderValueToText::sliderIncrease)
        .field("quantityLevel", &SliderValueToText::quantityLevel)
        .field("quantityIncrease", &SliderValueToText::quantityIncrease)
        .field("x100", &SliderValueToText::x100)
        .operation("SetLevelTextValue", &SliderValueToText::SetLevelTextValue)
        .operation("SetIncreaseTextValue", &SliderValueToText::SetIncreaseTextValue);
}

// Either slider refreshes both texts, because the gain is measured from the level and changes when
// the level moves. The call at the end fills the texts before any slider has moved.
void SliderValueToText::onWake() {
    for (const Ref<Slider>& slider : {sliderLevel, sliderIncrease})
        if (slider) slider->onValueChanged.add(*this, [this](float) { showValues(); });
    showValues();
}

void SliderValueToText::showValues() {
    if (sliderLevel) SetLevelTextValue(sliderLevel->value());
    SetIncreaseTextValue(sliderIncrease ? sliderIncrease->value() : 0);
}

// With x100 set, a share of 0.42 reads as 42.
int SliderValueToText::whole(float value) const { return roundToInt(x100 ? value * 100 : value); }

void SliderValueToText::SetLevelTextValue(float value) {
    if (quantityLevel) quantityLevel->setText(std::to_string(whole(value)));
}

void SliderValueToText::SetIncreaseTextValue(float value) {
    // The difference is taken before rounding, so 2.4 against 2.6 gives 0.2 and no text, although
    // the two would round to 2 and 3. A level of 3 and a value of 5 show "+2"; a gain that rounds
    // to less than 1 clears the text.
    const int gain = whole(value - (sliderLevel ? sliderLevel->value() : 0));
    if (quantityIncrease) quantityIncrease->setText(gain >= 1 ? "+" + std::to_string(gain) : "");
}
