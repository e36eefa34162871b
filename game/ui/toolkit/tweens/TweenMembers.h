// The members of a `TavTweenManager` that move, turn, size, fade and colour an object. Each finds its target on its own
// object unless the template names one:
//
//     TavDoScale  onParameters={duration: 0.22, startScale: (0.9, 0.9, 1), easeMethod: OutBack}
#pragma once
#include "engine/math/Color.h"
#include "engine/scene/RectTransform.h"
#include "game/ui/toolkit/TavTweenComponent.h"

class CanvasGroup;
class Graphic;
class LayoutElement;
class RawImage;

// How one way of a member runs, and between which values. The OFF way has no start: it begins where the target is.
template<class Value>
struct TavTweenWay : TavTweenTiming {
    bool useStartValues = true;  // jumps to the OFF state first
    Value start{}, end{};
};

// A member that leads one value. `SetOn` shows the end of the ON way, `SetOff` its start.
template<class Value, class Way>
class TavValueTween : public TavTweenComponent {
public:
    Way onParameters, offParameters;

    void TweenOn() override {
        TavTweenComponent::TweenOn();
        if (onParameters.useStartValues) SetOff();
        if (hasTarget()) tweens.push_back(run(true, onOptions(onParameters)));
    }
    void TweenOff() override {
        TavTweenComponent::TweenOff();
        if (hasTarget()) tweens.push_back(run(false, offOptions(offParameters)));
    }
    void SetOn() override { set(onParameters.end); }
    void SetOff() override { set(offState()); }

protected:
    TavValueTween(Value start, Value end, Value offEnd, Ease onEase = Ease::OutQuint, Ease offEase = Ease::InQuint) {
        onParameters.start = start;
        onParameters.end = end;
        onParameters.easeMethod = onEase;
        offParameters.end = offEnd;
        offParameters.easeMethod = offEase;
        offParameters.duration = 0.5f;
    }
    const Way& way(bool on) const { return on ? onParameters : offParameters; }
    virtual bool isTargetSet() const = 0;
    virtual Value read() const = 0;
    virtual void write(const Value& value) = 0;
    virtual Value offState() const { return onParameters.start; }
    virtual Tween run(bool on, TweenOptions options) = 0;
    // From what `read` says when the delay has passed.
    Tween runTo(Value to, bool on, TweenOptions options) {
        return tween(
            *this, [this] { return isTargetSet() ? read() : Value(); },
            [this](const Value& value) {
                if (isTargetSet()) write(value);
            },
            to, way(on).duration, std::move(options));
    }

private:
    bool hasTarget() {
        CheckReferences();  // a manager that wakes first plays its members before they have woken
        return isTargetSet();
    }
    void set(const Value& value) {
        KillTweens();
        if (hasTarget()) write(value);
    }
};

// ---- position, rotation, scale ----

// A punch or shake takes the way's end value as its strength; a shake takes `elasticity` as its randomness.
enum class TavTweenComponentModes { Normal, Punch, Shake };

struct TavTransformWay : TavTweenWay<Vec3> {
    TavTweenComponentModes mode = TavTweenComponentModes::Normal;
    int vibrato = 0;
    float elasticity = 0;
};
struct TavMoveParameters : TavTransformWay {
    static void describe(TypeDescription<TavMoveParameters>& type);
};
struct TavRotateParameters : TavTransformWay {
    static void describe(TypeDescription<TavRotateParameters>& type);
};
struct TavScaleParameters : TavTransformWay {
    static void describe(TypeDescription<TavScaleParameters>& type);
};

template<class Way>
class TavTransformTween : public TavValueTween<Vec3, Way> {
public:
    Ref<Transform> targetTransform;

protected:
    using TavValueTween<Vec3, Way>::TavValueTween;
    void CheckReferences() override {
        if (!targetTransform) targetTransform = &this->transform();
    }
    bool isTargetSet() const override { return static_cast<bool>(targetTransform); }
};

