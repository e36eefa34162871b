// Components that show a slider's value in another way: as colours, pictures, texts, events or parameters.
#pragma once
#include <vector>

#include "engine/math/Color.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"

class Graphic;
class Image;
class Slider;
class Text;
struct Sprite;

// The base of the two that choose a look by the value's share of the maximum.
class SliderLookSetter : public Component {
public:
    static void describe(TypeDescription<SliderLookSetter>& type);
    Ref<Slider> slider;
    Color sliderMaxColor = Color::green();
    std::shared_ptr<Sprite> sliderMaxSprite;
    std::vector<Ref<Graphic>> imagesToGetColors;
    std::vector<Ref<Image>> imagesToGetSprites;
    void ForceUpdateOnSliderValues();

protected:
    virtual void showShare(float share) = 0;  // below 1
    void show(const std::shared_ptr<Sprite>& sprite, Color color, Event<>* forEach = nullptr);
    void onWake() override;
    void onEnabled() override { ForceUpdateOnSliderValues(); }
};

class SliderRangeColorSetter : public SliderLookSetter {
public:
    static void describe(TypeDescription<SliderRangeColorSetter>& type);
    Ref<Slider> rangeBeginVisualSlider, rangeEndVisualSlider;  // mark the range
    float rangeBeginPercent = 0.25f, rangeEndPercent = 0.75f;
    Color belowRangeColor = Color::red(), withinRangeColor = Color::blue(), aboveRangeColor = Color::red();
    std::shared_ptr<Sprite> belowRangeSprite, withinRangeSprite, aboveRangeSprite;
    Event<> onValueBelowRange, onValueWithinRange, onValueAboveRange;  // once for each image

    void SetSliderRange(float rangeBeginValue, float rangeEndValue);
    void SetVisualIndicatorSliders();

protected:
    void showShare(float share) override;
    void onEnabled() override;
};

class SliderThresholdImageSetter : public SliderLookSetter {
public:
    static void describe(TypeDescription<SliderThresholdImageSetter>& type);
    float threshold = 0;
    Color aboveThresholdColor = Color::blue(), belowThresholdColor = Color::red();
    std::shared_ptr<Sprite> aboveThresholdSprite, belowThresholdSprite;

protected:
    void showShare(float share) override;
};

// The base of the two that set a float. They look each frame, so they also see values that were set without notice.
class SliderParameterSetter : public AnimatorParameterBase {
public:
    static void describe(TypeDescription<SliderParameterSetter>& type);
    Ref<Slider> slider;
    std::string floatName;

protected:
    virtual void onSliderValueChanged(float value) = 0;
    void onWake() override { onFrame(); }
    void onFrame() override;

private:
    std::optional<float> lastValue;
};

class SliderThresholdParameterSetter : public SliderParameterSetter {
public:
    static void describe(TypeDescription<SliderThresholdParameterSetter>& type);
    float threshold = 0;  // a value, not a share
    bool useSliderMaxAsThreshold = false;
    float aboveThresholdSetValueTo = 0, belowThresholdSetValueTo = 0;
    Event<> aboveThresholdMessage, belowThresholdMessage;

protected:
    void onSliderValueChanged(float value) override;
};

class SliderValueToAnimatorFloat : public SliderParameterSetter {
public:
    static void describe(TypeDescription<SliderValueToAnimatorFloat>& type);
    bool normalize = false;

protected:
    void onSliderValueChanged(float value) override;
};

class SliderValueChangedEvent : public Component {
public:
    static void describe(TypeDescription<SliderValueChangedEvent>& type);
    Ref<Slider> slider;  // that of its object unless set
    Ref<Image> filledImage;
    bool normalize = false;  // the image is filled by the value's share of the maximum
    Event<> increaseEvent, decreaseEvent, maxedEvent;
    void OnValueChanged(float newValue);

protected:
    void onWake() override;

private:
    float previousValue = 0;
};

// One slider's value, and by how much another one's is higher, as whole numbers.
class SliderValueToText : public Component {
public:
    static void describe(TypeDescription<SliderValueToText>& type);
    Ref<Slider> sliderLevel, sliderIncrease;
    Ref<Text> quantityLevel, quantityIncrease;
    bool x100 = false;
    void SetLevelTextValue(float value);
    void SetIncreaseTextValue(float value);

protected:
    void onWake() override;

private:
    void showValues();
    int whole(float value) const;
};
