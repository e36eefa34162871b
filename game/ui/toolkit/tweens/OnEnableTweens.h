// Components that run a tween of their own when they are enabled or asked, and kill it when they are disabled.
#pragma once
#include <cstdint>

#include "engine/math/Curve.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "game/ui/toolkit/UIComponentDisabler.h"

class Camera;
class LayoutElement;
class Text;

// The base of the two that move and turn a target.
class TransformTweenOnEnable : public Component {
public:
    static void describe(TypeDescription<TransformTweenOnEnable>& type);
    Ref<Transform> tweenTarget;
    Vec3 position, rotation;
    Curve positionCurve = Curve::easeInOut(0, 0, 1, 1), rotationCurve = positionCurve;
    float positionDuration = 2, rotationDuration = 2;
    bool tweenPosition = true, tweenRotation = true;

    virtual void TweenIt() = 0;
    void cleanup() { killTweensOf(*this); }

protected:
    void onEnabled() override { TweenIt(); }
    void onDisabled() override { cleanup(); }
};

// Drifts by `position` and back, and turns on by `rotation` in each period, without end.
class LoopTweenOnEnable : public TransformTweenOnEnable {
public:
    static void describe(TypeDescription<LoopTweenOnEnable>& type);
    void TweenIt() override;
    void pause() { rotTween.pause(); }  // the drift goes on
    void resume() { rotTween.play(); }

private:
    Tween rotTween;
};

// Goes to a pose in the world. The first time it then activates the next object of a chain.
class TweenTransformOnEnable : public TransformTweenOnEnable {
public:
    static void describe(TypeDescription<TweenTransformOnEnable>& type);
    Ref<Object> chainTween;
    void TweenIt() override;
    void EnableChainTween();

protected:
    void onWake() override;
    void onDisabled() override;
};

// Follows a pose in the world that an animation or other code changes.
class TweenTransformOnUpdate : public Component {
public:
    static void describe(TypeDescription<TweenTransformOnUpdate>& type);
    Vec3 position, rotation;
    Curve curve = Curve::easeInOut(0, 0, 1, 1);
    float duration = 2;
    void TweenIt();

protected:
    void onWake() override;
    void onFrame() override;

private:
    Vec3 lastPosition, lastRotation;
};

class TweenCameraFOVOnEnable : public Component {
public:
    static void describe(TypeDescription<TweenCameraFOVOnEnable>& type);
    Ref<Camera> camera;
    float fov = 60, startDelay = 0, duration = 2;
    Curve animationCurve = Curve::easeInOut(0, 0, 1, 1);
    void TweenIt(float newFov);
    void cleanup() { fovTween.kill(); }

protected:
    void onEnabled() override { TweenIt(fov); }
    void onDisabled() override { cleanup(); }

private:
    Tween fovTween;
};

// Grows an element from nothing to the minimum size that its template gave it.
class TweenLayoutElement : public Component {
public:
    static void describe(TypeDescription<TweenLayoutElement>& type);
    Ref<LayoutElement> layoutElement;
    bool initialOnState = false, fireOnce = true;
    float duration = 1;
    Curve animationCurve = Curve::easeInOut(0, 0, 1, 1);
    void TweenNow(bool value);

protected:
    void onWake() override;

private:
    void setMinSize(Vec2 size);
    Vec2 fullSize;
    bool hasFired = false;
};

// Counts from the number that a text shows to a target.
class TweenTextNumericalValue : public Component {
public:
    static void describe(TypeDescription<TweenTextNumericalValue>& type);
    int64_t TargetValue = 0;
    Ref<Text> textComponent;
    float tweenDuration = 1;
    Curve easeCurve = Curve::easeInOut(0, 0, 1, 1);

    void OnTweenValue();
    void setValue(double value);
    void SetDuration(float seconds) { tweenDuration = seconds; }
    void cleanup() { counting.kill(); }

protected:
    void onDisabled() override { cleanup(); }

private:
    Tween counting;
};

// Lets an animation scale the sizes of the layout element on its object.
class AnimateLayoutElement : public Component, public IDisableUIWhenInvisible {
public:
    static void describe(TypeDescription<AnimateLayoutElement>& type);
    float minWidthAnimation = 1, minHeightAnimation = 1, preferredWidthAnimation = 1, preferredHeightAnimation = 1;
    float minWidth = 0, minHeight = 0, preferredWidth = 0, preferredHeight = 0;  // at the factor 1

protected:
    void onTemplateLoaded() override;
    void onWake() override { applied = factors(); }
    void onFrame() override;

private:
    Vec4 factors() const {
        return {minWidthAnimation, minHeightAnimation, preferredWidthAnimation, preferredHeightAnimation};
    }
    Vec4 applied;
};