// In the world it always just moves, whatever the mode.
class TavDoMoveTransform : public TavTransformTween<TavMoveParameters> {
public:
    TavDoMoveTransform() : TavTransformTween({}, {}, {}) {}
    static void describe(TypeDescription<TavDoMoveTransform>& type);
    bool isLocal = false;

protected:
    Vec3 read() const override { return isLocal ? targetTransform->localPosition() : targetTransform->position(); }
    void write(const Vec3& position) override;
    Tween run(bool on, TweenOptions options) override;
};

// Through every full turn that the angles ask for.
class TavDoRotate : public TavTransformTween<TavRotateParameters> {
public:
    TavDoRotate() : TavTransformTween({}, {}, {}) {}
    static void describe(TypeDescription<TavDoRotate>& type);

protected:
    Vec3 read() const override;
    void write(const Vec3& degrees) override;
    Tween run(bool on, TweenOptions options) override;

private:
    Vec3 written;  // a transform doesn't remember whole turns
};

// The shortest way; it has no modes.
class TavDoRotateWorldSpace : public TavDoRotate {
public:
    static void describe(TypeDescription<TavDoRotateWorldSpace>& type);

protected:
    Tween run(bool on, TweenOptions options) override;
};

class TavDoScale : public TavTransformTween<TavScaleParameters> {
public:
    TavDoScale() : TavTransformTween({}, Vec3::one(), {}, Ease::OutQuint, Ease::OutQuint) {}
    static void describe(TypeDescription<TavDoScale>& type);

protected:
    Vec3 read() const override { return targetTransform->localScale(); }
    void write(const Vec3& scale) override { targetTransform->setLocalScale(scale); }
    Tween run(bool on, TweenOptions options) override;
};

// ---- rectangles and layout ----

struct TavPivotParameters : TavTweenWay<Vec2> {
    static void describe(TypeDescription<TavPivotParameters>& type);
};

class TavDoPivot : public TavValueTween<Vec2, TavPivotParameters> {
public:
    TavDoPivot() : TavValueTween({0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}) {}
    static void describe(TypeDescription<TavDoPivot>& type);
    Ref<RectTransform> targetRectTransform;

protected:
    void CheckReferences() override;
    bool isTargetSet() const override { return static_cast<bool>(targetRectTransform); }
    Vec2 read() const override { return targetRectTransform->pivot(); }
    void write(const Vec2& pivot) override { targetRectTransform->setPivot(pivot); }
    Tween run(bool on, TweenOptions options) override { return runTo(way(on).end, on, std::move(options)); }
};

// What a template leaves out stays as the rectangle has it.
struct TavRectValues {
    static void describe(TypeDescription<TavRectValues>& type);
    std::optional<Vec2> pivot, anchoredPosition, anchorMax, anchorMin, offsetMax, offsetMin, sizeDelta;
};

struct TavRectParameters : TavTweenWay<TavRectValues> {
    static void describe(TypeDescription<TavRectParameters>& type);
};

//     TavDoRectTransform  onParameters={start: {anchoredPosition: (0, -48)}, end: {anchoredPosition: (0, 0)}}
class TavDoRectTransform : public TavValueTween<TavRectValues, TavRectParameters> {
public:
    TavDoRectTransform() : TavValueTween({}, {}, {}) {}
    static void describe(TypeDescription<TavDoRectTransform>& type);
    Ref<RectTransform> targetRectTransform;

    void CopyValuesToOnStartParameters() { onParameters.start = read(); }
    void CopyValuesToOnEndParameters() { onParameters.end = read(); }
    void CopyValuesToOffEndParameters() { offParameters.end = read(); }
    void ApplyOnFromParameters() { write(onParameters.start); }
    void ApplyOnToParameters() { write(onParameters.end); }

protected:
    void CheckReferences() override;
    bool isTargetSet() const override { return static_cast<bool>(targetRectTransform); }
    TavRectValues read() const override;
    void write(const TavRectValues& values) override;
    Tween run(bool on, TweenOptions options) override;
};

struct TavLayoutParameters : TavTweenWay<Vec2> {
    static void describe(TypeDescription<TavLayoutParameters>& type);
};

