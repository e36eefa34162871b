// Progress as a ring, as a ring of segments and as a comparison; and a picture that stays a pill at any height.
#pragma once
#include "engine/base/Event.h"
#include "engine/canvas/Image.h"
#include "engine/math/Gradient.h"
#include "engine/motion/Tween.h"

class Slider;
class Text;

enum class ProgressColorMode { useProgressAndMaxColors, useGradient, doNotColor };

class RadialProgressBar : public Component {
public:
    static void describe(TypeDescription<RadialProgressBar>& type);
    int maxValue = 100;
    Ref<Graphic> radialFillImage;        // an `Image` or a `Ring`
    Ref<RectTransform> tipRotationRect;  // turns once, with the clock
    Ref<Text> valueLabel;
    bool showAsPercentage = true;
    ProgressColorMode colorMode = ProgressColorMode::useProgressAndMaxColors;
    Color inProgressColor, maxColor;
    Gradient gradient;
    float tweenDuration = 1;
    Ease easeMethod = Ease::OutQuint;
    float testTargetValue = 1;
    Event<> onTweenRequested, onTweenStart, onTweenComplete, onValueHitMax;
    Event<float> onValueChanged;  // with the fill

    // Takes the place of a tween that runs. With a maximum of 0 the ring is empty.
    void UpdateProgress(float newValue, int maximumValue, bool tweenRequested);
    void SetMaxValue(int maximumValue) { maxValue = maximumValue; }
    void TweenToTargetValue() { UpdateProgress(testTargetValue, maxValue, true); }
    void KillEmAll() { fillAmountTween.kill(); }
    float fillAmount() const { return fill; }

protected:
    void onDisabled() override { KillEmAll(); }

private:
    void showFill(float share);
    void UpdateLabel();
    float fill = 0;
    Tween fillAmountTween;
};

enum class RingOrigin { Top, Bottom, Left, Right };
enum class RingDirection { Clockwise, Counterclockwise };

// Only whole segments are filled.
class SegmentedRadialProgressBar : public Graphic {
public:
    static void describe(TypeDescription<SegmentedRadialProgressBar>& type);
    int segments = 5;
    Color unfilledColor = Color::black(), inProgressFillColor, progressCompleteFillColor = Color::green();
    RingOrigin fillOrigin = RingOrigin::Top;
    RingDirection direction = RingDirection::Clockwise;
    float tweenDuration = 1;
    Ease easeCurve = Ease::OutQuint;
    float gapDegrees = 5;
    float ringThickness = 0.1f;  // a share of the radius
    Event<> onValueChanged;
    Event<float> onOutputValueChanged;

    float fillValue() const { return fill; }
    int filledSegments() const;
    void SetTotalSegments(int newSegmentsValue);
    void SetFilledSegments(int newFillValue) { SetFilledPercentage(shareOf(static_cast<float>(newFillValue))); }
    void SetFilledPercentage(float newFillValue);  // from 0 to 1
    void TweenToNewFillPercentage(float newFillValue);
    void TweenToNewFilledSegments(float newFillValue) { TweenToNewFillPercentage(shareOf(newFillValue)); }
    void PresetNextFillValue(float requestedFillValue) { nextFillValue = requestedFillValue; }
    void TweenToPresetFillPercentage() { TweenToNewFillPercentage(nextFillValue); }
    void TweenToPresetFilledSegments() { TweenToNewFilledSegments(nextFillValue); }

    void buildMesh(UiMesh& mesh) override;

private:
    float shareOf(float count) const;
    void addSegment(UiMesh& mesh, float fromDegrees, float toDegrees, Color color) const;
    float fill = 1, nextFillValue = 0;
    Tween filling;
};

enum class ComparisonState { Normal, Better, Worse };

// A stat beside that of another item. The caller moves the sliders.
class ComparisonProgressBar : public Component {
public:
    static void describe(TypeDescription<ComparisonProgressBar>& type);
    using States = ComparisonState;
    States State = States::Normal;
    Ref<Graphic> TargetFillImage;  // takes the state's picture, or its colour where it has none
    std::shared_ptr<Sprite> NormalFill, BetterFill, WorseFill;
    Color NormalColor, BetterColor, WorseColor;
    Ref<Slider> PotentialSlider, DecreaseSlider, IncreaseSlider, LevelSlider;
    void SwitchState();

protected:
    void onFrame() override;

private:
    States lastState = States::Normal;
};

// A sliced picture whose round ends are half as wide as it is high.
class PillImage : public Image {
public:
    static void describe(TypeDescription<PillImage>& type);
    bool isShadow = false;          // it reaches one and a half heights beyond its parent
    Ref<RectTransform> heightRect;  // its own unless set; a shadow's parent
    void SetPillRadius();

protected:
    void onFrame() override;

private:
    float measuredHeight() const;
    float previouslyRecordedHeight = -1;
};
