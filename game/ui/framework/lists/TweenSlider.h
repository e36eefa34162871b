// A slider that runs from one value to another, and a bar on top of it that says how much of how many is done.
#pragma once
#include <string>

#include "engine/async/Promise.h"
#include "engine/base/Event.h"
#include "engine/math/Curve.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class Slider;
class Text;

class TweenSlider : public Component {
public:
    static void describe(TypeDescription<TweenSlider>& type);
    Ref<Slider> slider;  // that of its object unless set
    Curve easing;        // without keys it is straight
    float duration = 0;
    Event<> onSliderStart, onSliderComplete, onSliderHitMax;
    Event<float> onSliderUpdate;

    void setValues(float maximum, float minimum, float from, float to);
    // From where the last one stopped. Cancelled when it is killed without completing.
    Promise<> RunTween(bool updateInstantly = false, bool withoutNotify = false);
    void Kill(bool complete);

private:
    Slider& driven() const;
    void show(float value);
    float fromValue = 0, toValue = 0;
    Tween running;
};

class BasicProgressBarController : public Component {
public:
    static void describe(TypeDescription<BasicProgressBarController>& type);
    Ref<TweenSlider> tweenSlider;
    Ref<Text> progressAmountLabel;

    // The label reads "7/10" and the extension. An instant fill raises none of the slider's start, end and maximum.
    Promise<> setFillAmount(float endingProgressAmount, float maxProgressAmount, float startingProgressAmount = 0,
                            bool updateInstantly = false, std::string extension = {});
    void initFillAmount(float endingProgressAmount, float maxProgressAmount, float startingProgressAmount = 0,
                        std::string extension = {});
    Promise<> startFillAnim(bool updateInstantly = false) {
        return tweenSlider->RunTween(updateInstantly, updateInstantly);
    }
    void setProgressText(std::string text);

private:
    EventToken labelUpdates;
};