// Leads the minimum size from `initialMinSize` to `toggledMinSize` of the ON way, and back.
class TavDoLayoutElement : public TavValueTween<Vec2, TavLayoutParameters> {
public:
    TavDoLayoutElement();
    static void describe(TypeDescription<TavDoLayoutElement>& type);
    Ref<LayoutElement> layoutElement;

protected:
    void CheckReferences() override;
    bool isTargetSet() const override;
    Vec2 read() const override;
    void write(const Vec2& size) override;
    Tween run(bool on, TweenOptions options) override;
    void DoONComplete() override { OnONTweenComplete.raise(); }  // never goes off by itself
};

// Grows by the heights of those items that are active.
class TavDoVariableExpandCollapse : public TavTweenComponent {
public:
    static void describe(TypeDescription<TavDoVariableExpandCollapse>& type);
    float collapsedHeight = 0, duration = 1;
    Ref<RectTransform> rect;
    std::vector<Ref<RectTransform>> heightItems;

    float ExpandedHeight() const;
    float ExpandAmount() const { return ExpandedHeight() - collapsedHeight; }
    void TweenOn() override;
    void TweenOff() override;
    void SetOn() override { setHeight(ExpandedHeight()); }
    void SetOff() override { setHeight(collapsedHeight); }

protected:
    void CheckReferences() override;

private:
    void setHeight(float height);
    void tweenHeight(float height, TweenOptions options);
};

// ---- looks ----

struct TavFadeParameters : TavTweenWay<float> {
    static void describe(TypeDescription<TavFadeParameters>& type);
};

// Fades a canvas group, or else a graphic. It always fades in from `startAlpha`; `SetOff` shows the OFF way's end.
class TavDoFade : public TavValueTween<float, TavFadeParameters> {
public:
    TavDoFade() : TavValueTween(0, 1, 0, Ease::Linear, Ease::Linear) {}
    static void describe(TypeDescription<TavDoFade>& type);
    Ref<CanvasGroup> canvasGroup;
    Ref<Graphic> targetGraphic;

protected:
    void CheckReferences() override;
    bool isTargetSet() const override { return canvasGroup || targetGraphic; }
    float read() const override;
    void write(const float& alpha) override;
    float offState() const override { return offParameters.end; }
    Tween run(bool on, TweenOptions options) override;
};

struct TavColorParameters : TavTweenWay<Color> {
    static void describe(TypeDescription<TavColorParameters>& type);
};

class TavColorTween : public TavValueTween<Color, TavColorParameters> {
public:
    static void describe(TypeDescription<TavColorTween>& type);
    void SetONTweenStartColor(Color color) { onParameters.start = color; }
    void SetONTweenEndColor(Color color) { onParameters.end = color; }
    void SetOFFTweenEndColor(Color color) { offParameters.end = color; }

protected:
    TavColorTween() : TavValueTween({}, {}, {}) {}
    void CheckReferences() override;
    bool isTargetSet() const override { return static_cast<bool>(target); }
    Color read() const override;
    void write(const Color& color) override;
    Tween run(bool on, TweenOptions options) override { return runTo(way(on).end, on, std::move(options)); }
    Ref<Graphic> target;
};

class TavDoImageColor : public TavColorTween {
public:
    static void describe(TypeDescription<TavDoImageColor>& type);
};

class TavDoTextColor : public TavColorTween {
public:
    static void describe(TypeDescription<TavDoTextColor>& type);
};

struct TavUVParameters : TavTweenWay<Rect> {
    static void describe(TypeDescription<TavUVParameters>& type);
};

// On the ON way, whatever isn't at its end yet runs from its start value.
class TavDoRawImageUV : public TavValueTween<Rect, TavUVParameters> {
public:
    TavDoRawImageUV() : TavValueTween({}, {}, {}, Ease::Linear, Ease::Linear) {}
    static void describe(TypeDescription<TavDoRawImageUV>& type);
    Ref<RawImage> rawImage;

protected:
    void CheckReferences() override;
    bool isTargetSet() const override { return static_cast<bool>(rawImage); }
    Rect read() const override;
    void write(const Rect& part) override;
    Tween run(bool on, TweenOptions options) override;
};
